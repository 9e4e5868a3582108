import { withoutHeaps } from './accents'

/**
 * HTML without its tags, or with something else in their place. "Ana <ana@example.org>" stays, and so does what begins
 * like a tag and never ends: a pattern that looks for the end of each "<" anew takes minutes over 100,000 of them.
 */
export const withoutTags = (html: string, instead = '') =>
  html.replace(/<(?:\/?[a-z][\w:-]*(?=[\s/>])|[!?])[^>]*(>?)/gi, (tag, end) => (end ? instead : tag))

/** In the address "?id=4&section=2", as somebody types it, browsers would read the sign "§". */
export const keepParameters = (html: string) => html.replace(/&(?=[a-z][\w.%[\]-]*=)/gi, '&amp;')

/** Replaces character references such as "&eacute;" with their characters; tags stay as they are written. */
export function decodeEntities(text?: string | null) {
  if (!text?.includes('&')) return text ?? ''
  const area = document.createElement('textarea')
  area.innerHTML = keepParameters(text).replaceAll('<', '&lt;')
  return withoutHeaps(area.value)
}

/** All words of a text, one after the other. */
export const toLine = (html: string) =>
  decodeEntities(withoutTags(html.replace(/<(?:\/(?:p|li|div|h[1-6]|td|th)|br)\b/gi, ' $&')))
    .replace(/\s+/g, ' ')
    .trim()

/** Whether there is neither text nor a picture or film: an emptied editor leaves its paragraphs behind. */
export const isEmptyHtml = (html?: string | null) =>
  !html || (!/<(?:img|iframe|video|audio)\b/i.test(html) && !withoutTags(html).replaceAll('&nbsp;', '').trim())
