import { Translate } from './translate'

const wideMarks = { ':': '：', '!': '！', '?': '？' }

/**
 * Closes a text with ":", "!" or "?" as its language does, and writes what follows: French puts a blank before the mark,
 * which never begins a line, and Chinese marks bring their own room. `punctuate(t('POST_VIEW'), ':', file.name)`
 */
export function punctuate(text: string, mark: ':' | '!' | '?', following?: string | number | null) {
  const language = Translate.language || 'fr'
  if (language === 'cs') return `${text}${wideMarks[mark]}${following ?? ''}`
  const blank = language === 'fr' ? '\u00a0' : ''
  return `${text}${blank}${mark}${following == null ? '' : ` ${following}`}`
}

/** "Poste(s)" for one or more, in the languages that form their plural with an "s". */
export const forOneOrMore = (text: string) =>
  ['fr', 'en', 'es', 'pt'].includes(Translate.language || 'fr') ? `${text}(s)` : text
