/*
 * Checks that exports keep awkward input intact and in its place: formulas, separators, line
 * breaks, broken emoji and overlong words. Text is measured on a real canvas.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, it } from 'vitest'
import { text } from 'node:stream/consumers'
import { calendar, csv, longCsv } from './exports'
import { headersOf } from './records/fileStream'
import { paper, writeLines } from './records/pictures'

it('writes texts that no program takes for formulas or for fields of their own', async () => {
  // The number -3 gets no apostrophe, since just texts are checked for formulas.
  expect(csv([['=HYPERLINK("x")', 'un; deux', -3, null]])).toBe(`\uFEFF"'=HYPERLINK(""x"")";"un; deux";"-3";""`)
  const people = [
    { person: ['=Ann "A"'], rows: [['1'], ['2']] },
    { person: ['Léo'], rows: [] },
  ]
  // Decoding the stream drops its byte order mark, hence slice(1). Léo has no rows and leaves no
  // line.
  expect(await text(longCsv(['Nom', 'Jour'], people))).toBe(
    csv([
      ['Nom', 'Jour'],
      ['=Ann "A"', '1'],
      ['=Ann "A"', '2'],
    ]).slice(1),
  )
  const start = '2026-03-01 10:00:00'
  const entry = calendar({ id: '1', title: 'Marché, midi', text: 'Venez\rEND:VEVENT', start, end: start })
  expect(entry).toContain('SUMMARY:Marché\\, midi\r\n')
  // With the m flag, ^ also matches after a lone \r, so an unescaped one would give two matches.
  expect(entry.match(/^END:VEVENT$/gm)).toHaveLength(1)
})

it('names a file whose name holds half an emoji, as programs leave it that cut names off', () => {
  expect(headersOf('text/plain', 'Fête \ud83c.txt')['content-disposition']).toContain("''F%C3%AAte%20%EF%BF%BD.txt")
})

it('keeps a long address whole on paper', () => {
  const address = `https://a.test/${'NzFhYjM0'.repeat(30)}`
  const pen = createCanvas(paper.width, paper.height).getContext('2d')
  const written: string[] = []
  pen.fillText = (line, left) => {
    written.push(line)
    expect(left + pen.measureText(line).width).toBeLessThan(paper.width)
  }
  writeLines([address], () => pen)
  expect(written.join('')).toBe(address)
})
