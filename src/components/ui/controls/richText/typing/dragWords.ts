/*
 * Moves selected words by drag and drop within one editor, copies them when Ctrl is held at the
 * drop, and takes in HTML or plain text from elsewhere. The start of a drag writes the selection
 * to the transfer and remembers it in `dragged`, which the drop reads to tell a move from an
 * insertion and the end of the drag clears. The listeners for start and drop run in the capture
 * phase, and stop the event once they take it.
 */
import type Quill from 'quill/core'
import type { Range } from 'quill/core'
import { deleteRange } from './deleteRange'

/** Where the pointer is in the text. Browsers disagree on how to ask for it. */
function findIndex({ selection }: Quill, { clientX, clientY }: DragEvent) {
  // Taken off the document, these lose their `this`, hence `call`; a browser may lack either one.
  const { caretPositionFromPoint, caretRangeFromPoint } = document as Partial<Document>
  const point = caretPositionFromPoint?.call(document, clientX, clientY)
  const dropped = point ? document.createRange() : caretRangeFromPoint?.call(document, clientX, clientY)
  if (point) dropped!.setStart(point.offsetNode, point.offset)
  const normal = dropped && selection.normalizeNative(dropped)
  return normal ? selection.normalizedToRange(normal).index : undefined
}

/** Selected words can be drawn to another place of their text, and words from elsewhere into it. */
export function dragWords(editor: Quill) {
  const { root, clipboard } = editor
  let dragged: Range | null = null

  root.addEventListener(
    'dragstart',
    (event) => {
      const range = editor.getSelection()
      const isSelected = getSelection()?.containsNode(event.target as Node, true)
      if (!range?.length || !isSelected || !event.dataTransfer || !editor.isEnabled()) return
      event.stopImmediatePropagation() // the library lets nobody draw anything
      const { html, text } = clipboard.onCopy(range, false)
      event.dataTransfer.clearData()
      event.dataTransfer.setData('text/html', html)
      event.dataTransfer.setData('text/plain', text)
      dragged = range
    },
    true,
  )
  root.addEventListener('dragend', () => (dragged = null))
  root.addEventListener(
    'drop',
    (event) => {
      const [html, text] = ['text/html', 'text/plain'].map((type) => event.dataTransfer?.getData(type) ?? '')
      const index = findIndex(editor, event)
      if (event.defaultPrevented || !(html || text) || index === undefined || !editor.isEnabled()) return
      event.preventDefault()
      event.stopImmediatePropagation()
      const moved = event.ctrlKey ? null : dragged
      const end = moved ? moved.index + moved.length : 0
      if (moved && index >= moved.index && index <= end) return
      if (moved) deleteRange(editor, moved)
      // The index was measured before the deletion: words from 2 to 5 dropped at 9 go in at 9 - 3
      // = 6, while a drop before them needs no shift.
      clipboard.onPaste({ index: moved && index > end ? index - moved.length : index, length: 0 }, { html, text })
      editor.focus()
    },
    true,
  )
}
