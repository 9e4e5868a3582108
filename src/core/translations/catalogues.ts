import * as build from '@build-config'
import { Cache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'

/** One flat table from key to text. */
export type TranslationCatalogue = Record<string, string>
export type TranslationOverrideTable = Record<string, TranslationCatalogue>

type Module = { default: TranslationCatalogue }

/** What the first page may ask for. All the rest follows it, with the list of its files. */
const firstTexts = import.meta.glob<Module>('/src/translations/*/catalogue.json', { query: '?first' })

async function loadTexts(code: string, isFirst: boolean): Promise<Module> {
  const path = `/src/translations/${code}/catalogue.json`
  if (!firstTexts[path]) throw new Error(`No catalogue for ${code}`)
  const [first, others] = await Promise.all([
    firstTexts[path](),
    isFirst ? null : import('./otherTexts').then(({ otherTexts }) => otherTexts[path]()),
  ])
  return { default: { ...first.default, ...others?.default } }
}

class I18nService {
  /** In the order in which an asked code is matched. */
  availableLanguages = ['fr', 'en', 'es', 'it', 'de', 'pt', 'cs', 'dech', 'nl-be', 'bu']
  fallbackLang = 'fr'
  override: TranslationOverrideTable = build.override ?? {}
  /** Its own: the platform's texts stay the same when somebody's session begins. */
  private cache = new Cache()

  resolveLanguage(asked = '') {
    const code = (asked || this.fallbackLang).toLowerCase()
    const language = Config.language || this.fallbackLang
    return this.availableLanguages.find((each) => each.includes(code)) ?? language
  }

  /** French texts, replaced by those of the language, of the build and of the platform, in this order. */
  async loadTranslations({ key = this.fallbackLang, withCustomTranslations = true, isFirst = false } = {}) {
    const code = this.resolveLanguage(key)
    const layers = await Promise.all([
      loadTexts(this.fallbackLang, isFirst),
      code === this.fallbackLang ? null : loadTexts(code, isFirst),
      this.getLangFromTranslationObject(this.override, code),
      withCustomTranslations ? this.loadCustomLayer(code) : null,
    ])
    return Object.assign({}, ...layers.map((layer) => layer?.default)) as TranslationCatalogue
  }

  getLangFromTranslationObject(table: TranslationOverrideTable, code: string): Module
  getLangFromTranslationObject(table: TranslationOverrideTable, code: string, wrap: false): TranslationCatalogue
  getLangFromTranslationObject(table: TranslationOverrideTable, code: string, wrap = true) {
    const texts = Object.hasOwn(table, code) ? table[code] : {}
    return wrap ? { default: texts } : texts
  }

  async getCustomTranslations(): Promise<TranslationOverrideTable> {
    const data = await Http.get<string>('/custom_translations', {
      cache: this.cache,
      ignoreInterceptor: true,
      isOptional: true,
    })
    return JSON.parse(data || '{}') // a platform without texts of its own may send an empty answer
  }

  resetCache() {
    this.cache.removeAll()
  }

  private async loadCustomLayer(code: string) {
    try {
      return this.getLangFromTranslationObject(await this.getCustomTranslations(), code)
    } catch {
      return null // the catalogue's texts are used alone
    }
  }
}

export const I18n = new I18nService()
