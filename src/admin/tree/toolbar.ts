import type { Toolbar } from '@/components/ui/controls/richText/toolbar'

const formats: Toolbar = [
  ['bold', 'italic', 'underline'],
  ['ordered', 'bullet'],
]

/** For the descriptions of categories and workspaces. */
export const toolbar: Toolbar = [...formats, ['link', 'image']]
export const toolbarWithoutImages: Toolbar = [...formats, ['link']]
