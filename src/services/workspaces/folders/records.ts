import { id, shape, text } from '@/core/answerShapes'

/** A folder for posts in a workspace. */
export interface Folder {
  id: number
  name: string
  workspace_id: number
  description?: string
  folders?: Folder[]
  parent?: Folder | null
}

export const folderShape = shape<Folder>({ id, name: text })
