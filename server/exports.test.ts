import { expect, it } from 'vitest'
import { text } from 'node:stream/consumers'
import { calendar, csv, longCsv } from './exports'

it('writes texts that no program takes for formulas or for fields of their own', async () => {
  expect(csv([['=HYPERLINK("x")', 'un; deux', -3, null]])).toBe(`\uFEFF"'=HYPERLINK(""x"")";"un; deux";"-3";""`)
  const people = [
    { person: ['=Ann "A"'], rows: [['1'], ['2']] },
    { person: ['Léo'], rows: [] },
  ]
  expect(await text(longCsv(['Nom', 'Jour'], people))).toBe(
    csv([
      ['Nom', 'Jour'],
      ['=Ann "A"', '1'],
      ['=Ann "A"', '2'],
    ]).slice(1),
  )
  const start = '2026-03-01 10:00:00'
  const entry = calendar({ id: '1', title: 'Marché, midi', text: 'Venez\nEND:VEVENT', start, end: start })
  expect(entry).toContain('SUMMARY:Marché\\, midi\r\n')
  expect(entry.match(/^END:VEVENT$/gm)).toHaveLength(1)
})
