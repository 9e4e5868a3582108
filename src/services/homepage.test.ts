import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import { answerRequests } from '@/core/testing'
import { Homepage } from './homepage'

test('an event is sent with the people whom it reaches by now', async () => {
  setUpPlatform()
  const post = vi.spyOn(Http, 'post').mockResolvedValue({})
  const blank = { name: null, description: null, geolocation: null, date: null }
  const chosen = { workspaces_target: [7], workspaces_total_readers: 9, levels_target: [3, 4], levels_total_users: 2 }
  const send = async (answers: object) => {
    answerRequests({ 'GET /workspaces/distinct/contributors/count': 15, ...answers })
    await Homepage.saveEvent({ ...blank, ...chosen })
    const { event } = post.mock.lastCall![1] as { event: typeof chosen }
    return [event.workspaces_total_readers, event.levels_total_users]
  }
  const levels = [3, 4, 5].map((id) => ({ id, users: String(id) }))
  expect(await send({ 'GET /levels/details': levels })).toEqual([15, 7])
  expect(await send({})).toEqual([15, 2]) // what can't be counted stays as it was
})
