/*
 * Follows the shared `Connection` through cuts and returns, with a faked clock and a stubbed
 * `fetch`. `answer` decides what its own checks hear, while any other address is answered at once,
 * so that an `Http.get` stands for the proof that the server is there.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection, watchConnection } from './connection'
import { Http } from '@/core/http'

let answer: () => Promise<Response>
const ok = () => new Response()
const cut = () => Promise.reject(new TypeError('Failed to fetch'))
const after = (delay: number) => () => new Promise<Response>((resolve) => setTimeout(() => resolve(ok()), delay))

beforeEach(() => {
  vi.useFakeTimers()
  setUpPlatform()
  const ask = (address: string) => (address.endsWith('/sso_configs') ? answer() : Promise.resolve(ok()))
  vi.stubGlobal('fetch', vi.fn(ask))
})
afterEach(() => vi.useRealTimers())

test('a server that needs six seconds is there as soon as it answers', async () => {
  answer = after(6000)
  const isCut = Connection.check()
  await vi.advanceTimersByTimeAsync(5000)
  expect([await isCut, Connection.isCut]).toEqual([true, true])
  // The answer to the first question ends the cut: the next one would only leave at 7 s.
  await vi.advanceTimersByTimeAsync(1000)
  expect(Connection.isCut).toBe(false)
})

test('a cut line stays cut, however often that is checked, until anything is answered', async () => {
  answer = vi.fn(cut)
  expect([await Connection.check(), await Connection.check()]).toEqual([true, true])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(Connection.isCut).toBe(true)
  const { length } = vi.mocked(answer).mock.calls
  // Two checks by hand, then one each after 2, 6, 14, 29, 44 and 59 s: eight in all.
  expect(length).toBeLessThan(10)
  await Http.get('/posts')
  expect(Connection.isCut).toBe(false)
  // The loop wakes once more, sees that something was answered, and ends without asking.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(answer).toHaveBeenCalledTimes(length) // nobody asks any more

  // The next cut finds out by itself that it is over.
  expect(await Connection.check()).toBe(true)
  answer = after(0)
  // The first pause takes 2000 ms; the rest lets the answer's own timer run.
  await vi.advanceTimersByTimeAsync(2100)
  expect(Connection.isCut).toBe(false)
})

test('what left before the network was lost may still be answered, and the line stays cut', async () => {
  watchConnection()
  answer = cut
  let arrive = (_late: Response) => {}
  vi.mocked(fetch).mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  const late = Http.get('/posts')
  // The request has to leave before the loss is counted, or its answer would be taken as a new
  // one.
  await vi.advanceTimersByTimeAsync(0)
  dispatchEvent(new Event('offline'))
  await vi.advanceTimersByTimeAsync(0)
  arrive(ok())
  await late
  expect(Connection.isCut).toBe(true)
  await Http.get('/posts')
  expect(Connection.isCut).toBe(false)
})
