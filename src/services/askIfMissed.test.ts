/*
 * Runs the two ways of asking against stubbed requests, a real `online` event and, in the last
 * test, fake timers. `askUntilAnswered` is tried across a cut line, a change of person and failing
 * statuses, and `askIfMissed` across different values of `since`. Counting the requests matters as
 * much as the answer, since it shows whether something was asked again or not at all.
 * `setUpPlatform` comes first in each test, before requests are stubbed.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http, isClaimed } from '@/core/http'
import { later } from '@/core/later'
import { Sockets } from '@/core/sockets'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { askIfMissed, askUntilAnswered } from './askIfMissed'

const signIn = (id: number) => {
  User.forget()
  User.user = { id, roles: [] } as unknown as UserRecord
  User.setIsLoggedIn(true)
}
const address = 'GET /posts/5'
const ask = () => askUntilAnswered(() => Http.get('/posts/5'))

test.each([
  ['is asked again once there is a line', 1, [5, 2]],
  ['isn’t asked in the name of the next person', 2, ['closed', 1]],
])('what a press rests on %s', async (_, next, end) => {
  setUpPlatform()
  signIn(1)
  const requests = answerRequests({ 'HEAD /sso_configs': () => Promise.reject(new TypeError('Failed to fetch')) })
  const answer = ask().then(
    (post) => (post as { id: number }).id,
    ({ message }) => message,
  )
  // The cut has to be noticed first: the failed HEAD request makes the loop wait for the line.
  // Only then may the person change or the line return, so that the loop wakes up to the new
  // state.
  await vi.waitFor(() => expect(Connection.isCut).toBe(true))
  if (next !== 1) signIn(next)
  const asked = answerRequests({ [address]: { id: 5 } })
  dispatchEvent(new Event('online'))
  expect([await answer, [...requests, ...asked].filter(({ name }) => name === address).length]).toEqual(end)
})

test.each([
  ['while the connection has been up', () => Date.now() + 1, 200, 0, undefined],
  ['once it has been away', () => Sockets.heardSince, 200, 1, 5],
  ['where nobody could know', () => 0, 200, 1, 5],
  ['of what the person may not see', () => 0, 403, 1, undefined],
])('the page asks before a press only for what it may have missed: %s', async (_, getSince, status, count, known) => {
  setUpPlatform()
  const requests = answerRequests({ [address]: refuse(status, { id: 5 }) })
  // `getSince` is called only here, so that `Sockets.heardSince` is read after the setup and not
  // when the table is built. That very moment already counts as missed.
  const found = await askIfMissed(getSince(), () => Http.get<{ id: number }>('/posts/5'))
  expect([requests.length, found?.id]).toEqual([count, known])
})

test.each([
  ['has nobody to ask for a while, is asked again', [502, 502, 200], 5, [0]],
  ['fails itself, ends it', [500], 500, [500]],
  ['never answers this alone, ends it after some tries', [0, 0, 0], 0, [0, 0]],
])('a server that %s', async (_, statuses, end, expected) => {
  vi.useFakeTimers()
  setUpPlatform()
  const told: number[] = []
  // Notes only failures that nobody has claimed by the time `later` runs. For `[0, 0, 0]` that
  // makes two: the notice after the first try and the final failure.
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure.status)))
  const answer = () => {
    const status = statuses.shift()
    if (!status) throw new TypeError('Failed to fetch')
    return refuse(status, { id: 5 })
  }
  answerRequests({ [address]: answer })
  const settled = ask().then(
    (post) => (post as { id: number }).id,
    ({ status }) => status as number,
  )
  await vi.advanceTimersByTimeAsync(60_000)
  expect([await settled, told, statuses]).toEqual([end, expected, []])
  vi.useRealTimers()
})
