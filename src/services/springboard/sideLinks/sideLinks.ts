import { getCache } from '@/core/cache'
import { load } from '@/services/load'

const cache = getCache('links')

/** Links that the platform offers beside its contents. */
class SideLinksService {
  getLinks() {
    return load<unknown>('/left/side/content', { cache })
  }

  resetCache() {
    cache.removeAll()
  }
}

export const SideLinks = new SideLinksService()
