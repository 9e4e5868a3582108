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

/**
 * Three clicks select a line with its break. Whoever presses a letter then, or empties the line for others, goes on in it;
 * whoever has selected lines in another way and deletes them wants them gone, as does whoever cuts them.
 */
export function keepLineForWords(editor: Quill) {
  let clicked: Range | null = null
  editor.root.addEventListener('click', ({ detail }) => (clicked = detail > 2 ? editor.getSelection() : null))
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
