/*
 * Checks how a write through Http reaches the kept answers and the followers of its subjects. The
 * cache leaves no request behind when it answers, so the number of requests tells which reads it
 * served. Followers outlive a test, so each one removes those it added.
 */
import { expect, test, vi } from 'vitest'
import { getCache } from './cache'
import { followChanges } from './changes'
import { setUpPlatform } from './config/setup'
import { Http } from './http'
import { answerRequests, refuse } from './testing'

test('a write drops the answers that it makes stale, once it has succeeded', async () => {
  setUpPlatform()
  const follow = vi.fn()
  const stop = followChanges(['posts', 'tags'], follow)
  const answers: Record<string, unknown> = { 'GET /tags': [], 'PUT /tags/1': refuse(500) }
  const requests = answerRequests(answers)
  const read = () => Http.get('/tags', { cache: getCache('tags') })
  const write = () => Http.put('/tags/1', {}, { changes: ['tags'] }).catch(() => {})

  await read()
  await write()
  await read()
  expect([requests.length, follow.mock.calls.length]).toEqual([2, 0])

  // From here on: the third request writes and empties the cache, the fourth reads anew, and the
  // fifth writes when nobody follows any more.
  answers['PUT /tags/1'] = {}
  await write()
  await read()
  stop()
  await write()
  expect([requests.length, follow.mock.calls.length]).toEqual([5, 1])
})

test('a follower that fails leaves the write its success, and the others their turn', async () => {
  setUpPlatform()
  answerRequests({ 'PUT /tags/1': { id: 1 } })
  const fail = () => {
    throw new Error('of a follower')
  }
  const follow = vi.fn()
  // The failing one comes first, so the other runs only if its error doesn't end the round.
  const stops = [fail, follow].map((run) => followChanges(['tags'], run))
  vi.useFakeTimers()
  const answer = await Http.put('/tags/1', {}, { changes: ['tags'] })
  expect([answer, follow.mock.calls.length]).toEqual([{ id: 1 }, 1])
  expect(() => vi.runAllTimers()).toThrow('of a follower')
  vi.useRealTimers()
  for (const stop of stops) stop()
})
