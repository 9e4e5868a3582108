import { figureFormat } from './figures'

/** A sign, figures and one unit: "−20", "1 500 €", "30 points". */
const parts = /^([+\-−–]?)\s*([\d.,](?:[\d\s.,'’]*\d)?)\s*([\p{L}\p{Sc}%‰°][^\d\s]*)?$/u
/** "1 234 567,8": the sign between thousands is the same each time. */
const inThousands = /^[1-9]\d{0,2}([\s.,'’])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d+)?$/
const inOnePiece = /^\d*(?:[.,]\d+)?$/
/** "2 k€" and "3 millions" are other numbers than 2 and 3. */
const multiplier = /^(?:[kKM](?!\p{L})|[Mm](?:il|io|rd|d)|thousand|[Tt]ausend|duizend|хил|мил|млн|[十百千万亿])/u

/** What the reader's language writes between thousands: 12,345 in English. By hand, Portugal writes 12.345. */
const getThousandsSign = () => (document.documentElement.lang === 'pt-PT' ? '.' : figureFormat(12345)[2])

/**
 * The number that somebody has typed; null when anything else stands there, such as "10 ou 20", as half of it would be
 * another number. "1,500" is what it is in the reader's language.
 */
export function readNumber(typed: string, getSign = getThousandsSign) {
  const [, sign, figures = '', unit = ''] = parts.exec(typed.trim()) ?? []
  if (!/\d/.test(figures) || multiplier.test(unit)) return null
  const between = inThousands.exec(figures)?.[1]
  const isDecimal = /^\d+[.,]\d+$/.test(figures) && between !== getSign()
  if (!inOnePiece.test(figures) && !between) return null
  const whole = between && !isDecimal ? figures.replaceAll(between, '') : figures
  const number = Number(whole.replace(',', '.')) * (/[-−–]/.test(sign) ? -1 : 1)
  return Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number || 0 : null
}

/** What is wrong with a number that was read, as a key. */
export const findNumberFault = (number: number | null, hasDecimals = false) =>
  number === null ? 'UI_WRITE_NUMBER' : hasDecimals || Number.isInteger(number) ? '' : 'UI_WHOLE_NUMBER'
