import { getTexts, toMarkup } from '@/presentation/html/markup'
import { withoutLimits } from '@/presentation/html/styles'
import type { Line } from '@/components/ui/controls/richText/lines'
import { Kept } from '@/components/ui/controls/richText/formats'
import { hideGround } from '@/components/ui/controls/richText/ground'
import { hideNumber } from '@/components/ui/controls/richText/lists'
import { findNext } from '@/components/ui/controls/richText/reading/entries'

const getDepth = ({ className }: Element) => Number(/ql-indent-(\d)/.exec(className)?.[1] ?? 0)

const isAligned = ({ className, style }: HTMLElement) => /ql-align/.test(className) || style.textAlign !== ''

/** Between an entry and one that stands two levels deeper: nobody sees it. */
function createStep() {
  const entry = document.createElement('li')
  entry.style.listStyle = 'none'
  return entry
}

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
      else (outer.lastElementChild ?? outer.appendChild(createStep())).append(inner)
      open.push(inner)
    }
    // What lies in an entry stands where that one does, unless it says something else.
    if (open[depth].parentElement?.closest('[class*=ql-align]') && !isAligned(entry)) entry.style.textAlign = 'left'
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

const hasPlainWords = (line: Line) =>
  line.delta().ops.some(({ insert, attributes }) => typeof insert === 'string' && insert.trim() && !attributes?.color)

/** Of blanks alone: pages would give it no height. */
const isBlank = (line: Line) => line.delta().ops.every(({ insert }) => typeof insert === 'string' && !insert.trim())

/**
 * Lines that the editor has drawn, in the form in which they are stored. In a box that aligns them, those on the left have
 * to say so, and in a coloured one those without a colour.
 */
export function toStoredForm(lines: Line[], { isInMiddle = false, isColored = false } = {}) {
  const { content } = document.createElement('template')
  for (const line of lines) {
    const { domNode } = line
    const copy = content.ownerDocument.importNode(domNode as HTMLElement, true)
    for (const name of ['origin', 'home', 'countsFrom']) delete copy.dataset[name]
    hideGround(copy)
    hideNumber(copy)
    if (copy.matches('.kept')) copy.innerHTML = Kept.value(domNode as HTMLElement)
    if (isInMiddle && !isAligned(copy)) copy.style.textAlign = 'left'
    if (isColored && hasPlainWords(line)) copy.style.color = 'initial'
    if (isBlank(line)) copy.innerHTML = '<br>'
    if (!copy.matches('li')) content.append(copy)
    else if (content.lastElementChild?.matches('ol')) content.lastElementChild.append(copy)
    else content.appendChild(document.createElement('ol')).append(copy)
  }
  for (const line of content.querySelectorAll<HTMLElement>('[data-line]')) {
    delete line.dataset.line
    const style = withoutLimits(line.getAttribute('style') ?? '')
    if (style) line.setAttribute('style', style)
    else line.removeAttribute('style')
  }
  for (const picture of content.querySelectorAll<HTMLElement>('img[data-look]')) {
    picture.setAttribute('style', picture.dataset.look!)
    delete picture.dataset.look
  }
  content.querySelectorAll('.ql-cursor').forEach((element) => element.remove())
  for (const sign of content.querySelectorAll('.new-line')) {
    // The last line of an entry would have no height.
    if (!findNext(sign)) sign.after(document.createElement('br'))
    sign.replaceWith(document.createElement('br'))
  }
  content.querySelectorAll('.mention').forEach((mention) => (mention.textContent = mention.textContent))
  for (const text of getTexts(content))
    // Of several blanks in a row, the page would show one.
    if (!text.parentElement?.closest('.kept'))
      text.data = text.data.replaceAll('\uFEFF', '').replace(/ (?= )/g, '\u00a0')
  content.querySelectorAll('ol:has(> li[data-list])').forEach(nestList)
  content.querySelectorAll<HTMLElement>('.ql-video[data-address]').forEach(toStoredPlayer)
  content.querySelectorAll('.kept').forEach((frame) => frame.replaceWith(...frame.childNodes))
  return toMarkup(content)
}
