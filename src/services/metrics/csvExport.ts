import { isPhoneShell } from '@/core/config/browser'
import { Phone } from '@/core/device/phone'

interface CsvColumn<Row> {
  name: string
  selector?: (row: Row) => unknown
}

// Emoji: all characters beyond U+FFFF, single surrogates, keycaps, and older symbols.
const emojis =
  /[\u{10000}-\u{10FFFF}\p{Cs}]|[#-9]\uFE0F?\u20E3|[\u00A9\u00AE\u203C\u2049\u2122\u2139\u2190-\u21FF\u231A\u231B\u2328\u23CF\u23E9-\u23F3\u23F8-\u23FA\u24C2\u25AA\u25AB\u25B6\u25C0\u25FB-\u25FE\u2600-\u27BF\u2934\u2935\u2B05-\u2B07\u2B1B\u2B1C\u2B50\u2B55\u3030\u303D\u3297\u3299]/gu

/**
 * Numbers get a decimal comma, for French spreadsheets. A text that looks like a formula gets an apostrophe, so that it
 * isn't run.
 */
function toCell(value: unknown) {
  if (value == null) return '""'
  if (typeof value === 'number') return `"${String(value).replace('.', ',')}"`
  const text = String(value).replace(emojis, '')
  const isFormula = /^\s*[=+\-@]/.test(text) && isNaN(Number(text.replace(',', '.')))
  return `"${(isFormula ? `'${text}` : text).replaceAll('"', '""')}"`
}

/** The rows of a table as a file for spreadsheets. */
export function toCsv<Row>(columns: CsvColumn<Row>[], rows: Row[]) {
  const lines = rows.map((row) => columns.map(({ selector }) => toCell(selector?.(row))))
  return [columns.map(({ name }) => name), ...lines].map((cells) => `${cells.join(';')}\n`).join('')
}

/** Downloads the file without asking the server. Spreadsheets know letters with accents by the mark at its beginning. */
export function saveCsv(csv: string, name: string) {
  const text = `\ufeff${csv}`
  if (isPhoneShell()) return void Phone.saveFile({ name, text })
  const link = document.createElement('a')
  // `encodeURI` leaves "#", which would end the address.
  link.href = encodeURI(`data:text/csv;charset=utf-8,${text}`).replaceAll('#', '%23')
  link.download = name
  link.click()
}
