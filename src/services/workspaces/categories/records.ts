import { id, listIfSent, number, shape, text } from '@/core/answerShapes'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'

/** A branch of the tree. It contains workspaces and other categories. */
export interface Category {
  id: number
  name: string
  parent?: Category | null
  /** HTML. */
  description?: string
  icon_color?: string
  position?: number | null
  /** Used at the top level if there is no position. */
  order?: number
  archived_at?: string | null
  categories_id?: number[]
  /** The number of unread posts. Only known in the tree. */
  total_unread_category?: number
  workspaces?: Workspace[]
  /** Its parent isn't shown, because it has no workspaces of its own. */
  hasHiddenParent?: boolean
}

export const categoryShape = shape<Category>({
  id,
  name: text,
  position: number,
  order: number,
  categories_id: listIfSent(number),
  total_unread_category: number,
  workspaces: listIfSent(workspaceShape),
})
