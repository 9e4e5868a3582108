import { Parchment } from 'quill/core'
import type Quill from 'quill/core'

const marks = /^(?:bold|italic|underline|strike)$/

/** What is typed next looks like what was before it: an empty line has forgotten that. */
export function goOnAs(editor: Quill, formats: Record<string, unknown>) {
  for (const [name, value] of Object.entries(formats))
    if (marks.test(name) || editor.scroll.query(name, Parchment.Scope.INLINE_ATTRIBUTE))
      editor.format(name, value, 'user')
}
