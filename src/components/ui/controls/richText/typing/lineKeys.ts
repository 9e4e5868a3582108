import { AttributeMap, Delta } from 'quill/core'
import type Quill from 'quill/core'
import type { Range } from 'quill/core'
import { getFormats, type Line } from '@/components/ui/controls/richText/lines'
import { withoutLastBreak } from './clicks'
import { deleteRange } from './deleteRange'

/** Keys that join and part lines: the one on which somebody stands remains what it is, such as a heading. */
export const getLineKeys = (getEditor: () => Quill) => ({
  'next line': {
    key: 'Delete',
    collapsed: true,
    empty: false,
    suffix: /^$/,
    handler({ index }: Range, { line, offset }: { line: Line; offset: number }) {
      const editor = getEditor()
      const [behind] = editor.getLine(index + 1)
      if (offset < line.length() - 1 || !behind) return true
      const change = new Delta()
        .retain(index)
        .delete(1)
        .retain(behind.length() - 1)
      const difference = AttributeMap.diff(getFormats(behind), getFormats(line))
      editor.updateContents(difference ? change.retain(1, difference) : change, 'user')
      return false
    },
  },
  'new line': {
    key: 'Enter',
    shiftKey: null,
    collapsed: false,
    handler(range: Range) {
      const editor = getEditor()
      const kept = withoutLastBreak(editor, range)
      // In place of whole lines comes an empty one.
      if (kept !== range) return deleteRange(editor, kept)
      const { index, length } = range
      const formats = getFormats(editor.getLine(index)[0]!)
      editor.updateContents(new Delta().retain(index).delete(length).insert('\n', formats), 'user')
      editor.setSelection(index + 1, 'silent')
    },
  },
})

/** Phones may delete without telling a key. At the beginning of a line, it does what the key does there. */
export function keepKeyAtStart(editor: Quill) {
  editor.root.addEventListener('beforeinput', (event) => {
    if (event.inputType !== 'deleteContentBackward' || editor.composition.isComposing) return
    const range = editor.getSelection()
    if (!range || range.length || editor.getLine(range.index)[1]) return
    const press = new KeyboardEvent('keydown', { key: 'Backspace', bubbles: true, cancelable: true })
    if (editor.root.dispatchEvent(press)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  })
}
