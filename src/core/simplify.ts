import { withoutAccents } from './accents'

/** Letters that people also write as others, as "coeur" for "cœur". */
export const spelledOut: Record<string, string> = {
  œ: 'oe',
  Œ: 'OE',
  æ: 'ae',
  Æ: 'AE',
  ß: 'ss',
  ø: 'o',
  Ø: 'O',
  ł: 'l',
  Ł: 'L',
}

/** The signs that phones, word processors and keyboards write for one apostrophe. */
export const apostrophes = "['‘’ʼ´′]"

const onlyPlain = /^[ -~]*$/
const variants = new RegExp(`[œæßøł]|(${apostrophes})|([‐-―−])|[\\u00ad\\u200b\\u2060]`, 'g')

/**
 * What remains of a text for comparing, in the browser as on the server: no accents, no capitals, one kind of apostrophe,
 * dash and blank, and no sign that can't be seen.
 */
export function simplify(given?: string | null) {
  const text = (given ?? '').toLowerCase()
  // Most are plain, and a search on the server compares thousands.
  const plain = onlyPlain.test(text)
    ? text
    : withoutAccents(text).replace(variants, (sign, apostrophe, dash) =>
        apostrophe ? "'" : dash ? '-' : (spelledOut[sign] ?? ''),
      )
  return plain.replace(/\s+/g, ' ').trim()
}

/** Whether a text has all words that somebody looks for, in any order: "pierre jean" finds "Jean-Pierre". */
export function lookFor(typed?: string | null) {
  const words = simplify(typed).split(/[\s-]+/)
  return (text?: string | null) => {
    const known = simplify(text)
    return words.every((word) => known.includes(word))
  }
}
