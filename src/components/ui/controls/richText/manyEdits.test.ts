/*
 * Puts the editor through random edits and compares, after each of them, what readers would see of
 * the written text with what the editor shows. The function read walks the markup on its own and
 * gives its lines with words, numbers and boxes; the test collects the same from the lines of the
 * editor and tracks in a map which box each line belongs to. A seed fixes the row of edits, so a
 * failure can be repeated. In the end all is undone, and the text has to be the stored one to the
 * letter.
 */
import { Range } from 'quill/core'
import { beforeAll, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { isBlock, isText, parse } from '@/presentation/html/markup'
import { loadOrder } from '@/presentation/html/untangle'
import { createEditor } from './editor'
import { getFormats, type Line } from './lines'
import { getNumber } from './lists'
import { getPastedFormats, toolbars } from './toolbar'
import { deleteRange } from './typing/deleteRange'

beforeAll(async () => {
  Config.setCurrentPlatform({ hostnames: [] } as unknown as PlatformConfig)
  // Awaited once here, as the tests themselves run through without waiting for anything.
  await loadOrder()
})

/** Each line has a word of its own, and much that the editor doesn't know. */
const texts = {
  'columns and boxes': `<h2 id="top">Planning</h2><div class="cols"><div id="a" class="col col-2"><p class=x>Lundi</p>
    <p>Ana <a class="btn" href="/ana">appeler</a></p><ol start="4"><li>Ouvrir</li><li data-x=1>Fermer</li></ol></div><div id="b" class="col"><P>Mardi<P>Tom</div></div>
    <div id="c" style="padding: 8px"><p>Verglas</p><table><tr><td>Salle</table></div><p>Merci</p>`,
  'lists and quotations': `<p>Courses</p><OL><li>Pommes<li id="p">Poires<ul><li>Williams</li></ul></li></OL><p>Pause</p><ol start=3><li>Noix</li></ol><ol>
    <li>Miel</li><!-- --><li>Lait</li></ol><blockquote class="q"><p>Avant</p><p>Midi</p></blockquote><ul><li>Pain</ul><p dir="rtl">Fin</p>`,
  'a text typed without paragraphs': 'Bonjour\n\nLa cantine\nSalade & riz\n- Anne',
}

interface Seen {
  words: string
  number?: number
  box?: string
}

/** The lines of a stored text, with their numbers and boxes. */
function read(stored: string) {
  const lines: Seen[] = []
  let words = ''
  function end(holder: Element | null) {
    const entry = holder?.closest('li')
    const list = entry?.closest<HTMLOListElement>('ol')
    const isCounted = entry && list === entry.parentElement && !list?.parentElement?.closest('li')
    // Only entries directly in an outermost ordered list count. Where the list starts at 4, Ouvrir
    // gets 4 + 0 and Fermer 4 + 1. Comments aren't among the children, so they shift no number.
    const number = isCounted ? list!.start + [...list!.children].indexOf(entry) : undefined
    if (words.trim())
      lines.push({ words: words.trim().replace(/\s+/g, ' '), number, box: holder?.closest('div[id]')?.id })
    words = ''
  }
  function walk(node: Node) {
    const holder = node.parentElement
    // With no element around it, a line break in the text ends a line. Within one it is only a
    // blank.
    if (isText(node) && !holder) {
      const [first, ...others] = node.data.split('\n')
      words += first
      for (const line of others) {
        end(null)
        words += line
      }
    } else if (isText(node)) words += holder!.closest('strong') ? node.data.toUpperCase() : node.data
    else {
      const isLine = isBlock(node) || node.nodeName === 'BR'
      // Words before a block belong to what holds it, so they are closed before its contents are
      // walked.
      if (isLine) end(holder)
      node.childNodes.forEach(walk)
      if (isLine) end(node as Element)
    }
  }
  const { content } = parse(stored)
  content.childNodes.forEach(walk)
  end(null)
  return lines
}

it.each(Object.entries(texts).flatMap(([name, text]) => [1, 2, 3, 4, 5, 6].map((seed) => [name, seed, text] as const)))(
  'shows readers of %s what the editor showed, whatever is done to it (%i)',
  (_name, seed, stored) => {
    const holder = document.body.appendChild(document.createElement('div'))
    const made = createEditor(holder, { allowed: getPastedFormats(toolbars.full), submit: () => {} })
    const { editor } = made
    editor.scrollSelectionIntoView = () => {} // no line has a place here
    made.read(stored)
    // The same seed gives the same choices. Seeds 1 to 6 all pick the first line at first, as 6 *
    // 16807 is tiny beside the divisor. The next value is about 0.13 times the seed, which times 7
    // edits picks edit 0 for seed 1, edit 1 for seed 2, and so on up to 5.
    const choose = (count: number) => Math.floor(((seed = (seed * 16807) % 2147483647) / 2147483647) * count)
    const toWords = (line: Line) =>
      line
        .delta()
        .ops.map(({ insert, attributes }) => {
          if (typeof insert !== 'string') return 'Salle'
          return attributes?.bold ? insert.toUpperCase() : insert
        })
        .join('')
        .trim()
    const getLines = () => editor.getLines().filter(toWords)
    function press(key: string, index: number) {
      editor.focus()
      editor.setSelection(index, 0)
      editor.root.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
    }

    /** By the words with which the lines begin. */
    const boxes = new Map(read(stored).map(({ words, box }) => [words.split(' ')[0].toLowerCase(), box]))
    // Compared in small letters, since bold words are turned into capitals. A line joined to
    // another is known by the word in front.
    const getWord = (line: Line) => [...boxes.keys()].find((word) => toWords(line).toLowerCase().startsWith(word))!
    const getBox = (line: Line) => boxes.get(getWord(line))
    const edits = [
      (line: Line, index: number) => editor.insertText(index + line.length() - 1, ' !', 'user'),
      function addLine(line: Line, index: number) {
        // Nothing is ever taken out of the map, so its size gives a new word each time.
        const word = `neuf${boxes.size}`
        boxes.set(word, getBox(line))
        press('Enter', index + line.length() - 1)
        editor.insertText(index + line.length(), word, 'user')
      },
      (_line: Line, index: number) => press('Backspace', index),
      (line: Line, index: number) => deleteRange(editor, new Range(index, line.length())),
      function move(line: Line, index: number) {
        const word = getWord(line)
        const next = getLines()[getLines().indexOf(line) + 1]
        const { html, text } = editor.clipboard.onCopy(new Range(index, line.length()), true)
        deleteRange(editor, new Range(index, line.length()))
        // Before its old neighbour the line would be back in its own place, and needn't take the
        // box of that neighbour.
        const others = getLines().filter((each) => each !== next)
        const other = others[choose(others.length)]
        boxes.set(word, getBox(other))
        editor.clipboard.onPaste(new Range(editor.getIndex(other)), { html, text })
      },
      (line: Line, index: number) => editor.formatText(index, line.length() - 1, 'bold', true, 'user'),
      (line: Line, index: number) =>
        editor.formatLine(index, 1, 'list', getFormats(line).list ? false : 'ordered', 'user'),
    ]
    const done: string[] = []
    for (let step = 0; step < 12; step++) {
      const lines = getLines().filter((line) => line.length() > 1)
      // Moving rules out the line itself and the one behind it as places to go, so it needs three.
      if (lines.length < 3) break
      const line = lines[choose(lines.length)]
      const edit = edits[choose(edits.length)]
      done.push(`${edit.name || edits.indexOf(edit)} ${toWords(line)}`)
      edit(line, editor.getIndex(line))
      const shown = getLines().map((each): Seen => {
        const { list, indent } = getFormats(each)
        const number = list === 'ordered' && !indent ? getNumber(each) : undefined
        return { words: toWords(each).replace(/\s+/g, ' '), number, box: getBox(each) }
      })
      expect(read(made.write()), done.join(', ')).toEqual(shown)
    }
    while (editor.history.stack.undo.length) editor.history.undo()
    expect(made.write(), done.join(', ')).toBe(stored)
    holder.remove()
  },
)
