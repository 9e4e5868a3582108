import Quill, { type Parchment } from 'quill/core'
import { deleteRange } from './deleteRange'

/** Nobody can write within a mention: a click leads beside it, two select it, and it goes as a whole. */
export function keepMentionsWhole(editor: Quill) {
  const { root, selection } = editor
  const getIndex = (mention: Element) => editor.getIndex(Quill.find(mention) as Parchment.Blot)

  root.addEventListener('click', ({ detail, clientX }) => {
    const { anchorNode, isCollapsed } = getSelection()!
    const mention = anchorNode?.parentElement?.closest('.mention')
    if (!mention || detail > 2 || editor.getSelection()?.length !== 0) return
    const { left, width } = mention.getBoundingClientRect()
    const isBehind = isCollapsed && clientX > left + width / 2
    editor.setSelection(getIndex(mention) + (isBehind ? 1 : 0), isCollapsed ? 0 : 1, 'user')
  })

  // Keys that delete a word, and those of phones, would take some of its letters, as would a letter in place of selected ones.
  // The break within an entry is a sign, too.
  root.addEventListener('beforeinput', (event) => {
    const { inputType, data, defaultPrevented } = event
    const [gone] = /^(?:delete(?!Comp)|insertText)/.test(inputType) ? event.getTargetRanges() : []
    if (!gone || defaultPrevented || (data && gone.collapsed)) return
    const range = document.createRange()
    range.setStart(gone.startContainer, gone.startOffset)
    range.setEnd(gone.endContainer, gone.endOffset)
    const signs = [...root.querySelectorAll('.mention, .new-line')]
      .filter((each) => range.intersectsNode(each))
      .map(getIndex)
    const normal = signs.length ? selection.normalizeNative(range) : null
    if (!normal) return
    event.preventDefault()
    const { index, length } = selection.normalizedToRange(normal)
    const start = Math.min(index, ...signs)
    const end = Math.max(index + length, ...signs.map((sign) => sign + 1))
    deleteRange(editor, { index: start, length: end - start })
    if (!data) return
    editor.insertText(start, data, 'user')
    editor.setSelection(start + data.length, 'silent')
  })
}
