import { Translate } from './translate'

/**
 * Closes a text with ":", "!" or "?" as its language does, and writes what follows: French puts a blank before the mark,
 * which never begins a line. `punctuate(t('POST_VIEW'), ':', file.name)`
 */
export function punctuate(text: string, mark: ':' | '!' | '?', following?: string | number | null) {
  const blank = (Translate.language || 'fr') === 'fr' ? '\u00a0' : ''
  return `${text}${blank}${mark}${following == null ? '' : ` ${following}`}`
}
