/*
 * Puts stored HTML into a real editor, pastes or copies there through the editor's clipboard, and
 * compares the HTML that is written back. Places count as in the editor: one for a letter, one for
 * a mention, one for the end of a line. A call of `open` makes an editor of its own, so one test
 * can carry a copy from one text into another.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadOrder } from '@/presentation/html/untangle'
import { createEditor } from '@/components/ui/controls/richText/editor'
import { getPastedFormats, toolbars } from '@/components/ui/controls/richText/toolbar'

beforeAll(loadOrder)

function open(stored: string) {
  const holder = document.body.appendChild(document.createElement('div'))
  // The cases store headings, so that format is added to those of the full toolbar.
  const allowed = [...getPastedFormats(toolbars.full), 'header']
  const { editor, read, write } = createEditor(holder, { allowed, submit: () => {} })
  read(stored)
  editor.scrollSelectionIntoView = () => {} // no line has a place here
  const range = (start: number, length: number) => ({ index: start, length })
  return {
    editor,
    write,
    paste: (start: number, length: number, html: string, text = '') =>
      editor.clipboard.onPaste(range(start, length), { html, text }),
    copy: (start: number, length: number) => editor.clipboard.onCopy(range(start, length), false),
  }
}

const lines = '<p>un</p><p>deux</p>'
const list = '<ul><li>un</li><li>deux</li></ul>'

// 'Titre' ends at 5: a paste there goes on behind the word, while 0 and 6 take the line with its
// end. 'zéro' ends at 4, so 5 is the empty entry behind it.
it.each([
  ['lines behind a heading', '<h1>Titre</h1>', 5, 0, lines, '<h1>Titreun</h1><p>deux</p>'],
  ['a list behind a line', '<p>Titre</p><p>Fin</p>', 5, 0, list, `<p>Titre</p>${list}<p>Fin</p>`],
  ['a list before a line', '<p>Fin</p>', 0, 0, list, `${list}<p>Fin</p>`],
  ['lines in an entry', '<ul><li>zéro</li><li><br></li></ul>', 5, 0, lines, `<ul><li>zéro</li>${list.slice(4)}`],
  ['an entry within a line', '<p>zéro</p>', 2, 0, '<ul><li>un</li></ul>', '<p>zéunro</p>'],
  ['lines in place of all', '<h1>Titre</h1><ul><li>a</li></ul>', 0, 7, lines, lines],
  [
    'a word in place of a whole line',
    '<h1>Titre</h1><p>Fin</p>',
    0,
    6,
    '<b>un</b>',
    '<h1><strong>un</strong></h1><p>Fin</p>',
  ],
  ['a list in place of a whole line', '<h1>Titre</h1><p>Fin</p>', 0, 6, list, `${list}<p>Fin</p>`],
])('puts %s', (_case, stored, index, length, html, expected) => {
  const { paste, write } = open(stored)
  paste(index, length, html)
  expect(write()).toBe(expected)
})

// 'Merci à ' has 8 signs, the mention is one and the line's end another: 10 are copied, and 13 is
// the end of 'Fin'.
it('gives back what was copied in the same text with its mentions, and others as names', () => {
  const mention = '<span class="mention" data-denotation-char="@" data-id="12" data-value="Ana Lopez">@Ana Lopez</span>'
  const stored = `<p>Merci à ${mention}</p><p>Fin</p>`
  const { copy, paste, write } = open(stored)
  const { html, text } = copy(0, 10)
  paste(13, 0, html, text)
  expect(write()).toBe(`${stored.slice(0, -4)}Merci à ${mention}</p>`)
  const other = open('')
  other.paste(0, 0, html, text)
  expect(other.write()).toBe('<p>Merci à @Ana Lopez</p>')
})

it('goes on behind pasted lines whose ends have two signs', () => {
  const { editor, paste, write } = open('<ul><li>zéro</li></ul><p>Fin</p>')
  paste(4, 0, '', ' un\r\ndeux\r\ntrois')
  expect(write()).toBe('<ul><li>zéro un</li><li>deux</li><li>trois</li></ul><p>Fin</p>')
  // A `\r\n` counts as one sign, like the blank in its place here: 7 + 1 + 4 + 1 + 5 = 18.
  expect(editor.getSelection()?.index).toBe('zéro un deux trois'.length)
})

it('puts the last line above another where three clicks have selected it, and its words into that one otherwise', () => {
  const { editor, copy, paste, write } = open('<p>Un</p><ul><li>Deux</li></ul>')
  const words = copy(3, 4)
  paste(0, 0, words.html, words.text)
  expect(write()).toBe('<p>DeuxUn</p><ul><li>Deux</li></ul>')
  editor.setSelection(7, 4)
  // The same four letters are copied as before, now from 7; only this click makes a line of them.
  editor.root.dispatchEvent(new MouseEvent('click', { detail: 3 }))
  const line = copy(7, 4)
  paste(0, 0, line.html, line.text)
  expect(write()).toBe('<ul><li>Deux</li></ul><p>DeuxUn</p><ul><li>Deux</li></ul>')
})
