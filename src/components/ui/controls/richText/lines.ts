import { AttributeMap, Delta, type Op } from 'quill/core'
import type Quill from 'quill/core'
import { toLook } from './origins'

/** A line of an editor, or a piece that stands for one. */
export type Line = ReturnType<Quill['getLines']>[number]

/** The formats of a line, as a heading or an entry of a list has them. */
export const getFormats = (line: Line) => (line.formats() ?? {}) as AttributeMap & { list?: string; indent?: number }

/** A piece has formats that only its contents tell. */
export const getOrigins = (line: Line) =>
  (line.delta().ops.at(-1)?.attributes ?? {}) as { origin?: string; home?: string }

/**
 * Tells beside which block of the stored text a line stands that is put at this place. Between those that were around it, it
 * has come back to its own, and needs no other.
 */
export function findHome(editor: Quill, index: number) {
  const isKnown = (home?: string) => home !== undefined
  const getHomes = (lines: Line[]) => lines.map(getOrigins).map(({ origin, home = origin }) => home)
  const before = getHomes(index ? editor.getLines(0, index) : []).findLast(isKnown)
  const [here, ...behind] = getHomes(editor.getLines(index))
  const next = here ?? behind.find(isKnown)
  const home = here ?? before ?? next
  const isBack = (origin: number) => Number(before ?? -1) < origin && origin < Number(next ?? Infinity)
  return (origin?: string) => (isBack(Number(origin)) ? undefined : home)
}

const isPiece = ({ insert }: Op) => typeof insert === 'object' && ('kept' in insert || 'video' in insert)

/** Whether nobody can write in it. */
export const isClosed = ({ ops }: Delta) => ops.length > 0 && isPiece(ops[0])

const isSameLook = (one: Op, other: Op) =>
  one.attributes === other.attributes ||
  Boolean(one.attributes && other.attributes && !AttributeMap.diff(one.attributes, other.attributes))

/** One after the other, as `concat` does it for two: that copies all that is there for each line. */
export function joinLines(lines: Delta[]) {
  const all: Op[] = []
  for (const { ops } of lines) {
    const [last, next] = [all.at(-1), ops.at(0)]
    const isOne = last && next && typeof last.insert === 'string' && typeof next.insert === 'string'
    if (isOne && isSameLook(last, next)) all.push({ ...next, insert: `${all.pop()!.insert as string}${next.insert}` })
    else if (next) all.push(next)
    for (const op of ops.slice(1)) all.push(op)
  }
  return new Delta(all)
}

/** Splits what was read into lines, each with its end and the formats that `isOfLine` tells from those of words. */
export function toLines({ ops }: Delta, isOfLine: (format: string) => boolean) {
  const lines: Delta[] = []
  let line = new Delta()
  const end = (last: Op) => {
    lines.push(line.concat(new Delta([last])))
    line = new Delta()
  }
  for (const op of ops)
    if (typeof op.insert === 'string') {
      const formats = Object.entries(op.attributes ?? {})
      const ofWords = Object.fromEntries(formats.filter(([name]) => !isOfLine(name)))
      const attributes = Object.fromEntries(formats.filter(([name]) => isOfLine(name)))
      const [text, ...others] = op.insert.split('\n')
      line.insert(text, ofWords)
      for (const next of others) {
        end(Object.keys(attributes).length ? { insert: '\n', attributes } : { insert: '\n' })
        line.insert(next, ofWords)
      }
    } else {
      if (isPiece(op) && line.length()) end({ insert: '\n' })
      if (isPiece(op)) end(op)
      else line.push(op)
    }
  if (line.ops.some(({ insert }) => typeof insert !== 'string' || insert.trim())) end({ insert: '\n' })
  return lines
}

const isInList = (line: Line) => line.parent !== line.scroll
/** Whether it belongs to the entry before it. */
const isInEntry = (line: Line | null) =>
  line !== null && isInList(line) && line.prev !== null && Boolean(getFormats(line).indent)
const looks = new WeakMap<Delta, Delta>()
const keys = new WeakMap<Delta, string>()

/** What a line holds, wherever it comes from. */
export function getContents(line: Line) {
  const delta = line.delta()
  if (!looks.has(delta)) looks.set(delta, toLook(delta))
  return looks.get(delta)!
}

/** Tells lines apart. An entry that has got others within it, or lost them, has changed. */
export function getKey(line: Line) {
  const contents = getContents(line)
  const sort = (name: string, value: unknown) =>
    name === 'attributes' ? Object.entries(value as object).sort() : value
  if (!keys.has(contents)) keys.set(contents, JSON.stringify(contents.ops, sort))
  return keys.get(contents)! + (isInEntry(line.next as Line | null) ? '+' : '')
}

/** Tells whether a list that can't be read by its entries has others before or after it. */
export const getEdges = (lines: Line[]) =>
  lines.some(isInList)
    ? `${lines[0].prev !== null && isInList(lines[0])} ${lines.at(-1)!.next !== null && isInList(lines.at(-1)!)}`
    : ''

/** Lines that are written together: an entry of a list with those in it. */
export function group(lines: Line[]) {
  const groups: Line[][] = []
  for (const line of lines)
    if (groups.length && isInEntry(line)) groups.at(-1)!.push(line)
    else groups.push([line])
  return groups
}
