/*
 * Runs `catchUp` and `stagger` on fake timers, so that waits of minutes can be compared by the
 * second. `missEvents` registers a listener, reports a reconnection through `Broadcast` and lets
 * the first moments pass. The waiting requests belong to the module and outlive a test, so whoever
 * leaves one waiting has to stop it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Broadcast } from './dispatcher'

// The module draws its place in the queue once, while it loads, so this has to come before the
// import. With 0.5, the usual 60 seconds become a wait of 30.
vi.spyOn(Math, 'random').mockReturnValue(0.5)
const { catchUp, stagger } = await import('./stagger')

const look = (isHidden: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  look(false)
  vi.useRealTimers()
})

/** Runs what was missed; tells how long it has taken, in seconds. */
function missEvents(options?: Parameters<typeof catchUp>[1]) {
  const startedAt = Date.now()
  const times: number[] = []
  const stop = catchUp(() => times.push(Math.round((Date.now() - startedAt) / 1000)), options)
  Broadcast.dispatch('socket:reconnected', 0)
  vi.advanceTimersByTime(10)
  return { times, stop }
}

test('after a restart of the server each window takes its turn, or asks at once when somebody uses it', () => {
  const { times, stop } = missEvents()
  vi.advanceTimersByTime(60_000)
  expect(times).toEqual([30])
  // Asked at 60 seconds, it would be due at 90. The press 2 seconds later brings it at 62.
  Broadcast.dispatch('socket:reconnected', 0)
  vi.advanceTimersByTime(2000)
  dispatchEvent(new Event('pointerdown'))
  vi.advanceTimersByTime(60_000)
  expect(times).toEqual([30, 62])
  Broadcast.dispatch('socket:reconnected', 0)
  vi.advanceTimersByTime(10)
  stop()
  vi.advanceTimersByTime(60_000)
  expect(times).toHaveLength(2)
})

test('a hidden window waits until somebody looks, and so does what is out of sight', () => {
  look(true)
  let isInSight = false
  const { times, stop } = missEvents()
  const below = missEvents({ isInSight: () => isInSight })
  vi.advanceTimersByTime(300_000)
  expect([times, below.times]).toEqual([[], []])
  look(false)
  vi.advanceTimersByTime(10)
  expect([times, below.times]).toEqual([[300], []])
  isInSight = true
  document.body.dispatchEvent(new Event('scroll'))
  vi.advanceTimersByTime(10)
  expect(below.times).toEqual([300])
  stop()
  below.stop()
})

test('whose own line was cut has everything at once, but only then', () => {
  const { times, stop } = missEvents()
  dispatchEvent(new Event('offline'))
  Broadcast.dispatch('socket:reconnected', 0)
  vi.advanceTimersByTime(10)
  // The cut shortens the wait to 0 for one reconnection. The next one waits its 30 seconds again.
  expect(times).toEqual([0])
  Broadcast.dispatch('socket:reconnected', 0)
  vi.advanceTimersByTime(10)
  expect(times).toEqual([0])
  stop()
})

test('ten events ask once, and again after a rest; what is large waits whatever one does', () => {
  const [small, large] = [vi.fn(), vi.fn()]
  const turns = [stagger(small, { within: 10_000, rest: 60_000 }), stagger(large, { within: 600_000, isPatient: true })]
  for (let count = 0; count < 20; count++) {
    for (const turn of turns) turn.ask()
    dispatchEvent(new Event('keydown'))
    vi.advanceTimersByTime(1000)
  }
  // The first key sends the small one, which then rests for 60 seconds. The large one ignores keys
  // and keeps its earliest turn, at 300 seconds.
  expect([small.mock.calls.length, large.mock.calls.length]).toEqual([1, 0])
  vi.advanceTimersByTime(300_000)
  expect([small.mock.calls.length, large.mock.calls.length]).toEqual([2, 1])
})
