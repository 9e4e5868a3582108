import type Quill from 'quill/core'
import type { Delta } from 'quill/core'

type Piece = Delta['ops'][number]

const toText = ({ insert }: Piece) => (typeof insert === 'string' ? insert : '\uFFFC')

/**
 * Dictation and some keyboards end a line without telling a key: browsers then write a sign into the line, which no reader
 * sees. It does what the key does there.
 */
export function keepLineBreaks(editor: Quill) {
  const { root } = editor
  const press = () =>
    root.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', shiftKey: true, bubbles: true, cancelable: true }))

  root.addEventListener('beforeinput', (event) => {
    if (event.inputType !== 'insertLineBreak' || editor.composition.isComposing) return
    event.preventDefault()
    press()
  })
  // Programs that write for somebody tell nobody before.
  editor.on('text-change', ({ ops }, _before, source) => {
    if (source !== 'user' || !ops.some((op) => toText(op).includes('\n'))) return
    const [line] = editor.getLine(typeof ops[0].retain === 'number' ? ops[0].retain : 0)
    const text = line?.delta().ops.map(toText).join('') ?? ''
    const signs = /\n+(?=[^]*\n)/.exec(text)
    if (!signs) return
    const start = editor.getIndex(line!) + signs.index
    editor.deleteText(start, signs[0].length, 'user')
    editor.setSelection(start, 'silent')
    press()
  })
}
