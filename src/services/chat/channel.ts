import { getCache } from '@/core/cache'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { list, needed, number, shape } from '@/core/answerShapes'
import type { WriteId } from '@/core/sending/writes'
import { setSwitch } from '@/services/actions'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import { Channels } from './channels'
import {
  channelInfoShape,
  messagePageShape,
  messageReactorShape,
  messageShape,
  type ChannelInfo,
  type ChatMessage,
  type OutgoingMessage,
} from './records'

const cache = getCache('channel.message')
cache.removeAll()
const write = { changes: ['channel.message', 'channels'] } satisfies RequestOptions
/** The list of conversations takes these from the events. */
const writeMessage = { changes: ['channel.message'] } satisfies RequestOptions

const imagesShape = shape<{ images: FileAttachment[]; limit: number }>({
  images: needed(list(fileShape)),
  limit: number,
})
const documentsShape = shape<{ documents: FileAttachment[]; limit: number }>({
  documents: needed(list(fileShape)),
  limit: number,
})

/** Requests about one conversation. */
class ChannelService {
  /** The newest messages, or those before the given one. */
  getMessages(channelId: number, before?: number) {
    const options = { cache, params: { page: before }, reads: messagePageShape }
    return Http.get(apiPath`/channels/${channelId}/messages`, options)
  }

  /** With `isKept`, the box of its conversation sees to it that nothing is lost with the page. */
  async postMessage(channelId: number, message: OutgoingMessage & WriteId, isKept = false) {
    const sent = await Http.post<ChatMessage>(apiPath`/channels/${channelId}/messages`, message, {
      ...writeMessage,
      doubles: true,
      isKept,
    })
    // Some servers say no more than "ok", or its id: then the conversation brings it.
    const stored = sent?.user ? messageShape.read(sent) : undefined
    if (stored) Channels.complete({ ...stored, channel: { id: channelId } })
    return stored
  }

  deleteMessage(messageId: number) {
    return Http.delete<Pick<ChatMessage, 'id' | 'deleted_at'>>(apiPath`/channels/message/${messageId}`, writeMessage)
  }

  /** The reaction then arrives as a live event. */
  postReactionMessage(emoji: string, message: Pick<ChatMessage, 'id'>) {
    return Http.post('/message/reaction', { message_id: message.id, emoji }, { ...writeMessage, doubles: false })
  }

  getReactionsByMessage(message: Pick<ChatMessage, 'id'>) {
    return Http.get(apiPath`/message/reaction/${message.id}`, { reads: list(messageReactorShape) })
  }

  /** Loads the conversation anew, without the cache. */
  readChannelInfo(channelId: number) {
    cache.removeAll()
    return this.getChannelInfo(channelId)
  }

  getChannelInfo(channelId: number) {
    return Http.get(apiPath`/channels/${channelId}`, { cache, reads: channelInfoShape })
  }

  getChannelImages(channelId: number, page: number) {
    return Http.get(apiPath`/channels/${channelId}/images`, { cache, params: { page }, reads: imagesShape })
  }

  getChannelDocuments(channelId: number, page: number) {
    return Http.get(apiPath`/channels/${channelId}/documents`, { cache, params: { page }, reads: documentsShape })
  }

  /** Marks everything as read. */
  putChannelUser(channelId: number) {
    return Http.put(apiPath`/channels/${channelId}/user`, undefined, {
      ...writeMessage,
      keepalive: true,
      mayRepeat: true,
    })
  }

  /** Makes a member an administrator, or an ordinary member again. */
  putChannelUserAdmin(channelId: number, userId: number, isAdmin: boolean) {
    const read = async () =>
      (await this.readChannelInfo(channelId)).users.find(({ id }) => Number(id) === Number(userId))
    return setSwitch(isAdmin, read, 'is_admin', () =>
      Http.put(apiPath`/channels/${channelId}/user/${userId}/admin`, undefined, write),
    )
  }

  /** Pins or unpins the conversation. */
  putChannelUserPin(channelId: number, isPinned: boolean) {
    return setSwitch(
      isPinned,
      () => this.readChannelInfo(channelId),
      'pinned',
      () => Http.put(apiPath`/channels/${channelId}/pin`, undefined, write),
    )
  }

  /** The person leaves the conversation. */
  deleteUserChannel(channelId: number) {
    return Http.delete(apiPath`/channels/${channelId}/user`, write)
  }

  /** Mutes for a time such as "+8 hours" or "+1 weeks"; null ends it. */
  muteUserChannel(channelId: number, muteTo: string | null) {
    return Http.put(apiPath`/channels/${channelId}/user/mute`, { muteTo }, write)
  }

  updateChannel(channel: ChannelInfo['channel']) {
    return Http.put(apiPath`/channels/${channel.id}`, channel, write)
  }

  postCover(channelId: number, picture: File) {
    const form = new FormData()
    form.append('attachment', picture, picture.name)
    return Http.post(apiPath`/channels/${channelId}/pictures`, form, { ...write, doubles: false })
  }

  deleteChannel(channelId: number, seen?: string) {
    return Http.delete(apiPath`/channels/${channelId}`, { ...write, seen })
  }

  removeUserFromChannel(channelId: number, userId: number) {
    return Http.delete(apiPath`/channels/${channelId}/user/${userId}/remove`, write)
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Channel = new ChannelService()
