const isTall =
  /^((min-)?height|(margin|padding)(-top|-bottom)?|border(-top|-bottom)?(-width)?|border-spacing|line-height|font(-size)?)$/
const pixels = { px: 1, pt: 1.4, '%': 4, cm: 38, mm: 4, in: 96 }

/** About how many pixels a length takes. A number alone counts lines, or nothing. */
function measure(length: string, line: number) {
  const [, size = /[a-z]$/i.test(length) ? 16 : line] =
    Object.entries(pixels).find(([unit]) => length.toLowerCase().endsWith(unit)) ?? []
  return (parseFloat(length) || 0) * size
}

/** About how many pixels a declaration makes a line or box higher. */
function getHeight(property: string, value: string) {
  if (!isTall.test(property) || value === '100%') return 0
  const [lengths, lineHeight = ''] = value.split('/')
  const line = property === 'line-height' ? 16 : 0
  return Math.max(measure(lineHeight, 16), ...lengths.split(/[\s,()]/).map((length) => measure(length, line)))
}

/** What the text that is being cleaned may still take. */
const room = { height: 0, cells: 0, players: 0 }
export const beginText = () => void Object.assign(room, { height: 30_000, cells: 100_000, players: 10 })

/** What is hardly higher than a line doesn't count: tables from elsewhere tell the height of each row. */
const takeHeight = (height: number) => height < 60 || (height < 3000 && (room.height -= height) > 0)

/** Sizes within sizes multiply. */
const isGrown = (element: Element, levels = 4): boolean => {
  const around = element.parentElement?.closest('[style*="font"]')
  return Boolean(around && (levels === 1 || isGrown(around, levels - 1)))
}
const grows = (property: string, value: string) => property.startsWith('font') && /(em|%|larger)\b/i.test(`${value} `)

const isKept: Record<string, (value: string, element: Element) => boolean> = {
  size: (value) => takeHeight(parseFloat(value) || 0),
  border: (value) => !(parseFloat(value) > 50),
  cellpadding: (value) => !(parseFloat(value) > 50),
  cellspacing: (value) => !(parseFloat(value) > 50),
  // A picture's height only tells its proportions.
  height: (value, element) =>
    element.nodeName === 'IMG'
      ? parseFloat(value) < 50 * (parseFloat(element.getAttribute('width') ?? '') || 100)
      : takeHeight(parseFloat(value) || 0),
  // Browsers look at each row for all that reaches into it.
  rowspan(_, element) {
    const { colSpan, rowSpan } = element as HTMLTableCellElement
    return (room.cells -= colSpan * Math.min(rowSpan || 1000, 1000)) > 0
  },
}

/** Takes from an element what would make the text endless, or keep the browser busy. */
export function bound(element: Element) {
  for (const [name, test] of Object.entries(isKept)) {
    const value = element.getAttribute(name)
    if (value !== null && !test(value, element)) element.removeAttribute(name)
  }
  const declarations = element.getAttribute('style')?.split(/(?<=;) ?/) ?? []
  const kept = declarations.filter((declaration) => {
    const colon = declaration.indexOf(':')
    const [property, value] = [declaration.slice(0, colon).toLowerCase(), declaration.slice(colon + 1, -1).trim()]
    return takeHeight(getHeight(property.trim(), value)) && !(grows(property, value) && isGrown(element))
  })
  if (!kept.length) element.removeAttribute('style')
  else if (kept.length < declarations.length) element.setAttribute('style', kept.join(' '))
  // Each film asks for its file at once.
  if (/^(AUDIO|VIDEO)$/.test(element.nodeName) && room.players-- <= 0) element.setAttribute('preload', 'none')
}
