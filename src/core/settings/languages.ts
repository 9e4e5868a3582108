import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { PlatformLanguage } from './records'

/** The languages that the platform offers. */
class LanguagesService {
  private cache = getCache('languages')

  getAll() {
    return Http.get<PlatformLanguage[]>('/languages', { cache: this.cache })
  }

  getAllEnabled() {
    return Http.get<PlatformLanguage[]>('/enabled/languages', { cache: this.cache })
  }

  /** `changed` is the code of the language that is new: a colleague may have switched others meanwhile. */
  saveAll(languages: PlatformLanguage[], changed?: string) {
    return Http.post('/languages', { languages, changed }, { changes: ['languages', 'settings', 'user'] })
  }

  resetCache() {
    this.cache.removeAll()
  }
}

export const Languages = new LanguagesService()
