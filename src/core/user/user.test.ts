import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { decodeText } from '@/core/encoders'
import { answerRequests } from '@/core/testing'
import { User } from './user'

test('what a forgotten window and two screens store at once takes back nothing', async () => {
  setUpPlatform()
  Object.assign(User, { user: { id: 1, job: 'Vendeuse', roles: [] } })
  let stored: object = { id: 1, job: 'Responsable', lang: 'fr', roles: [] }
  answerRequests({
    'GET /user/information': () => stored,
    'PUT /users/1': ({ body }: { body: unknown }) =>
      void (stored = JSON.parse(decodeText(JSON.parse(body as string).obfuscated_data)).user_modify),
  })
  await Promise.all([User.updateUser({ lang: 'en' }), User.updateUser({ last_notification_id_viewed_from_panel: 8 })])
  expect(stored).toMatchObject({ job: 'Responsable', lang: 'en', last_notification_id_viewed_from_panel: 8 })
})
