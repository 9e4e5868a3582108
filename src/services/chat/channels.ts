import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { ChatChannel } from './records'

const cache = getCache('channels')

/** The person's conversations. */
class ChannelsService {
  getChannels() {
    return Http.get<ChatChannel[]>('/channels', { cache })
  }

  /** Without a name it is a chat of two. A refusal with 409 names the one that exists already. */
  addChannel(channel: { name?: string; users: { id: number }[] }) {
    return Http.post<Pick<ChatChannel, 'id'>>('/channels', channel)
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Channels = new ChannelsService()
