import type { Delta } from 'quill/core'
import { dropGround, getGiven, isFrame } from '@/components/ui/controls/richText/ground'
import {
  getContents,
  getEdges,
  getFormats,
  getKey,
  joinLines,
  type Line,
} from '@/components/ui/controls/richText/lines'
import type { Entry } from '@/components/ui/controls/richText/lists'
import type { Block } from '@/components/ui/controls/richText/reading/blocks'
import { isList, type Box, type Slice } from '@/components/ui/controls/richText/reading/split'
import type { Run } from './arrange'
import { correct } from './correct'
import { beginsOpen, type Piece } from './joinParts'
import { keepLinks } from './keepLinks'
import { likeSource } from './likeSource'
import { isSeenAs, shareOut } from './shareOut'
import { toStoredForm } from './storedForm'

export const join = (lines: Line[]) => joinLines(lines.map(getContents))
/** The last line ends anyway. */
const withoutEnd = (lines: Delta) =>
  typeof lines.ops.at(-1)?.insert === 'string' ? lines.slice(0, lines.length() - 1) : lines

function createList(name: string): Box {
  return { name, begin: `<${name}>`, parts: [], end: `</${name}>` }
}

/** Lines as they are written, an entry of a list without the list. */
function toPiece(html: string): Piece {
  const [, name, entry] = /^<([ou]l)>([^]*)<\/\1>$/.exec(html) ?? []
  return name ? { html: entry, isNew: true, list: createList(name) } : { html, isNew: true }
}

/** The tag that begins a list says how it counts. The one of a checklist speaks for all its entries. */
function keepListTag(source: string, pieces: Piece[]) {
  const [first, ...others] = pieces
  const [, begin, name = ''] = /^\s*(<([ou]l)\b(?:"[^"]*"|'[^']*'|[^"'<>])*>)/i.exec(source) ?? []
  const isKept = begin && first.list?.name === name.toLowerCase() && !/data-checked/i.test(begin)
  return isKept ? [{ ...first, list: { ...first.list!, begin } }, ...others] : pieces
}

/** The first line that comes from a block is that block, unless it has been moved or changed and another one hasn't. */
function findFirst(runs: Run[]) {
  const first = new Map<Block, Run>()
  const unmoved = runs.filter(({ block, home }) => block === home)
  const unchanged = unmoved.filter(({ home, groups }) => groups.flat().some((line) => home.keys.includes(getKey(line))))
  for (const run of [...unchanged, ...unmoved, ...runs])
    if (run.block && !first.has(run.block)) first.set(run.block, run)
  return first
}

/** Writes the lines beside each block: what nobody has changed as it is stored, and the rest as like that as can be. */
export function writeLines(runs: Run[], entries: Map<Line, Entry>, read: (slice: Slice) => Delta[]) {
  const first = findFirst(runs)

  function writeAnew(groups: Line[][], home: Block, block?: Block): Piece[] {
    const { isInMiddle, color, background } = getGiven(home, read)
    // On a coloured ground, only the colour that goes with it can be read.
    const given = { isInMiddle, isColored: Boolean(color && !background) }
    return groups.map((lines) => ({
      ...toPiece(keepLinks(toStoredForm(lines, given), block)),
      entry: entries.get(lines[0]),
    }))
  }

  /** With other letters or formats in it, if they are all that has changed. */
  function writeCorrected(block: Block, lines: Line[], change?: Delta) {
    const now = join(lines)
    const before = withoutEnd(block.shown)
    const source = correct(block, before, change ?? before.diff(withoutEnd(now)))
    if (source === undefined) return
    const wanted = block.read.compose(block.shown.diff(now))
    const given = getGiven(block, read)
    const seen = joinLines(read({ ...block, source }))
    return isSeenAs(dropGround(wanted, given), dropGround(seen, given)) ? source : undefined
  }

  /** Whether a block looks the same beside another one. */
  function canStand(block: Block, { boxes }: Block) {
    // Its words would be glued to those beside them.
    if (beginsOpen(block.source)) return false
    const around = [...boxes.filter(isFrame), ...block.boxes.filter(isList)]
    return !block.read.diff(joinLines(read({ ...block, boxes: around }))).length()
  }

  function writeRun(run: Run, isAlone: boolean): Piece[] {
    const { block, home, groups } = run
    const anew = () => writeAnew(groups, home, block)
    if (!block) return anew()
    const { source, size, isTyped, edges, keys } = block
    const isMoved = block !== home
    const isFirst = first.get(block) === run
    // A whole list has its tag once.
    if (isMoved && !canStand(block, home)) return anew()
    if (edges && !isFirst) return anew()

    const isUnbroken = (lines: Line[]) => !edges || edges === getEdges(lines)
    const isSame = (lines: Line[]) =>
      lines.length === keys.length && lines.every((line, index) => getKey(line) === keys[index]) && isUnbroken(lines)
    function toOwn(html: string, [line]: Line[]): Piece {
      const entry = edges ? undefined : entries.get(line)
      const list = entry && createList(getFormats(line).list === 'ordered' ? 'ol' : 'ul')
      return isMoved ? { html, entry, list, isNew: true } : { html, entry }
    }
    /** With those that have come before and behind it. */
    const writeAmong = (html: string, start: number, end: number) => [
      ...writeAnew(groups.slice(0, start), home, block),
      toOwn(html, groups[start]),
      ...writeAnew(groups.slice(end), home, block),
    ]

    const lines = groups.flat()
    const isWhole = isAlone || !isTyped
    const whole = isWhole && (isSame(lines) ? source : isUnbroken(lines) ? writeCorrected(block, lines) : undefined)
    if (typeof whole === 'string') {
      if (isFirst) return [toOwn(whole, lines)]
      const [written, ...others] = anew()
      return others.length ? [written, ...others] : [toOwn(likeSource(whole, written.html), lines)]
    }
    const same = isFirst ? groups.findIndex((_, index) => isSame(groups.slice(index, index + size).flat())) : -1
    if (isTyped) {
      // Beside others, a line without an element of its own gets one.
      const html = `<p>${source}</p>`
      const isLine = same >= 0 && !block.read.diff(joinLines(read({ ...block, source: html, isTyped: false }))).length()
      return isLine ? writeAmong(html, same, same + size) : anew()
    }
    if (same >= 0) return writeAmong(source, same, same + size)

    const texts = groups.map((each) => withoutEnd(join(each)))
    const shares = shareOut(withoutEnd(block.shown), texts)
    if (size > 1) {
      const [begin, end] = [shares.findIndex(({ kept }) => kept), shares.findLastIndex(({ kept }) => kept) + 1]
      const own = groups.slice(Math.max(begin, 0), end)
      const isAmong = own.length > 0 && own.length < groups.length && isUnbroken(own.flat())
      const corrected = isAmong ? writeCorrected(block, own.flat()) : undefined
      return corrected === undefined ? keepListTag(source, anew()) : writeAmong(corrected, begin, end)
    }
    const most = shares.findIndex(({ kept }) => shares.every((other) => other.kept <= kept))
    return groups.map((each, index) => {
      const { change, kept } = shares[index]
      const [written] = writeAnew([each], home, block)
      const isPart = kept * 2 > texts[index].length() && !beginsOpen(source)
      const html = index === most || isPart ? writeCorrected(block, each, change) : undefined
      if (html === undefined) return written
      return toOwn(index === most && isFirst ? html : likeSource(html, written.html), each)
    })
  }

  return (home: Block, beside: Run[]): Piece[] => {
    // Lines that nothing but a break parts are written together.
    const isLoose = home.isTyped || /<br/i.test(home.source)
    if (beside.length > 1 && isLoose && beside.some(({ block }) => block === home)) {
      const groups = beside.flatMap((run) => run.groups)
      const html = writeCorrected(home, groups.flat())
      if (html !== undefined) return [{ html, entry: entries.get(groups[0][0]) }]
    }
    return beside.flatMap((run) => writeRun(run, beside.length === 1))
  }
}
