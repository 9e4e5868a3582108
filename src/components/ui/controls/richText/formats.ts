import { Parchment } from 'quill/core'
import { BlockEmbed } from 'quill/blots/block'
import Embed from 'quill/blots/embed'
import { DirectionAttribute } from 'quill/formats/direction'
import Image from 'quill/formats/image'
import Link from 'quill/formats/link'
import List from 'quill/formats/list'
import Video from 'quill/formats/video'
import { escapeHtml } from '@/core/translations/expressions'
import { isAllowedImage } from '@/presentation/html/addresses'
import { linkFrames, mayFrame } from '@/presentation/html/burdens'
import { leadToServer } from '@/presentation/html/finish'
import { parse } from '@/presentation/html/markup'
import { sanitize } from '@/presentation/html/sanitize'
import { Quill } from '@/services/quill'
import { isOrigin } from './origins'

const { Attributor, ClassAttributor, Scope, StyleAttributor } = Parchment

/** What pictures and pieces are stored as, whatever they show and whatever somebody opens in them. */
const contents = new WeakMap<HTMLElement, string>()

/** Without the library's element before each entry: Firefox leads the caret into it, and no letter arrives there. */
export class ListEntry extends List {
  attachUI() {}
}

export class SafeLink extends Link {
  static sanitize = (address: string) => Quill.toLinkAddress(address)
}

/** A style as far as readers see it. */
const cleanStyle = (name: string, style: string) =>
  parse(sanitize(`<${name} style="${escapeHtml(style)}">`)).content.firstElementChild?.getAttribute('style') ?? ''

export class Picture extends Image {
  static sanitize = (address: string) => (isAllowedImage(address) ? address : '//:0')

  static create(address: string) {
    const picture = super.create(address) as HTMLElement
    contents.set(picture, picture.getAttribute('src')!)
    const holder = new DocumentFragment()
    holder.append(picture)
    leadToServer(holder)
    return holder.removeChild(picture)
  }

  static value = (picture: HTMLElement) => contents.get(picture) ?? picture.getAttribute('src')

  static formats(picture: HTMLElement) {
    const look = picture.dataset.look ?? picture.getAttribute('style')
    return { ...super.formats(picture), ...(look && { look }) }
  }

  /** Its size, and whether words stand beside it. */
  format(name: string, value: string) {
    if (name !== 'look') return super.format(name, value)
    const picture = this.domNode as HTMLElement
    picture.dataset.look = value
    picture.style.cssText = cleanStyle('img', value)
  }
}

const countFrames = () => document.querySelectorAll('.ql-editor iframe').length

/** A player. It keeps its address also where the platform doesn't let it be shown. */
export class Player extends Video {
  static create(address: string) {
    if (!mayFrame(countFrames())) return Player.createSign(address)
    const frame = super.create('about:blank') as HTMLElement
    const shown = parse(sanitize(`<iframe src="${escapeHtml(address)}"></iframe>`)).content.firstElementChild
    for (const { name, value } of shown?.attributes ?? []) frame.setAttribute(name, value)
    frame.dataset.address = Quill.toLinkAddress(address)
    return frame
  }

  /** Stands for one more than a page can bear. */
  static createSign(address: string) {
    const sign = document.createElement('div')
    sign.className = this.className
    sign.contentEditable = 'false'
    sign.textContent = sign.dataset.address = Quill.toLinkAddress(address)
    return sign
  }

  static value = (frame: HTMLElement) => frame.dataset.address ?? frame.getAttribute('src')
}

/** A piece within a line, beside which people write. */
class Sign extends Embed {
  /** The library puts the caret behind what the last change has added: before a word that a phone has put together. */
  update(changes: MutationRecord[], context: Record<string, unknown>) {
    super.update([...new Map(changes.map((change) => [change.target, change])).values()], context)
  }
}

interface MentionValue {
  id: string
  value: string
}

/** A colleague, written as one piece. */
export class Mention extends Sign {
  static blotName = 'mention'
  static className = 'mention'
  static tagName = 'SPAN'

  static create({ id, value }: MentionValue) {
    const node = super.create() as HTMLElement
    Object.assign(node.dataset, { denotationChar: '@', id, value })
    node.textContent = `@${value}`
    return node
  }

  static value({ dataset, textContent }: HTMLElement) {
    const value = dataset.value ?? textContent.replace('@', '').trim()
    return dataset.id ? { id: dataset.id, value } : undefined
  }
}

/** Where an entry of a list goes on in another line. */
export class NewLine extends Sign {
  static blotName = 'newLine'
  static className = 'new-line'
  static tagName = 'SPAN'

  static create() {
    const node = super.create() as HTMLElement
    node.append(document.createElement('br'))
    return node
  }
}

/** What the editor has no format for, such as a table: shown, moved or removed as one piece, never rewritten. */
export class Kept extends BlockEmbed {
  static blotName = 'kept'
  static className = 'kept'
  static tagName = 'DIV'

  static create(html: string) {
    const node = super.create() as HTMLElement
    node.setAttribute('contenteditable', 'false')
    node.innerHTML = sanitize(html)
    contents.set(node, node.innerHTML || ' ') // nothing at all is no value to the library
    leadToServer(node)
    linkFrames(node, countFrames())
    return node
  }

  static value = (node: HTMLElement) => contents.get(node) ?? node.innerHTML

  /** Copied. An entity stands for a plain blank there. */
  html() {
    return this.domNode.outerHTML.replaceAll('&nbsp;', '\u00a0')
  }

  /** Whoever formats the whole text leaves it as it is. */
  format(name: string, value: unknown) {
    if (isOrigin(name)) super.format(name, value)
  }
}

const isOfLine = /^\s*(border|clear|line-height|margin|padding|text-indent)/i

/** The indent, spacing and border of a line, as far as readers see them. */
class LineStyle extends Attributor {
  add(line: HTMLElement, style: string) {
    const declarations = cleanStyle('p', style).split(';')
    line.style.cssText = declarations.filter((each) => isOfLine.test(each)).join(';')
    return super.add(line, style)
  }

  remove(line: HTMLElement) {
    line.removeAttribute('style')
    super.remove(line)
  }
}

/** Sizes, fonts and directions that no button offers, but that texts written elsewhere have. */
export const quietFormats = [
  new StyleAttributor('fontSize', 'font-size', { scope: Scope.INLINE }),
  new StyleAttributor('fontFamily', 'font-family', { scope: Scope.INLINE }),
  new ClassAttributor('font', 'ql-font', { scope: Scope.INLINE }),
  DirectionAttribute,
  new LineStyle('line', 'data-line', { scope: Scope.BLOCK }),
  /** Where a numbered list that was typed or pasted counts from. Assistants write a "data-start" of theirs on each entry. */
  new Attributor('start', 'data-counts-from', { scope: Scope.BLOCK }),
]
