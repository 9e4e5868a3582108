import { Delta, type Op } from 'quill/core'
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

const endsInBlank = /(?:[^\s<>]|<\/(?:a|em|s|span|strong|u)>) (?:<\/[a-z][^<>]*>)+$/i

/** The library drops the blank that ends a text, after which its writer may go on with the next word. */
export function keepLastBlank(source: string, lines: Delta[]) {
  const last = lines.at(-1)
  if (!last || !endsInBlank.test(source)) return lines
  const words = last.slice(0, last.length() - 1)
  const { insert = ' ' } = words.ops.at(-1) ?? {}
  if (typeof insert === 'string' && /\s$/.test(insert)) return lines
  return [...lines.slice(0, -1), words.insert(' ').concat(last.slice(last.length() - 1))]
}

/** The library copies all blanks as hard ones, so that no line of a mail would end. Of several in a row, a page shows one. */
export const writeBlanks = (html: string) => html.replace(/&nbsp;(?=&nbsp;)/g, '\u00a0').replaceAll('&nbsp;', ' ')

/** Of pasted hard blanks, those stay that keep a sign or a figure in its line. Browsers copy others as well. */
export function loosenBlanks(ops: Op[]) {
  const loose = /(?<![«\d])\u00a0(?![:;!?»%€])/g
  for (const op of ops) if (typeof op.insert === 'string') op.insert = op.insert.replace(loose, ' ')
}
