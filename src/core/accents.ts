/** Leaves the letters themselves: searches don't care for accents. */
export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
