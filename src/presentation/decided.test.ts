import { beforeEach, expect, test, vi } from 'vitest'
import { dropDecided, vEntry } from './decided'

type Mount = (element: HTMLElement, binding: { value: object }) => void
const entries = [{ id: 1 }, { id: 2 }]
let isHovered = true
const find = (id: number) => document.querySelector<HTMLElement>(`#entry-${id}`)
const drop = (index: number) => dropDecided(entries[index], () => find(entries[index].id)!.remove())

beforeEach(() => {
  vi.useFakeTimers()
  document.body.innerHTML = '<ul><li id="entry-1"></li><li id="entry-2"></li></ul>'
  isHovered = true
  document.querySelector('ul')!.matches = () => isHovered
  for (const entry of entries) (vEntry as Mount)(find(entry.id)!, { value: entry })
  dispatchEvent(new Event('pointerdown'))
})

test('what is decided stays in its place until the hand has rested for a second, and nothing there takes a press then', () => {
  drop(0)
  vi.advanceTimersByTime(800)
  drop(1)
  vi.advanceTimersByTime(800)
  dispatchEvent(new Event('pointermove'))
  vi.advanceTimersByTime(800)
  expect([find(1)?.inert, find(2)?.inert]).toEqual([true, true])
  vi.advanceTimersByTime(300)
  expect([find(1), find(2)]).toEqual([null, null])
  const list = document.querySelector('ul')!
  expect(list.style.pointerEvents).toBe('none')
  vi.runAllTimers()
  expect(list.style.pointerEvents).toBe('')
})

test('it goes at once when the hand leaves the list, or where a key has decided', () => {
  drop(0)
  isHovered = false
  dispatchEvent(new Event('pointermove'))
  expect(find(1)).toBeNull()
  isHovered = true
  dispatchEvent(new KeyboardEvent('keydown'))
  drop(1)
  expect(find(2)).toBeNull()
})
