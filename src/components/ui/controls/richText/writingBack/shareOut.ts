import { Delta } from 'quill/core'

/** Several blanks look like one, a hard one like any other, and nobody sees those at the end of a line. */
function toSeen({ ops }: Delta) {
  let seen = new Delta()
  let isEnd = true
  for (const { insert, attributes } of [...ops].reverse()) {
    let text = insert
    if (typeof text === 'string') {
      const lines = text.replace(/[ \u00a0]+/g, ' ').split('\n')
      const last = lines.pop()!
      text = [...lines.map((line) => line.trimEnd()), isEnd ? last.trimEnd() : last].join('\n')
    }
    if (!text) continue
    isEnd = typeof text === 'string' && text.startsWith('\n')
    seen = new Delta().insert(text, attributes).concat(seen)
  }
  return seen
}

export const isSeenAs = (lines: Delta, others: Delta) => !toSeen(lines).diff(toSeen(others)).length()

/**
 * For each of the texts that one has become: the change that leaves it alone of that one, and how many of its letters have
 * stayed.
 */
export function shareOut(before: Delta, texts: Delta[]) {
  const whole = texts.reduce((all, text, index) => (index ? all.insert('\n') : all).concat(text), new Delta())
  const changes = before.diff(whole)
  let start = 0
  return texts.map((text) => {
    const length = text.length()
    const rest = whole.length() - start - length
    const change = changes.compose(new Delta().delete(start).retain(length).delete(rest))
    start += length + 1
    const added = change.ops.reduce((sum, { insert }) => sum + (insert ? new Delta([{ insert }]).length() : 0), 0)
    return { change, kept: length - added }
  })
}
