import { flag, id, number, shape } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'

/** A step of the workflow that a workspace defines for its posts. */
export interface WorkspacePostStatus {
  id: number
  workspace?: { id: number }
  label: string
  /** The label of the button that gives a post this status. */
  action_label: string
  color: string
  /** New posts get this status. */
  default?: boolean
  with_count?: boolean
  /** A post with this status is closed. */
  final?: boolean
  /** The author gets points when a post reaches this status. */
  has_points?: boolean
  points?: number
  order: number
  tile_order?: number
  /** Who set it; on a post's current status only. */
  user?: UserRef | null
}

export const statusShape = shape<WorkspacePostStatus>({
  id,
  default: flag,
  with_count: flag,
  final: flag,
  points: number,
  order: number,
  tile_order: number,
})
