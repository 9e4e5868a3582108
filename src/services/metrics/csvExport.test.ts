/*
 * Checks how single values are written into a cell, and that the text survives its way through the
 * address of the download link. The first test goes through `toCsv`, as the function for cells
 * isn't exported.
 */
import { expect, it, vi } from 'vitest'
import { saveCsv, toCsv } from './csvExport'

interface Row {
  name: unknown
  rate?: unknown
}
const columns = [
  { name: 'Entité', selector: ({ name }: Row) => name },
  { name: 'Taux', selector: ({ rate }: Row) => rate },
]

it.each([
  ['a quote and a semicolon', 'Le "Sud" ; Est', '"Le ""Sud"" ; Est"'],
  ['a formula', '=HYPERLINK("x")', `"'=HYPERLINK(""x"")"`],
  ['a formula behind an emoji', '📊=1+1', `"'=1+1"`],
  ['a negative number', -12.5, '"-12,5"'],
  ['a negative number as text', '-12.50', '"-12.50"'],
  ['the marker of a row', 'Paris 📊', '"Paris "'],
  ['half an emoji', 'Lyon \uD83D', '"Lyon "'],
  ['nothing', null, '""'],
])('writes %s', (_, name, cell) => {
  // The row has no `rate`, so its second cell is always the empty one.
  expect(toCsv(columns, [{ name }])).toBe(`Entité;Taux\n${cell};""\n`)
})

it('saves the whole text, whatever it holds', () => {
  const press = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    expect(decodeURIComponent(this.href)).toBe('data:text/csv;charset=utf-8,\ufeffN°;"#1 à 100 %"\n')
    expect(this.download).toBe('export-region.csv')
  })
  // The expectations sit inside the replaced `click`, so the count of calls proves that they ran.
  saveCsv('N°;"#1 à 100 %"\n', 'export-region.csv')
  expect(press).toHaveBeenCalledOnce()
})
