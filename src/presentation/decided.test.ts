/*
 * Plays a hand over a list of three entries and checks when a decided one goes: at once, or greyed
 * until the hand has left. The events pass through the listeners that the module puts on the
 * window when it is imported. What it remembers of the hand lasts from test to test, so each test
 * starts by placing the hand anew.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dropDecided, vEntry } from './decided'

/**
 * The hooks are called without Vue, so only the arguments they use are described.
 */
interface Hooks {
  mounted: (element: HTMLElement, binding: { value: object }) => void
  beforeUnmount: (element: HTMLElement) => void
}
const hooks = vEntry as unknown as Hooks
const entries = [{ id: 1 }, { id: 2 }, { id: 3 }]
const find = (id: number) => document.querySelector<HTMLElement>(`#entry-${id}`)
/**
 * A plain number is an entry in use, one in brackets is greyed and inert, and one that has been
 * taken out is left away.
 */
const getLeft = () => entries.flatMap(({ id }) => (find(id) ? (find(id)!.inert ? `(${id})` : id) : []))
const decide = (index: number) => dropDecided(entries[index], () => find(entries[index].id)!.remove())

/** Each entry is 100 px high. */
function point(type: string, y: number, pointerType = 'mouse') {
  // `detail: 1` marks a click by hand; with 0 it would count as a key. For the target, 150 gives
  // entry 2, while 900 finds none and hits the body, outside `main`.
  const event = new MouseEvent(type, { bubbles: true, detail: 1, clientX: 5, clientY: y })
  const target = find(Math.ceil(y / 100)) ?? document.body
  Object.defineProperty(event, 'timeStamp', { value: performance.now() })
  target.dispatchEvent(Object.assign(event, { pointerType }))
}

beforeEach(() => {
  // `performance` is faked too, and `point` stamps its events with it, so that both tell the same
  // time.
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] })
  document.body.innerHTML = `<main>${entries.map(({ id }) => `<li id="entry-${id}"></li>`).join('')}</main>`
  for (const [index, entry] of entries.entries()) {
    const element = find(entry.id)!
    element.getBoundingClientRect = () => new DOMRect(0, index * 100, 100, 100)
    hooks.mounted(element, { value: entry })
  }
})

test('what is decided stays in its place as long as the hand is at the others', () => {
  point('pointerdown', 50)
  decide(0)
  point('pointermove', 150)
  find(2)!.innerHTML = '<button></button>'
  // The hand is now on a button that the next line takes out of the document. Such a hand still
  // counts as in the list, so entry 2 is greyed and not removed.
  find(2)!.firstElementChild!.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
  find(2)!.innerHTML = '' // the button that was pressed goes before the answer is there
  decide(1)
  point('pointermove', 250)
  // Time alone removes nothing.
  vi.advanceTimersByTime(5000)
  expect(getLeft()).toEqual(['(1)', '(2)', 3])
  point('pointermove', 900)
  expect(getLeft()).toEqual([3])
  point('pointermove', 250)
  // The hand is back in the list, so a new round of waiting begins.
  decide(2)
  expect(getLeft()).toEqual(['(3)'])
  // It is sent to the body and bubbles to the root element, where the module listens.
  point('pointerleave', 900) // past the window's edge
  expect(getLeft()).toEqual([])
})

test('a finger is there until it presses elsewhere, also after a question', () => {
  document.body.insertAdjacentHTML('beforeend', '<div role="dialog" id="question"></div>')
  const answer = () =>
    document.querySelector('#question')!.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
  // The dialog lies outside `main`, yet a hand in it counts as over the list, so entry 1 is only
  // greyed.
  answer()
  decide(0)
  point('pointerdown', 150, 'touch')
  point('click', 150, 'touch')
  expect(getLeft()).toEqual(['(1)', 2, 3])
  // For a finger a press only notes the new place; the click that follows closes the gap.
  point('pointerdown', 900, 'touch')
  expect(getLeft()).toEqual(['(1)', 2, 3]) // nothing moves between press and release
  point('click', 900, 'touch')
  expect(getLeft()).toEqual([2, 3])
})

test('whoever comes back to a page finds nothing there that was done', () => {
  point('pointermove', 50)
  decide(0)
  // The hand is still over the list: it is the inert element being unmounted that clears it.
  hooks.beforeUnmount(find(1)!)
  expect(getLeft()).toEqual([2, 3])
})

// Both make the module forget the hand that was just placed, so nothing is held back.
test.each([
  ['keys', () => dispatchEvent(new KeyboardEvent('keydown'))],
  ['a program that presses', () => find(1)!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 0 }))],
])('%s get the next entry at once', (_, press) => {
  point('pointermove', 50)
  press()
  decide(0)
  expect(getLeft()).toEqual([2, 3])
})
