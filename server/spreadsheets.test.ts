/*
 * Builds small workbooks with `xlsx` and `pack`, or CSV bytes, and compares the texts that
 * `readSpreadsheet` makes of them. Dates come as day numbers unless `writesDates` is set, and
 * `readDay` turns either form into YYYY-MM-DD. The last test alters an archive's bytes to reach
 * the size limit of `unzip`.
 */
import { expect, it } from 'vitest'
import { pack, xlsx } from './exports'
import { unzip } from './limits'
import { readDay, readSpreadsheet } from './spreadsheets'

it('reads what spreadsheets hold, whatever form they have', async () => {
  const rows = [['email', 'points'], ['zoé@demo.test', '12'], [''], ['a & "b"; c', '']]
  expect(readSpreadsheet(new Uint8Array(await xlsx(rows)))).toEqual(rows)
  const text = '\ufeffemail;points\r\nzoé@demo.test;12\r\n\r\n"a & ""b""; c";\r\n\r\n'
  expect(readSpreadsheet(new TextEncoder().encode(text))).toEqual(rows)
  expect(readSpreadsheet(new Uint8Array([0x50, 0x4b, 1, 2]))).toEqual([])
})

it('hands over dates as dates, and whatever only looks like one as it is', async () => {
  const given = ['2026-12-31', '2026-12-31 12:00:00', '2026-02-30', '2026-12-31 ou après', '0601020304', 7.5]
  // 31 December 2026 is 46387 days after 30 December 1899, and noon adds half a day. 30 February
  // doesn't exist, so it stays a text.
  const read = ['46387', '46387.5', '2026-02-30', '2026-12-31 ou après', '0601020304', '7.5']
  const table = new Uint8Array(await xlsx([given]))
  expect(readSpreadsheet(table)).toEqual([read])
  const seen = ['31/12/2026', '31/12/2026 12:00', ...read.slice(2)]
  expect(readSpreadsheet(table, { writesDates: true })).toEqual([seen])
})

it('reads the cells of other programs as people see them', () => {
  // Only the first and the third show a date or time: "[h]:mm" is a duration, and the "m" in
  // quotes is a word.
  const formats = ['dd\\/mm\\/yyyy', '[h]:mm', '[$-40C]h:mm', '#,##0 [$€-40C]', '0 "m"']
  const cells = [46387, 1.5, 0.75, '19.989999999999998', 12]
  // A cell's `s` counts within `cellXfs` only. If the `xf` in `cellStyleXfs` counted too, the
  // styles would shift by one.
  const table = pack({
    'xl/styles.xml': `<numFmts>${formats.map((code, nth) => `<numFmt numFmtId="${164 + nth}" formatCode="${code.replaceAll('"', '&quot;')}"/>`).join('')}</numFmts><cellStyleXfs><xf numFmtId="14"/></cellStyleXfs><cellXfs>${formats.map((_, nth) => `<xf numFmtId="${164 + nth}"/>`).join('')}</cellXfs>`,
    'xl/worksheets/sheet1.xml': `<row>${cells.map((value, nth) => `<c s="${nth}"><v>${value}</v></c>`).join('')}</row>`,
  })
  expect(readSpreadsheet(table, { writesDates: true })).toEqual([['31/12/2026', '1.5', '18:00', '19.99', '12']])
})

it('leaves out what no program opens', () => {
  expect(readSpreadsheet(new Uint8Array(xlsx([['Semis\uffff de\v mars\ufffe', NaN]])))).toEqual([
    ['Semis de mars', 'NaN'],
  ])
})

it.each([
  ['31/12/2026', '2026-12-31'],
  ['31.12.2026 09:30', '2026-12-31'],
  ['46387', '2026-12-31'],
  ['46387.99', '2026-12-31'],
  ['31/12/2026 ou 01/01/2027', null],
  ['31/13/2026', null],
])('reads the cell "%s" as the day %s', (cell, day) => expect(readDay(cell)).toBe(day))

it('reads nothing of an archive that says it holds more than anybody may upload', () => {
  const archive = pack({ a: 'b' }, 0)
  expect(Object.keys(unzip(archive))).toEqual(['a'])
  const directory = archive.indexOf('PK\x01\x02')
  // An entry of the central directory has the unpacked size at byte 24. The content itself stays
  // one byte long.
  archive.writeUInt32LE(600 * 1024 * 1024, directory + 24)
  expect(() => unzip(archive)).toThrow('cannot be read')
})
