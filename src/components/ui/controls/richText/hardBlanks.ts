import { Delta } from 'quill/core'
import { matchText } from 'quill/modules/clipboard'

/** The library reads hard blanks as plain ones. French has them before ":" and "!". */
export const keepHardBlanks: typeof matchText = (node, delta, scroll) => {
  const { data } = node as Node as Text
  const read = matchText(node, new Delta(), scroll).ops[0]?.insert
  if (typeof read !== 'string' || !data.includes('\u00a0')) return delta
  // Where the page counts each blank, so does the library.
  for (const text of [data.replace(/[^\S\u00a0]+/g, ' '), data]) {
    const start = text.replaceAll('\u00a0', ' ').indexOf(read.replaceAll('\u00a0', ' '))
    if (start >= 0) return new Delta().insert(text.slice(start, start + read.length)).concat(delta.slice(read.length))
  }
  return delta
}
