import { strFromU8 } from 'fflate'
import { readNumber } from '../src/core/translations/typedNumber'
import { unzip } from './limits'
import { readElements } from './xml'

const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }
const decode = (text: string) =>
  text.replace(/&(#x?[\da-f]+|\w+);/gi, (whole, name: string) => {
    if (!name.startsWith('#')) return entities[name] ?? whole
    return String.fromCodePoint(name[1] === 'x' ? parseInt(name.slice(2), 16) : Number(name.slice(1)))
  })
const readTexts = (xml: string) => decode(Array.from(readElements(xml, 't'), ({ content }) => content).join(''))

/** The column of a cell: "AB12" is in the 28th. */
const toColumn = (address: string) =>
  [.../^[A-Z]+/.exec(address)![0]].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0) - 1

/** Whether a cell's format shows days or times, and not how long something takes: "[h]:mm". Words in it are in quotes. */
const showsDate = (format: string) =>
  !/\[[hms]/i.test(format) && /[dhmy]/i.test(format.replace(/"[^"]*"|\[[^[\]]*\]|[\\_*]./g, ''))

/** By the numbers of a workbook's styles: whether they show a number as a day or a time. */
function readDateStyles(xml: string) {
  const read = (attributes: string, name: string) => new RegExp(`\\b${name}="([^"]*)"`).exec(attributes)?.[1] ?? ''
  const own = new Map(
    Array.from(readElements(xml, 'numFmt'), ({ attributes }) => [
      read(attributes, 'numFmtId'),
      decode(read(attributes, 'formatCode')),
    ]),
  )
  const [styles] = readElements(xml, 'cellXfs')
  return Array.from(readElements(styles?.content ?? '', 'xf'), ({ attributes }) => {
    const format = read(attributes, 'numFmtId')
    return /^(?:1[4-9]|2[0-2])$/.test(format) || showsDate(own.get(format) ?? '')
  })
}

/** A number as people see it in a cell with days or times: "31/12/2026", "31/12/2026 09:30", "09:30". */
function writeDate(days: number) {
  const [day, time] = new Date(firstDay + Math.round(days * 1440) * 60_000).toISOString().split(/[T.]/)
  const written = [days >= 1 && day.split('-').reverse().join('/'), (days < 1 || days % 1) && time.slice(0, 5)]
  return written.filter(Boolean).join(' ')
}

function readWorkbook(content: Uint8Array, writesDates: boolean) {
  const files = unzip(content)
  const read = (name: string) => (files[name] ? strFromU8(files[name]) : '')
  const shared = Array.from(readElements(read('xl/sharedStrings.xml'), 'si'), ({ content }) => readTexts(content))
  const sheet = Object.keys(files)
    .filter((name) => /^xl\/worksheets\/[^/]+\.xml$/.test(name))
    .sort()[0]
  const dates = writesDates ? readDateStyles(read('xl/styles.xml')) : []
  /** Programs write 19.99 as "19.989999999999998". */
  function readCell(value: string, attributes: string) {
    const number = Number(value)
    const isDate = dates[Number(/\bs="(\d+)"/.exec(attributes)?.[1])] && number >= 0 && number < daysOfCalendar
    return isDate ? writeDate(number) : Number.isNaN(number) ? decode(value) : String(number)
  }
  const rows: string[][] = []
  for (const row of readElements(read(sheet), 'row')) {
    const cells: string[] = []
    for (const { attributes, content } of readElements(row.content, 'c')) {
      const address = /r="([A-Z]{1,3}\d+)"/.exec(attributes)?.[1]
      const value = /<v>([^<]*)<\/v>/.exec(content)?.[1] ?? ''
      const text = /t="s"/.test(attributes)
        ? shared[Number(value)]
        : /<is>/.test(content)
          ? readTexts(content)
          : value && !/\bt="(?!n")/.test(attributes)
            ? readCell(value, attributes)
            : decode(value)
      cells[address ? toColumn(address) : cells.length] = text ?? ''
    }
    const rowNumber = Number(/\br="(\d{1,6})"/.exec(row.attributes)?.[1]) || rows.length + 1
    rows[rowNumber - 1] = Array.from(cells, (cell) => cell ?? '')
  }
  return Array.from(rows, (row) => row ?? [])
}

/** Reads a CSV file. Values with separators, quotes or line breaks are in quotes. */
function readSeparated(text: string) {
  const separator = (text.split('\n', 1)[0].match(/;/g)?.length ?? 0) > 0 ? ';' : ','
  const rows: string[][] = [[]]
  const pattern = new RegExp(`(?:"((?:[^"]|"")*)"|([^${separator}\\r\\n]*))(${separator}|\\r?\\n|$)`, 'gy')
  for (const [whole, quoted, plain, end] of text.replace(/^\ufeff/, '').matchAll(pattern)) {
    if (!whole && !end) break
    // Our own exports put an apostrophe before what looks like a formula.
    rows.at(-1)!.push((quoted?.replaceAll('""', '"') ?? plain).replace(/^'(?=\s*[=+@-])/, '').trim())
    if (end !== separator) rows.push([])
  }
  return rows
}

/** What Windows has from 0x80 to 0x9f. Some versions of Node.js read control characters there. */
const windowsSigns = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ'

/** Spreadsheet programs save CSV files in Windows encoding, unless somebody chooses UTF-8. */
function readText(content: Uint8Array) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content)
  } catch {
    const text = Buffer.from(content).toString('latin1')
    return text.replace(/[\x80-\x9f]/g, (sign) => windowsSigns[sign.charCodeAt(0) - 0x80])
  }
}

/** Workbooks store a date as the number of days since this one. */
export const firstDay = Date.UTC(1899, 11, 30)

/** Workbooks end with the year 9999. */
const daysOfCalendar = 2_958_466

/** A number as people write it in French. Returns nothing if it isn't one. */
export const readFigure = (text: string) => readNumber(text, () => ' ')

/** Turns a date such as "31/12/2026", with or without a time, into "YYYY-MM-DD". Returns nothing if it isn't valid. */
export function readDay(text: string, format = 'DD/MM/YYYY') {
  // With a time, there is a part of a day as well.
  if (/^\d{5}(\.\d+)?$/.test(text)) return new Date(firstDay + Number(text) * 86_400_000).toISOString().slice(0, 10)
  const letters = format.match(/[dj]+|[mn]+|[ya]+/gi)?.map((part) => part[0].toLowerCase()) ?? []
  // "avril 2026, 3 jours" is none.
  const [, ...numbers] = /^(\d+)[/. -](\d+)[/. -](\d+)(?:[T ]\d{1,2}:\d{2}[\d:.]*)?$/.exec(text.trim()) ?? []
  const part = (...names: string[]) => numbers[letters.findIndex((letter) => names.includes(letter))] ?? ''
  const [year, month, day] = [part('y', 'a'), part('m', 'n'), part('d', 'j')]
  const written = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
  const date = new Date(`${written}T00:00Z`)
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(written) ? written : null
}

/**
 * The cells of the first sheet as texts, row by row. Empty rows are included, so that row numbers match, except at the
 * end. A file that is no spreadsheet gives an empty list. Workbooks hold days as numbers; with `writesDates` they come as
 * people see them.
 */
export function readSpreadsheet(content: Uint8Array, { writesDates = false } = {}): string[][] {
  try {
    const isWorkbook = content[0] === 0x50 && content[1] === 0x4b
    const rows = isWorkbook ? readWorkbook(content, writesDates) : readSeparated(readText(content))
    return rows.slice(0, 1 + rows.findLastIndex((row) => row.some(Boolean)))
  } catch {
    return []
  }
}
