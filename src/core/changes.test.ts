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

  answers['PUT /tags/1'] = {}
  await write()
  await read()
  stop()
  await write()
  expect([requests.length, follow.mock.calls.length]).toEqual([5, 1])
})
