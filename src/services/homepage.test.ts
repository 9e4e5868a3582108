/*
 * Checks that saving an event looks up its audience afresh, by catching the body that
 * `Homepage.saveEvent` posts while the lookups get prepared answers. The first call answers all
 * lists, the second only the count of readers.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import { answerRequests } from '@/core/testing'
import { Homepage } from './homepage'

test('an event is sent with whom it is for by now, and with how many these are', async () => {
  setUpPlatform()
  const post = vi.spyOn(Http, 'post').mockResolvedValue({})
  const blank = { name: null, description: null, geolocation: null, date: null }
  const chosen = {
    workspaces_target: [7, 8, 999].map((id) => ({ id })),
    workspaces_total_readers: 9,
    levels_target: [3, 4, 999].map((id) => ({ id })),
    levels_total_users: 2,
  }
  const send = async (answers: object) => {
    answerRequests({ 'GET /workspaces/distinct/contributors/count': 15, ...answers })
    await Homepage.saveEvent({ ...blank, ...chosen })
    return (post.mock.lastCall![1] as { event: typeof chosen }).event
  }
  // Users come as texts and have to be added as numbers: levels 3 and 4 give 3 + 4 = 7, in place
  // of the outdated 2.
  const levels = [3, 4, 5].map((id) => ({ id, name: `${id}`, index: 2, users: String(id) }))
  const [open, secret] = [7, 8].map((id) => ({ id, name: `${id}`, reader: 1 }))
  const lists = {
    'GET /levels/details': levels,
    'GET /all/public/workspaces': [open],
    'GET /all/workspaces': [open, { ...secret, is_secret: true }],
  }
  // Id 999 is in none of the lists, so it is dropped; workspace 8 is found only in the second
  // list.
  expect(await send(lists)).toMatchObject({
    workspaces_target: [open, secret],
    workspaces_total_readers: 15,
    levels_target: [{ name: '3' }, { name: '4' }],
    levels_target_index: '2',
    levels_total_users: 7,
  })
  // What can't be looked up stays as it was.
  expect(await send({})).toMatchObject({ ...chosen, workspaces_total_readers: 15 })
})
