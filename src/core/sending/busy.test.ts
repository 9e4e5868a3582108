/*
 * Runs `Http` against stubbed answers and a faked clock, to pin down how long a refused request
 * pauses, how often it goes out again and when it gives up. The longer tests start requests
 * without awaiting them, move the clock by hand, and then count what `answerRequests` has
 * recorded. Two of them call `announceFirstScreen` first, since `askWithRetries` treats everything
 * before that as a start that may wait without end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { announceFirstScreen } from '@/core/firstScreen'
import { Http, type ErrorBody } from '@/core/http'
import { retryWith } from './busy'
import { getPause, retry } from './retry'
import { getFailureText } from '@/core/refusals'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'

beforeEach(() => {
  setUpPlatform()
  // `busy.ts` by itself hands a refusal straight back: the repeats come from the function that is
  // registered here.
  retryWith(retry)
  vi.useFakeTimers({ now: new Date('2026-03-02T10:00:00Z') })
  vi.spyOn(Math, 'random').mockReturnValue(0)
})
afterEach(() => void vi.useRealTimers())

const rest = (status: number, seconds: string) => new Response('', { status, headers: { 'retry-after': seconds } })

// Without a usable header the pause doubles, from 1 s to 8 s after three repeats, and is held at
// 30 s after nine. A header of 0 or a moment that has passed counts as none. The first date lies
// 20 s after the faked now, and the largest number is cut to 3600 s.
test.each([
  ['7', 0, 7],
  ['Mon, 02 Mar 2026 10:00:20 GMT', 0, 20],
  [null, 0, 1],
  [null, 3, 8],
  [null, 9, 30],
  ['0', 2, 4],
  ['Mon, 02 Mar 2026 09:00:00 GMT', 1, 2], // its clock is slow
  ['31536000', 0, 3600],
  ['soon', 0, 1],
])('a server that asks for %j after %i repeats is left alone for %i s', (retryAfter, repeats, seconds) => {
  expect(getPause(retryAfter, repeats) / 1000).toBe(seconds)
  // The random part comes on top: at 0.5 it adds a quarter, so 20 s become 25 s.
  vi.mocked(Math.random).mockReturnValue(0.5)
  expect(getPause(retryAfter, repeats) / 1000).toBe(1.25 * seconds)
})

test('until there is a screen, everything waits for as long as it takes; texts of the platform do without', async () => {
  const answers = Array.from({ length: 20 }, () => refuse(503))
  const requests = answerRequests({
    'POST /users/login/history': () => answers.pop() ?? { id: 1 },
    'GET /custom_translations': refuse(429),
  })
  // Awaited before the clock moves: if this request paused even once, the test would hang here.
  await expect(Http.get('/custom_translations', { isOptional: true })).rejects.toMatchObject({ status: 429 })
  const start = Http.post('/users/login/history', undefined, { mayRepeat: true })
  await vi.advanceTimersByTimeAsync(600_000)
  // One request for the texts, twenty refused logins and the one that gets through.
  expect([await start, requests.length]).toEqual([{ id: 1 }, 22])
})

test('a limiter that counts what it refuses lets in a whole page, and is hardly asked in vain', async () => {
  // With a fixed number, equal headers would give equal pauses, and the requests would come back
  // all at once.
  vi.mocked(Math.random).mockRestore()
  const asked: number[] = []
  const names = Array.from({ length: 30 }, (_, index) => `/part${index}`)
  const limit = () => {
    asked.push(Date.now())
    // The request itself is already counted, so four within 5 s get in and a fifth is refused,
    // which still fills the window for those after it.
    return asked.filter((at) => at > Date.now() - 5000).length > 4 ? rest(429, '5') : []
  }
  answerRequests(Object.fromEntries(names.map((name) => [`GET ${name}`, limit])))
  const page = Promise.all(names.map((name) => Http.get(name)))
  await vi.advanceTimersByTimeAsync(300_000)
  expect(await page).toHaveLength(30)
  expect(asked.length).toBeLessThan(115)
})

test('later on, reads repeat a few times, and writes wait for their writer', async () => {
  announceFirstScreen()
  Translate.texts = { REFUSED_BUSY: 'Un instant', REFUSED_BUSY_UNTIL: 'Jusqu’à {{ time }}' }
  const answers = [rest(429, '20'), refuse(503)]
  const requests = answerRequests({
    'GET /posts': () => answers.shift() ?? [],
    'GET /never': refuse(429),
    'GET /noon': rest(503, '1800'),
    'POST /posts': refuse(503),
  })
  const read = Http.get('/posts')
  await vi.advanceTimersByTimeAsync(19_000)
  expect(requests).toHaveLength(1)
  // The first pause ends at 20 s, and the clock now reaches 22 s, which leaves room for the
  // shorter one after the 503.
  await vi.advanceTimersByTimeAsync(3000)
  expect([await read, requests.length]).toEqual([[], 3])

  // The expectation is attached before the clock moves, so that the rejection never goes
  // unhandled.
  const inVain = expect(Http.get('/never')).rejects.toMatchObject({ status: 429 })
  await vi.advanceTimersByTimeAsync(60_000)
  await inVain
  // Three for `/posts`, and five for `/never`: the first and four repeats.
  expect(requests).toHaveLength(8)

  // Both fail without any move of the clock. It stands at 10:01:22 by now, and 1800 s later it is
  // 10:31:22; the hour is left open as it depends on the time zone.
  for (const [call, words] of [
    [() => Http.post('/posts', {}, { doubles: true }), 'Un instant'],
    [() => Http.get('/noon'), /^Jusqu’à \d\d:31$/],
  ] as const) {
    const failure = await call().then(
      () => null,
      (error: ErrorBody) => error,
    )
    expect(getFailureText(failure!)).toMatch(words)
  }
  expect(requests.slice(8).map(({ name }) => name)).toEqual(['POST /posts', 'GET /noon']) // nobody asks whether it has arrived
})

test('what is busy by itself holds up nothing else, and ends with whoever asked', async () => {
  announceFirstScreen()
  let isBusy = true
  const requests = answerRequests({
    'GET /people': () => (isBusy ? rest(503, '60') : []),
    'GET /posts': () => (requests.filter(({ name }) => name === 'GET /posts').length > 1 ? [] : refuse(503)),
  })
  const control = new AbortController()
  const typed = ['a', 'an', 'ann'].map((criteria) => Http.get('/people', { params: { criteria }, isTyped: true }))
  const answers = Promise.allSettled(typed)
  const left = Http.get('/people', { signal: control.signal }).catch(() => 'left')
  // Lets all four requests for people be refused, so that the abort below meets one that is
  // pausing.
  await vi.advanceTimersByTimeAsync(10)
  const other = Http.get('/posts')
  control.abort()
  expect(await left).toBe('left')
  await vi.advanceTimersByTimeAsync(1500)
  expect(await other).toEqual([])

  isBusy = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect((await answers).map(({ status }) => status)).toEqual(['rejected', 'rejected', 'fulfilled'])
  // Three typed ones, the one that was left, and a single repeat for the last typed text.
  expect(requests.filter(({ name }) => name === 'GET /people')).toHaveLength(5)
})
