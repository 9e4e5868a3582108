import { withoutAccents } from '@/core/accents'

/** The text for comparisons: without capitals, accents and surrounding spaces. */
export const normalize = (text?: string | null) => withoutAccents((text ?? '').toLowerCase()).trim()

/** Splits a name into the text before the match, the match as written in the name, and the rest. */
export function splitMatch(name: string, query: string): [before: string, match: string, after: string] {
  const wanted = normalize(query)
  const letters = [...name.normalize('NFC')]
  // Removing accents can make a letter longer or shorter, so each resulting character remembers its original position.
  const sources = letters.flatMap((letter, index) =>
    fold(letter)
      .split('')
      .map((folded) => ({ folded, index })),
  )
  const start = wanted
    ? sources
        .map(({ folded }) => folded)
        .join('')
        .indexOf(wanted)
    : -1
  if (start < 0) return [name, '', '']
  const first = sources[start].index
  const last = sources[start + wanted.length - 1].index
  const join = (from: number, to?: number) => letters.slice(from, to).join('')
  return [join(0, first), join(first, last + 1), join(last + 1)]
}

const fold = (letter: string) => normalize(letter) || (letter.trim() ? '' : letter)
