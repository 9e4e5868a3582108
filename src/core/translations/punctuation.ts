import { Translate } from './translate'

const wideMarks = { ':': '：', '!': '！', '?': '？' }

/**
 * Adds ":", "!" or "?" to a text as its language does, and then what follows. French puts a space before the mark that
 * never breaks the line; Chinese marks need no space after them. A question that somebody has typed keeps its own mark.
 * `punctuate(t('POST_VIEW'), ':', file.name)`
 */
export function punctuate(text: string, mark: ':' | '!' | '?', following?: string | number | null) {
  const language = Translate.language || 'fr'
  if (/[:!?：！？]\s*$/.test(text)) return following == null ? text : `${text} ${following}`
  if (language === 'cs') return `${text}${wideMarks[mark]}${following ?? ''}`
  const blank = language === 'fr' ? '\u00a0' : ''
  return `${text}${blank}${mark}${following == null ? '' : ` ${following}`}`
}

/** "Poste(s)" for one or more, in the languages that form their plural with an "s". */
export const forOneOrMore = (text: string) =>
  ['fr', 'en', 'es', 'pt'].includes(Translate.language || 'fr') ? `${text}(s)` : text
