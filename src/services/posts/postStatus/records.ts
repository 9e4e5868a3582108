import type { UserRef } from '@/core/user/records'

/** A step of the workflow that a workspace defines for its posts. */
export interface WorkspacePostStatus {
  id: number
  workspace?: { id: number }
  label: string
  /** What the action is called that moves a post here. */
  action_label: string
  color: string
  /** New posts start here. */
  default?: boolean
  with_count?: boolean
  /** Closes the post. */
  final?: boolean
  /** Moving a post here credits its author. */
  has_points?: boolean
  points?: number
  order: number
  tile_order?: number
  /** Who set it; on a post's current status only. */
  user?: UserRef | null
}
