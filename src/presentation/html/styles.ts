import { isAllowedImage } from './addresses'

/** Properties that change how texts and boxes look. `.stored-html` keeps all of that within its own box. */
const allowedProperties = new Set(
  `
  aspect-ratio background background-color background-image background-position background-repeat background-size border
  border-bottom border-bottom-color border-bottom-style border-bottom-width border-collapse border-color border-left
  border-left-color border-left-style border-left-width border-radius border-right border-right-color border-right-style
  border-right-width border-spacing border-style border-top border-top-color border-top-style border-top-width
  border-width box-sizing clear color display direction float font font-family font-size font-style font-variant
  font-weight height letter-spacing line-height list-style list-style-position list-style-type margin margin-bottom
  margin-left margin-right margin-top max-height max-width min-height min-width opacity overflow-wrap padding
  padding-bottom padding-left padding-right padding-top table-layout text-align text-decoration text-decoration-color
  text-decoration-line text-decoration-style text-indent text-transform vertical-align white-space width word-break
  word-spacing word-wrap`
    .trim()
    .split(/\s+/),
)

const endsWithFunction = /(?:^|[^\w-])(?:rgba?|hsla?|linear-gradient|max|min|radial-gradient|url)?$/i

const withoutQuotes = (text: string) => text.replace(/^(["'])([^]*)\1$/, '$2')

/** Browsers measure each such box anew for every one around it: a dozen within each other take minutes. */
const isStretched = /flex|grid/i
const stretched = '.cols, [style*="flex" i], [style*="grid" i]'
const isDeep = ({ parentElement }: Element, levels = 3): boolean => {
  const around = parentElement?.closest(stretched)
  return Boolean(around && (levels === 1 || isDeep(around, levels - 1)))
}

function isHarmless(property: string, value: string, element: Element) {
  if (!allowedProperties.has(property)) return false
  if (property === 'display' && (/^-/.test(value) || (isStretched.test(value) && isDeep(element)))) return false
  // Escapes and comments could hide a harmful value.
  if (/[\\{}<>@]|\/\*/.test(value)) return false
  const functions = value.split('(').slice(0, -1)
  // Each is looked through to its end, and no honest style has so many.
  if (functions.length > 100 || !functions.every((before) => endsWithFunction.test(before))) return false
  const addresses = [...value.matchAll(/url\(([^()]*)\)/gi)].map(([, address]) => withoutQuotes(address.trim()))
  const mentions = value.match(/url/gi)?.length ?? 0
  return (
    mentions < 10 &&
    addresses.length === mentions &&
    addresses.every((address) => !/["']/.test(address) && isAllowedImage(address))
  )
}

const pixels: Record<string, number> = {
  px: 1,
  pt: 4 / 3,
  pc: 16,
  em: 16,
  rem: 16,
  ch: 8,
  cm: 38,
  mm: 3.8,
  in: 96,
  vw: 4,
}
const isIndent = /^(?:margin|padding)(?:-left|-right)?$|^text-indent$/
const isWidth = /^(?:max-|min-)?width$/
const isCell = /^(?:T[DH]|COL|COLGROUP)$/

/** As somebody has written it: only the page needs those limits. */
export const withoutLimits = (style: string) =>
  style.replace(/(?:min|max)\((-?[\w.%]+), -?(?:40%|100%|80vw|100vh)\)/g, '$1')

/** No length in a text takes more than a share of the room that it has. */
const limit = (value: string, share: string) =>
  withoutLimits(value).replace(
    /(?<![\w(.-])(-?)(\d{1,9}(?:\.\d{1,9})?)([a-z]{2,3})\b/gi,
    (length, minus, count, unit: string) => {
      if (!(Number(count) * pixels[unit.toLowerCase()] >= 100)) return length
      return minus ? `max(${length}, -${share})` : `min(${length}, ${share})`
    },
  )

/** Newsletters are as wide as their paper, also in a cell that would grow with what it holds. */
export const fitWidth = (value: string) => limit(value, '100%')

/** Sizes within sizes multiply, but no letter is higher than the window. */
function fitLetters(value: string) {
  const size = value.toLowerCase() === 'larger' ? '1.2em' : withoutLimits(value)
  const [, count, unit = ''] = /^([\d.]+)(%|[a-z]+)$/i.exec(size) ?? []
  const most = { '%': 100, em: 1, px: 100, pt: 75, rem: 6 }[unit.toLowerCase()] ?? 0
  const isSmall = parseFloat(count) <= most
  return isSmall || /^[a-z-]+$/i.test(size) ? value : `min(${size}, 100vh)`
}

/** Lines that may not break end where the page does, but for those of a table, which scrolls. */
const breakLines = (value: string) => value.replace(/nowrap/i, 'normal').replace(/^pre$/i, 'pre-wrap')

function fit(property: string, value: string, { nodeName }: Element) {
  if (property === 'font-size') return fitLetters(value)
  if (property === 'font')
    return value.replace(/m(?:in|ax)\(.*\)|\blarger\b|(?<![\w.-])[\d.]+(?:%|[a-z]+)/i, fitLetters)
  // Letters that were written on a sheet of paper put a date or a signature in its right half: phones have less room.
  if (isIndent.test(property)) return limit(value, '40%')
  // In a table, a share of its width would be none: a cell may be as wide as a phone.
  if (isWidth.test(property)) return isCell.test(nodeName) ? limit(value, '80vw') : fitWidth(value)
  return property === 'white-space' && !/^T[DH]$/.test(nodeName) ? breakLines(value) : value
}

/** A word processor's list entry hangs out to the left of an indent that its style sheet gave it. */
function giveRoom(style: string) {
  const [, length] = /(?:^|;)\s*text-indent:\s*-(\d[\d.]*[a-z]+)/i.exec(style) ?? []
  return length && !/(?:margin|padding)(?:-left)?\s*:/i.test(style) ? `${style}; margin-left: ${length}` : style
}

/**
 * Keeps the harmless declarations of a style attribute. They are split at every ";", even inside quotes: a declaration
 * may then be cut in two, but two are never checked as one.
 */
export const keepHarmlessStyles = (style: string, element: Element) =>
  giveRoom(style)
    .split(';')
    .map((declaration) => {
      const colon = declaration.indexOf(':')
      return [declaration.slice(0, colon).trim().toLowerCase(), declaration.slice(colon + 1).trim(), declaration.trim()]
    })
    .filter(([property, value]) => isHarmless(property, value, element))
    .map(([property, value, declaration]) => {
      // Against what the client itself says of a text, nothing in it is important.
      const fitting = fit(property, value.replace(/!\s*important$/i, '').trim(), element)
      return fitting === value ? `${declaration};` : `${property}: ${fitting};`
    })
    .join(' ')
