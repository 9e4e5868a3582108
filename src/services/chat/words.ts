import { withoutTags } from '@/core/html'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { ChatMessage } from './records'

const isOwn = ({ user }: ChatMessage) => User.isMe(user.id)
const isSameAuthor = (one: ChatMessage, other: ChatMessage) => Number(one.user.id) === Number(other.user.id)
const getFirstName = ({ user }: ChatMessage) => user.first_name ?? ''
const getFullName = ({ user }: ChatMessage) => `${user.first_name ?? ''} ${user.last_name ?? ''}`.trim()

/** The name of the quoted author, for the text box. */
export const getAuthorName = (message: ChatMessage) =>
  isOwn(message) ? t('CHAT_ANSWER_YOURSELF') : getFirstName(message)

/** A text such as "Léa answered Marc". */
export function getAnswerReplyTo(message: ChatMessage) {
  const answered = message.answer!
  const name = getFirstName(message)
  if (isOwn(message))
    return isSameAuthor(message, answered)
      ? withoutTags(t('CHAT_ANSWER_USER', { name: t('CHAT_ANSWER_YOURSELF') }))
      : t('CHAT_OWN_MESSAGE_ANSWER_TO_OTHERS', { name: getFirstName(answered) })
  if (isSameAuthor(message, answered)) return t('CHAT_MESSAGE_ANSWER_TO_SELF', { name })
  if (isOwn(answered)) return t('CHAT_MESSAGE_ANSWER_TO_ME', { name })
  return t('CHAT_MESSAGE_ANSWER_TO_GROUP', { name, name2: getFirstName(answered) })
}

/** If a message was forwarded several times without a comment, this finds the original. */
export const getForwarded = (message: ChatMessage): ChatMessage =>
  !message.content && !message.attachment && message.from ? getForwarded(message.from) : message

/** A text such as "Léa forwarded a message from Marc". */
export function getForwardMessageFrom(message: ChatMessage) {
  const from = getForwarded(message.from!)
  const name = getFirstName(message)
  if (isOwn(message))
    return isOwn(from)
      ? t('CHAT_MESSAGE_FORWARD_FROM_MYSELF')
      : t('CHAT_OWN_MESSAGE_FORWARD_FROM_OTHERS', { name: getFullName(from) })
  if (isSameAuthor(message, from)) return t('CHAT_MESSAGE_FORWARD_FROM_SELF', { name })
  if (isOwn(from)) return t('CHAT_MESSAGE_FORWARD_FROM_ME', { name })
  return t('CHAT_MESSAGE_FORWARD_TO_GROUP', { name, name2: getFullName(from) })
}

/** The quoted text. A message without text has a file. */
export const getQuote = ({ content, deleted_at }: ChatMessage) =>
  deleted_at ? t('CHAT_MESSAGE_DELETED') : content || t('CHAT_ANSWER_FILE_CONTENT')

export const quoteLimits = { characters: 280, lines: 3 }
