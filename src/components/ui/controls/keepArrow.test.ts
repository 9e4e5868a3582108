/*
 * Runs `keepArrow` on a small page built by hand, where the move callback itself changes the
 * heights, the focus and the disabled state. Each case then checks which element ends up focused
 * and how far the scrollable area was asked to scroll.
 */
import { expect, test, vi } from 'vitest'
import { getLedAt } from '@/core/shell/focus'
import { keepArrow } from './keepArrow'

test.each([
  ['stays under the finger once its entry has moved', '#arrow-up', false, 'arrow-up', 48],
  ['leaves the focus to the other one where it leads no further', '#arrow-up', true, 'arrow-down', 48],
  ['leaves whoever has gone on where they are', 'input', false, 'field', null],
])('an arrow %s', async (_, next, isLast, focused, scrolled) => {
  const buttons = ['pencil-1', 'arrow-up', 'arrow-down'].map(
    (icon) => `<button id="${icon}"><i class="icon-${icon}"></i></button>`,
  )
  document.body.innerHTML = `<div class="scrollable">${buttons.join('')}<input id="field" /></div>`
  const area = document.querySelector('div')!
  const arrow = document.querySelector<HTMLButtonElement>('#arrow-up')!
  // Each button reports this one height, so raising it to 148 during the move has to give a scroll
  // of 148 - 100 = 48.
  let top = 100
  for (const button of document.querySelectorAll('button'))
    Object.assign(button, { getBoundingClientRect: () => ({ top }), scrollIntoView: () => {} })
  area.scrollBy = vi.fn()
  arrow.focus()
  await keepArrow(async () => {
    top = 148
    document.querySelector<HTMLElement>(next)!.focus()
    // A disabled arrow no longer matches `button:enabled`, so the choice falls to a sibling; the
    // pencil is passed over because its icon class doesn't begin with `icon-arrow-`.
    arrow.disabled = isLast
  })
  expect(document.activeElement!.id).toBe(focused)
  if (isLast) expect(getLedAt(document.activeElement)).toBeGreaterThan(0) // another Enter would move the entry back
  expect(vi.mocked(area.scrollBy).mock.calls).toEqual(scrolled ? [[{ top: scrolled, behavior: 'instant' }]] : [])
})
