/*
 * Describes a folder and the shape by which answers with folders are read, nested to any depth.
 */
import { id, listIfSent, shape, text, type Shape } from '@/core/answerShapes'

/** A folder for posts in a workspace. */
export interface Folder {
  id: number
  name: string
  workspace_id: number
  description?: string
  folders?: Folder[]
  parent?: Folder | null
}

/**
 * It refers to itself within a function, as the constant has no value yet while `shape` runs.
 */
export const folderShape: Shape<Folder> = shape<Folder>({
  id,
  name: text,
  folders: listIfSent({ read: (folder) => folderShape.read(folder) }),
})
