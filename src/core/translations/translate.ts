import dayjs from 'dayjs'
import { shallowReactive } from 'vue'
import { Config } from '@/core/config/config'
import { I18n, type TranslationCatalogue } from './catalogues'
import { escapeHtml, fill, type Values } from './expressions'
import { startTexts } from './startTexts'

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

/** Each window hears when another one writes it. */
const changeMark = 'quorvel.textsChangedAt'

/** The interface's language and its texts. */
class TranslateService {
  language = ''
  texts: TranslationCatalogue = {}
  private tables = new Map<string, Promise<TranslationCatalogue>>()
  private asked = ''
  private isComplete = false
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
  async use(asked: string) {
    this.asked = asked
    const code = I18n.resolveLanguage(asked)
    // Each move asks; to name the language again would cost the styles of the whole page.
    if (code === this.language && this.tables.has(code)) return
    if (!this.tables.has(code)) this.tables.set(code, I18n.loadTranslations({ key: asked }))
    const locale = localeOfCode[code] ?? code
    try {
      const [texts] = await Promise.all([this.tables.get(code)!, locales[locale]?.().catch(() => {})])
      if (this.isComplete) await this.addFromFrench(code, texts)
      if (this.asked !== asked && this.language) return
      dayjs.locale(locale)
      document.documentElement.lang = { cs: 'zh-Hans', bu: 'bg', dech: 'de' }[code] ?? code
      this.language = code
      this.speak(texts)
    } catch (error) {
      this.tables.delete(code)
      if (!this.language) throw error
    }
  }

  /**
   * The first page does without the words of French texts that stand in the code. The screens behind it ask for them, and
   * for those of each language that somebody changes to.
   */
  async complete() {
    this.isComplete = true
    await this.addFromFrench(this.language, this.texts)
  }

  private async addFromFrench(code: string, texts: TranslationCatalogue) {
    const more = await I18n.loadFromFrench(code).catch(() => null) // French will do
    for (const [text, words] of Object.entries(more ?? {})) texts[text] ??= words
  }

  /** Speaks with what an administrator has just reworded, in the browser's other windows too. */
  refresh({ tellsOthers = true } = {}) {
    I18n.resetCache()
    this.tables.clear()
    if (tellsOthers) localStorage.setItem(changeMark, String(Date.now()))
    return this.use(this.asked)
  }

  /** In French when the language doesn't come and none is there yet. */
  useOrFrench(asked: string) {
    return this.use(asked).catch(() => this.use('fr'))
  }

  /** Without any catalogue, the client can still say that it could not start. */
  useStartTexts(code = navigator.language.slice(0, 2)) {
    this.speak({ ...startTexts.fr, ...startTexts[code] })
  }

  private speak(texts: TranslationCatalogue) {
    this.texts = texts
    this.settle()
  }
}

export const Translate = shallowReactive(new TranslateService()) as TranslateService

addEventListener('storage', ({ key }) => {
  if (key === changeMark) Translate.refresh({ tellsOthers: false }).catch(() => {}) // the former texts stay
})

const textOf = (key: string) => String((hasText(key) ? Translate.texts[key] : null) ?? key)

/** The text of a key as plain text. A key that no table holds shows as itself. */
export const t = (key: string, values: Values = {}) => fill(textOf(key), values, (value) => String(value ?? ''))

/** The text of a key as markup: its own tags stay, the values that fill it can't add any. */
export const tHtml = (key: string, values: Values = {}) => fill(textOf(key), values, escapeHtml)

export const hasText = (key: string) => Object.hasOwn(Translate.texts, key)
