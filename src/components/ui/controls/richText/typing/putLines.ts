import { AttributeMap, Delta, Parchment } from 'quill/core'
import type Quill from 'quill/core'
import type { Range } from 'quill/core'
import { findHome, getFormats, isClosed, toLines } from '@/components/ui/controls/richText/lines'
import { isOrigin, withoutOrigins } from '@/components/ui/controls/richText/origins'

const isPlain = (formats: AttributeMap) => !Object.keys(withoutOrigins(formats)).length
export const hasBreak = ({ ops }: Delta) => `${ops.at(-1)?.insert as string}`.endsWith('\n')

/**
 * Puts what is pasted in place of a range, and the cursor behind it. Words go on in the line that is there. Lines keep what
 * they are, such as a heading or an entry of a list, and so do those around them; without formats of their own (`isText`),
 * they take those of the line in which they are put.
 */
export function putLines(editor: Quill, { index, length }: Range, pasted: Delta, isText: boolean) {
  const end = index + length
  const [[first, offset], [last, lastOffset]] = [editor.getLine(index), editor.getLine(end)]
  if (!first || !last) return
  const own = getFormats(first)
  const rest = last.length() - 1 - lastOffset
  // In place of whole lines come such: the next one isn't glued to them.
  const isWhole = length > 0 && !offset && !lastOffset && end < editor.getLength() - 1
  const isInOne = first === last || (isWhole && length === first.length())

  const isOfLine = (format: string) => editor.scroll.query(format, Parchment.Scope.BLOCK) !== null
  const isWords = pasted.ops.every((op) => !/\n/.test(`${op.insert as string}`) && !isClosed(new Delta([op])))
  const lines = isWords ? [pasted.concat(new Delta().insert('\n'))] : toLines(pasted, isOfLine)
  const isOne = lines.length === 1 && !isClosed(lines[0])
  const given = lines.map((line) => (isText ? {} : (line.ops.at(-1)!.attributes ?? {})))
  const isLike = isWords || (isOne && offset > 0 && rest > 0) || (isInOne && given.every(isPlain) && !('header' in own))
  // Nobody can write in a table: it ends no line either.
  const isBeforePiece = isClosed(last.delta())
  const needsBreak = isWhole || isBeforePiece || (rest > 0 && !isWords && !(isOne && offset) && hasBreak(pasted))

  /** What comes as a line of its own stays what it was, beside the one that is there. */
  const getHome = findHome(editor, index)
  function move({ origin }: { origin?: string }): AttributeMap {
    const home = getHome(origin)
    return { ...(origin ? { origin } : {}), ...(home ? { home } : {}) }
  }
  const stay = Object.fromEntries(Object.entries(own).filter(([name]) => isOrigin(name)))

  let put = new Delta()
  let kept: AttributeMap = {}
  for (const [turn, line] of lines.entries()) {
    const isFirst = turn === 0 && offset > 0
    if (isFirst && !isLike && !isPlain(given[turn])) put.insert('\n', own)
    const isJoined = isFirst && (isLike || isPlain(given[turn]))
    const goesOn = isWords || (turn === lines.length - 1 && rest > 0 && !needsBreak)
    const look = isLike || isJoined ? own : given[turn]
    kept = { ...withoutOrigins(look), ...(isJoined || goesOn ? stay : move(given[turn])) }
    if (isClosed(line)) put.insert(line.ops[0].insert!, { ...line.ops[0].attributes, ...move(given[turn]) })
    else {
      put = put.concat(line.slice(0, line.length() - 1))
      if (turn < lines.length - 1 || needsBreak) put.insert('\n', kept)
    }
  }
  const change = new Delta().retain(index).delete(length).concat(put)
  // The line that was there ends the last one that is put.
  const difference = needsBreak || (rest && !isLike) ? undefined : AttributeMap.diff(getFormats(last), kept)
  if (difference) change.retain(rest).retain(1, difference)
  editor.updateContents(change, 'user')
  editor.setSelection(index + put.length() - (needsBreak ? 1 : 0), 0, 'silent')
  editor.scrollSelectionIntoView()
}
