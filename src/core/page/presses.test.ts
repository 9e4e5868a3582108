/*
 * Sends made-up presses through the guards and notes in `counted` which controls still hear them;
 * what is dropped stops at the window and doesn't reach the body. `click` plays a finger and
 * `press` a key, each some time after the last, on a fake clock. The clicks carry no coordinates,
 * so they all fall on the point 0, 0, and `below` says what lies there.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { focusOn } from '@/core/shell/focus'
import { isDoubled } from './doubleClicks'
import { expectMove, guardPresses } from './presses'

beforeAll(() => {
  document.elementFromPoint = () => below // places are tested in a real browser
  guardPresses()
})

let below: Element | null = null
let counted: string[] = []
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'requestAnimationFrame', 'setTimeout'] })
  vi.advanceTimersByTime(1000)
  // The guards are set up once for all tests, and a wheel makes them forget the last click and the
  // noted moves.
  dispatchEvent(new Event('wheel')) // nothing is left of the test before
  counted = []
  document.body.innerHTML =
    '<button id="open"></button><button id="menu" aria-expanded></button><button id="yes"></button>' +
    '<button id="gone" inert></button><textarea id="text"></textarea>'
  document.body.onclick = ({ target }) => void counted.push((target as Element).id)
  document.body.onkeydown = ({ target, key }) => void (key === 'Enter' && counted.push((target as Element).id))
})

const find = (id: string) => document.getElementById(id)!
function dispatch(target: Element, event: Event) {
  // The guards compare this with `performance.now()`, which is faked here; the event's own stamp
  // needn't follow that clock.
  Object.defineProperty(event, 'timeStamp', { value: performance.now() })
  target.dispatchEvent(event)
}
/** Something lies under the finger, and is pressed some time later. */
async function click(id: string, after: number, detail = 1) {
  // It lies there before the time passes, so that `watch` can note since when.
  below = find(id)
  await vi.advanceTimersByTimeAsync(after)
  for (const type of ['pointerdown', 'mousedown', 'click'])
    dispatch(below, new MouseEvent(type, { bubbles: true, cancelable: true, detail }))
}
/** Presses a key where the focus is, some time after the one before. */
function press(key: string, after = 0, init: KeyboardEventInit = {}) {
  vi.advanceTimersByTime(after)
  dispatch(document.activeElement!, new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init }))
}

// After the click on `open` at 0, `watch` looks again at 50 ms and first sees `yes`. Pressed at
// 200, that has been there for 150 ms, which is too short; at 500 it is 450, which is enough. In
// the fourth case `menu` is dropped at 250, and `yes`, seen at 300 and pressed at 730, has 430 ms
// of its own.
test.each<[string, Parameters<typeof click>[], string[]]>([
  ['counts on nothing that has just come there', [['yes', 200]], ['open']],
  ['counts on it once that has been there for a moment', [['yes', 500]], ['open', 'yes']],
  [
    'counts each time on the same control',
    [
      ['open', 80],
      ['open', 80],
    ],
    ['open', 'open', 'open'],
  ],
  [
    'counts on each thing in its own time, whatever has come before',
    [
      ['menu', 250],
      ['yes', 480],
    ],
    ['open', 'yes'],
  ],
  [
    'opens a menu with a double click, and doesn’t close it again',
    [
      ['menu', 400],
      ['menu', 100, 2],
      ['menu', 900],
    ],
    ['open', 'menu', 'menu'],
  ],
])('another press at the same place %s', async (_, clicks, expected) => {
  await click('open', 0)
  for (const each of clicks) await click(...each)
  expect(counted).toEqual(expected)
})

test('a press counts at once where somebody has moved the page, and soon after a slow answer', async () => {
  await click('open', 0)
  dispatchEvent(new Event('wheel'))
  await click('yes', 0)
  // By now `watch` looks only about every 100 ms, 5000 / 50. So `menu` is seen that much late at
  // most, and 500 ms still suffice.
  await vi.advanceTimersByTimeAsync(5000)
  await click('menu', 500)
  expect(counted).toEqual(['open', 'yes', 'menu'])
})

test.each([
  ['counts on nothing that has come there since', 20, 300, []],
  ['counts on what lay there before', 0, 250, ['yes']],
  ['counts on it once somebody can have seen it', 20, 500, ['yes']],
])('where something moves by itself, a press %s', async (_, offset, after, expected) => {
  const place = (top: number) => (find('yes').getBoundingClientRect = () => new DOMRect(0, top, 10, 10))
  place(offset)
  expectMove()
  place(0)
  // Longer than `pace`, so the next call notes the places anew. At 300 ms a press is still held
  // against the first places, where `yes` may lie at 20, away from the point; at 500 only the
  // second are recent enough.
  await vi.advanceTimersByTimeAsync(200)
  expectMove() // nobody has seen what came between
  await click('yes', after - 200)
  expect(counted).toEqual(expected)
})

test.each([
  ['nothing below it', 0, []],
  ['what lies beside it, where only rows out of sight were', 20, ['yes']],
])('where a list has got shorter, a press hits %s', async (_, top, expected) => {
  document.body.insertAdjacentHTML('beforeend', '<div role="listbox"><div role="option"></div></div>')
  const [list, row] = ['listbox', 'option'].map((role) => document.querySelector(`[role=${role}]`)!)
  for (const each of [find('yes'), row]) each.getBoundingClientRect = () => new DOMRect(0, 0, 10, 10)
  // With `top` 20 the list spans 20 to 30 and the row 0 to 10, so `findPlace` leaves the row no
  // height and it isn't noted. With 0 it is noted at the point, and the press was for the row, not
  // for `yes`.
  list.getBoundingClientRect = () => new DOMRect(0, top, 10, 10)
  expectMove()
  list.remove()
  await click('yes', 100)
  expect(counted).toEqual(expected)
})

test('a held blank presses once, as it is released', () => {
  find('open').focus()
  const heard = vi.fn()
  find('open').onkeydown = heard
  press(' ')
  press(' ', 500, { repeat: true })
  const release = new KeyboardEvent('keyup', { key: ' ', bubbles: true, cancelable: true })
  // The repeat was stopped on its way but its default wasn't prevented, so the release can still
  // press the button.
  find('open').dispatchEvent(release)
  expect([heard.mock.calls.length, release.defaultPrevented, isDoubled()]).toEqual([1, false, false])
})

/**
 * Unlike a plain `focus()`, this counts as the page leading somebody there, which `getLedAt` tells
 * the guard.
 */
const lead = (id: string) => focusOn(find(id))
test.each<[string, () => void, string[]]>([
  ['counts each time on what keeps the focus, as a chat’s field', () => press('Enter', 100), ['open', 'open']],
  ['counts on nothing to which the page has just led', () => (lead('yes'), press('Enter', 300)), ['open']],
  ['counts there after a moment', () => (lead('yes'), press('Enter', 450)), ['open', 'yes']],
  ['counts there at once after a letter', () => (lead('text'), press('a'), press('Enter')), ['open', 'text']],
  [
    'counts at once where a program has led: it helps somebody',
    () => (find('menu').focus(), press('Enter')),
    ['open', 'menu'],
  ],
  ['counts on nothing that is inert by now', () => (lead('gone'), press('Enter', 900)), ['open']],
  [
    'counts once while it is held',
    () => (press('Enter', 500, { repeat: true }), lead('yes'), press('Enter', 900, { repeat: true })),
    ['open'],
  ],
  [
    'begins one line after the other while it is held in a text',
    () => (press('Tab'), find('text').focus(), press('Enter'), press('Enter', 30, { repeat: true })),
    ['open', 'text', 'text'],
  ],
])('another Enter %s', (_, go, expected) => {
  find('open').focus()
  // A Tab is no press, so it clears what `guardKeys` still holds from the test before.
  press('Tab')
  press('Enter')
  go()
  expect(counted).toEqual(expected)
})
