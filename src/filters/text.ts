import { getTexts, isBlock, parse } from './html/markup'

export const capitalize = (text?: string | null) =>
  text ? text.charAt(0).toUpperCase() + text.slice(1).toLowerCase() : ''

/** A whole character, also when it takes two places. */
export const getFirstLetter = (text?: string | null) => (text ? String.fromCodePoint(text.codePointAt(0)!) : '')

/** Breaks a title of several words after the first one. */
export const addBreakLine = (text?: string | null) => text?.replace(' ', '<br>') ?? ''

export const addUnit = (value: string | number, unit: string, isSpaced = false) =>
  `${value}${isSpaced ? ' ' : ''}${unit}`

let digits: Intl.NumberFormat | undefined
/** Small numbers read the same everywhere, and the browser needs 20 ms for the first formatter of a page. */
export const numberFormat = (value: number) =>
  Number.isInteger(value) && value >= 0 && value < 1000
    ? String(value)
    : (digits ??= new Intl.NumberFormat()).format(value)

/** Character references such as "&eacute;" as the characters they stand for; tags stay as they are written. */
export function decodeEntities(text?: string | null) {
  if (!text?.includes('&')) return text ?? ''
  const area = document.createElement('textarea')
  area.innerHTML = text.replaceAll('<', '&lt;')
  return area.value
}

/** HTML as plain text: tags gone, references decoded, one line for each paragraph. */
export function striptags(html?: string | null) {
  if (!html || !/[<&]/.test(html)) return html ?? ''
  const { content } = parse(html)
  content.querySelectorAll('script, style').forEach((element) => element.remove())
  content.querySelectorAll('br').forEach((lineBreak) => lineBreak.replaceWith('\n'))
  content.querySelectorAll('*').forEach((element) => isBlock(element) && element.append('\n'))
  const text = getTexts(content).map(({ data }) => data)
  return text
    .join('')
    .replace(/\s*\n\s*/g, '\n')
    .trim()
}

/** Without elements that hold nothing, such as the empty paragraphs that an editor leaves. */
export const cleanContent = (html?: string | null) => html?.replace(/(<[a-z][^>]*>)+(<\/[a-z][^>]*>)+/gi, '') ?? ''
