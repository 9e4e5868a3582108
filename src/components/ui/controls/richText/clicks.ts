import Quill, { type Range } from 'quill/core'
import type { Line } from './lines'

/**
 * What is written in place of whole lines is a line as well: the last break stays, so that the next line isn't glued to it.
 * At the end of a text there is no next line.
 */
function withoutLastBreak(editor: Quill, range: Range): Range {
  const { index, length } = range
  const end = index + length
  const isWhole = length > 0 && editor.getLine(index)[1] === 0 && editor.getText(end - 1, 1) === '\n'
  return isWhole && end < editor.getLength() - 1 ? { index, length: length - 1 } : range
}

/** Three clicks select a line with its break, also where a mention parts its words. */
function selectLine(editor: Quill, { index, length }: Range) {
  const [line, offset] = editor.getLine(index)
  if (!line || length + offset > line.length()) return null // they have been drawn on to others
  editor.setSelection(index - offset, line.length(), 'user')
  return editor.getSelection()
}

/** Nobody can write within a mention: a click leads beside it, two select it. */
function leaveMention(editor: Quill, mention: Element, { detail, clientX }: MouseEvent) {
  const { left, width } = mention.getBoundingClientRect()
  const index = editor.getIndex(Quill.find(mention) as Line)
  if (detail > 1) editor.setSelection(index, 1, 'user')
  else editor.setSelection(clientX > left + width / 2 ? index + 1 : index, 'user')
}

/**
 * Whoever has selected a line by clicks and presses a letter then, or empties the line for others, goes on in it; whoever
 * has selected lines in another way and deletes them wants them gone, as does whoever cuts them.
 */
export function selectByClicks(editor: Quill) {
  let clicked: Range | null = null
  editor.root.addEventListener('click', (event) => {
    const range = editor.getSelection()
    const mention = (event.target as Element).closest('.mention')
    clicked = range && event.detail > 2 ? selectLine(editor, range) : null
    if (range && !range.length && event.detail < 3 && mention) leaveMention(editor, mention, event)
  })
  const isClicked = ({ index, length }: Range) => index === clicked?.index && length === clicked.length
  editor.root.addEventListener(
    'keydown',
    ({ key, ctrlKey, metaKey, altKey }) => {
      const range = editor.getSelection()
      const isLetter = /^(?:.|Dead|Process|Unidentified)$/u.test(key) && (altKey || !(ctrlKey || metaKey))
      const isEmptying = /^(?:Backspace|Delete)$/.test(key)
      if (!range || !(isLetter || (isEmptying && isClicked(range)))) return
      const kept = withoutLastBreak(editor, range)
      if (kept !== range) editor.setSelection(kept, 'silent')
    },
    true,
  )
}
