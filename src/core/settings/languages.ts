import { beyond } from '@/core/sending/beyond'
import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { languagesShape, type PlatformLanguage } from './records'

/** The languages that the platform offers. */
class LanguagesService {
  private cache = getCache('languages')

  getAll() {
    return Http.get('/languages', { cache: this.cache, reads: languagesShape })
  }

  getAllEnabled() {
    return Http.get('/enabled/languages', { cache: this.cache, reads: languagesShape })
  }

  /** `changed` is the code of the language that is new: a colleague may have switched others meanwhile. */
  saveAll(languages: PlatformLanguage[], changed?: string) {
    return Http.post(
      '/languages',
      { languages, ...beyond({ changed }) },
      { changes: ['languages', 'settings', 'user'], doubles: false },
    )
  }

  resetCache() {
    this.cache.removeAll()
  }
}

export const Languages = new LanguagesService()
