import { getCache } from '@/core/cache'

const cache = getCache('channel.message')

/** One conversation. */
class ChannelService {
  resetCache() {
    cache.removeAll()
  }
}

export const Channel = new ChannelService()
