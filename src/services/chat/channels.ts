import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { ChatChannel } from './records'

const cache = getCache('channels')

/** The person's conversations. */
class ChannelsService {
  async getChannels() {
    return (await Http.get<ChatChannel[]>('/channels', { cache })).data
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Channels = new ChannelsService()
