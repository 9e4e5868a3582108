/*
 * Opens stored texts in the editor, changes them and compares what is written with the text
 * expected, to show that an edit leaves what is around it as it was stored. Whole documents first
 * get a line, a letter or a format and are put back again; then tables of small texts pair an edit
 * with its result. An edit is either a Delta or a function that works on the editor. Positions
 * count as in the editor: a line takes its characters and one more for its end, a closed piece
 * takes 1.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { Delta, Range } from 'quill/core'
import type Quill from 'quill/core'
import { beforeAll, describe, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { loadOrder } from '@/presentation/html/untangle'
import { createEditor } from './editor'
import { split, type Part } from './reading/split'
import { getPastedFormats, toolbars } from './toolbar'
import { deleteRange } from './typing/deleteRange'

beforeAll(async () => {
  Config.setCurrentPlatform({ hostnames: [] } as unknown as PlatformConfig)
  await loadOrder()
})

function open(stored: string) {
  // The holder goes into the document and stays there, as focus and selection need an element that
  // is part of it.
  const holder = document.body.appendChild(document.createElement('div'))
  const made = createEditor(holder, { allowed: getPastedFormats(toolbars.full), submit: () => {} })
  made.editor.scrollSelectionIntoView = () => {} // no line has a place here
  made.read(stored)
  return made
}

/** What keys and the clipboard do, where a change alone doesn't tell from which line another one comes. */
function press(editor: Quill, key: string, index: number) {
  editor.focus()
  editor.setSelection(index, 0)
  editor.root.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
}
/**
 * Copies first, as the range is gone after deleting. The target counts in the text without the
 * moved part: with a, b and c beginning at 2, 4 and 6, moving 2 places from 2 to 4 shifts b to 2
 * and c to 4, and so puts a between them.
 */
function move(editor: Quill, index: number, length: number, to: number) {
  const { html, text } = editor.clipboard.onCopy(new Range(index, length), true)
  deleteRange(editor, new Range(index, length))
  editor.clipboard.onPaste(new Range(to), { html, text })
}
type Edit = Delta | ((editor: Quill) => void)
const change = (editor: Quill, edit: Edit) =>
  typeof edit === 'function' ? edit(editor) : editor.updateContents(edit, 'user')

/**
 * Read while the tests are collected, from the directory in which they are started. Each file in
 * the folder becomes a group of tests named after it.
 */
const folder = 'tests/texts/'
const repeat = (count: number, write: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => write(index)).join('\n')
/**
 * Attributes without quotes, entries without an end and lists directly within lists have to
 * survive as they are, since tidying them would already change the stored text.
 */
const documents = {
  ...Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(folder + name, 'utf8')])),
  'a long article of a word processor': repeat(
    45,
    (index) => `<p class=MsoNormal style='line-height:115%'><span lang=FR>Point ${index}<o:p></o:p></span></p>`,
  ),
  'a newsletter of many blocks': repeat(
    40,
    (index) => `<div style="height: 180px; background: url(/banner.png)"><h2>Titre ${index}</h2></div>`,
  ),
  'lists of several programs': `<p>0</p><ul class=x>\n<li><code>a</code><li value=3>b<ol><li>c</li>\n<li>d</li></ol>\n</ul><ol type=i>
    <li><p>e</p><p>f</p></li> </ol><ul><li>g</li><ul><li>h</li></ul></ul><font face=Arial><p>k</p><ul><li>i</li><li>j</ul></font>`,
  'a list with an entry of thousands of pieces': `<p>0</p><ol><li>a</li><li>${repeat(2100, () => '<b>b</b>c')}</li><li>d</li></ol><p>e</p>`,
  'a text typed without paragraphs': 'Bonjour,\n\nIl reste < 3 places & un <b>banc</b> :\r\n- Ana\n- Luc',
}

/**
 * Lays all pieces in a row in the order of the text: a box around one slice gives its begin, the
 * slice and its end. Joined without a gap, they have to give the whole text again.
 */
const flatten = (parts: Part[]): string[] =>
  parts.flatMap((part) => ('source' in part ? part.source : [part.begin, ...flatten(part.parts), part.end]))

describe.each(Object.entries(documents))('%s', (_name, stored) => {
  const slices = flatten(split(stored))

  it('stays as it was, but for the letter that somebody adds or the block that they format', () => {
    expect(slices.join('')).toBe(stored)
    const { editor, write } = open(stored)
    // Gives what is written while the edit stands, then takes it back. The way back is the
    // difference between the contents, applied as one more change by the user and not as an undo,
    // so the stored text has to return without help from the history.
    function change(edit: () => void) {
      const before = editor.getContents()
      edit()
      const written = write()
      editor.updateContents(editor.getContents().diff(before), 'user')
      expect(write()).toBe(stored)
      return written
    }
    const added = change(() => editor.insertText(0, '§\n', 'user'))
    // Cuts out the new line in the forms it may take: a paragraph or heading with at most one tag
    // before the sign, or bare words before a break. What is left has to be the stored text.
    expect(added.replace(/<(p|h2)\b[^<>]*>(<\w[^<>]*>)?§.*?<\/\1>|§<br>/, '')).toBe(stored)
    // Empty lines and closed pieces have length 1 and are left out, so the middle lies within the
    // line: abc has length 4 and gets the sign at 2, a single letter gets it at 1, before the end
    // of the line.
    for (const line of editor.getLines().filter((each) => each.length() > 1)) {
      const [start, length] = [editor.getIndex(line), line.length()]
      const corrected = change(() => editor.insertText(start + (length >> 1), '§', 'user'))
      expect(corrected.replace('§', '')).toBe(stored)
      const formatted = change(() => editor.formatLine(start, length, 'align', 'justify', 'user'))
      // The slice in which the line stands may be rewritten, so one may be missing from the
      // result, but no second one. Only their presence is checked, not their order.
      expect(slices.filter((slice) => !formatted.includes(slice)).length).toBeLessThan(2)
    }
  })
})

/**
 * A value, a tag in capitals, missing ends and a class make a stored entry differ from one that is
 * written anew. The third covers two lines, c and d.
 */
const entries = ['<li value=4><code>a</code>', '<LI>b\n', '<li class=x>c<ul><li>d</ul></li>\n']
/**
 * Where a list is parted, only its first part keeps the start. The tag loses it when it is written
 * again, which is why the rest stands in a plain list in the results below.
 */
const list = (...parts: string[]) => `<ol start=2>\n${parts.join('')}</ol>`
const [first, second, third] = entries
const ordered = { list: 'ordered' }

// Name, edit and the list as it should be written. The Deltas count from the beginning of the
// list, where a, b, c, d, the paragraph e and f stand at 0, 2, 4, 6, 8 and 10. To retain 8 and
// delete 2 thus takes out e with its end, and the two lists become one.
it.each<[string, Edit, string]>([
  ['formats one', new Delta().retain(2).retain(1, { bold: true }), list(first, '<LI><strong>b</strong>\n', third)],
  ['writes on in one', new Delta().retain(3).insert('x'), list(first, '<LI>bx\n', third)],
  [
    'adds one before',
    new Delta().insert('x').insert('\n', ordered),
    list('<li>x</li>', first, second, third).replace('\n', ''),
  ],
  [
    'adds one between',
    (editor) => {
      // Functions count from the start of the text, where the first line takes two places: b is at
      // 4, Enter at 5 stands behind it, and the new entry begins at 6.
      press(editor, 'Enter', 5)
      editor.insertText(6, 'x', 'user')
    },
    list(first, second, '<li>x</li>', third),
  ],
  ['adds one behind', new Delta().retain(8).insert('x').insert('\n', ordered), `${list(...entries, '<li>x</li>')}`],
  [
    'adds one within',
    new Delta().retain(4).insert('x').insert('\n', { list: 'bullet', indent: 1 }),
    list(first, '<li>b<ul><li>x</li></ul></li>', third),
  ],
  ['takes one out', new Delta().delete(2), list(second, third)],
  ['moves one', (editor) => move(editor, 2, 2, 4), list(second, '<li value=4><code>a</code>', third)],
  ['makes one a line', new Delta().retain(3).retain(1, { list: null }), `${list(first)}<p>b</p><ol>${third}</ol>`],
  [
    'makes one a bullet',
    new Delta().retain(3).retain(1, { list: 'bullet' }),
    `${list(first)}<ul><li>b</li></ul><ol>${third}</ol>`,
  ],
  ['takes out what parts two lists', new Delta().retain(8).delete(2), `${list(...entries, '<li>f</li>')}`],
  ['writes a line between', new Delta().retain(2).insert('x\n'), `${list(first)}<p>x</p><ol>${second}${third}</ol>`],
])('%s: a list keeps its other entries', (_name, edit, written) => {
  const before = '<p>0</p>'
  const { editor, write } = open(`${before}${list(...entries)}\n<p>e</p>\n<ol><li>f</li></ol>\n`)
  // A result with f already tells what became of the second list. Otherwise e and f are untouched
  // and have to follow.
  const end = written.includes('f') ? '' : '<p>e</p><ol><li>f</li></ol>'
  // Skips the line before the list, which the Deltas don't count.
  change(editor, edit instanceof Delta ? new Delta().retain(2).concat(edit) : edit)
  expect(write().replaceAll('\n', '')).toBe(before + written.replaceAll('\n', '') + end)
})

/**
 * Its lines are centred by the box and not by themselves. When b alone loses the alignment, the
 * tag of the box has to stay for a, so b says left in a style of its own.
 */
const box = '<div class="a" align="center">'

// Name, stored text, edit and the text to be written, compared to the letter. The spelling tells
// stored parts from new ones: a b that has become strong shows that its words were written anew.
it.each<[string, string, Edit, string]>([
  ['begins a text', '', new Delta().insert('a'), '<p>a</p>'],
  [
    'pastes a list above a linked picture that was all there was',
    '<a href="/x"><img src="/i.png"></a>',
    (editor) => {
      // Enter at 0 puts an empty line above the picture, whose line then begins at 1. What is
      // pasted there has to go between the two and leave the link around the picture.
      press(editor, 'Enter', 0)
      editor.clipboard.onPaste(new Range(1), { html: '<p>a</p><ul><li>b</li></ul>', text: 'a' })
    },
    '<p><br></p><p>a</p><ul><li>b</li></ul><p><a href="/x"><img src="/i.png"></a></p>',
  ],
  [
    'parts an indented line',
    '<p style="margin-left: 40px">ab</p><p class=x>c</p>',
    new Delta().retain(1).insert('\n', { line: 'margin-left: 40px' }),
    '<p style="margin-left: 40px">a</p><p style="margin-left: 40px;">b</p><p class=x>c</p>',
  ],
  ['joins lines', '<p class=x>a</p>\n<p>b</p><P>c', (editor) => press(editor, 'Delete', 1), '<p class=x>ab</p>\n<P>c'],
  [
    'joins lines that the browser itself has put together',
    '<P>a</P><P>b</P><P>c <b>d</b></P>',
    (editor) => {
      // Changes the elements without telling the editor: the third paragraph gives its nodes to
      // the second and goes. The call of update then takes this up at once as an edit by the user.
      const [, line, next] = editor.root.children
      line.append(...next.childNodes)
      next.remove()
      editor.update('user')
    },
    '<P>a</P><P>bc <strong>d</strong></P>',
  ],
  ['empties a line', '<p class=x>a</p><P>c', new Delta().delete(1), '<p><br></p><P>c'],
  [
    'takes a marked word out',
    '<p class=x>a <a href=/>b</a> c</p>',
    new Delta().retain(2).delete(2),
    '<p class=x>a c</p>',
  ],
  [
    'types before a bold word and behind a link',
    '<p>a <mark>b</mark> <b>c</b> <a class="btn" href="/">d</a></p>',
    new Delta().retain(4).insert('x ').retain(3).insert(' !'),
    '<p>a <mark>b</mark> x <b>c</b> <a class="btn" href="/">d</a> !</p>',
  ],
  [
    'makes an entry of a line with a button',
    '<p>a <a class="btn" href="/">b</a></p>',
    new Delta().retain(3).retain(1, { list: 'bullet' }),
    '<ul><li>a <a href="/" rel="noopener noreferrer" target="_blank" class="btn">b</a></li></ul>',
  ],
  [
    'takes out whole lines before one that has another form and a look of its own',
    '<h1>a</h1><P>b</P><P class=x>c <a class="btn" href="/">d</a></P>',
    (editor) => deleteRange(editor, new Range(0, 4)),
    '<P class=x>c <a class="btn" href="/">d</a></P>',
  ],
  [
    'takes out words up to the middle of such a line',
    '<P>a</P><P class=x>b <a class="btn" href="/">c</a></P>',
    (editor) => deleteRange(editor, new Range(0, 4)),
    '<P class=x><a class="btn" href="/">c</a></P>',
  ],
  [
    'writes beside boxes that have the name of our own pieces',
    '<div class="kept"></div><P>a</P><div class="kept">b</div>',
    new Delta().retain(1).insert('x').retain(2).insert('y'),
    '<div class="kept"></div><P>ax</P><div class="kept">by</div>',
  ],
  ['takes out the last line of a box', `${box}<p>a</p></div>\n<P>b`, new Delta().delete(2), '\n<P>b'],
  [
    'takes a line out of the middle',
    `${box}<P>a<P>b</div>`,
    new Delta().retain(3).retain(1, { align: null }),
    `${box}<P>a<p style="text-align: left;">b</p></div>`,
  ],
  [
    'takes the colour of a box from one of its lines',
    '<div style="color: red; padding: 9px"><P>a</P><P>b</P></div>',
    new Delta().retain(1, { color: null }).retain(1).retain(1, { bold: true }),
    '<div style="color: red; padding: 9px"><p style="color: initial;">a</p><P><strong>b</strong></P></div>',
  ],
  [
    'joins a line to one on a coloured ground',
    '<div style="color: white; background: navy"><P>a</P></div><p>b</p>',
    (editor) => press(editor, 'Delete', 1),
    '<div style="color: white; background: navy"><P>ab</P></div>',
  ],
  [
    'formats a line on the left of a box in the middle',
    `${box}<P style="text-align: left">a</P><P>b</div>`,
    new Delta().retain(1).retain(1, { list: 'bullet' }),
    `${box}<ul><li style="text-align: left;">a</li></ul><P>b</div>`,
  ],
  [
    'makes bullets of numbers, with entries of several lines',
    '<ol><li>a<br>\nb<br></li><li><p>c</p> <p>d</p></li><li><br></li></ol>',
    new Delta().retain(3).retain(1, { list: 'bullet' }).retain(3).retain(1, { list: 'bullet' }),
    '<ul><li>a<br>b</li><li>c<br>d</li></ul><ol><li><br></li></ol>',
  ],
  [
    'mends the second line of an entry',
    '<ol><li class=x>a<br>b</li></ol>',
    new Delta().retain(2).insert('x').retain(1, { bold: true }),
    '<ol><li class=x>a<br>x<strong>b</strong></li></ol>',
  ],
  [
    'goes on behind a bold word, a picture and a mention that have entries within theirs',
    '<ul><li><b>a</b>\n<ul><li>b</ul><li><img src="/i.png"><ul><li>c</ul><li><span class="mention" data-id="1">@d</span> <ul><li>e</ul></ul>',
    new Delta([1, 4, 4].flatMap((retain) => [{ retain }, { insert: 'x' }])),
    '<ul><li><b>a</b>x\n<ul><li>b</ul><li><img src="/i.png">x<ul><li>c</ul><li><span class="mention" data-id="1">@d</span>x <ul><li>e</ul></ul>',
  ],
  [
    'leaves the second line of an entry empty',
    '<ol><li>a</li></ol><P>b',
    new Delta().retain(1).insert({ newLine: true }),
    '<ol><li>a<br><br></li></ol><P>b',
  ],
  [
    'joins lists',
    '<ol type=a><li>a</ol><p>b</p><ol><li>c</ol><P>d',
    new Delta().retain(2).delete(2),
    '<ol type=a><li>a<li>c</ol><P>d',
  ],
  [
    'adds an entry and changes a line further on',
    '<OL start=3><li>a</ol><P>b<P>c',
    new Delta().retain(1).insert('\n', { list: 'ordered' }).retain(3).insert('x'),
    '<OL start=3><li>a<li><br></li></ol><P>b<P>xc',
  ],
  [
    'adds an entry among those that an older editor has indented',
    '<ol><li>a</li><li class="ql-indent-1">b</li><li>c</li></ol>',
    new Delta().retain(4).insert('x').insert('\n', { list: 'ordered', indent: 1 }),
    '<ol><li>a<ol><li>b</li><li>x</li></ol></li><li>c</li></ol>',
  ],
  [
    'adds an entry behind them',
    '<ol><li>a</li><li class="ql-indent-1">b</li><li>c</li></ol><p>d</p>',
    new Delta().retain(6).insert('x').insert('\n', { list: 'ordered' }),
    '<ol><li>a<ol><li>b</li></ol></li><li>c</li><li>x</li></ol><p>d</p>',
  ],
  [
    'adds an entry within the only one of a list that goes on from another',
    '<ol start="3"><li>a</li></ol><p>b</p>',
    new Delta().retain(2).insert('x').insert('\n', { list: 'ordered', indent: 1 }),
    '<ol start="3"><li>a<ol><li>x</li></ol></li></ol><p>b</p>',
  ],
  [
    'joins a list and the one that goes on from it',
    '<ol><li>a</li></ol><p>b</p><ol start="2"><li>c</li></ol>',
    new Delta().retain(2).delete(2),
    '<ol><li>a</li><li>c</li></ol>',
  ],
  [
    'takes out an entry that holds others',
    '<ul><li>a<ul><li>b</li></ul></li><li>c</li></ul>',
    new Delta().delete(2),
    '<ul><li style="list-style: none;"><ul><li>b</li></ul></li><li>c</li></ul>',
  ],
  [
    'takes a list out from between two lines',
    'a<ul><li>b</ul>\nc<br><p>d</p>e',
    new Delta().retain(2).delete(2),
    'a<br>\nc<br><p>d</p>e',
  ],
  [
    'takes a line out from between comments',
    '<p>a</p><!-- b --><p>c</p><!-- d --><p>e</p>',
    new Delta().retain(2).delete(2),
    '<p>a</p><!-- b --><!-- d --><p>e</p>',
  ],
  ['takes a line out behind a break', 'a<br><p>b</p>c', new Delta().retain(2).delete(2), 'a<br>c'],
  [
    'adds a line at the end, and moves another one between those of one block',
    '<center>a</center><br>b',
    (editor) => {
      // The lines begin at 0, 2 and 3, the middle one being empty. Enter at 4 stands behind b, so
      // c goes in at 5. Without the first line b begins at 1, which is the place between the empty
      // line and b.
      press(editor, 'Enter', 4)
      editor.insertText(5, 'c', 'user')
      move(editor, 0, 2, 1)
    },
    '<p><br></p><center>a</center><p>b</p><p>c</p>',
  ],
  [
    'puts a line back between a box and another line, and writes on in it',
    '<p>a</p><p>b</p><div style="background: navy"><P>c</P></div>',
    (editor) => {
      // Cut from 2 and pasted at 2, b has its old neighbours again. Although it is put right
      // before c, it must not be taken into the coloured box.
      move(editor, 2, 2, 2)
      editor.insertText(3, 'x', 'user')
    },
    '<p>a</p><p>bx</p><div style="background: navy"><P>c</P></div>',
  ],
  [
    'leaves a line in the box in which somebody has put it, also when the others there go',
    '<div id="x"><p>a</p><p>b</p></div><div id="y"><p>c</p><p>d</p></div>',
    (editor) => {
      // c goes from 4 to 2, between a and b, which puts b at 4. With b deleted the order is a, c,
      // d, as if c had never moved, and still it has to stay in the first box.
      move(editor, 4, 2, 2)
      editor.deleteText(4, 2, 'user')
    },
    '<div id="x"><p>a</p><p>c</p></div><div id="y"><p>d</p></div>',
  ],
  [
    'moves a line and a table',
    '<P class=x>a&nbsp;!</P><P>b</P><TABLE><TR><TD>c</TABLE><P>d</P>',
    (editor) => {
      // The lines begin at 0, 4 and 7, with the table at 6. Enter at 8 opens a line behind d,
      // which is at 5 once the first line is cut. The table is then at 2, and without it the moved
      // line begins at 4, where the table goes in.
      press(editor, 'Enter', 8)
      move(editor, 0, 4, 5)
      move(editor, 2, 1, 4)
    },
    '<P>b</P><P>d</P><TABLE><TR><TD>c</TABLE><P class=x>a&nbsp;!</P>',
  ],
  [
    'takes formats away that stand around paragraphs, or some of them',
    '<a href="/x"><p>a</p></a><b><DIV><i><p>b</p>\n<P>c</P></i></DIV></b><span style="color:red"><p>d<P>e</P></span>f',
    new Delta().retain(1, { link: null }).retain(1).retain(1, { bold: null, italic: null }).retain(5, { color: null }),
    '<p>a</p><DIV><p>b</p><b><i>\n<P>c</P></i></b></DIV><p>d</p><span style="color:red"><P>e</P></span>f',
  ],
  [
    'mends a line within a link and adds one',
    '<a href="/x"><DIV><P>a</P><P>b</P></DIV></a>',
    new Delta().insert('x', { link: '/x' }).retain(1).insert('\nc'),
    '<DIV><a href="/x"><P>xa</P></a><p>c</p><a href="/x"><P>b</P></a></DIV>',
  ],
  [
    'moves a line out of bold ones',
    '<b><P>a</P><P>b</P></b><P>c</P>',
    new Delta().delete(2).retain(4).insert('a', { bold: true }).insert('\n'),
    '<b><P>b</P></b><P>c</P><p><strong>a</strong></p>',
  ],
  [
    'formats words among others that have a look and names of their own',
    '<font color="red"><p id="x"><a name="y" class="btn" href="/">a b</a><my-note>c</my-note> &amp; d</p></font>',
    new Delta().retain(2).retain(3, { bold: true }).retain(1, { link: '/?a&b' }),
    '<font color="red"><p id="x"><a name="y" class="btn" href="/">a <strong>b</strong></a><my-note><strong>c</strong></my-note><strong> </strong><a href="/?a&amp;b" rel="noopener noreferrer" target="_blank">&amp;</a> d</p></font>',
  ],
  [
    'takes formats from words beside others that have a look and names of their own',
    '<p id="x">a <b class=y><i>b</i></b> <a class="btn" href="/">c</a> <b>d</b></p>',
    new Delta().retain(2).retain(1, { bold: null, italic: null, color: 'red' }).retain(3).retain(1, { bold: null }),
    '<p id="x">a <span style="color: red;">b</span> <a class="btn" href="/">c</a> d</p>',
  ],
  [
    'aligns a line whose elements the editor writes in another way',
    '<p>a <b>b</b> <font color="#ff0000" size="5" face="Arial">c</font> <mark>d</mark> <del>e</del> <ins>f</ins> <kbd>g</kbd> <small>h</small> <img src="/i.png" style="width: 80px; margin: 9px" align="LEFT"></p>',
    new Delta().retain(17).retain(1, { align: 'center' }),
    '<p class="ql-align-center">a <strong>b</strong> <span style="font-size: x-large; font-family: Arial; color: rgb(255, 0, 0);">c</span> <span style="background-color: yellow;">d</span> <s>e</s> <u>f</u> <span class="ql-font-monospace">g</span> <span style="font-size: smaller;">h</span> <img src="/i.png" style="float: LEFT; width: 80px; margin: 9px"></p>',
  ],
  [
    'puts one of two lines in the middle on the left',
    '<center>a<br>b</center>',
    new Delta().retain(3).retain(1, { align: null }),
    '<p class="ql-align-center">a</p><p>b</p>',
  ],
  ['begins a line between breaks', 'a<br>b<br>c', new Delta().retain(3).insert('\nx'), 'a<br>b<br>x<br>c'],
  [
    'begins a line in a paragraph with breaks',
    '<p class=x>a<br>b</p>',
    new Delta().retain(1).insert('\nx'),
    '<p class=x>a<br>x<br>b</p>',
  ],
  ['begins a line in a text without any', 'a &amp; b', new Delta().retain(5).insert('\nx'), 'a &amp; b<br>x'],
  [
    'repeats the only line, and adds an empty one',
    'a',
    new Delta().retain(1).insert('\na\n'),
    '<p>a</p><p>a</p><p><br></p>',
  ],
  ['types in an empty line', 'a\n\nb', new Delta().retain(2).insert('c & d'), 'a\nc &amp; d\nb'],
  ['goes on behind a blank', '<p>a </p>', new Delta().retain(2).insert('b'), '<p>a b</p>'],
  [
    'goes on behind a bold word and a blank',
    '<p>a</p><p><strong>b</strong> </p>',
    new Delta().retain(4).insert('c'),
    '<p>a</p><p><strong>b</strong> c</p>',
  ],
  ['formats a typed text', 'a\nb', new Delta().retain(1, { bold: true }), '<p><strong>a</strong></p><p>b</p>'],
])('%s', (_name, stored, edit, written) => {
  const { editor, write } = open(stored)
  change(editor, edit)
  expect(write()).toBe(written)
})

it('keeps a piece closed that somebody has opened to read it, and whole when they format all', () => {
  const stored = '<DETAILS><SUMMARY>a</SUMMARY>b</DETAILS><P>c'
  const { editor, write } = open(stored)
  // Sets an attribute on the element in the editor, as a reader's click does. It must not get into
  // the written text.
  editor.root.querySelector('details')!.open = true
  editor.insertText(1, 'x', 'user')
  expect(write()).toBe('<DETAILS><SUMMARY>a</SUMMARY>b</DETAILS><P>xc')
  // The range covers the piece too, which still has to come out as stored, with neither the
  // alignment nor the bold.
  editor.formatText(0, editor.getLength(), { align: 'center', bold: true }, 'user')
  expect(write()).toBe(`<DETAILS><SUMMARY>a</SUMMARY>b</DETAILS><p class="ql-align-center"><strong>xc</strong></p>`)
})

it('opens a text that lies within thousands of boxes', () => {
  // Reading and writing both have to cope with 5000 levels. Bonjour has seven letters, so position
  // 7 is the end of its line in the innermost box.
  const [before, behind] = ['<div>'.repeat(5000), '</div>'.repeat(5000)]
  const { editor, write } = open(`${before}Bonjour${behind}`)
  editor.insertText(7, ' à tous', 'user')
  expect(write()).toBe(`${before}Bonjour à tous${behind}`)
})

it('holds nothing before the words of an entry, where Firefox would leave the caret', () => {
  const { editor } = open(
    '<ol><li data-list="bullet"><span class="ql-ui" contenteditable="false"></span>lait</li></ol>',
  )
  // The whole contents are compared, as neither the stored span nor one that the library puts at
  // the beginning of an entry may be there.
  expect(editor.root.querySelector('li')!.innerHTML).toBe('lait')
})
