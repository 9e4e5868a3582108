import { Parchment } from 'quill/core'
import Quill from 'quill/core'

const marks = /^(?:bold|italic|underline|strike)$/

/** Of the formats at a place, those in which somebody goes on writing. */
export const getLook = (editor: Quill, formats: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(formats).filter(
      ([name]) => marks.test(name) || editor.scroll.query(name, Parchment.Scope.INLINE_ATTRIBUTE),
    ),
  )

/** What is typed next looks like what was before it: an empty line has forgotten that. */
export function goOnAs(editor: Quill, formats: Record<string, unknown>) {
  for (const [name, value] of Object.entries(getLook(editor, formats))) editor.format(name, value, 'user')
}

/**
 * A look that somebody chooses before they write changes no letter yet: the library tells nobody of it, and holds it in an
 * invisible sign. Whoever selects words from there has given it up: that sign would be selected, and what is typed then
 * would stand elsewhere.
 */
export function tellChosenLook(editor: Quill) {
  const { root, scroll, selection, emitter } = editor
  function tell() {
    const [range] = selection.getRange()
    emitter.emit(Quill.events.EDITOR_CHANGE, Quill.events.SELECTION_CHANGE, range, range, 'silent')
  }
  const choose = selection.format.bind(selection)
  selection.format = (name, value) => {
    choose(name, value)
    tell()
  }
  function giveUp() {
    const range = selection.cursor.parent && editor.getSelection()
    if (!range) return
    selection.cursor.restore()
    scroll.optimize()
    editor.setSelection(range, 'silent')
    tell()
  }
  root.addEventListener('mousedown', ({ shiftKey }) => shiftKey && giveUp(), true)
  root.addEventListener(
    'keydown',
    ({ key, shiftKey, ctrlKey, metaKey }) => {
      if (shiftKey ? /^(?:Arrow|End|Home|Page)/.test(key) : (ctrlKey || metaKey) && key === 'a') giveUp()
    },
    true,
  )
}
