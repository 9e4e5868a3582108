import type { UserRef } from '@/core/user/records'
import type { Tag } from '@/services/posts/tags/records'

export type SlotStatus =
  | 'free'
  | 'waiting_for_validation'
  | 'waiting_for_post'
  | 'post_is_draft'
  | 'waiting_for_review'
  | 'ready_to_post'
  | 'posted'
  | 'expired'

/** A channel of planned publications: its slots are booked, written and reviewed. */
export interface PublicationTrack {
  id: number
  name: string
  color?: string
  workspaces?: { id: number; name?: string; icon_color?: string }[]
  tag?: Tag | null
  trackWorkspaceAdmins?: UserRef[]
}

export interface PublicationSlot {
  id: number
  track: PublicationTrack
  status: SlotStatus
  startsAt: string
  endsAt: string
  title?: string | null
  description?: string | null
  user?: UserRef | null
}
