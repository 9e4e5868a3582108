import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { ChatChannel } from './records'

const cache = getCache('channels')

/** The person's conversations. */
class ChannelsService {
  getChannels() {
    return Http.get<ChatChannel[]>('/channels', { cache })
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Channels = new ChannelsService()
