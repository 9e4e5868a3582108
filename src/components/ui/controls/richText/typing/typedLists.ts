import { Delta } from 'quill/core'
import type Quill from 'quill/core'
import { getFormats, type Line } from '@/components/ui/controls/richText/lines'
import { getNumber } from '@/components/ui/controls/richText/lists'
import { goOnAs } from './goOn'

type Entry = Line | null

/** Where a key is pressed. */
export interface KeyContext {
  line: Line
  offset: number
  prefix: string
  collapsed: boolean
  format: Record<string, unknown>
}

const isNumbered = (line: Entry) => line !== null && getFormats(line).list === 'ordered'

/** The entry itself, or the one before it in which it lies. */
function findOuter(entry: Entry) {
  while (entry && getFormats(entry).indent) entry = entry.prev as Entry
  return entry
}

/**
 * The list that a sign and a blank begin, if readers see the same sign then: a number that is the first, or goes on from the
 * list before. Any other is part of a date, an address or a sentence.
 */
function findList(editor: Quill, line: Line, sign: string) {
  const start = editor.getIndex(line)
  // A star may explain one that stands behind a word.
  if (sign === '*' && /\S\*/.test(editor.getText(0, start))) return
  if (/^[-*]$/.test(sign)) return { list: 'bullet' }
  if (getFormats(line).indent) return
  const lines = start ? editor.getLines(0, start) : []
  const last = lines.findLast((each) => isNumbered(each) && !getFormats(each).indent)
  const before = lines.length && getFormats(lines.at(-1)!).list ? findOuter(lines.at(-1)!) : null
  const number = Number(sign.slice(0, -1))
  const goesOn = last !== undefined && number === getNumber(last) + 1
  if (isNumbered(before) ? goesOn : number === 1) return { list: 'ordered' }
  return goesOn && !before ? { list: 'ordered', start: number } : undefined
}

/** Keys that begin a list with what is typed, and take that back. */
export function getListKeys(getEditor: () => Quill) {
  let hasJustBegun = false
  return {
    'list autofill': {
      key: ' ',
      collapsed: true,
      format: { blockquote: false, header: false },
      prefix: /^(?:[1-9]\d{0,2}\.|[-*])$/,
      handler({ index }: { index: number }, { line, offset, prefix, format }: KeyContext) {
        const editor = getEditor()
        const list = offset === prefix.length ? findList(editor, line, prefix) : undefined
        if (!list) return true
        editor.insertText(index, ' ', 'user')
        editor.history.cutoff()
        const rest = line.length() - offset - 2
        const change = new Delta().retain(index - offset).delete(offset + 1)
        editor.updateContents(change.retain(rest).retain(1, list), 'user')
        editor.history.cutoff()
        editor.setSelection(index - offset, 'silent')
        if (!rest) goOnAs(editor, format)
        hasJustBegun = true
        editor.once('text-change', () => (hasJustBegun = false))
        return false
      },
    },
    'outdent backspace': {
      handler(_range: object, { format }: KeyContext) {
        const editor = getEditor()
        if (hasJustBegun) editor.history.undo()
        else if (format.indent) editor.format('indent', '-1', 'user')
        else editor.format('list', false, 'user')
      },
    },
  }
}
