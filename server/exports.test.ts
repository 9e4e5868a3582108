import { expect, it } from 'vitest'
import { calendar, csv } from './exports'

it('writes texts that no program takes for formulas or for fields of their own', () => {
  expect(csv([['=HYPERLINK("x")', 'un; deux', -3, null]])).toBe(`\uFEFF"'=HYPERLINK(""x"")";"un; deux";"-3";""`)
  const start = '2026-03-01 10:00:00'
  const entry = calendar({ id: '1', title: 'Marché, midi', text: 'Venez\nEND:VEVENT', start, end: start })
  expect(entry).toContain('SUMMARY:Marché\\, midi\r\n')
  expect(entry.match(/^END:VEVENT$/gm)).toHaveLength(1)
})
