import { effectScope, nextTick, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { holdStill } from './holdStill'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const leaving = (pointerType: string) => ({ pointerType, buttons: 0 }) as PointerEvent

function draw() {
  const latest = shallowRef(['a', 'b', 'c'])
  const scope = effectScope()
  const { shown, hand } = scope.run(() => holdStill(() => latest.value))!
  vi.advanceTimersByTime(1000)
  const change = async (...entries: string[]) => {
    latest.value = entries
    await nextTick()
    return shown.value.join('')
  }
  return { shown, hand, change }
}

test('a list stays as it is under a hand, and catches up once that has left or rests', async () => {
  const { shown, hand, change } = draw()
  expect(await change('b', 'a', 'c')).toBe('bac')
  vi.advanceTimersByTime(1000)

  hand.pointermove({})
  expect(await change('d', 'c', 'b', 'a')).toBe('bac')
  hand.pointerleave(leaving('mouse'))
  expect(shown.value.join('')).toBe('dcba')
  vi.advanceTimersByTime(1000)

  hand.pointerdown({ buttons: 1 })
  vi.advanceTimersByTime(5000)
  hand.pointerup({ buttons: 0 })
  hand.pointerleave(leaving('touch')) // the next tap may follow
  expect(await change('a')).toBe('dcba')
  vi.advanceTimersByTime(2000)
  expect(shown.value).toEqual(['a'])
})

test('a press right after a change hits what was there before', async () => {
  const { shown, hand, change } = draw()
  await change('c', 'a', 'b')
  vi.advanceTimersByTime(200)
  hand.pointerdown({ buttons: 1 })
  hand.pointerleave(leaving('touch'))
  expect(shown.value.join('')).toBe('abc')
  vi.advanceTimersByTime(3000)
  expect(shown.value.join('')).toBe('cab')
})
