// Some servers write marks as "\u0301". Two vowels, of Thai and Lao, are drawn as marks although they count as letters.
const heaps =
  /((?:[\p{M}\u0e33\u0eb3]|\\u0(?:3[0-6][\da-f]|e[3b]3)){9})(?:[\p{M}\u0e33\u0eb3]|\\u0(?:3[0-6][\da-f]|e[3b]3)){1,99999}/gu

/** Nearly no text has any, which this tells five times as fast. */
const mayHaveHeaps = /[\u0300-\uffff]{10}|\\u0(?:3[0-6]|e[3b]3)/i

/** No language puts so many marks on one letter. Sorting or drawing 100,000 of them holds up a page for minutes. */
export const withoutHeaps = (text: string) =>
  // A pattern takes in only so much at once: of millions, the first time leaves some.
  mayHaveHeaps.test(text) ? text.replace(heaps, '$1').replace(heaps, '$1') : text

/**
 * Without the signs that turn the words behind them round: with one, a program calls itself "Planning-exe.docx", and the
 * rest of a line follows it. Arabic and Hebrew letters have a direction of their own.
 */
export const withoutTurns = (name: string) => name.replace(/[\u202a-\u202e\u2066-\u2069]/g, '')

/** Leaves the letters themselves: searches don't care for accents. */
export const withoutAccents = (text: string) =>
  withoutHeaps(text)
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
