import type { UserRef } from '@/core/user/records'
import type { Comment } from '@/services/posts/comments/records'
import type { Post } from '@/services/posts/records'
import type { Tag } from '@/services/posts/tags/records'

/** In the order of every list of them. */
export const slotStatuses = [
  'free',
  'waiting_for_validation',
  'waiting_for_post',
  'post_is_draft',
  'waiting_for_review',
  'ready_to_post',
  'posted',
  'expired',
] as const
export type SlotStatus = (typeof slotStatuses)[number]

/** A channel of planned publications: its slots are booked, written and reviewed. */
export interface PublicationTrack {
  id: number
  name: string
  /** Instructions for those who book, as HTML. */
  description?: string | null
  color?: string
  /** How many weeks after this one are offered. */
  weeksInAdvance?: number
  /** Hours before the deadline from which it counts as close. */
  slotDeadline?: number
  /** Where its posts are published. */
  workspaces?: { id: number; name?: string; icon_color?: string }[]
  tag?: Tag | null
  /** A booking needs nobody's approval. */
  isAutoBooking?: boolean
  hideTokens?: boolean
  /** Only `trackAdmins` run it, not the managers of its workspaces. */
  onlyAdminsHandleTrack?: boolean
  /** The reminder by e-mail tells the hour of the deadline. */
  displayHourEmailPush?: boolean
  trackAdmins?: UserRef[]
  trackWorkspaceAdmins?: UserRef[]
}

export const weekDays = ['monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday', 'sunday'] as const
export type WeekDay = (typeof weekDays)[number]

/** A slot that a track has every week. */
export interface SlotSchedule {
  id?: number
  /** Sent with a new one; the server answers with `track`. */
  trackId?: number
  track?: { id: number }
  startDay: WeekDay
  startHour: number
  startMinute: number
  endDay: WeekDay
  endHour: number
  endMinute: number
  /** Sent with a new one: how many of them to make. */
  slotsConfigCount?: number
}

export interface PublicationSlot {
  id: number
  track: PublicationTrack
  status: SlotStatus
  startsAt: string
  endsAt: string
  /** Until when the post has to be handed in. */
  deadline: string
  /** Who has it. */
  user?: UserRef | null
  title?: string | null
  description?: string | null
  /** Whoever is given this text may take the slot over. */
  token?: string | null
  post?: (Post & { tags_id?: number[] }) | null
  /** Ids. */
  tags?: number[]
  comments?: Comment[]
}

/** What the holder is going to write about. */
export interface SlotBooking {
  title: string | null
  description: string | null
}

/** A slot made by hand, or with an id a free one that is given to somebody. */
export interface CustomSlot extends Partial<SlotBooking> {
  id?: number
  track?: PublicationTrack | null
  startsAt?: Date | string | null
  endsAt?: Date | string | null
  deadline?: Date | string | null
  user?: UserRef | null
}

export interface SlotList {
  slots: PublicationSlot[]
  /** Whose slots were searched for. */
  searchUser?: UserRef | null
}
