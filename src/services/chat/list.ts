import { toRaw } from 'vue'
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

export const countUnread = ({ unread }: ChatChannel) => Number(unread) || 0

/** Whether it is muted, for a time or until the person changes it. */
export const isMuted = ({ is_muted, mute_until_at }: ChatChannel) =>
  Boolean(is_muted && (!mute_until_at || toMoment(mute_until_at).isAfter(toMoment())))
