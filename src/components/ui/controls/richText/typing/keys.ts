import { Delta } from 'quill/core'
import type Quill from 'quill/core'
import type { Range } from 'quill/core'
import { getFormats, type Line } from '@/components/ui/controls/richText/lines'
import { getLook, goOnAs } from './goOn'
import { getListKeys, type KeyContext } from './typedLists'

const getIndent = (line: Line) => getFormats(line).indent ?? 0

/** Keys that do something else than the library's own. */
export function getKeys(getEditor: () => Quill) {
  const changeIndent = (step: string) => {
    getEditor().format('indent', step, 'user')
    return false
  }
  return {
    ...getListKeys(getEditor),
    // Tab leads on to the next control, unless it can move an entry below the one above it.
    tab: null,
    'remove tab': null,
    indent: null,
    outdent: null,
    'entry below': {
      key: 'Tab',
      format: ['list'],
      handler(_range: Range, { line, offset, collapsed }: KeyContext) {
        const above = line.prev as Line | null
        const canMove = above !== null && getIndent(above) >= getIndent(line) && !(collapsed && offset)
        return canMove ? changeIndent('+1') : true
      },
    },
    'line back': { key: 'Tab', shiftKey: true, format: ['indent'], handler: () => changeIndent('-1') },
    // An entry goes on in another line, without a number of its own.
    'line in entry': {
      key: 'Enter',
      shiftKey: true,
      collapsed: true,
      format: ['list'],
      handler({ index }: Range, { format }: KeyContext) {
        const editor = getEditor()
        editor.updateContents(new Delta().retain(index).insert({ newLine: true }, getLook(editor, format)), 'user')
        editor.setSelection(index + 1, 'silent')
        return false
      },
    },
    // Whoever writes in bold or in red goes on so in the next line.
    'same look': {
      key: 'Enter',
      shiftKey: null,
      collapsed: true,
      handler(range: Range, context: KeyContext) {
        const editor = getEditor()
        const isAtEnd = context.offset === context.line.length() - 1
        editor.keyboard.handleEnter(range, context as never)
        if (isAtEnd) goOnAs(editor, context.format)
        return false
      },
    },
    // Nothing before it could take the first line's form from it.
    'plain first line': {
      key: 'Backspace',
      collapsed: true,
      offset: 0,
      format: ['blockquote', 'header'],
      handler({ index }: Range) {
        if (index) return true
        getEditor().formatLine(0, 1, { blockquote: false, header: false }, 'user')
        return false
      },
    },
  }
}
