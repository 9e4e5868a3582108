import { files } from '@/components/files/fields/fields'
import { languages, richText, text } from '@/components/ui/form/fields'
import type { AdminArticle } from '@/services/knowledge/helpdesk/administration'
import { choices } from './choices'

const toolbar = [
  ['bold', 'italic', 'underline'],
  ['blockquote', 'ordered', 'bullet'],
  ['align'],
  ['link', 'image', 'video'],
]

/** Name and text in each language; home screens carry no files. */
export const getLanguageFields = (
  { contents, is_homescreen }: AdminArticle,
  check: (contents: never) => string | false,
) =>
  languages<AdminArticle>(
    'contents',
    [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL'),
      richText('content', 'ADMIN_MENU_HELPDESK_COMMON_CONTENT_LABEL', {
        // A picture that readers can see has to be stored in the text itself.
        props: { toolbar, rows: 8 },
      }),
      ...(is_homescreen ? [] : [files('attachments', 'ADMIN_MENU_HELPDESK_COMMON_ATTACHMENTS_LABEL')]),
    ],
    {
      props: { codes: [...new Set([...choices.codes, ...Object.keys(contents)])] },
      check: (value) => check(value as never),
    },
  )
