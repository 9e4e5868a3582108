/*
 * Checks how a message to many people is turned into a request body, when that body counts as
 * reaching somebody, and how drafts survive. The tests share one SendNotification object, so each
 * begins with show(), which sets up the model that it then changes. Nothing is sent: toBody and
 * hasRecipients are called directly.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { hasRecipients, SendNotification, toBody, type TargetedNotification } from './sendNotification'

test('only the target chosen last is sent, and an address of the platform as a route', () => {
  Config.serverUrl = 'https://intranet.test'
  SendNotification.show()
  const written = SendNotification.model!
  // Workspaces and units are both filled in, so that the target code alone decides which ids end
  // up in the body.
  Object.assign(written, { workspaces_target: [{ id: 4 }], organizationalUnits: [{ id: 7 }], notificationTarget: '3' })
  const send = (more: Partial<TargetedNotification> = {}) => toBody({ ...written, ...more })
  expect(send()).toMatchObject({ workspaces: [4], levels: null })
  expect(send()).not.toHaveProperty('organizationalUnitsIds')
  expect(send({ notificationTarget: '5' })).toMatchObject({ workspaces: null, organizationalUnitsIds: [7] })
  expect(send({ custom_route: 'https://intranet.test/posts' }).custom_route).toBe('/posts')
  expect(send({ custom_route: 'https://elsewhere.test/a' }).custom_route).toBe('https://elsewhere.test/a')

  // No target is chosen here, so toBody overwrites nothing and the preset levels pass through as
  // they came.
  SendNotification.show({ needRedirectSelection: false, missionId: 3, levels: [1, 2] })
  expect(toBody(SendNotification.model!)).toMatchObject({ missionId: 3, levels: [1, 2], redirection: null })
})

// An empty choice reaches nobody, and neither does a workspace picked before the target changed to
// '5': toBody leaves its id out.
test.each([
  [{}, false],
  [{ notificationTarget: '0' }, true],
  [{ notificationTarget: '3', workspaces_target: [] }, false],
  [{ notificationTarget: '5', workspaces_target: [{ id: 4 }] }, false],
  [{ notificationTarget: '4', levels_target: [{ id: 4 }] }, true],
] as [Partial<TargetedNotification>, boolean][])('whether %o reaches somebody', (changes, isReached) => {
  SendNotification.show()
  expect(hasRecipients(toBody({ ...SendNotification.model!, ...changes }))).toBe(isReached)
})

test('what was written comes back after an ended session, but not once it was given up', async () => {
  User.user = { id: 5 } as typeof User.user
  SendNotification.show()
  Object.assign(SendNotification.model!, { title: 'Inventaire', workspaces_target: [{ id: 4 }] })
  SendNotification.keepDraft()
  // Mission 3 is another parent than null, so it starts blank and leaves the first draft
  // untouched.
  SendNotification.show({ missionId: 3, levels: [1] })
  expect(SendNotification.model).toMatchObject({ title: '', levels: [1] })
  SendNotification.show()
  expect(SendNotification.model).toMatchObject({ title: 'Inventaire', workspaces_target: [{ id: 4 }] })
  vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  expect(await SendNotification.mayClose()).toBe(true)
  SendNotification.show()
  expect(SendNotification.isChanged()).toBe(false)
})
