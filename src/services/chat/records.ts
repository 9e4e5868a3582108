import type { UserRef } from '@/core/user/records'

export interface ChatMessage {
  id: number
  channel?: { id: number }
  user: UserRef
  content?: string | null
  created_at: string
  deleted_at?: string | null
}

/** A conversation as the person's list shows it. */
export interface ChatChannel {
  id: number
  name: string
  cover?: string
  pinned?: boolean
  /** Unread messages; "0" counts as none. */
  unread?: number | string | null
  is_muted?: boolean
  mute_until_at?: string | null
  users?: UserRef[]
  last_message?: ChatMessage | null
}
