import Quill, { Delta, type Parchment } from 'quill/core'
import { Picture } from '@/components/ui/controls/richText/formats'
import { isClosed } from '@/components/ui/controls/richText/lines'

const steps: Record<string, number> = {
  ArrowLeft: -1,
  ArrowUp: -1,
  Backspace: -1,
  ArrowRight: 1,
  ArrowDown: 1,
  Delete: 1,
}

const writes = (event: KeyboardEvent) =>
  (event.key.length === 1 || event.key === 'Enter') &&
  (event.getModifierState('AltGraph') || !(event.ctrlKey || event.metaKey))

/**
 * Nobody can write in a table or film, so the caret never stands there: it is selected as a whole, also before a key deletes
 * it. What is typed then comes beside it.
 */
export function keepOutOfPieces(editor: Quill) {
  const { root } = editor
  const isPiece = (index: number) => {
    const line = index < 0 ? null : editor.getLine(index)[0]
    return line !== null && isClosed(line.delta())
  }
  const isEmpty = (index: number) => !isPiece(index) && editor.getLine(index)[0]!.length() === 1
  const goTo = (index: number) => editor.setSelection(index, isPiece(index) ? 1 : 0, 'user')
  /** Behind a table that has just been pasted, the caret may stand on it. */
  function getRange() {
    const range = editor.getSelection()
    if (range?.length !== 0 || !isPiece(range.index)) return range
    goTo(range.index)
    return editor.getSelection()
  }
  const getSelected = (range = getRange()) => (range?.length === 1 && isPiece(range.index) ? range.index : undefined)

  /** Whoever presses a picture and goes on writing does so behind it: only a key that deletes takes it away. */
  function leavePicture() {
    const range = editor.getSelection()
    const isPicture = range?.length === 1 && editor.getLeaf(range.index + 1)[0] instanceof Picture
    if (isPicture) editor.setSelection(range.index + 1, 0, 'user')
    return isPicture
  }

  /** Puts the caret into a line behind the selected piece, or before it where nobody could write otherwise. */
  function makeRoom() {
    const index = getSelected()
    if (index === undefined) return leavePicture()
    const lineStart = index && !isPiece(index - 1) ? index + 1 : index
    if (lineStart === index || !isEmpty(lineStart))
      editor.updateContents(new Delta().retain(lineStart).insert('\n'), 'user')
    editor.setSelection(lineStart, 0, 'user')
    return true
  }

  editor.on('selection-change', () => void getRange())
  // A picture as well: beside it, the next key would take a letter.
  root.addEventListener('click', ({ target }) => {
    const piece = (target as Element).closest('.kept') ?? (target as Element).closest('img')
    if (!piece || !editor.isEnabled() || !getSelection()?.isCollapsed) return
    editor.setSelection(editor.getIndex(Quill.find(piece) as Parchment.Blot), 1, 'user')
  })
  root.addEventListener(
    'keydown',
    (event) => {
      const { key, shiftKey, ctrlKey, metaKey } = event
      const range = getRange()
      if (!range || event.isComposing || event.defaultPrevented) return
      const isSelected = getSelected(range) !== undefined
      const isArrow = key.startsWith('Arrow')
      const isCommand = ctrlKey || metaKey
      if (isCommand && !shiftKey && key === 'a') {
        // Browsers begin where somebody can write, or with the whole page.
        editor.setSelection(0, editor.getLength(), 'user')
      } else if (isCommand && !shiftKey && /^(?:Home|ArrowUp)$/.test(key) && (isSelected || isPiece(0))) {
        goTo(0)
      } else if (key in steps && (isSelected || !range.length) && !(isArrow && (isCommand || shiftKey))) {
        const next = range.index + steps[key]
        if (isSelected ? !isArrow : !isPiece(next)) return
        // An entry leaves its list first.
        if (key === 'Backspace' && 'list' in editor.getFormat(range)) return
        const isGone = !isSelected && !isArrow && isEmpty(range.index) && range.index < editor.getLength() - 1
        if (isGone) editor.deleteText(range.index, 1, 'user')
        goTo(Math.max(isGone ? Math.min(next, range.index) : next, 0))
      } else if (!writes(event) || !makeRoom() || !isSelected || key !== 'Enter') return
      event.preventDefault()
    },
    true,
  )
  // Of what is put together or comes from a phone's keyboard, no key tells.
  root.addEventListener('compositionstart', makeRoom, true)
  root.addEventListener(
    'beforeinput',
    (event) => {
      if (event.inputType !== 'insertText' || !event.data || !makeRoom()) return
      event.preventDefault()
      const { index } = editor.getSelection()!
      editor.insertText(index, event.data, 'user')
      editor.setSelection(index + event.data.length, 'user')
    },
    true,
  )
}
