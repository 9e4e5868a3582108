/*
 * Plays a server whose record changes while `User` reads and writes it, to check that neither
 * whole-record writes nor a late answer undo a newer change.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { decodeText } from '@/core/encoders'
import { answerRequests } from '@/core/testing'
import { User } from './user'

test('what a forgotten window and two screens store at once takes back nothing', async () => {
  setUpPlatform()
  Object.assign(User, { user: { id: 1, job: 'Vendeuse', roles: [] } })
  // The window still holds 'Vendeuse': a body built from its own record would put the old job
  // back.
  let stored: object = { id: 1, job: 'Responsable', lang: 'fr', roles: [] }
  answerRequests({
    'GET /user/information': () => stored,
    'PUT /users/1': ({ body }: { body: unknown }) =>
      void (stored = JSON.parse(decodeText(JSON.parse(body as string).obfuscated_data)).user_modify),
  })
  // The second update must read after the first has written, or its whole record would bring back
  // 'fr'.
  await Promise.all([User.updateUser({ lang: 'en' }), User.updateUser({ last_notification_id_viewed_from_panel: 8 })])
  expect(stored).toMatchObject({ job: 'Responsable', lang: 'en', last_notification_id_viewed_from_panel: 8 })
})

test('an answer from before one’s own latest change doesn’t take it back', async () => {
  setUpPlatform()
  let stored = { id: 1, lang: 'fr', roles: [] }
  let isFirst = true
  answerRequests({
    async 'GET /user/information'() {
      const answer = { ...stored }
      // Only the first read starts a change. The update reads too: if that read started another,
      // each would wait for the other.
      if (isFirst) {
        isFirst = false
        await User.updateUser({ lang: 'en' })
      }
      return answer
    },
    'PUT /users/1': () => void (stored = { ...stored, lang: 'en' }),
  })
  expect(await User.getUser()).toMatchObject({ lang: 'en' })
})
