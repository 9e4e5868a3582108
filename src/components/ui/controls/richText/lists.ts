import { getFormats, type Line } from './lines'

/** Of an entry that lies in no other: its number, and whether a list begins with it. */
export interface Entry {
  number: number
  isFirst: boolean
}

/** A stored list. */
export interface Source {
  isOrdered: boolean
  /** Where it counts from. */
  start: number
  /** The list that ends where this one begins: the editor shows both without a gap. */
  before?: Source
}

const entries = new WeakMap<Line, Entry>()

/** The number that readers see before an entry. */
export const getNumber = (entry: Line) => entries.get(entry)?.number ?? 1

const isOrdered = (line: Line) => getFormats(line).list === 'ordered'

/** What is copied of these lines. The library leaves out from where a list counts. */
export function writeStarts(html: string, lines: Line[]) {
  const isOuter = (line: Line) => isOrdered(line) && !getFormats(line).indent
  const starts = lines
    .filter((line, index) => isOuter(line) && (!index || entries.get(line)?.isFirst))
    .map((line) => (entries.get(line)?.isFirst ? getNumber(line) : 1))
  let [depth, count] = [0, 0]
  const written = html.replace(/<(\/?)([ou])l>/g, (tag, isEnd: string, kind: string) => {
    if (isEnd) depth--
    else if (!depth++ && kind === 'o') {
      const start = starts[count++]
      if (start > 1) return `<ol start="${start}">`
    }
    return tag
  })
  return count === starts.length ? written : html
}

/**
 * Counts the entries as readers see them. Lists between which nothing is left are one. A stored list that something parts
 * counts from its start once.
 */
export function countEntries(lines: Line[], getSource: (line: Line) => Source | undefined) {
  const isPiece = (line: Line) => !getFormats(line).list
  const findSource = (line: Line) => {
    const source = getSource(line)
    return isPiece(line) || source?.isOrdered === isOrdered(line) ? source : undefined
  }
  function goesOn(line: Line, before: Line) {
    const [source, last] = [findSource(line), findSource(before)]
    // An entry that the editor keeps as a piece parts nothing.
    if (isPiece(line) || isPiece(before)) return source === last
    const isApart = source && last && source !== last && source.before === last
    return line.parent === before.parent && isOrdered(line) === isOrdered(before) && !isApart
  }
  const lists: Line[][] = []
  for (const [index, line] of lines.entries())
    if (index && goesOn(line, lines[index - 1])) lists.at(-1)!.push(line)
    else lists.push([line])
  const begun = new Set<Source>()
  const counted = new Map<Line, Entry>()
  for (const list of lists) {
    const sources = list.map(findSource).filter((source) => source !== undefined)
    const typed = getFormats(list[0]).start as string | undefined
    const isNew = sources.length > 0 && !begun.has(sources[0])
    const start = isNew ? sources[0].start : Number(typed ?? 1)
    sources.forEach((source) => begun.add(source))
    let number = start
    for (const line of list) {
      counted.set(line, { number, isFirst: line === list[0] })
      // One that stands deeper from the beginning on lies in none that counts.
      if (!getFormats(line).indent) number++
    }
  }
  return counted
}

/** Lets the editor show what has been counted. */
export function showNumbers(counted: Map<Line, Entry>) {
  for (const [line, entry] of counted) {
    entries.set(line, entry)
    const { style, dataset } = line.domNode as HTMLElement
    const isShown = isOrdered(line) && (line.prev ? entry.isFirst : entry.number !== 1)
    const start = isShown ? `${entry.number}` : ''
    if (style.getPropertyValue('--start') === start && 'first' in dataset === isShown) continue
    if (isShown) {
      style.setProperty('--start', start)
      dataset.first = ''
    } else hideNumber(line.domNode as HTMLElement)
  }
}

export function hideNumber(entry: HTMLElement) {
  delete entry.dataset.first
  entry.style.removeProperty('--start')
  if (!entry.style.length) entry.removeAttribute('style')
}
