import { getCache } from '@/core/cache'
import { Http } from '@/core/http'

const cache = getCache('links')

/** Links that the platform offers beside its contents. */
class SideLinksService {
  getLinks() {
    return Http.get<unknown>('/left/side/content', { cache })
  }
}

export const SideLinks = new SideLinksService()
