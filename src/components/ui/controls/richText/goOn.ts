import { Parchment } from 'quill/core'
import type Quill from 'quill/core'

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
