import { extname } from 'node:path'
import { Readable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import type { SKRSContext2D } from '@napi-rs/canvas'
import type { FastifyReply } from 'fastify'
import { strToU8, zipSync } from 'fflate'
import { html } from './html'
import { toDisposition } from './records/fileStream'
import { paper, writeLines } from './records/pictures'
import { firstDay, readDay } from './spreadsheets'

export type Cell = string | number | null | undefined

const types: Record<string, string> = {
  '.csv': 'text/csv; charset=utf-8',
  '.ics': 'text/calendar; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.pdf': 'application/pdf',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.zip': 'application/zip',
}

/** Sends a file that was created for this request. Its type follows from its name. */
export const sendFile = (reply: FastifyReply, name: string, content: Buffer | string | Readable) =>
  reply
    .headers({
      'content-type': types[extname(name)],
      'content-disposition': toDisposition('attachment', name),
      'cache-control': 'private, no-store',
    })
    .send(content)

/** A text that looks like a formula is changed, since spreadsheet programs would run it. */
const toLine = (row: Cell[]) =>
  row
    .map((cell) => (typeof cell === 'string' && /^[=+\-@\t\r]/.test(cell) ? `'${cell}` : String(cell ?? '')))
    .map((text) => `"${text.replaceAll('"', '""')}"`)
    .join(';')

export const csv = (rows: Cell[][]) => `\uFEFF${rows.map(toLine).join('\r\n')}`

/** A CSV file of many rows for each person. It leaves in pieces, and others are answered in between. */
export function longCsv(head: Cell[], people: Iterable<{ person: Cell[]; rows: Cell[][] }>) {
  async function* write() {
    let piece = `\uFEFF${toLine(head)}`
    for (const { person, rows } of people) {
      const start = rows.length ? `\r\n${toLine(person)};` : ''
      for (const row of rows) piece += start + toLine(row)
      if (piece.length < 100_000) continue
      yield piece
      piece = ''
      await setImmediate()
    }
    yield piece
  }
  return Readable.from(write(), { objectMode: false })
}

const xml = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const office = 'http://schemas.openxmlformats.org'
/** By their types, the parts that belong to a document or to one of its parts. */
export function officeRelations(parts: Record<string, string>) {
  const relations = Object.entries(parts).map(
    ([type, target], index) =>
      `<Relationship Id="rId${index + 1}" Type="${office}/officeDocument/2006/relationships/${type}" Target="${target}"/>`,
  )
  return `${xml}<Relationships xmlns="${office}/package/2006/relationships">${relations.join('')}</Relationships>`
}
export function officeTypes(parts: Record<string, string>) {
  const overrides = Object.entries(parts).map(
    ([part, type]) =>
      `<Override PartName="${part}" ContentType="application/vnd.openxmlformats-officedocument.${type}+xml"/>`,
  )
  return `${xml}<Types xmlns="${office}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${overrides.join('')}</Types>`
}
export const pack = (parts: Record<string, string>, level: 0 | 9 = 9) =>
  Buffer.from(
    zipSync(Object.fromEntries(Object.entries(parts).map(([path, text]) => [path, strToU8(text)])), { level }),
  )

/** What a cell can hold, without the signs that no workbook may have. */
const toCellText = (value: Cell) =>
  String(value ?? '')
    .slice(0, 32_767)
    .replace(/[^\P{Cc}\t\n\r]|[\ufffe\uffff]/gu, '')

/** A date as the server writes it becomes one that people can filter by months and calculate with: a number of days. */
function toDate(value: Cell) {
  const [, day, time] = /^([12]\d{3}-\d\d-\d\d)(?: (\d\d:\d\d:\d\d))?$/.exec(String(value)) ?? []
  if (!day || !readDay(day, 'YYYY-MM-DD')) return null
  const days = (Date.parse(`${day}T${time ?? '00:00:00'}Z`) - firstDay) / 86_400_000
  // Workbooks know no day before 1900, and count its first two months in another way.
  return days > 60 ? { days, style: time ? 2 : 1 } : null
}

/** The looks of cells, by their numbers: as usual, a day, a day and its time, both as in the reader's country. */
const styles = `${xml}<styleSheet xmlns="${office}/spreadsheetml/2006/main"><fonts count="1"><font><sz val="11"/><name val="Calibri"/></font></fonts><fills count="1"><fill><patternFill/></fill></fills><borders count="1"><border/></borders><cellStyleXfs count="1"><xf/></cellStyleXfs><cellXfs count="3">${[0, 14, 22].map((format) => `<xf numFmtId="${format}" applyNumberFormat="1"/>`).join('')}</cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>`

/** A workbook with one sheet. */
export function xlsx(rows: Cell[][], sheet = 'Export') {
  function cell(value: Cell) {
    if (Number.isFinite(value)) return html`<c><v>${value}</v></c>`
    const date = toDate(value)
    if (date) return html`<c s="${date.style}"><v>${date.days}</v></c>`
    return html`<c t="inlineStr"
      ><is><t>${toCellText(value)}</t></is></c
    >`
  }
  const widths = `<cols><col min="1" max="${Math.max(1, rows[0]?.length ?? 1)}" width="20" customWidth="1"/></cols>`
  const data = rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')
  const main = `xmlns="${office}/spreadsheetml/2006/main"`
  return pack({
    '[Content_Types].xml': officeTypes({
      '/xl/workbook.xml': 'spreadsheetml.sheet.main',
      '/xl/worksheets/sheet1.xml': 'spreadsheetml.worksheet',
      '/xl/styles.xml': 'spreadsheetml.styles',
    }),
    '_rels/.rels': officeRelations({ officeDocument: 'xl/workbook.xml' }),
    'xl/_rels/workbook.xml.rels': officeRelations({ worksheet: 'worksheets/sheet1.xml', styles: 'styles.xml' }),
    'xl/workbook.xml': `${xml}<workbook ${main} xmlns:r="${office}/officeDocument/2006/relationships"><sheets>${html`<sheet name="${sheet}" sheetId="1" r:id="rId1" />`}</sheets></workbook>`,
    'xl/styles.xml': styles,
    'xl/worksheets/sheet1.xml': `${xml}<worksheet ${main}>${widths}<sheetData>${data}</sheetData></worksheet>`,
  })
}

/** A table as people open it: in a workbook, telephone numbers and postcodes keep their zeros. */
export const sendTable = (reply: FastifyReply, name: string, rows: Cell[][]) =>
  sendFile(reply, `${name}.xlsx`, xlsx(rows))

/** Lines of text as a PDF. */
export async function pdf(lines: string[]) {
  const { PDFDocument } = await import('@napi-rs/canvas')
  const document = new PDFDocument()
  let pages = 0
  writeLines(lines, () => {
    if (pages++) document.endPage()
    return document.beginPage(paper.width, paper.height) as unknown as SKRSContext2D
  })
  document.endPage()
  return document.close()
}

/** Puts drawn pages into a PDF. */
export async function bindPages(pictures: string[]) {
  const { PDFDocument, loadImage } = await import('@napi-rs/canvas')
  const document = new PDFDocument()
  for (const picture of pictures) {
    const page = await loadImage(Buffer.from(picture, 'base64'))
    const pen = document.beginPage(page.width, page.height) as unknown as SKRSContext2D
    pen.drawImage(page, 0, 0)
    document.endPage()
  }
  return document.close()
}

const calendarText = (text: string) => text.replace(/[\\;,]/g, '\\$&').replace(/\r\n?|\n/g, '\\n')
const calendarDate = (date: string) => new Date(date.replace(' ', 'T')).toISOString().replace(/[-:]|\.\d+/g, '')

interface CalendarEntry {
  id: string
  title: string
  text: string
  start: string
  end: string
}
export const calendar = ({ id, title, text, start, end }: CalendarEntry) =>
  [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Quorvel//FR',
    'BEGIN:VEVENT',
    `UID:${id}`,
    `DTSTAMP:${calendarDate(start)}`,
    `DTSTART:${calendarDate(start)}`,
    `DTEND:${calendarDate(end)}`,
    `SUMMARY:${calendarText(title)}`,
    `DESCRIPTION:${calendarText(text)}`,
    'END:VEVENT',
    'END:VCALENDAR',
    '',
  ].join('\r\n')
