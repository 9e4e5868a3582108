import { AttributeMap } from 'quill/core'
import type Quill from 'quill/core'
import type { Range } from 'quill/core'
import Input from 'quill/modules/input'
import Keyboard from 'quill/modules/keyboard'
import { getFormats, isClosed } from '@/components/ui/controls/richText/lines'
import { withoutOrigins } from '@/components/ui/controls/richText/origins'

/**
 * What is left of two lines is one in the form of the first. Where whole lines go, the next one stays as it was: the library
 * would give it their form, and take it for one of them.
 */
export function deleteRange(editor: Quill, { index, length }: Range) {
  const [[first, offset], [last, lastOffset]] = [editor.getLine(index), editor.getLine(index + length)]
  const isJoined = first && last && first !== last && (offset > 0 || lastOffset > 0) && !isClosed(first.delta())
  const difference = isJoined ? AttributeMap.diff(getFormats(last), getFormats(first)) : undefined
  // All that is left may be the last one's own words.
  const isLast = !offset && lastOffset < (last?.length() ?? 0) - 1
  const formats = isLast ? withoutOrigins(difference) : difference
  editor.deleteText(index, length, 'user')
  if (formats && Object.keys(formats).length) editor.formatLine(index, 1, formats, 'user')
  editor.setSelection(index, 'silent')
}

export class DeletingKeys extends Keyboard {
  handleDeleteRange(range: Range) {
    deleteRange(this.quill, range)
    this.quill.focus()
  }
}

// @ts-expect-error the library calls the method private
export class DeletingInput extends Input {
  deleteRange(range: Range) {
    deleteRange(this.quill, range)
  }
}
