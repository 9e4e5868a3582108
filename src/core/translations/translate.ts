import dayjs from 'dayjs'
import { shallowReactive } from 'vue'
import { Config } from '@/core/config/config'
import { LastingStore } from '@/core/storage'
import { I18n, type TranslationCatalogue } from './catalogues'
import { escapeHtml, fill, type Values } from './expressions'
import { readStartTexts } from './startTexts'

// The date library's locales.
const locales: Record<string, () => Promise<unknown>> = {
  fr: () => import('dayjs/locale/fr'),
  'en-gb': () => import('dayjs/locale/en-gb'),
  es: () => import('dayjs/locale/es'),
  it: () => import('dayjs/locale/it'),
  de: () => import('dayjs/locale/de'),
  pt: () => import('dayjs/locale/pt'),
  'nl-be': () => import('dayjs/locale/nl-be'),
  'zh-cn': () => import('dayjs/locale/zh-cn'),
  bg: () => import('dayjs/locale/bg'),
}
const localeOfCode: Record<string, string> = { en: 'en-gb', cs: 'zh-cn', bu: 'bg', dech: 'de' }

/** Numbers and plurals go by the region, where the date library has none: 4’946 in Switzerland, 4.946 in Germany. */
const tagOfCode: Record<string, string> = { dech: 'de-CH', pt: 'pt-PT' }

/** Changing it tells the browser's other windows that texts have changed. */
const changeMark = 'textsChangedAt'

/** The interface's language and its texts. */
class TranslateService {
  language = ''
  texts: TranslationCatalogue = {}
  private tables = new Map<string, Promise<TranslationCatalogue>>()
  private asked = ''
  /** All texts are there, not only those of the first page. */
  isComplete = false
  private settle: () => void = () => {}
  /** Settled once the first table is there. */
  readonly ready = new Promise<void>((resolve) => (this.settle = resolve))

  /** The build's language, or the browser's when that is another one. */
  getPreferredLanguage(browserLanguage = navigator.language) {
    const preferred = Config.language || 'fr'
    return browserLanguage && !browserLanguage.includes(preferred) ? browserLanguage : preferred
  }

  /**
   * Switches once the language's texts are there; a later switch wins over a slower earlier one.
   * A language that can't be loaded leaves the current one in place.
   */
  async use(asked: string): Promise<void> {
    this.asked = asked
    const code = I18n.resolveLanguage(asked)
    // This is called with each move, and setting the page's language again would make the browser compute all styles
    // anew.
    if (code === this.language && this.tables.has(code)) return
    const isFirst = !this.isComplete
    if (!this.tables.has(code)) this.tables.set(code, I18n.loadTranslations({ key: asked, isFirst }))
    const locale = localeOfCode[code] ?? code
    try {
      const [texts] = await Promise.all([this.tables.get(code)!, locales[locale]?.().catch(() => {})])
      if (this.asked !== asked && this.language) return
      if (isFirst && this.isComplete) return await this.use(asked)
      dayjs.locale(locale)
      document.documentElement.lang = tagOfCode[code] ?? locale
      this.language = code
      this.speak(texts)
    } catch (error) {
      this.tables.delete(code)
      if (!this.language) throw error
    }
  }

  /** Loads the texts that the first page doesn't ask for. From now on they come with each language. */
  async complete(): Promise<void> {
    if (this.isComplete) return
    await this.ready
    const { language } = this
    const texts = await I18n.loadTranslations({ key: language })
    if (language !== this.language) return this.complete()
    this.tables.clear()
    this.tables.set(language, Promise.resolve(texts))
    // The same object: only what has missed a text is drawn again.
    Object.assign(this.texts, texts)
    this.isComplete = true
  }

  /** Loads the texts again after an administrator has changed some, in the browser's other windows too. */
  refresh({ tellsOthers = true } = {}) {
    I18n.resetCache()
    this.tables.clear()
    if (tellsOthers) LastingStore.set(changeMark, Date.now())
    return this.use(this.asked)
  }

  /** Falls back to French when the language can't be loaded and no other is there yet. */
  useOrFrench(asked: string) {
    return this.use(asked).catch(() => this.use('fr'))
  }

  /** Uses the few texts that need no catalogue, to say that the client could not start. */
  useStartTexts() {
    this.speak(readStartTexts())
  }

  private speak(texts: TranslationCatalogue) {
    this.texts = texts
    this.settle()
  }
}

export const Translate = shallowReactive(new TranslateService()) as TranslateService

LastingStore.onChange(changeMark, () => {
  Translate.refresh({ tellsOthers: false }).catch(() => {}) // the old texts stay
})

const textOf = (key: string) => String((hasText(key) ? Translate.texts[key] : null) ?? key ?? '')

/** The text of a key as plain text. An unknown key is shown as it is. */
export const t = (key: string, values: Values = {}) => fill(textOf(key), values, (value) => String(value ?? ''))

/** The text of a key as HTML: its own tags stay, and the values are escaped. */
export const tHtml = (key: string, values: Values = {}) => fill(textOf(key), values, escapeHtml)

export function hasText(key: string) {
  if (Object.hasOwn(Translate.texts, key)) return true
  void Translate.isComplete // whoever misses a text of the first page is drawn again once all are there
  return false
}

/** For a key that ends with a value of the server, which may know more of them than this client. */
export const tIfKnown = (key: string, values?: Values) => (hasText(key) ? t(key, values) : '')
