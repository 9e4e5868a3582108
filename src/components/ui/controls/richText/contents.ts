import type Quill from 'quill/core'
import { parse } from '@/presentation/html/markup'
import type { RichContents } from '@/services/quill'

/** The mentions of a stored text, in the form in which an editor tells them. */
export function readMentions(stored: string): RichContents {
  const mentions = parse(stored).content.querySelectorAll<HTMLElement>('.mention[data-id]')
  return { ops: [...mentions].map(({ dataset: { id, value } }) => ({ insert: { mention: { id, value } } })) }
}

/** Tells the words that stood for pictures which an edit took out. */
export function watchImages(editor: Quill, tell: (texts: string[]) => void) {
  const list = () => [...editor.root.querySelectorAll('img')].map(({ alt }) => alt)
  let images = list()
  editor.on('editor-change', (...[type, , , source]) => {
    if (type !== 'text-change') return
    const before = images
    images = list()
    const gone = before.filter((text) => !images.includes(text))
    if (source === 'user' && gone.length) tell(gone)
  })
}
