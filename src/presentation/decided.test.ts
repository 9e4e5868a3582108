import { beforeEach, expect, test, vi } from 'vitest'
import { dropDecided, vEntry } from './decided'

type Mount = (element: HTMLElement, binding: { value: object }) => void
const entries = [{ id: 1 }, { id: 2 }, { id: 3 }]
const find = (id: number) => document.querySelector<HTMLElement>(`#entry-${id}`)
const getLeft = () => entries.flatMap(({ id }) => (find(id) ? (find(id)!.inert ? `(${id})` : id) : []))
const decide = (index: number) => dropDecided(entries[index], () => find(entries[index].id)!.remove())

/** Each entry is 100 px high. */
function point(type: string, y: number, pointerType = 'mouse') {
  const event = new MouseEvent(type, { bubbles: true, detail: 1, clientX: 5, clientY: y })
  const target = find(Math.ceil(y / 100)) ?? document.body
  Object.defineProperty(event, 'timeStamp', { value: performance.now() })
  target.dispatchEvent(Object.assign(event, { pointerType }))
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] })
  document.body.innerHTML = `<ul>${entries.map(({ id }) => `<li id="entry-${id}"></li>`).join('')}</ul>`
  for (const [index, entry] of entries.entries()) {
    const element = find(entry.id)!
    element.getBoundingClientRect = () => new DOMRect(0, index * 100, 100, 100)
    ;(vEntry as Mount)(element, { value: entry })
  }
})

test('what is decided stays in its place as long as the hand is at the others', () => {
  point('pointerdown', 50)
  decide(0)
  point('pointermove', 150)
  decide(1)
  point('pointermove', 250)
  vi.advanceTimersByTime(5000)
  expect(getLeft()).toEqual(['(1)', '(2)', 3])
  point('pointermove', 900)
  expect(getLeft()).toEqual([3])
})

test('a hand that stays gets the next entry, and nothing there takes a press before one can have seen it', () => {
  point('pointerdown', 50)
  decide(0)
  vi.advanceTimersByTime(1000)
  expect(getLeft()).toEqual([2, 3])
  const heard = vi.fn()
  document.querySelector('ul')!.onclick = heard
  for (const after of [100, 300]) {
    vi.advanceTimersByTime(after)
    point('click', 150)
  }
  expect(heard).toHaveBeenCalledOnce()
})

test('a finger gets it with another press there, and keys at once', () => {
  point('pointerdown', 50, 'touch')
  decide(0)
  vi.advanceTimersByTime(5000)
  expect(getLeft()).toEqual(['(1)', 2, 3])
  point('pointerdown', 50, 'touch')
  expect(getLeft()).toEqual(['(1)', 2, 3]) // it may only move the page
  point('click', 50, 'touch')
  expect(getLeft()).toEqual([2, 3])
  vi.runAllTimers()
  dispatchEvent(new KeyboardEvent('keydown'))
  decide(1)
  expect(getLeft()).toEqual([3])
})
