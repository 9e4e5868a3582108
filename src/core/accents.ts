/**
 * What is drawn on the letter before it: also joiners, skin tones, the tags of flags, and two vowels, of Thai and Lao, that
 * count as letters.
 */
const mark = '[\\p{M}\\p{Emoji_Modifier}\\u0e33\\u0eb3\\u200d\\u{e0020}-\\u{e007f}]'
/** A pattern takes in only so much at once: of millions, it finds one part after the other. */
const heaps = RegExp(`(?<=${mark}{9})${mark}{1,999}`, 'gu')

/** Nearly no text has any, which this tells five times as fast. */
const mayHaveHeaps = /[\u0300-\uffff]{10}/

/** No language puts so many marks on one letter. Sorting or drawing 100,000 of them holds up a page for minutes. */
export const withoutHeaps = (text: string) => (mayHaveHeaps.test(text) ? text.replace(heaps, '') : text)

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
