/*
 * Follows the springboard through opening, closing and taking over the top bar. Fake timers stand
 * in for the delay, so each test moves the clock itself before it looks at the modal.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { Top } from '@/core/shell/top'
import { Springboard } from './springboard'

beforeEach(() => {
  vi.useFakeTimers()
  Modal.register(toModalRecord('springboard', { zIndex: -1 }))
  Springboard.reset()
  // Vitest runs the returned function after each test, which brings the real clock back.
  return () => vi.useRealTimers()
})

it('takes its new side before it opens, and closes however it is asked', () => {
  Springboard.show({ openDirection: 'from-right', hideHeader: true })
  // `reset` left the side at `from-bottom`, so `from-right` is a change and opening waits 250 ms:
  // still closed at 249, open one later.
  vi.advanceTimersByTime(249)
  expect(Modal.isOpen('springboard')).toBe(false)
  vi.advanceTimersByTime(1)
  expect([Modal.isOpen('springboard'), Modal.hasModalOpened()]).toEqual([true, false])

  // An open springboard is only closed by `toggle`, which ignores the options; the side remains
  // `from-right`.
  Springboard.toggle({ openDirection: 'from-left' })
  vi.runAllTimers()
  expect([Modal.isOpen('springboard'), Springboard.openDirection]).toEqual([false, 'from-right'])
  Springboard.toggle({ openDirection: 'from-right' })
  // The side is the same as before, so no wait is needed. `hideHeader` was left out and falls back
  // to false, although the first call had set it.
  vi.advanceTimersByTime(0)
  expect([Modal.isOpen('springboard'), Springboard.hideHeader]).toEqual([true, false])
})

it('takes the top bar over only where it stays', () => {
  const callback = () => {}
  Top.addActionButton({ text: 'Filtrer', callback })
  Springboard.show({ displayMode: 'popup' })
  expect(Top.getActionButtons()).toHaveLength(1)
  Springboard.show({ displayMode: 'fixed', openDirection: 'from-fixed' })
  expect([Top.getActionButtons(), Top.getTitle().text]).toEqual([[], 'SPRINGBOARD_FIXED_TITLE'])
})
