import { simplify } from '@/core/simplify'

/** Splits a name into the text before the match, the match as written in the name, and the rest. */
export function splitMatch(name: string, query: string): [before: string, match: string, after: string] {
  const wanted = simplify(query)
  const letters = name.match(/\P{M}\p{M}*|\p{M}+/gu) ?? []
  // A letter may become two, or none, so each remembers where it begins in the simplified name.
  let text = ''
  const indexes = letters.map((letter) => {
    const index = text.length
    const isBlank = !letter.trim()
    text += isBlank && !text.endsWith(' ') ? ' ' : simplify(letter)
    return index
  })
  const start = wanted ? text.indexOf(wanted) : -1
  if (start < 0) return [name, '', '']
  const first = indexes.findLastIndex((index) => index <= start)
  const end = 1 + indexes.findLastIndex((index) => index < start + wanted.length)
  const join = (from: number, to?: number) => letters.slice(from, to).join('')
  return [join(0, first), join(first, end), join(end)]
}
