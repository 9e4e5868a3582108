/*
 * Plays a finger's pointerdown, a move and a pointercancel on a slider, then checks its value and
 * the input events it sent.
 */
import { expect, test, vi } from 'vitest'
import { keepSliders } from './sliders'

keepSliders()

test.each([
  ['goes back to where it was', '70', 1],
  ['says nothing if it has never moved', '50', 0],
])('a slider that a finger scrolls past %s', (_case, moved, told) => {
  const slider = Object.assign(document.createElement('input'), { type: 'range', value: '50' })
  document.body.append(slider)
  const hear = vi.fn()
  slider.addEventListener('input', hear)
  slider.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  // Setting a value by code fires no input event, so hear counts only what putBack sends.
  slider.value = moved
  slider.dispatchEvent(new Event('pointercancel', { bubbles: true }))
  expect([slider.value, hear.mock.calls.length]).toEqual(['50', told])
})
