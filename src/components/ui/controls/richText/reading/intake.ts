import { Delta, Parchment, type Range } from 'quill/core'
import Clipboard from 'quill/modules/clipboard'
import { isClosed, toLines } from '@/components/ui/controls/richText/lines'
import { writeStarts } from '@/components/ui/controls/richText/lists'
import { leaveOrigins } from '@/components/ui/controls/richText/origins'
import { isClickedLine } from '@/components/ui/controls/richText/typing/clicks'
import { deleteRange } from '@/components/ui/controls/richText/typing/deleteRange'
import { hasBreak, putLines } from '@/components/ui/controls/richText/typing/putLines'
import { withoutHeaps } from '@/core/accents'
import { order } from '@/presentation/html/order'
import { toEditorForm } from './editorForm'
import { endLine, joinEntries } from './entries'
import { keepHardBlanks, keepLastBlank, loosenBlanks, writeBlanks } from './hardBlanks'
import { markLeft, unmarkLeft } from './leftLines'
import { centerLines, giveLooks } from './looks'
import { dropPageColors, hasPictures, keepFormats, readEmoji, readTables, toPlainText } from './paste'
import { getTags, type Slice } from './split'
import { hasStarts, hasWordLists, readStarts, readWordLists } from './wordLists'

const hasPieces = (html: string) => /<table\b|\bkept\b/i.test(html)

/** Read as a whole page: what its lists are, a word processor says beside the text. */
function readPage(html: string, allowed: string[]) {
  const page = new DOMParser().parseFromString(order(html, true), 'text/html')
  // Copied from another text, where the editor kept it as one piece.
  const canKeep = allowed.includes('kept')
  if (!canKeep) page.querySelectorAll('.kept').forEach((frame) => frame.replaceWith(...frame.childNodes))
  readEmoji(page)
  readTables(page, canKeep)
  readWordLists(page)
  readStarts(page)
  return page.documentElement.outerHTML
}

/** What the library reads otherwise than readers see it. */
export const matchers = [
  [Node.TEXT_NODE, keepHardBlanks],
  [Node.ELEMENT_NODE, endLine],
  [Node.ELEMENT_NODE, markLeft],
  ['center', centerLines],
]

/** Its words stand between all that begins in it and all that ends. */
const plainBlock = /^((?:<[a-z][^<>]*>)+)([^\s<>&](?: ?[^\s<>&]){0,500})((?:<\/[a-z][^<>]*>)+)$/i
const sample = 'a'

/** The way in for stored texts and for what is pasted, and the way out for what is copied. */
export class Intake extends Clipboard {
  /** What was copied here last comes back as it was, with colleagues who are mentioned in it. */
  private copied?: { text: string; html: string; contents: Delta }
  private samples = new Map<string, Delta[]>()

  /** What is pasted. */
  convert(...[{ html, text }, formats]: Parameters<Clipboard['convert']>) {
    const { allowed } = this.options as unknown as { allowed: string[] }
    const isRead = [hasPieces, hasWordLists, hasStarts, hasPictures].some((has) => html && has(html))
    // Windows ends lines with two signs.
    const content = { text: text?.replace(/\r\n?/g, '\n'), html: isRead ? readPage(html!, allowed) : html }
    const { ops } = super.convert(content, formats)
    if (html) loosenBlanks(ops)
    if (html) dropPageColors(ops, html)
    return new Delta(keepFormats(ops, allowed))
  }

  onCaptureCopy(event: ClipboardEvent, isCut = false) {
    const [range] = this.quill.selection.getRange()
    const isTaken = event.defaultPrevented || !range
    super.onCaptureCopy(event)
    if (isCut && !isTaken) deleteRange(this.quill, range)
  }

  onCopy(range: Range, isCut: boolean) {
    const { index, length } = range
    const contents = this.quill.getContents(index, length)
    const html = writeStarts(super.onCopy(range, isCut).html, this.quill.getLines(index, length))
    const copied = { html: leaveOrigins(writeBlanks(html)), text: toPlainText(contents.ops) }
    const [[first], [last]] = [this.quill.getLine(index), this.quill.getLine(index + length)]
    // Lines stay such where the last break isn't selected. The one that ends a text can't be.
    const isWords = !hasBreak(contents) && !isClosed(contents.slice(length - 1))
    if (isWords && (isClickedLine(this.quill, range) || first !== last)) contents.insert('\n', last?.formats())
    this.copied = { ...copied, contents }
    return copied
  }

  onPaste(range: Range, content: Parameters<Clipboard['onPaste']>[1]) {
    const { text = '', html = '' } = content
    const isOwn = this.copied && text.replaceAll('\r', '') === this.copied.text && html.includes(this.copied.html)
    const pasted = isOwn ? this.copied!.contents : this.convert(content, this.quill.getFormat(range.index))
    putLines(this.quill, range, pasted, !html)
  }

  convertHTML(html: string) {
    return unmarkLeft(super.convertHTML(order(withoutHeaps(html), true)))
  }

  normalizeHTML(page: Document) {
    super.normalizeHTML(page)
    page.querySelectorAll('script, style, title, template').forEach((element) => element.remove())
    giveLooks(page)
    joinEntries(page)
  }

  /** The lines of a stored text, or of some of it. Of blocks that differ in their words alone, one is enough. */
  read(slice: Slice) {
    const { source, boxes } = slice
    const [block, before, words, behind] = plainBlock.exec(source) ?? []
    if (!block) return keepLastBlank(source, this.readAnew(slice))
    const key = [...boxes.map(({ begin }) => begin), before, behind].join('')
    if (!this.samples.has(key)) this.samples.set(key, this.readAnew({ ...slice, source: before + sample + behind }))
    const lines = this.samples.get(key)!
    const [first, ...others] = lines.length === 1 ? lines[0].ops : []
    const text = first?.insert
    if (typeof text !== 'string' || !text.startsWith(sample)) return this.readAnew(slice)
    return [new Delta([{ ...first, insert: words + text.slice(sample.length) }, ...others])]
  }

  private readAnew({ source, boxes, isTyped }: Slice) {
    if (!/[^ \t\r\n\f]/.test(source)) return []
    const isOfLine = (format: string) => this.quill.scroll.query(format, Parchment.Scope.BLOCK) !== null
    const toDeltas = (html: string) => {
      const lines = toLines(this.convertHTML(html), isOfLine)
      // What holds a table ends there: the library adds a line for it.
      const isAdded = lines.length > 1 && isClosed(lines.at(-2)!) && lines.at(-1)!.length() === 1
      return isAdded && !isClosed(lines.at(-1)!) ? lines.slice(0, -1) : lines
    }
    const html = toEditorForm(source, isTyped)
    if (!boxes.length) return toDeltas(html)
    // Between the blocks of a box, there may be nothing to see.
    const isSeen = /^<(?:li|p)\b[^<>]*>\s*[^\s<]/i.test(html) || toDeltas(html).length > 0
    return isSeen ? toDeltas(getTags(boxes) + html) : []
  }
}
