// Some servers write marks as "\u0301".
const heaps = /((?:\p{M}|\\u03[0-6][\da-f]){9})(?:\p{M}|\\u03[0-6][\da-f])+/gu

/** No language puts so many marks on one letter. Sorting or drawing 100,000 of them holds up a page for minutes. */
export const withoutHeaps = (text: string) => text.replace(heaps, '$1')

/** Leaves the letters themselves: searches don't care for accents. */
export const withoutAccents = (text: string) =>
  withoutHeaps(text)
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
