import { flag, id, list, listIfSent, maybe, needed, number, person, shape, text } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { commentShape, type Comment } from '@/services/posts/comments/records'
import { postShape, type Post } from '@/services/posts/records'
import { tagShape, type Tag } from '@/services/posts/tags/records'
import type { WeekDay } from './weekDays'

/** Lists show them in this order. */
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

/** A track of planned posts: its slots are booked, written and reviewed. */
export interface PublicationTrack {
  id: number
  name: string
  /** Instructions for those who book, as HTML. */
  description?: string | null
  color?: string
  /** For how many weeks after the current one slots are offered. */
  weeksInAdvance?: number
  /** From how many hours before the deadline a reminder is shown. */
  slotDeadline?: number
  /** Where its posts are published. */
  workspaces?: { id: number; name?: string; icon_color?: string }[]
  tag?: Tag | null
  /** Bookings need no approval. */
  isAutoBooking?: boolean
  hideTokens?: boolean
  /** Only `trackAdmins` can manage the track, not the managers of its workspaces. */
  onlyAdminsHandleTrack?: boolean
  /** The reminder by e-mail contains the time of the deadline. */
  displayHourEmailPush?: boolean
  trackAdmins?: UserRef[]
  trackWorkspaceAdmins?: UserRef[]
}

export const publicationTrackShape = shape<PublicationTrack>({
  id,
  name: text,
  weeksInAdvance: number,
  slotDeadline: number,
  workspaces: listIfSent(shape({ id })),
  tag: tagShape,
  hideTokens: flag,
  onlyAdminsHandleTrack: flag,
  displayHourEmailPush: flag,
  trackAdmins: listIfSent(person),
  trackWorkspaceAdmins: listIfSent(person),
})

/** A slot that is repeated every week. */
export interface SlotSchedule {
  id?: number
  /** Only sent for a new one; the server answers with `track`. */
  trackId?: number
  track?: { id: number }
  startDay: WeekDay
  startHour: number
  startMinute: number
  endDay: WeekDay
  endHour: number
  endMinute: number
  /** Only sent for a new one: how many to create. */
  slotsConfigCount?: number
}

export const slotScheduleShape = shape<SlotSchedule>({
  track: shape({ id }),
  startHour: number,
  startMinute: number,
  endHour: number,
  endMinute: number,
  slotsConfigCount: number,
})

export interface PublicationSlot {
  id: number
  track: PublicationTrack
  status: SlotStatus
  startsAt: string
  endsAt: string
  /** When the post must be submitted. */
  deadline: string
  /** The person who has booked it. */
  user?: UserRef | null
  title?: string | null
  description?: string | null
  /** Somebody who has this code can take over the slot. */
  token?: string | null
  post?: (Post & { tags_id?: number[] }) | null
  /** Ids of tags. */
  tags?: number[]
  comments?: Comment[]
}

export const publicationSlotShape = shape<PublicationSlot>({
  id,
  track: needed(publicationTrackShape),
  user: maybe(person),
  post: postShape,
  tags: listIfSent(number),
  comments: listIfSent(commentShape),
})

/** The planned content of the post. */
export interface SlotBooking {
  title: string | null
  description: string | null
}

/** A slot created by hand. With an id, an existing free slot that is given to somebody. */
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
  /** The person whose slots were searched for. */
  searchUser?: UserRef | null
}

export const slotListShape = shape<SlotList>({ slots: needed(list(publicationSlotShape)), searchUser: maybe(person) })
