import { flag, id, list, listIfSent, needed, number, person, shape, staff, type Shape } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { type FileAttachment, fileShape } from '@/services/files/attachment/records'
import { type Link, linkShape } from '@/services/files/links/records'
import { Registry } from '@/services/registry'
import { isEmoji } from './emoji'

const people = new Registry<UserRef>({
  own: ['first_name', 'last_name', 'full_name', 'image_profile_name', 'image_profile', 'employee', 'user_achievement'],
})

/** Whoever writes is one object in all their messages, so that another name shows on each of them. */
const author: Shape<UserRef> = {
  ...person,
  read(value) {
    const user = person.read(value)
    return user?.id ? people.share(user) : user
  },
}

export interface MessageReaction {
  message_id: number
  user: UserRef
  emoji: string
}

const emoji: Shape<string> = needed({ read: (value) => (isEmoji(value) ? value : undefined) })

export const messageReactionShape = shape<MessageReaction>({
  user: author,
  emoji,
})

export interface ChatMessage {
  /** Later messages have greater ids. */
  id: number
  channel?: { id: number }
  user: UserRef
  content?: string | null
  attachment?: FileAttachment | null
  link?: Link | null
  /** The message that this one answers. */
  answer?: ChatMessage | null
  /** The message that this one forwards. */
  from?: ChatMessage | null
  /** One for each person at most. */
  reactions?: MessageReaction[] | null
  created_at: string
  deleted_at?: string | null
}

/** What a message answers or forwards is a message, too. */
const innerMessage: Shape<ChatMessage> = { read: (value) => messageShape.read(value) }

export const messageShape: Shape<ChatMessage> = shape({
  id,
  user: author,
  attachment: fileShape,
  link: linkShape,
  answer: innerMessage,
  from: innerMessage,
  reactions: listIfSent(messageReactionShape),
})

/** A conversation in the person's list. */
export interface ChatChannel {
  id: number
  name: string
  cover?: string | null
  pinned?: boolean
  /** Unread messages; "0" counts as none. */
  unread?: number | string | null
  is_muted?: boolean
  mute_until_at?: string | null
  users?: UserRef[]
  last_message?: ChatMessage | null
}

export const channelShape = shape<ChatChannel>({
  id,
  pinned: flag,
  unread: number,
  users: listIfSent(person),
  last_message: messageShape,
})

export interface ChannelMember extends UserRef {
  is_owner?: boolean
  is_admin?: boolean
  is_muted?: boolean
  /** The member has read everything written until then. */
  updated_at?: string | null
}

const ownMembers = shape<ChannelMember>({ id, employee: staff })
const memberShape: Shape<ChannelMember> = {
  read(value) {
    const member = ownMembers.read(value)
    if (member && people.find(member.id)) people.share({ ...member })
    return member
  },
}

export interface ChannelInfo {
  channel: { id: number; name: string; cover?: string | null; owner?: { id: number } | null }
  users: ChannelMember[]
  pinned?: boolean
}

export const channelInfoShape = shape<ChannelInfo>({
  channel: needed(shape({ id })),
  users: needed(list(memberShape)),
  pinned: flag,
})

export interface ChannelMessagePage {
  /** The oldest comes first. */
  messages: ChatMessage[]
  lastViewDate?: string | null
  lastMessageId?: number | null
}

export const messagePageShape = shape<ChannelMessagePage>({
  messages: needed(list(messageShape)),
})

/** A stored file that goes with a message. */
export interface OutgoingAttachment {
  name: string
  hard_name?: string
  type: string
  /** The file on the person's device. */
  native?: unknown
  /** In degrees. It increases by 90 with each turn. */
  rotate?: number
}

/** A message that is being written or sent. */
export interface OutgoingMessage {
  content: string | null
  /** The one added last comes first. */
  attachments: OutgoingAttachment[]
  link: Link | null
  answer?: ChatMessage | null
  from?: ChatMessage | null
}

/** Who reacted to a message, and how. */
export interface MessageReactorEntry {
  emoji: string
  full_name: string
  imageProfileName?: string | null
}

export const messageReactorShape = shape<MessageReactorEntry>({ emoji })

/** A person suggested by a search. */
export interface UserSuggestion extends UserRef {
  name: string
}

export const userSuggestionShape = shape<UserSuggestion>({ id, employee: staff })

/** The person has read a conversation, here or in another window. */
export interface ReadChange {
  channelId: number
  /** Only there when it has changed. */
  muted?: boolean
}

export interface PinChange {
  channel: number
  pinned: boolean
}
