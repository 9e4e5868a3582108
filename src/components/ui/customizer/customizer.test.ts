/*
 * Checks how values are stored under their keys, read back and removed, and that a group in the
 * mounted component opens on a press. The first test passes each result on to the next step,
 * beginning with null for no values at all.
 */
import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import Customizer from './Customizer.vue'
import { getValue, isWithInputs, removeValue, setValue } from './customizer'

const angle = { name: 'Direction', key: '--angle', unit: 'deg' }
const color = { name: 'Texte', key: '--text' }

it('stores a number with its unit, shows it without, and ends with null when the last value goes', () => {
  const one = setValue(null, angle, '90')
  expect(one).toEqual({ '--angle': '90deg' })
  expect(getValue(one, angle, true)).toBe('90')
  const two = setValue(one, color, '#ffffff')
  // An empty text leaves the stored colour as it was; only `removeValue` takes it away.
  expect(setValue(two, color, '')).toEqual(two)
  expect(removeValue(two, angle)).toEqual({ '--text': '#ffffff' })
  expect(removeValue(removeValue(two, angle), color)).toBeNull()
})

it('falls back to what the page shows', () => {
  document.documentElement.style.setProperty('--text', '#FFF')
  // The colour comes from the root element, in small letters, while `--angle` is set nowhere and
  // gives an empty text.
  expect([getValue(null, color), getValue({}, angle)]).toEqual(['#fff', ''])
})

it('marks only groups that hold nothing but values', () => {
  expect(isWithInputs([angle, color])).toBe(true)
  expect(isWithInputs([angle, { name: 'Group', values: [color] }])).toBe(false)
})

it('opens a group of a plain list', async () => {
  const page = createApp(Customizer, { items: [{ name: 'Group', values: [{ name: 'Inner' }] }] })
  const root = document.createElement('div')
  page.mount(root)
  root.querySelector('button')!.click()
  // Vue draws the opened group only in the next tick.
  await nextTick()
  expect(root.textContent).toBe('GroupInner')
  page.unmount()
})
