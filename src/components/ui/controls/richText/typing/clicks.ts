import type Quill from 'quill/core'
import type { Range } from 'quill/core'

/**
 * What is written in place of whole lines is a line as well: the last break stays, so that the next line isn't glued to it.
 * At the end of a text there is no next line.
 */
export function withoutLastBreak(editor: Quill, range: Range): Range {
  const { index, length } = range
  const end = index + length
  const isWhole = length > 0 && editor.getLine(index)[1] === 0 && editor.getText(end - 1, 1) === '\n'
  return isWhole && end < editor.getLength() - 1 ? { index, length: length - 1 } : range
}

/** The line that each text's last three clicks have selected. */
const clicked = new WeakMap<Quill, Range | null>()

export function isClickedLine(editor: Quill, { index, length }: Range) {
  const line = clicked.get(editor)
  return index === line?.index && length === line.length
}

/** Three clicks select a line with its break, also where a mention parts its words. */
function selectLine(editor: Quill, { index, length }: Range) {
  const [line, offset] = editor.getLine(index)
  if (!line || length + offset > line.length()) return null // they have been drawn on to others
  editor.setSelection(index - offset, line.length(), 'user')
  return editor.getSelection()
}

/**
 * Whoever has selected a line by clicks and presses a letter then, or empties the line for others, goes on in it; whoever
 * has selected lines in another way and deletes them wants them gone, as does whoever cuts them.
 */
export function keepSelectedLine(editor: Quill) {
  editor.root.addEventListener('click', ({ detail }) => {
    const range = detail > 2 && editor.getSelection()
    clicked.set(editor, range ? selectLine(editor, range) : null)
  })
  editor.root.addEventListener(
    'keydown',
    ({ key, ctrlKey, metaKey, altKey }) => {
      const range = editor.getSelection()
      const isLetter = /^(?:.|Dead|Process|Unidentified)$/u.test(key) && (altKey || !(ctrlKey || metaKey))
      const isEmptying = /^(?:Backspace|Delete)$/.test(key)
      if (!range || !(isLetter || (isEmptying && isClickedLine(editor, range)))) return
      const kept = withoutLastBreak(editor, range)
      if (kept !== range) editor.setSelection(kept, 'silent')
    },
    true,
  )
}
