/*
 * Checks a rich text editor from end to end: HTML goes in as stored text or as a paste, is changed
 * through Quill, and what comes out of write() is compared with exact markup. The tests open their
 * own editors, but these share one document and one platform set up beforehand. Stored text is
 * handed over when an editor is opened, whereas a paste runs through the clipboard's conversion
 * and then replaces the whole contents. The formats allowed at opening decide how much of a paste
 * survives, so the same HTML can have two right results.
 */
import { Delta, Range } from 'quill/core'
import type Quill from 'quill/core'
import { beforeAll, expect, it } from 'vitest'
import { loadOrder } from '@/presentation/html/untangle'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { createEditor } from '@/components/ui/controls/richText/editor'
import { getPastedFormats, toolbars } from '@/components/ui/controls/richText/toolbar'

// Vitest runs this hook before the first test and waits for it if it gives back a promise, so no
// editor is opened earlier.
beforeAll(loadOrder)

// The platform is set for the whole file. It has nothing but an empty list of hostnames, hence the
// cast by way of unknown: code that comes to read another field of it finds undefined here.
beforeAll(() => {
  Config.setCurrentPlatform({ hostnames: [] } as unknown as PlatformConfig)
})

/**
 * The holder is put into the document's body and stays there after the test, so editors of earlier
 * tests are still around when later ones run. Without a second argument the editor takes what the
 * comment toolbar allows, which has no place for tables or pictures in a paste.
 */
function open(stored: string, allowed = getPastedFormats(toolbars.comment)) {
  const holder = document.body.appendChild(document.createElement('div'))
  const made = createEditor(holder, { allowed, submit: () => {} })
  made.read(stored)
  return made
}

/**
 * The content is left to the caller because a mention is stored in two ways: with its bare words,
 * or with an inner span between two U+FEFF characters. The attributes are the same in both.
 */
const mention = (content: string) =>
  `<span class="mention" data-denotation-char="@" data-id="12" data-value="Ana Lopez">${content}</span>`

// The comparison is letter by letter, so these cases mix several ways to write the same thing,
// such as nested lists and flat ones with data-list. Bringing them all into one form would fail
// here, and so would dropping a table, a div or a player whose address the editor does not show.
it.each([
  '<p>Un <strong>gras</strong>, <em>penché</em>, <u>souligné</u></p><p><br></p><p>Attention&nbsp;: ici</p>',
  '<h1>Titre</h1><blockquote>Une citation</blockquote><p class="ql-align-center">Milieu</p>',
  '<p><span style="color: rgb(230, 0, 0);">Rouge</span> <span class="ql-size-large">grand</span></p>',
  '<ul><li>Un<ol><li>a</li><li>b</li></ol></li><li>Deux</li></ul><ol><li>Trois</li></ol>',
  '<ol><li data-list="bullet">Un</li><li data-list="bullet" class="ql-indent-1">Deux</li></ol>',
  `<p>Merci ${mention('@Ana Lopez')} !</p>`,
  `<p>${mention('\uFEFF<span contenteditable="false">@Ana Lopez</span>\uFEFF')}</p>`,
  '<p><a href="/posts/12">Ici</a> ou <a href="https://a.example" rel="noopener noreferrer" target="_blank">là</a></p>',
  '<p><img src="/download/plan.png" alt="plan.png" width="300"></p>',
  '<iframe class="ql-video" frameborder="0" allowfullscreen="true" src="https://www.youtube.com/embed/a?b=1&amp;c=2"></iframe><p>Fin</p>',
  '<iframe class="ql-video" frameborder="0" allowfullscreen="true" src="https://forbidden.example/a"></iframe>',
  '<p>Avant</p><table><tbody><tr><td colspan="2">Cellule</td></tr></tbody></table><div>Après</div>',
])('gives back %s as it was stored, whatever is written beside it', (stored) => {
  // Written before any change, the text must already be the stored one: reading alone may not
  // alter it.
  const { editor, write } = open(stored)
  expect(write()).toBe(stored)
  // The line end belongs to the insertion. Without it the new word would run into the first stored
  // block, which would then have to be written anew.
  editor.updateContents([{ insert: 'Nouveau\n' }], 'user')
  expect(write()).toBe(`<p>Nouveau</p>${stored}`)
  // Seven letters and their line end make 8, so this removes exactly what was inserted, and the
  // stored markup must come back as if nothing had happened.
  editor.deleteText(0, 8, 'user')
  expect(write()).toBe(stored)
})

it('shows nothing that could act, and writes nothing of it anew', () => {
  const attack = '<p onclick="alert(1)">a<script>alert(1)</script> <a href="javascript:alert(1)">b</a></p>'
  const { editor, write } = open(`${attack}<details ontoggle="alert(1)" open>c</details>`)
  expect(editor.root.innerHTML).not.toContain('alert')
  // Turning the first line into an entry forces it to be written anew. What comes out is then
  // built from the editor's contents, in which the script and the handler have no counterpart and
  // the address has become about:blank.
  editor.formatLine(0, 1, 'list', 'bullet', 'user')
  // The details block was not touched by the change, so everything from its tag on is cut off
  // before the comparison, which is about the line written anew.
  expect(write().replace(/<details.*/, '')).toBe(
    '<ul><li>a <a href="about:blank" rel="noopener noreferrer" target="_blank">b</a></li></ul>',
  )
})

it('shows no sign of its own before an entry two levels deeper', () => {
  const { editor, write } = open('<ol><li>Un</li><li>Deux</li></ol>')
  // "Un" and its line end take up 0 to 2, so 3 is the first letter of "Deux". Going from level 0
  // to 2 leaves level 1 without an entry of its own; the entry that fills the gap gets list-style
  // none, or readers would see a bullet with no words.
  editor.formatLine(3, 1, 'indent', 2, 'user')
  expect(write()).toBe('<ol><li>Un<ul><li style="list-style: none;"><ol><li>Deux</li></ol></li></ul></li></ol>')
})

// A margin of 48px counts as one level at a text size of 16px: a step up gives level 2, a step
// down leaves none. Level 5 is the last: one more step stays there, and a stored 8 is taken as 5,
// so that a step down gives 4 and not 7. Styles that have nothing to do with the indent, such as
// line-height, stay.
it.each([
  ['<p style="margin-left: 48px; text-indent: -24px">a</p>', '+1', '<p class="ql-indent-2">a</p>'],
  ['<p style="margin-left: 48px; line-height: 2">a</p>', '-1', '<p style="line-height: 2;">a</p>'],
  ['<p class="ql-indent-5">a</p>', '+1', '<p class="ql-indent-5">a</p>'],
  ['<p class="ql-indent-8">a</p>', '-1', '<p class="ql-indent-4">a</p>'],
])('moves %s by %s from where its readers see it', (stored, step, moved) => {
  const { editor, write } = open(stored)
  // Has to come before the step, as the margins of the cases are in pixels and the levels are
  // measured against the size of the text.
  editor.root.style.fontSize = '16px'
  editor.formatLine(0, 1, 'indent', step, 'user')
  expect(write()).toBe(moved)
})

it('lets readers see lines without words, whether they are pasted or left', () => {
  const { editor, write } = open('<p>Avant</p>')
  const html = '<p>Bonjour,</p><p>&nbsp;</p><p><b>&nbsp;</b></p><p>Réunion à 14 h</p>'
  // Does what a paste does to HTML without needing a clipboard event: convert makes a Delta of it,
  // and setContents puts that in place of all there was.
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe('<p>Bonjour,</p><p><br></p><p><br></p><p>Réunion à 14 h</p>')
  const stored = open('<p>Un</p><p>Deux</p>')
  // Passes over "Un" and its line end, puts in one blank and deletes the four letters of "Deux".
  // The line that is left holds a mere blank, which a browser would collapse to nothing, so a br
  // must stand in for it.
  stored.editor.updateContents([{ retain: 3 }, { insert: ' ' }, { delete: 4 }], 'user')
  expect(stored.write()).toBe('<p>Un</p><p><br></p>')
})

it('keeps blanks in a row, and nothing of an emptied text', () => {
  const { editor, write } = open('<p>a</p>')
  // HTML shows ordinary blanks in a row as one. Of the three, the first two are therefore written
  // as hard ones, and the last stays ordinary so that the line can still break there.
  editor.insertText(1, '   b', 'user')
  expect(write()).toBe('<p>a&nbsp;&nbsp; b</p>')
  // Quill keeps one line end even in an empty text. It must come out as an empty string and not as
  // an empty paragraph.
  editor.setText('', 'user')
  expect(write()).toBe('')
})

it('says where a list goes on that something else has parted', () => {
  const { editor, write } = open('<ol><li>a</li></ol><p>b</p>')
  // The start is the number of the list's first entry, not of the one that bears it: "e" is the
  // fourth and has 3 as well.
  const third = { list: 'ordered', start: 3 }
  editor.updateContents(
    new Delta().retain(4).insert('c\nd').insert('\n', third).insert('e').insert('\n', third),
    'user',
  )
  expect(write()).toBe('<ol><li>a</li></ol><p>b</p><p>c</p><ol start="3"><li>d</li><li>e</li></ol>')
  // With "a" at 0 and "b" at 2, the four characters from 2 are "b" and "c" with their line ends.
  // Nothing parts the entries any more, so they become one list and the start of 3 has to go.
  editor.deleteText(2, 4, 'user')
  expect(write()).toBe('<ol><li>a</li><li>d</li><li>e</li></ol>')
})

it('numbers a pasted list as it was, whatever its program has noted on each entry', () => {
  const { editor, write } = open('')
  // Notes numbers on each entry that contradict its place, such as 40 to 49 for the first. Just
  // the start attribute of a list may count, so the second list begins at 3 and not at 70.
  const entry = (place: number, text: string) => `<li data-start="${place}" data-end="${place + 9}"><p>${text}</p></li>`
  const html = `<ol data-start="40">${entry(40, 'a')}${entry(50, 'b')}</ol><p data-start="60">c</p><ol start="3">${entry(70, 'd')}</ol>`
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe('<ol><li>a</li><li>b</li></ol><p>c</p><ol start="3"><li>d</li></ol>')
})

// The alt text decides. An emoji, even one made of two code points like the thumb with its skin
// tone, and a name between colons become text, while "12" and "Plan" go with their pictures.
// Digits are a trap, since Unicode gives them the Emoji property too.
it('keeps the emoji of programs that draw them as pictures', () => {
  const { editor, write } = open('')
  const draw = (alt: string) => `<img alt="${alt}" src="https://a.example/1f389.png">`
  const html = `<p>Bravo ${draw('🎉')}${draw('👍🏽')} ${draw(':tada:')} ${draw('12')}${draw('Plan')}fin</p>`
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe('<p>Bravo 🎉👍🏽 :tada: fin</p>')
})

const link = '<a href="https://a.example" rel="noopener noreferrer" target="_blank">lien</a>'

// Both toolbars get the same paste. Either way the heading becomes a paragraph, the mention plain
// words, and the style element disappears; the alignment and the picture survive in the full
// editor alone.
it.each([
  ['comment' as const, `<p>Un <strong>gras</strong> </p><ul><li>${link}</li></ul><p>@Ana Lopez</p>`],
  [
    'full' as const,
    `<p class="ql-align-center">Un <strong>gras</strong> <img src="https://a.example/b.png" alt="Plan" width="40"></p><ul><li>${link}</li></ul><p>@Ana Lopez</p>`,
  ],
])('lets pasted text into a %s editor with the formats that belong there', (toolbar, written) => {
  const { editor, write } = open('', getPastedFormats(toolbars[toolbar]))
  const html =
    '<h1 style="text-align: center">Un <b>gras</b> <img src="https://a.example/b.png" alt="Plan" width="40"></h1>' +
    `<ul><li><a href="https://a.example">lien</a></li></ul><style>p {}</style><p>${mention('@Ana Lopez')}</p>`
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe(written)
})

/**
 * Asks Quill for what a copy would put on the clipboard, with no event or selection. The false
 * says that it is not a cut, so the text stays as it is.
 */
const copy = (editor: Quill, index = 0, length = editor.getLength()) =>
  editor.clipboard.onCopy(new Range(index, length), false).html
const row = (...cells: string[]) => `<tr><td>${cells.join('</td><td>')}</td></tr>`
/**
 * Makes one cell so long that its table is taken for the layout of a page and not for data.
 */
const long = '<p>Un mot</p>'.repeat(60)

it('copies a list that goes on with its number, for other texts and programs', () => {
  const parted =
    '<ol><li>a<ol><li>b</li></ol></li><li>c</li></ol><p>d</p><ol start="3"><li>e</li><li>f</li></ol><p>g</p>'
  const { editor } = open(parted)
  expect(copy(editor)).toContain(parted)
  // Each letter has a line end behind it, so "c" stands at 4 and the range runs to the end of "f".
  // The list of "e" is copied from its first entry and keeps its 3.
  expect(copy(editor, 4, 8)).toContain('<ol><li>c</li></ol><p>d</p><ol start="3"><li>e</li>')
  // This range starts at "f", the second entry of its list, and the copied list then carries no
  // number.
  expect(copy(editor, 10, 4)).toContain('<ol><li>f</li></ol>')
})

// In the expected lines § marks where one paragraph ends and the next begins. Cells are parted by
// a bar and the lines within a cell by a slash. A place that a wide or tall cell covers stays
// empty, so that later cells keep their column: "Zoé" comes behind a bar because "Matin" reaches
// down into its row. The table that lays out a page gets no bars, and its cells become paragraphs
// one after the other.
it.each([
  ['of figures', row('Nantes', '<p><b>12</b></p>') + row('Lyon', '9'), 'Nantes | <strong>12</strong>§Lyon | 9'],
  ['with gaps', row('', 'Lundi', 'Mardi') + row('Matin', '', 'Luc'), '| Lundi | Mardi§Matin | | Luc'],
  [
    'with cells that reach further',
    '<tr><td rowspan=2>Matin</td><td colspan=2>Ana</td><td>Luc</td></tr><tr><td>Zoé</td></tr>',
    'Matin | Ana | | Luc§| Zoé',
  ],
  [
    'with lines in its cells',
    row('Lundi', '8 h<br>10 h<br>', '<p>Ana</p><p>Luc</p>') + row('Mardi', '<ul><li>9 h</li><li>11 h</li></ul>', 'Zoé'),
    'Lundi | 8 h / 10 h | Ana / Luc§Mardi | 9 h / 11 h | Zoé',
  ],
  [
    'that lays out a page',
    `<tr><th>Jour</th><th>Heure</th></tr>${row('a', long)}`,
    `Jour§Heure§a§${'Un mot§'.repeat(59)}Un mot`,
  ],
])('writes a pasted table row by row: one %s', (_name, rows, lines) => {
  const { editor, write } = open('')
  editor.setContents(editor.clipboard.convert({ html: `<table>${rows}</table>` }), 'user')
  expect(write()).toBe(`<p>${lines.replaceAll('§', '</p><p>')}</p>`)
})

it('keeps a pasted table where it can, but for its look and what could act', () => {
  const { editor, write } = open('', getPastedFormats(toolbars.full))
  const html = `<table width=900 onclick="alert(1)"><col width=80><tr><td rowspan=2 class=xl65 style="background: red; text-align: right"><span
    style="color: red">a</span></td><td><a href="javascript:alert(1)">b</a></td></tr>${row('c')}</table>`
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  // Spans and alignment carry meaning and stay; widths, classes, colours and the handler go. The
  // link keeps its words but loses its address. The tbody comes from parsing, as the pasted rows
  // have none.
  expect(write()).toBe(
    '<table><tbody><tr><td rowspan="2" style="text-align: right;">a</td><td><a>b</a></td></tr><tr><td>c</td></tr></tbody></table>',
  )
})

it('takes of pasted words the colours that somebody gave them, not those of their page', () => {
  const page = 'background-color: rgb(255, 255, 255); color: rgb(28, 35, 51); font-family: Inter'
  // The word's own style comes last, so it wins over the colours of the page that every span
  // repeats.
  const word = (style: string, text: string) => `<span style="${page}; ${style}">${text}</span>`
  // Adds the background to the formats, so that a missing one in the result is due to the choice
  // between colours and not to the toolbar.
  const allowed = [...getPastedFormats(toolbars.full), 'background']
  const html = `${word('background-color: rgb(243, 245, 249)', 'Fermé')}${word('', ' le ')}${word('color: red', 'lundi')}${word('background-color: yellow', ' matin')}`
  const { editor, write } = open('', allowed)
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  const stored =
    '<p>Fermé le <span style="color: red;">lundi</span><span style="background-color: yellow;"> matin</span></p>'
  expect(write()).toBe(stored)
  // Moved within the editor, a red word stays red.
  editor.setContents(editor.clipboard.convert({ html: copy(editor, 9, 5) }), 'user')
  // "Fermé le " has nine characters, so the five copied from there were "lundi" alone.
  expect(write()).toBe('<p><span style="color: red;">lundi</span></p>')
})

// Each case has a trait that could swallow words: an unclosed tag around the whole table, a
// caption outside the rows, boxes next to bare text in a cell. In the mail, the hard blanks before
// the colon and behind the number stay, while the one between two words becomes ordinary.
it.each([
  [
    'a word processor, whose lists stay lists',
    `<html xmlns:w="urn:schemas-microsoft-com:office:word"><head><style><!-- @list l0:level1 {mso-level-number-format:bullet;} --></style></head>
    <p style='mso-list:l0 level1 lfo1'><span style='mso-list:Ignore'>·</span>Un</p><table><tr><td><p>a<o:p></o:p></p></td><td>b</td></tr></table></html>`,
    '<ul><li>Un</li></ul><p>a | b</p>',
  ],
  [
    'a spreadsheet, whose own tag never ends',
    '<meta charset="utf-8"><sheets-origin><style><!--td {color: red}--></style><table><tr><td>a</td><td>b</td></tr></table>',
    '<p>a | b</p>',
  ],
  [
    'a page with a title and boxes beside words',
    '<table><caption>Équipe</caption><tr><td>Ana<div>Vente</div></td><td><div>Lyon</div> (69)</td></tr></table>',
    '<p>Équipe</p><p>Ana Vente | Lyon (69)</p>',
  ],
  [
    'a mail without formats, beside its lines with hard blanks',
    '<pre>Bonjour,\nPrix\u00a0: 12\u00a0euros, port\u00a0compris</pre><table><tr><td>a</td><td>b</td></tr></table>',
    '<p>Bonjour,</p><p>Prix&nbsp;: 12&nbsp;euros, port compris</p><p>a | b</p>',
  ],
])('keeps all of a table pasted from %s', (_program, html, written) => {
  const { editor, write } = open('')
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe(written)
})

it('draws no more players than a page can bear, and stores all of them', () => {
  const player = (id: number) =>
    `<iframe class="ql-video" frameborder="0" allowfullscreen="true" src="https://www.youtube.com/embed/${id}"></iframe>`
  const players = Array.from({ length: 60 }, (_, id) => player(id)).join('')
  const { editor, write } = open(players, getPastedFormats(toolbars.full))
  // Drawing stops at a limit, yet the contents must still know all 60, or the players beyond it
  // would be lost on writing.
  expect(editor.root.querySelectorAll('iframe').length).toBeLessThanOrEqual(50)
  editor.setContents(editor.getContents().concat(new Delta().insert('Fin\n')), 'user')
  // Splitting gives one piece more than there are players, hence the 1 taken off.
  expect(write().split('<iframe').length - 1).toBe(60)
  // Takes the players out of the document that the remaining tests share.
  editor.root.remove()
})

/** A paragraph that a word processor shows as an entry of a list. */
const entry = (sign: string, words: string, level = 1) =>
  `<p class=MsoListParagraphCxSpMiddle style='text-indent:-18.0pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
  style='font-family:Symbol'><span style='mso-list:Ignore'>${sign}<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp;
  </span></span></span><![endif]>${words}<o:p></o:p></p>\n`

// No style sheet comes with these paragraphs, so the kind of list has to be told from the signs:
// "·" and "o" are bullets, "1." and "a)" are numbers. A "3." behind other text gives a start of 3.
// In the last case even the level is missing and the narrow gap in small type gives the sign away;
// a paragraph of the same class without one stays a paragraph.
it.each([
  [
    'bullets within each other',
    entry('·', 'Un') + entry('o', '<b>Deux</b>', 2) + entry('·', 'Trois'),
    '<ul><li>Un<ul><li><strong>Deux</strong></li></ul></li><li>Trois</li></ul>',
  ],
  [
    'numbers that go on behind a line',
    `${entry('1.', 'Un')}${entry('a)', 'Deux', 2)}${entry('2.', 'Trois')}<p class=MsoNormal>Pause</p>${entry('3.', 'Quatre')}`,
    '<ol><li>Un<ol><li>Deux</li></ol></li><li>Trois</li></ol><p>Pause</p><ol start="3"><li>Quatre</li></ol>',
  ],
  [
    'signs that only a narrow gap tells from the words',
    `<p class=MsoListParagraph style='margin-left:36.0pt'>4.<span style='font:7.0pt "Times New Roman"'>&nbsp; </span>Un</p>
    <p class=MsoListParagraph>Un paragraphe sans signe</p>`,
    '<ol start="4"><li>Un</li></ol><p>Un paragraphe sans signe</p>',
  ],
])('makes lists of what a word processor writes as paragraphs: %s', (_case, html, written) => {
  const { editor, write } = open('')
  editor.setContents(editor.clipboard.convert({ html }), 'user')
  expect(write()).toBe(written)
})

it('copies blanks as they are, so that lines end where they should in other programs', () => {
  const { editor } = open('<p>Le prix&nbsp;: 12 euros</p><table><tbody><tr><td>a&nbsp;b c</td></tr></tbody></table>')
  const copied = copy(editor)
  // The hard blank is expected as the character itself, unlike in stored text, where it is written
  // as an entity. The ordinary blanks around it must not turn into hard ones, which would keep
  // lines from breaking.
  expect(copied).toContain('<p>Le prix\u00a0: 12 euros</p>')
  expect(copied).toContain('<td>a\u00a0b c</td>')
})

it('keeps a table that is cut or copied in one text and pasted into another', () => {
  const stored = '<p>Avant 9 h</p><table><tbody><tr><td>a</td><td>b</td></tr></tbody></table><p>Après</p>'
  // Both editors get the same formats. The one copied from shows the stored table even with the
  // comment toolbar, so it is the paste that makes a line with bars of it there.
  const paste = (toolbar: 'comment' | 'full') => {
    const allowed = getPastedFormats(toolbars[toolbar])
    const { editor, write } = open('', allowed)
    editor.setContents(editor.clipboard.convert({ html: copy(open(stored, allowed).editor) }), 'user')
    return write()
  }
  expect(paste('full')).toBe(stored)
  expect(paste('comment')).toBe('<p>Avant 9 h</p><p>a | b</p><p>Après</p>')
})
