import { AttributeMap, type Delta, type Op } from 'quill/core'
import { escapeHtml } from '@/core/translations/expressions'
import { isBlockName } from '@/presentation/html/blocks'
import { Mention } from '@/components/ui/controls/richText/formats'
import type { Slice } from '@/components/ui/controls/richText/reading/split'

const pieces = /<[!/a-z][^<>]*>|&#?\w+;|\r\n|[^]/gi
/** A picture counts as a letter. */
const isTag = (piece: string) => /^<(?!img)./i.test(piece)
const isBlank = (sign: string) => /^(?:\s+|&nbsp;|&#160;)$/i.test(sign)

const isBreak = (tag: string) => /^<br\b/i.test(tag)
const isOfBlock = (tag: string) => isBlockName(/\w+/.exec(tag)?.[0] ?? '')

/** The tags in some HTML, but for elements that hold nothing else, and for as many breaks as lines have gone. */
function withoutWords(html: string, lineEnds: number) {
  const left: string[] = []
  for (const tag of (html.match(pieces) ?? []).filter(isTag)) {
    if (isBreak(tag) && lineEnds-- > 0) continue
    const ended = /^<\/([\w:]+)/.exec(tag)?.[1]
    if (ended && /^<([\w:]+)/.exec(left.at(-1) ?? '')?.[1] === ended) left.pop()
    else left.push(tag)
  }
  return left.join('')
}

/** Of several blanks in a row, the page shows one, and of those around a line none. */
function toHtml(text: string, before: string, next: string) {
  const holder = document.createElement('p')
  const isAfterBlank = /(?:^|[ \n])$/.test(before)
  holder.textContent = (isAfterBlank ? text.replace(/^ /, '\u00a0') : text).replace(
    next.startsWith(' ') ? / (?= |$)/g : / (?= )/g,
    '\u00a0',
  )
  return holder.innerHTML
}

const names = /\s(?:id|name)\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/gi

/** What parts the innermost line that is open at the end of some HTML. */
function part(html: string) {
  const open: string[] = []
  for (const tag of (html.match(pieces) ?? []).filter((piece) => /^<\/?[a-z]/i.test(piece) && !isBreak(piece))) {
    const name = /\w+/.exec(tag)![0].toLowerCase()
    if (!tag.startsWith('</')) open.push(tag)
    else
      open.splice(
        Math.max(
          open.findLastIndex((each) => each.toLowerCase().startsWith(`<${name}`)),
          0,
        ),
      )
  }
  const again = open.slice(Math.max(open.findLastIndex(isOfBlock), 0))
  const ends = again.map((tag) => `</${/\w+/.exec(tag)![0]}>`).reverse()
  return [...ends, ...again.map((tag) => tag.replace(names, ''))].join('')
}

/** A sign that somebody has put between letters, as the editor writes it. */
function toSign(insert: object) {
  if ('newLine' in insert) return '<br>'
  if ('mention' in insert) return Mention.create(insert.mention as never).outerHTML
}

/** How the editor writes the formats of words. */
const tags: Record<string, string> = {
  bold: '<strong>',
  italic: '<em>',
  underline: '<u>',
  color: '<span style="color: $;">',
  background: '<span style="background-color: $;">',
  size: '<span class="ql-size-$">',
  link: '<a href="$" rel="noopener noreferrer" target="_blank">',
}

/** Puts words into elements that give them formats. Undefined if there is one that it doesn't know. */
function mark(words: string, formats: [string, unknown][]) {
  if (formats.some(([format]) => !tags[format])) return
  const begun = formats.map(([format, value]) => tags[format].replace('$', () => escapeHtml(value)))
  const ends = begun.map((tag) => tag.replace(/^<(\w+).*/, '</$1>'))
  return begun.join('') + words + ends.reverse().join('')
}

type Place = [start: number, end: number]

/** Where the element stands that gives some words alone their format. */
function widen(html: string, [start, end]: Place): Place | undefined {
  if (html[start - 1] !== '>' || !html.startsWith('</', end)) return
  const begin = html.lastIndexOf('<', start - 1)
  const [, name = ''] = /^<(\w+)/.exec(html.slice(begin, start)) ?? []
  return name && !isBlockName(name) ? [begin, html.indexOf('>', end) + 1] : undefined
}

const countLetters = (html: string) =>
  (html.match(pieces) ?? []).filter((each) => !isTag(each) && !isBlank(each)).length
/** What the source may hold for a table or a mention. */
function countLettersOf({ insert }: Op) {
  if (typeof insert === 'string') return insert.replace(/\s/g, '').length
  const { image, kept = '', mention } = insert as { image?: string; kept?: string; mention?: { value: string } }
  return image ? 1 : countLetters(mention ? `@${mention.value}` : kept)
}

const toText = ({ insert }: Op) => {
  if (typeof insert === 'string') return insert
  return insert && 'newLine' in insert ? '\n' : '\uFFFC'
}
const getText = (lines: Delta) => lines.ops.map(toText).join('')
const countEmptyLines = (text: string) => text.match(/^[^\S\n]*$/gm)?.length ?? 0

/** An entry that only holds others has a sign for its readers, and no line in the editor. */
const isHollow = (html: string) => /<li\b[^<>]*>\s*<[ou]l\b/i.test(html)

/**
 * Makes in the source what has changed in its lines, of which the last one has no end: letters come and go, words get a
 * format, all else stays. Undefined if there is more to the change.
 */
export function correct({ source, isTyped }: Slice, old: Delta, change: Delta) {
  const text = getText(old)
  const textNow = getText(old.compose(change))
  const hasBreaks = isTyped || /<br/i.test(source)
  /** Of several lines that lie in one element, such as a quotation, each has its own. A whole list is more than that. */
  const canPart = !hasBreaks && text.includes('\n') && !/^\s*<[ou]l\b/i.test(source)
  // An empty line needs more than an empty paragraph to be seen.
  if (!isTyped && !canPart && countEmptyLines(textNow) > countEmptyLines(text)) return

  const signs = [...source.matchAll(pieces)].filter(([piece]) => !isTag(piece))
  const letters = [...signs.keys()].filter((index) => !isBlank(signs[index][0]))
  const getStart = (index: number) => signs[index]?.index ?? source.length
  const getEnd = (index: number) => (index ? signs[index - 1].index + signs[index - 1][0].length : 0)
  const isLetter = (index: number) => /\S/.test(text.charAt(index))

  /** The page shows several blanks as one, so a place is known by the letter beside it. */
  function find(index: number) {
    const count = old.slice(0, index).reduce((sum, op) => sum + countLettersOf(op), 0)
    const next = count ? letters[count - 1] + 1 : 0
    if (isLetter(index - 1)) return next
    const blanks = index - text.slice(0, index).trimEnd().length
    return isLetter(index) ? letters[count] : Math.min(next + blanks, letters[count] ?? signs.length)
  }

  /**
   * Tags may part two letters: what is added between these belongs beside the one that looks like it, or between both. There it
   * has no look but its own.
   */
  function findGap(index: number, place: number, attributes?: AttributeMap) {
    const isLike = (neighbour: number) => {
      const [op] = /[^\n]/.test(text.charAt(neighbour)) ? old.slice(neighbour, neighbour + 1).ops : []
      // Words beside a mention don't belong in it.
      const isOpen = op && !(typeof op.insert === 'object' && 'mention' in op.insert)
      return isOpen && !AttributeMap.diff(op.attributes, attributes)
    }
    const [isLikeLast, isLikeNext] = [isLike(index - 1), isLike(index)]
    const [end, start] = [getEnd(place), getStart(place)]
    if (isLikeLast && isLikeNext) return { gap: isLetter(index - 1) ? end : start, look: [] }
    if (isLikeLast) return { gap: end, look: [] }
    if (isLikeNext) return { gap: start, look: [] }
    const between = source.slice(end, start).match(pieces) ?? []
    const look = Object.entries(attributes ?? {})
    const upTo = (count: number) => ({ gap: end + between.slice(0, count).join('').length, look })
    if (isLetter(index - 1)) {
      const count = between.findIndex((tag) => !/^<\//.test(tag) || isOfBlock(tag) || isBreak(tag))
      return upTo(count < 0 ? between.length : count)
    }
    // An empty line has a break of its own.
    const isEmpty = /^(?:\n|$)/.test(text.slice(index))
    const before = text.slice(0, index)
    let lineEnds = before.length - before.trimEnd().length
    const own = between.findIndex((tag) => {
      const isLineEnd = isBreak(tag) || (end > 0 && isOfBlock(tag) && !tag.startsWith('</'))
      return isLineEnd && lineEnds-- <= 0
    })
    return upTo(isEmpty && own >= 0 ? own : between.findLastIndex((tag) => isOfBlock(tag) || isBreak(tag)) + 1)
  }

  let index = 0
  let indexNow = 0
  let done = 0
  let corrected = ''
  for (const { insert, delete: gone = 0, retain = 0, attributes } of change.ops) {
    if (typeof retain !== 'number') return
    const place = find(index)
    if (retain && attributes) {
      const isLinked = old.slice(index, index + retain).ops.some((op) => op.attributes?.link)
      if (isTyped || (isLinked && attributes.link)) return
      const [given, taken] = [true, false].map((isGiven) =>
        Object.entries(attributes).filter(([, value]) => Boolean(value) === isGiven),
      )
      const last = find(index + retain)
      for (let [first, next] = [place, place]; first < last; first = next) {
        // As far as no tag parts them.
        do next++
        while (next < last && getStart(next) === getEnd(next))
        const words: Place = [getStart(first), getEnd(next)]
        const marked = mark(source.slice(...words), given)
        const whole = taken.reduce<Place | undefined>((inner) => inner && widen(source, inner), words)
        if (marked === undefined || !whole) return
        corrected += source.slice(done, whole[0]) + marked
        done = whole[1]
      }
    }
    const added = typeof insert === 'string' ? insert.length : insert ? 1 : 0
    if (insert) {
      // Where lines are paragraphs, a new one is, too.
      if (typeof insert === 'string' && insert.includes('\n') && !hasBreaks && !canPart) return
      const isLineEnd = typeof insert === 'string' && !insert.replaceAll('\n', '')
      const { gap, look } = findGap(index, place, isLineEnd ? undefined : attributes)
      const [before, next] = [textNow.slice(0, indexNow), textNow.slice(indexNow + added)]
      const start = Math.max(done, gap)
      // Behind a tag, the page would overlook the typed end of a line.
      const typedEnd = isTyped && /^\r?\n/.exec(source.slice(start))?.[0]
      const lineEnd = canPart ? part(source.slice(0, start)) : typedEnd || '<br>'
      const lines = typeof insert === 'string' ? toHtml(insert, before, next).split('\n') : []
      const isAlone = (turn: number) =>
        (turn > 0 || /(?:^|\n)$/.test(before)) && (turn < lines.length - 1 || /^(?:\n|$)/.test(next))
      const written = canPart ? lines.map((line, turn) => line || (isAlone(turn) ? '<br>' : '')) : lines
      const html = typeof insert === 'string' ? written.join(lineEnd) : toSign(insert)
      const marked = html && mark(html, look)
      if (!marked) return
      corrected += source.slice(done, start) + marked
      done = start
    }
    index += retain + gone
    indexNow += retain + added
    if (!gone) continue
    const [start, end] = [Math.max(done, getEnd(place)), getStart(find(index))]
    corrected +=
      source.slice(done, start) +
      withoutWords(source.slice(start, end), text.slice(index - gone, index).split('\n').length - 1)
    done = end
  }
  corrected += source.slice(done)
  return isHollow(corrected) && !isHollow(source) ? undefined : corrected
}
