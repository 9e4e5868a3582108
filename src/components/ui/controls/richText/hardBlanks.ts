import { Delta } from 'quill/core'
import { matchText } from 'quill/modules/clipboard'

/** The library reads hard blanks as plain ones. French has them before ":" and "!". */
export const keepHardBlanks: typeof matchText = (node, delta, scroll) => {
  const { data } = node as Node as Text
  const read = matchText(node, new Delta(), scroll).ops[0]?.insert
  if (typeof read !== 'string' || !data.includes('\u00a0')) return delta
  const text = data.replace(/[^\S\u00a0]+/g, ' ')
  const start = text.replaceAll('\u00a0', ' ').indexOf(read)
  return new Delta().insert(text.slice(start, start + read.length)).concat(delta.slice(read.length))
}
