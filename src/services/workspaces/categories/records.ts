import type { Workspace } from '@/services/workspaces/records'

/** A branch of the content tree: it holds workspaces and further categories. */
export interface Category {
  id: number
  name: string
  parent?: Category | null
  /** HTML. */
  description?: string
  icon_color?: string
  position?: number | null
  /** Stands in for a missing position at the top level. */
  order?: number
  archived_at?: string | null
  categories_id?: number[]
  /** Posts that the reader hasn't seen; known in the tree only. */
  total_unread_category?: number
  workspaces?: Workspace[]
  /** Its parent isn't shown, as it holds no workspace of its own. */
  hasHiddenParent?: boolean
}
