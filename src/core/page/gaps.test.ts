/*
 * Checks when an entry that goes leaves an empty element in its place, and when that closes. The
 * listeners are added once and keep their state, so each test starts from a cleared page with a
 * press under way. The clock moves only when a test says so, but the observer answers in a
 * microtask, hence the awaits of null.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Broadcast } from '@/core/dispatcher'
import { standOn } from '@/core/router/history'
import { keepGaps } from './gaps'

beforeAll(keepGaps)

const draw = (name: string, ...ids: number[]) =>
  `<ul id="${name}">${ids.map((id) => `<li data-record="${id}"></li>`).join('')}</ul>`
const findRecords = () =>
  [...document.querySelectorAll<HTMLElement>('#comments li')].map(({ dataset }) => dataset.record ?? 'gap').join(' ')

/** Somebody presses in a list, and the answer is on its way. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] })
  // An entry of height 0 would leave no gap.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(40)
  document.elementFromPoint = () => document.body
  dispatchEvent(new Event('wheel')) // nothing is left of the test before
  document.body.innerHTML = draw('comments', 1, 2, 3, 4) + draw('tags', 3)
  standOn({ id: 'all', before: null, depth: 1 })
  dispatchEvent(new Event('click'))
  Broadcast.dispatch('press:begun', { ended: Promise.resolve() })
  vi.advanceTimersByTime(200)
})
afterEach(() => vi.runAllTimers()) // the page is watched until then

async function remove(id: number) {
  document.querySelector(`#comments [data-record="${id}"]`)!.remove()
  await null // the page hears of it
}

test('what goes leaves its place, also beside a list of other things with the same ids', async () => {
  await remove(3)
  expect(findRecords()).toBe('1 2 gap 4')
})

test('most of a list leave their places when they go together, but not when others come instead', async () => {
  const list = document.querySelector('#comments')!
  // Three of four go, but no new record comes and the press is the latest one, so the limit of one
  // half doesn't apply.
  list.innerHTML = '<li data-record="4"></li>'
  await null
  expect(findRecords()).toBe('gap gap gap 4')
  dispatchEvent(new Event('wheel'))
  Broadcast.dispatch('press:begun', { ended: Promise.resolve() })
  list.innerHTML = draw('found', 4, 5, 6)
  await null
  expect(findRecords()).toBe('4 5 6')
})

test('of the latest entries, none leaves its place where another one comes for it', async () => {
  const list = document.querySelector<HTMLElement>('#comments')!
  list.dataset.latest = ''
  // The observer hears of this and the removal together. Without `data-latest`, 3 would leave a
  // gap, as one of four isn't more than half.
  list.insertAdjacentHTML('afterbegin', '<li data-record="0"></li>')
  await remove(3)
  expect(findRecords()).toBe('0 1 2 4')
})

test('a row of a long table leaves none: whoever scrolls on takes rows away, too', async () => {
  for (const row of document.querySelectorAll('#comments li')) row.setAttribute('aria-rowindex', '1')
  // Heights are noted when a press begins: only a new one sees the rows as part of a long table,
  // with height 0.
  dispatchEvent(new Event('click'))
  Broadcast.dispatch('press:begun', { ended: Promise.resolve() })
  vi.advanceTimersByTime(200)
  await remove(3)
  expect(findRecords()).toBe('1 2 4')
})

test('what a filter takes away leaves none', async () => {
  standOn({ id: 'filtered', before: null, depth: 2 })
  await remove(2)
  expect(findRecords()).toBe('1 3 4')
  // One that the address doesn't hold, pressed right after something else.
  standOn({ id: 'all', before: null, depth: 1 })
  Broadcast.dispatch('press:begun', { ended: Promise.resolve() })
  vi.advanceTimersByTime(1000)
  // This click is later than the press that was begun, so the change isn't put down to that: two
  // of three are gone, more than half, and no gap is left.
  dispatchEvent(new Event('click'))
  vi.advanceTimersByTime(500)
  document.querySelector('#comments')!.innerHTML = '<li data-record="4"></li>'
  await null
  expect(findRecords()).toBe('4')
})

test('a place closes a second after the hand has left, whatever else changes meanwhile', async () => {
  await remove(2)
  dispatchEvent(new MouseEvent('pointermove'))
  vi.advanceTimersByTime(600)
  expect(findRecords()).toBe('1 gap 3 4')
  document.body.append('Publié')
  await null
  // Now 1100 ms have passed since the move, more than the 1000 allowed. The added text doesn't
  // restart the timer that was already running.
  vi.advanceTimersByTime(500)
  expect(findRecords()).toBe('1 3 4')
})
