import { type AttributeMap, Delta, type Op } from 'quill/core'
import type Quill from 'quill/core'

/** A line of an editor, or a piece that stands for one. */
export type Line = ReturnType<Quill['getLines']>[number]

/** The formats of a line, as a heading or an entry of a list has them. */
export const getFormats = (line: Line) => (line.formats() ?? {}) as AttributeMap & { list?: string; indent?: number }

const isPiece = ({ insert }: Op) => typeof insert === 'object' && ('kept' in insert || 'video' in insert)

/** Whether nobody can write in it. */
export const isClosed = ({ ops }: Delta) => isPiece(ops[0])

export const joinLines = (lines: Delta[]) => lines.reduce((all, line) => all.concat(line), new Delta())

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
const keys = new WeakMap<Delta, string>()

/** Tells lines apart. An entry that has got others within it, or lost them, has changed. */
export function getKey(line: Line) {
  const delta = line.delta()
  const sort = (name: string, value: unknown) =>
    name === 'attributes' ? Object.entries(value as object).sort() : value
  if (!keys.has(delta)) keys.set(delta, JSON.stringify(delta.ops, sort))
  return keys.get(delta)! + (isInEntry(line.next as Line | null) ? '+' : '')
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
