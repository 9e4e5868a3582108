import { quietly, type ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import { asRead } from '@/services/drafts/asRead'
import { findLost } from '@/services/findLost'
import { Channel } from './channel'
import { Channels } from './channels'
import { findConversation } from './conversation'
import type { ChatMessage, OutgoingMessage } from './records'

const isAlike = (one?: string | null, other?: string | null) => asRead(one) === asRead(other)

/** All that comes back of a message is as it was sent. `after` is the latest one that was known then. */
export const isSent = (
  { attachments: [file], ...sent }: OutgoingMessage,
  after: number,
  { id, user, content, attachment, link, answer, from }: ChatMessage,
) =>
  Number(id) > after &&
  User.isMe(user.id) &&
  isAlike(content, sent.content) &&
  isAlike(attachment?.name, file?.name) &&
  (link === undefined || isAlike(link?.url, sent.link?.url)) &&
  (answer === undefined || answer?.id === sent.answer?.id) &&
  Boolean(from) === Boolean(sent.from)

/** For servers that don't keep their answers. Rejects while nobody can tell. */
export async function findMessage(channelId: number, message: OutgoingMessage, after: number) {
  const isIt = (each: ChatMessage) => isSent(message, after, each)
  Channel.resetCache()
  const page = quietly(Channel.getMessages(channelId))
  await page.catch(() => {})
  // Meanwhile, the live channel may have told of it.
  return findConversation(channelId)?.messages.find(isIt) ?? (await page).messages.find(isIt)
}

export const getLatestId = (channelId: number) =>
  Math.max(
    Number(findConversation(channelId)?.messages.at(-1)?.id ?? 0),
    Number(Channels.find(channelId)?.last_message?.id ?? 0),
  )

/** Stores a message, and returns it also where the answer is lost or says only "ok". */
export async function postOnce(channelId: number, message: OutgoingMessage & WriteId, isKept?: boolean) {
  const after = getLatestId(channelId)
  try {
    const stored = await quietly(Channel.postMessage(channelId, message, isKept))
    return stored?.id ? stored : await findMessage(channelId, message, after).catch(() => undefined)
  } catch (failure) {
    const isLost = (failure as ErrorBody).mayBeDone
    const stored = isLost && (await findLost(failure as ErrorBody, () => findMessage(channelId, message, after)))
    if (stored) return stored
    throw failure
  }
}
