/*
 * Checks that a pressed arrow is scrolled back under the finger after its list has loaded, unless
 * the focus has gone elsewhere.
 */
import { expect, test, vi } from 'vitest'
import { keepArrow } from './keepArrow'

test.each([
  ['stays under the finger once its entry has moved', 'button', [[{ top: 48, behavior: 'instant' }]]],
  ['leaves whoever has gone on where they are', 'input', []],
])('an arrow %s', async (_, next, scrolled) => {
  document.body.innerHTML = '<div class="scrollable"><button></button><input /></div>'
  const area = document.querySelector('div')!
  const arrow = document.querySelector('button')!
  let top = 100
  // The position is faked: it goes from 100 to 148 during the load, hence the scroll by 48.
  Object.assign(arrow, { getBoundingClientRect: () => ({ top }), scrollIntoView: () => {} })
  area.scrollBy = vi.fn()
  arrow.focus()
  await keepArrow(async () => {
    top = 148
    document.querySelector<HTMLElement>(next)!.focus()
  })
  expect(vi.mocked(area.scrollBy).mock.calls).toEqual(scrolled)
})
