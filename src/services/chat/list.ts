import { toRaw } from 'vue'
import { simplify } from '@/core/simplify'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import { toTime } from './dates'
import type { ChatChannel } from './records'

const getTime = ({ last_message }: ChatChannel) => (last_message?.created_at ? toTime(last_message.created_at) : null)

/** Newest message first. `withoutMessage` is the time for conversations without messages: they come first or last. */
const sortByMessage = (channels: ChatChannel[], withoutMessage: number) => {
  const times = new Map(channels.map((channel) => [channel, getTime(toRaw(channel)) ?? withoutMessage]))
  return [...channels].sort((one, other) => times.get(other)! - times.get(one)! || 0)
}

const isPinned = (channel: ChatChannel) => Number(toRaw(channel).pinned ?? 0)

/** Pinned conversations first, then those with the latest message. */
export const orderByLatestActivity = (channels: ChatChannel[]) =>
  sortByMessage(channels, Infinity).sort((one, other) => isPinned(other) - isPinned(one))

/** The latest message first, pinned or not. */
export const orderByMessage = (channels: ChatChannel[]) => sortByMessage(channels, 0)

/** Whether anybody else is left in it. */
export const hasReaders = ({ users }: ChatChannel) => !users || users.some(({ id }) => !User.isMe(id))

/** Whether the conversation itself has these words in its name, and not just a member. */
export const isNamed = ({ name }: Pick<ChatChannel, 'name'>, text: string) =>
  simplify(name ?? '').includes(simplify(text))

/** Conversations whose name, or a member's name, contains the text, whatever the case and accents. */
export function filterBy(channels: ChatChannel[], text?: string | null) {
  const wanted = simplify(text ?? '')
  if (!wanted) return channels
  return channels.filter(({ name, users = [] }) =>
    [name, ...users.flatMap(({ first_name, last_name }) => [first_name, last_name])].some((each) =>
      simplify(each ?? '').includes(wanted),
    ),
  )
}

export const countUnread = ({ unread }: ChatChannel) => Number(unread) || 0

/** Whether it is muted, for a time or until the person changes it. */
export const isMuted = ({ is_muted, mute_until_at }: ChatChannel) =>
  Boolean(is_muted && (!mute_until_at || toMoment(mute_until_at).isAfter(toMoment())))
