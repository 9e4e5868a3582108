import { breakLines } from '@/presentation/html/breaks'
import { getTexts, isBlock, parse, toMarkup } from '@/presentation/html/markup'
import { sanitize } from '@/presentation/html/sanitize'

/** What the editor has no format for. */
const pieces = 'table, pre, hr, figure, dl, details, video, audio, .cols'

/** A stored text as the editor reads it. Typed line breaks stay, and so does what the editor can't write itself. */
export function toEditorForm(stored: string) {
  const { content } = parse(stored)
  if (![...content.children].some(isBlock)) getTexts(content).forEach((text) => breakLines(text))
  for (const piece of content.querySelectorAll(pieces)) {
    if (piece.parentElement?.closest(pieces)) continue
    const frame = document.createElement('div')
    frame.className = 'kept'
    piece.replaceWith(frame)
    frame.append(piece)
  }
  return toMarkup(content)
}

const getDepth = ({ className }: Element) => Number(/ql-indent-(\d)/.exec(className)?.[1] ?? 0)

/** The editor's flat list as lists within lists, which every reader understands, e-mail programs included. */
function nestList(flat: Element) {
  const open: Element[] = []
  for (const entry of flat.querySelectorAll<HTMLElement>(':scope > li')) {
    const depth = getDepth(entry)
    const { list } = entry.dataset
    const kind = list === 'ordered' ? 'ol' : 'ul'
    if (list === 'ordered' || list === 'bullet') delete entry.dataset.list
    entry.classList.remove(`ql-indent-${depth}`)
    if (!entry.className) entry.removeAttribute('class')

    open.length = Math.min(open.length, depth + 1)
    if (open[depth]?.localName !== kind) open.length = Math.min(open.length, depth)
    while (open.length <= depth) {
      const inner = document.createElement(open.length === depth ? kind : 'ul')
      const outer = open.at(-1)
      if (!outer) flat.before(inner)
      else (outer.lastElementChild ?? outer.appendChild(document.createElement('li'))).append(inner)
      open.push(inner)
    }
    open[depth].append(entry)
  }
  flat.remove()
}

const playerAttributes = ['class', 'width', 'height']

/** Without what only its drawing in the page needs. */
function toStoredPlayer(drawn: HTMLElement) {
  const player = document.createElement('iframe')
  for (const name of playerAttributes)
    if (drawn.hasAttribute(name)) player.setAttribute(name, drawn.getAttribute(name)!)
  player.setAttribute('frameborder', '0')
  player.setAttribute('allowfullscreen', 'true')
  player.setAttribute('src', drawn.dataset.address!)
  drawn.replaceWith(player)
}

/** What the editor has drawn, block by block, in the form in which it is stored. */
function toBlocks(drawn: string) {
  const { content } = parse(drawn)
  content.querySelectorAll('.ql-ui, .ql-cursor').forEach((element) => element.remove())
  content.querySelectorAll('.mention').forEach((mention) => (mention.textContent = mention.textContent))
  for (const text of getTexts(content))
    // Of several blanks in a row, the page would show one.
    text.data = text.data.replaceAll('\uFEFF', '').replace(/ (?= )/g, '\u00a0')
  content.querySelectorAll('ol:has(> li[data-list])').forEach(nestList)
  content.querySelectorAll<HTMLElement>('iframe[data-address]').forEach(toStoredPlayer)
  content.querySelectorAll('.kept').forEach((frame) => frame.replaceWith(...frame.childNodes))
  return [...content.children].map(({ outerHTML }) => outerHTML)
}

/** Whether the gate for stored HTML lets an element pass with all it has. */
function isHarmless(element: Element) {
  const all = [element, ...element.querySelectorAll('*')]
  const clean = parse(sanitize(element.outerHTML)).content.querySelectorAll('*')
  return (
    all.length === clean.length &&
    all.every((each, index) =>
      [...each.attributes].every(({ name, value }) => name === 'rel' || clean[index].getAttribute(name) === value),
    )
  )
}

/** Words and pictures alone, to find a block again whatever its form. */
const getSubstance = (element: Element) =>
  element.textContent.replace(/\s+/g, '') +
  [...element.querySelectorAll('[src]')].map((each) => each.getAttribute('src')).join()

/**
 * Writes what the editor has drawn. Blocks that nobody has touched since `stored` was opened come back as they were,
 * in whatever form they were written.
 */
export function createWriter(stored: string, drawn: string) {
  const opened = toBlocks(drawn)
  const whole = opened.join('')
  const substances = opened.map((block) => getSubstance(parse(block).content.firstElementChild!))
  const originals = new Map<string, string>()
  let place = 0
  for (const element of parse(stored).content.children) {
    const substance = getSubstance(element)
    const found = substances.indexOf(substance, place)
    if (!substance || found < 0) continue
    place = found + 1
    if (isHarmless(element)) originals.set(opened[found], element.outerHTML)
  }

  return (now: string) => {
    const blocks = toBlocks(now)
    return blocks.join('') === whole ? stored : blocks.map((block) => originals.get(block) ?? block).join('')
  }
}
