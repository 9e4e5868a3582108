/*
 * Checks how markers in a flat list become sections, what remains for the page to draw, and how
 * widgets fill slides. Lists are written as short strings, which `read` and `write` convert in
 * both directions.
 */
import { expect, it, test } from 'vitest'
import { findSections, getItemsWithoutSections, getSectionChildren, groupIntoSlides } from './sections'
import type { WidgetConfig } from './settings/records'

/** "(" starts a section and ")" ends it; every other letter is a widget. */
const read = (text: string): WidgetConfig[] =>
  [...text].map((letter, id) => {
    const type = { '(': 'section-start', ')': 'section-end' }[letter] ?? letter
    return { id, type }
  })
const write = (items: WidgetConfig[]) =>
  items.map(({ type }) => ({ 'section-start': '(', 'section-end': ')' })[type] ?? type).join('')

// In the last row, starts 0 and 2 pair with ends 4 and 6, so both sections contain y.
test.each([
  ['abc', 'abc', []],
  ['a(bc)d', 'a(d', ['bc']],
  ['((a)b', 'ab', []], // an end is missing
  [')a(', 'a', []],
  [')a(b(c)', 'a(b(', ['c']], // the first pair is in the wrong order
  ['(x(y)z)', '((', ['x(y', 'y)z']], // the sections overlap
])('%s is drawn as %s with the sections %j', (text, drawn, children) => {
  const items = read(text)
  const sections = findSections(items)
  expect(write(getItemsWithoutSections(items, sections))).toBe(drawn)
  expect(sections.map((section) => write(section.children))).toEqual(children)
})

it('gives new sections, which have no ids yet, their own widgets', () => {
  // Without ids, a section is found by object identity, so the same `items` must be used
  // throughout.
  const items = read('(a)(b)').map((item) => ({ ...item, id: undefined }))
  const sections = findSections(items)
  expect([items[0], items[3]].map((start) => write(getSectionChildren(sections, start)))).toEqual(['a', 'b'])
})

it('puts on a slide what fits in a row', () => {
  const sizes: Record<string, string> = { h: 'one-half', t: 'one-third', w: 'two-third' }
  // A slide takes widgets until it is full: 'thh' reaches only 5/6 after two, so the third still
  // joins. 'f' has no size and counts as a whole row.
  const group = (text: string) => groupIntoSlides(read(text), ({ type }) => sizes[type]).map(write)
  expect(['hht', 'ttth', 'twh', 'thh', 'fh', ''].map(group)).toEqual([
    ['hh', 't'],
    ['ttt', 'h'],
    ['tw', 'h'],
    ['thh'],
    ['f', 'h'],
    [],
  ])
})
