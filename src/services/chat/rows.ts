import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { toDay, toTime } from './dates'
import type { ChannelMember, ChatMessage, MessageReaction } from './records'

type Neighbour = ChatMessage | undefined

const oneMinute = 60_000

const isSameAuthor = (one: ChatMessage, other: ChatMessage) => Number(one.user.id) === Number(other.user.id)
const isWithinMinute = (one: ChatMessage, other: ChatMessage) =>
  toTime(other.created_at) - toTime(one.created_at) < oneMinute

/** Whether two messages belong together: same person, same day, less than a minute apart. */
const continues = (one: Neighbour, other: Neighbour) =>
  Boolean(one && other) &&
  isSameAuthor(one!, other!) &&
  isWithinMinute(one!, other!) &&
  toDay(one!.created_at) === toDay(other!.created_at)

/** Which parts of a message to show, depending on its neighbours. */
export function placeMessage(message: ChatMessage, previous: Neighbour, next: Neighbour) {
  return {
    startsDay: !previous || toDay(previous.created_at) !== toDay(message.created_at),
    isStacked: continues(previous, message),
    /** Whether to show its time, and who has read it. */
    needToDisplayDate: !continues(message, next),
  }
}

export function getDayText({ created_at }: ChatMessage) {
  const day = toDay(created_at)
  return day === toMoment().format('DD/MM/YYYY') ? t('CHAT_MESSAGE_DATE_IS_TODAY') : day
}

/**
 * How many messages are unread, if they begin with this one; else none. One's own never count: whoever forwards one from
 * another page hasn't seen what stands above it.
 */
export function countUnreadFrom(
  messages: ChatMessage[],
  index: number,
  lastViewDate?: string | null,
  ownId?: number,
  readAlong = new Set<number>(),
) {
  if (!lastViewDate) return 0
  const seen = toTime(lastViewDate)
  const isLater = ({ created_at }: ChatMessage) => toTime(created_at) > seen
  const isUnread = (message: ChatMessage) =>
    isLater(message) && Number(message.user.id) !== Number(ownId) && !readAlong.has(message.id)
  if (!isUnread(messages[index])) return 0
  for (let before = index - 1; before >= 0 && isLater(messages[before]); before--)
    if (isUnread(messages[before])) return 0
  return messages.slice(index).filter(isUnread).length
}

export const getUnreadText = (count: number) =>
  count === 1 ? t('CHANNEL_UNREAD_MESSAGE') : t('CHANNEL_UNREAD_MESSAGES', { unread_count: count })

/** The others who have read a message. */
export const getReaders = ({ created_at }: ChatMessage, users: ChannelMember[], ownId?: number) =>
  users.filter(({ id, updated_at }) => Number(id) !== Number(ownId) && toTime(updated_at) >= toTime(created_at))

/** Where everybody else has left, nobody has. */
export const isMessageRead = (message: ChatMessage, users: ChannelMember[], ownId?: number) =>
  users.length > 1 && getReaders(message, users, ownId).length === users.length - 1

const usernameColors =
  '#03A9F4 #00BCD4 #009688 #4CAF50 #8BC34A #CDDC39 #FFEB3B #FFC107 #FF9800 #FF5722 #E91E63 #F44336 #9C27B0 #673AB7 #3F51B5 #2196F3 #795548 #9E9E9E #607D8B'.split(
    ' ',
  )

/** Each member of a group gets their own colour; they repeat in large groups. */
export function getUserColor(userId: number, users: ChannelMember[]) {
  const index = users.length === 2 ? 0 : users.findIndex(({ id }) => Number(id) === Number(userId))
  return usernameColors[Math.max(0, index) % usernameColors.length]
}

/** One reaction for each emoji, in the order of their first use. */
export const groupReactions = (reactions: MessageReaction[]) =>
  reactions.filter(({ emoji }, index) => reactions.findIndex((each) => each.emoji === emoji) === index)

const emojiParts = /[\u{10000}-\u{10ffff}\p{Extended_Pictographic}\u200d\ufe0f]/gu
/** Whether the text consists of emoji only: it is then shown large. */
export const onlyEmoji = (text?: string | null) => Boolean(text) && text!.replace(emojiParts, '') === ''
