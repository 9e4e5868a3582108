import { quietly, type ErrorBody } from '@/core/http'
import { isUnclear } from '@/core/outcomes'
import { User } from '@/core/user/user'
import { knowsWriteIds, type Press } from '@/core/writes'
import { Channel } from './channel'
import { Channels } from './channels'
import { findConversation } from './conversation'
import type { ChatMessage, OutgoingMessage } from './records'

/** All that comes back of a message is as it was sent. `after` is the latest one that was known then. */
export const isSent = (
  { attachments: [file], ...sent }: OutgoingMessage,
  after: number,
  { id, user, content, attachment, link, answer, from }: ChatMessage,
) =>
  Number(id) > after &&
  User.isMe(user.id) &&
  (content || null) === (sent.content || null) &&
  attachment?.name === file?.name &&
  (link === undefined || link?.url === sent.link?.url) &&
  (answer === undefined || answer?.id === sent.answer?.id) &&
  Boolean(from) === Boolean(sent.from)

/** For servers that don't keep their answers. */
export async function findMessage(channelId: number, message: OutgoingMessage, after: number) {
  Channel.resetCache()
  const page = await quietly(Channel.getMessages(channelId)).catch(() => null)
  return page?.messages.find((each) => isSent(message, after, each))
}

export const getLatestId = (channelId: number) =>
  Math.max(
    Number(findConversation(channelId)?.messages.at(-1)?.id ?? 0),
    Number(Channels.find(channelId)?.last_message?.id ?? 0),
  )

/** Stores a message, and returns it also where the answer is lost or says only "ok". */
export async function postOnce(channelId: number, message: OutgoingMessage & Press) {
  const after = getLatestId(channelId)
  try {
    const stored = await quietly(Channel.postMessage(channelId, message))
    return stored?.id ? stored : await findMessage(channelId, message, after)
  } catch (failure) {
    const mayBeThere = isUnclear(failure as ErrorBody) && !knowsWriteIds()
    const stored = mayBeThere && (await findMessage(channelId, message, after))
    if (stored) return stored
    throw failure
  }
}
