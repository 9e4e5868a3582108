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

/** What remains of a text for comparing: no accents, no capitals, and one blank between words. */
export const simplify = (text: string) =>
  withoutAccents(text)
    .toLowerCase()
    .replace(/[œæßøł]/g, (letter) => spelledOut[letter])
    .replace(/\s+/g, ' ')
    .trim()
