import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { PlatformLanguage } from './records'

/** The languages that the platform offers. */
class LanguagesService {
  private cache = getCache('languages')

  async getAll() {
    return (await Http.get<PlatformLanguage[]>('/languages', { cache: this.cache })).data
  }

  async getAllEnabled() {
    return (await Http.get<PlatformLanguage[]>('/enabled/languages', { cache: this.cache })).data
  }

  async saveAll(languages: PlatformLanguage[]) {
    this.resetCache()
    return (await Http.post('/languages', { languages }, { tellsFailure: true })).data
  }

  resetCache() {
    this.cache.removeAll()
  }
}

export const Languages = new LanguagesService()
