/*
 * Checks when a list that changes by itself is held under a hand, when it catches up, and which
 * entry a press right after a change is for. The handlers are called directly, with only the event
 * fields they read, and a fake clock decides whether a change is recent or a hand has rested.
 */
import { effectScope, nextTick, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { holdStill } from './holdStill'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const leaving = (pointerType: string) => ({ pointerType, buttons: 0 }) as PointerEvent

/**
 * `holdStill` needs a scope for its watcher and its clean-up. The second that passes makes 'abc'
 * count as seen; a change right at the start would be taken for one that nobody had time to
 * notice.
 */
function draw() {
  const latest = shallowRef(['a', 'b', 'c'])
  const scope = effectScope()
  const { shown, hand } = scope.run(() => holdStill(() => latest.value))!
  vi.advanceTimersByTime(1000)
  const change = async (...entries: string[]) => {
    latest.value = entries
    // The watcher that notes what was listed before runs only now.
    await nextTick()
    return shown.value.join('')
  }
  return { shown, hand, change }
}

test('a list stays as it is under a hand, and catches up once that has left or rests', async () => {
  const { shown, hand, change } = draw()
  expect(await change('b', 'a', 'c')).toBe('bac')
  // Without this wait the move below would bring back 'abc', which was listed a moment ago.
  vi.advanceTimersByTime(1000)

  hand.pointermove({})
  expect(await change('d', 'c', 'b', 'a')).toBe('bac')
  hand.pointerleave(leaving('mouse'))
  expect(shown.value.join('')).toBe('dcba')
  vi.advanceTimersByTime(1000)

  hand.pointerdown({ buttons: 1 } as PointerEvent)
  // While a button is down no rest is counted, so even 5 s don't let go. The release starts the 2
  // s, and the finger's leaving starts them again.
  vi.advanceTimersByTime(5000)
  hand.pointerup({ buttons: 0 })
  hand.pointerleave(leaving('touch')) // the next tap may follow
  expect(await change('a')).toBe('dcba')
  vi.advanceTimersByTime(2000)
  expect(shown.value).toEqual(['a'])
})

// The limit for "right after" lies between the two waits, 200 and 600 ms.
test.each([
  ['right after a change is for what lay there before', 200, 'abc', ['row']],
  ['of what somebody has seen counts there', 600, 'cab', ['list']],
])('a press %s', async (_, after, listed, pressed) => {
  const { shown, hand, change } = draw()
  document.body.innerHTML = '<ul id="list"><li id="row"></li></ul>'
  const [list, row] = [document.getElementById('list')!, document.getElementById('row')!]
  // The repeated click is sent to whatever is found at its place, here the row.
  document.elementFromPoint = () => row // places are tested in a real browser
  list.addEventListener('click', (event) => void hand.clickCapture(event), true)
  const counted: string[] = []
  document.body.onclick = ({ target }) => void counted.push((target as Element).id)

  await change('b', 'c', 'a')
  // 'bca' was there too briefly to count, so 'abc' stays the list that a quick press is aimed at.
  vi.advanceTimersByTime(200) // nobody has seen that
  await change('c', 'a', 'b')
  vi.advanceTimersByTime(after)
  hand.pointerdown({ buttons: 1 } as PointerEvent)
  expect(shown.value.join('')).toBe('cab') // a release on another entry would make no click
  hand.pointerup({ buttons: 0 })
  // In the first case this click is stopped before the body counts it, and a new one goes to the
  // row after the old order is drawn. In the second it passes untouched, with the list as its
  // target.
  list.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  await nextTick()
  expect([shown.value.join(''), counted]).toEqual([listed, pressed])
  // The rest that began with the release is over, and the latest order is back.
  vi.advanceTimersByTime(3000)
  expect(shown.value.join('')).toBe('cab')
})
