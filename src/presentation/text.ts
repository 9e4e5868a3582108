import { withoutHeaps } from '@/core/accents'
import { decodeEntities } from '@/core/html'
import { getFirstPages, getTexts, isBlock, parse } from './html/markup'

/** For sentences and labels, which may hold names. */
export const raiseFirst = (text?: string | null) => (text ? text.charAt(0).toUpperCase() + text.slice(1) : '')

/** Of all letters, only the first one stays large. */
export const capitalize = (text?: string | null) => raiseFirst(text?.toLowerCase())

/** The first character, also when it is made of two code units, as emoji are. */
export const getFirstLetter = (text?: string | null) => (text ? String.fromCodePoint(text.codePointAt(0)!) : '')

/** Enough of an HTML text to tell it from others. */
export function getFirstWords(html?: string | null) {
  const text = html?.replace(/(?:<[a-z/!?][^>]*>?|\s)+/gi, ' ').trim() ?? ''
  const words = decodeEntities(text.slice(0, 300)).trim().split(/\s+/)
  const isCut = words.length > 8 || text.length > 300
  return words.slice(0, 8).join(' ') + (isCut ? '…' : '')
}

/**
 * HTML as plain text: without tags, with references decoded and one line for each paragraph. Of an extremely long text
 * only the first pages.
 */
export function striptags(html?: string | null) {
  if (!html || !/[<&]/.test(html)) return html ?? ''
  const { content } = parse(getFirstPages(html))
  content.querySelectorAll('script, style').forEach((element) => element.remove())
  content.querySelectorAll('br').forEach((lineBreak) => lineBreak.replaceWith('\n'))
  content.querySelectorAll('*').forEach((element) => isBlock(element) && element.append('\n'))
  const text = getTexts(content).map(({ data }) => data)
  const lines = withoutHeaps(text.join('')).split('\n')
  return lines
    .map((line) => line.trim())
    .filter(Boolean)
    .join('\n')
}
