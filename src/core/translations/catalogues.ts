import * as build from '@build-config'
import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'

/** One flat table from key to text. */
export type TranslationCatalogue = Record<string, string>
export type TranslationOverrideTable = Record<string, TranslationCatalogue>

type Module = { default: TranslationCatalogue }

const catalogues = import.meta.glob<Module>('/src/translations/*.json')
const ownTexts = import.meta.glob<Module>('./ownTexts/*.ts')
const fromFrench = import.meta.glob<Module>('./fromFrench/*.ts')

async function loadCatalogue(code: string): Promise<Module> {
  const load = catalogues[`/src/translations/${code}.json`]
  if (!load) throw new Error(`No catalogue for ${code}`)
  const [catalogue, own] = await Promise.all([load(), ownTexts[`./ownTexts/${code}.ts`]?.()])
  return { default: { ...catalogue.default, ...own?.default } }
}

class I18nService {
  /** In the order in which an asked code is matched. */
  availableLanguages = ['fr', 'en', 'es', 'it', 'de', 'pt', 'cs', 'dech', 'nl-be', 'bu']
  fallbackLang = 'fr'
  override: TranslationOverrideTable = build.override ?? {}
  private cache = getCache('customTranslations')

  resolveLanguage(asked = '') {
    const code = (asked || this.fallbackLang).toLowerCase()
    const language = Config.language || this.fallbackLang
    return this.availableLanguages.find((each) => each.includes(code)) ?? language
  }

  /** French texts, replaced by those of the language, of the build and of the platform, in this order. */
  async loadTranslations({ key = this.fallbackLang, withCustomTranslations = true } = {}) {
    const code = this.resolveLanguage(key)
    const layers = await Promise.all([
      loadCatalogue(this.fallbackLang),
      code === this.fallbackLang ? null : loadCatalogue(code),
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

  /** Translations of the French texts that stand in the code; nothing for French itself. */
  async loadFromFrench(code: string) {
    return (await fromFrench[`./fromFrench/${code}.ts`]?.())?.default
  }

  async getCustomTranslations(): Promise<TranslationOverrideTable> {
    const data = await Http.get<string>('/custom_translations', { cache: this.cache, ignoreInterceptor: true })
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
