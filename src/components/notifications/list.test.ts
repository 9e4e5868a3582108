import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Notifications } from '@/services/notifications/notifications'
import type { Notification, NotificationGroup } from '@/services/notifications/records'
import { createNotificationList, useNotifications } from './list'

const notice = (id: number, more = {}) => ({ id, type: 'like', title: `n${id}`, read: false, created: '', ...more })
const open = () => effectScope().run(() => useNotifications(createNotificationList(10)))!

/** The person uses this window, or another one. */
function look(isHere: boolean) {
  vi.spyOn(document, 'hasFocus').mockReturnValue(isHere)
  dispatchEvent(new Event('focus'))
}

beforeEach(() => {
  look(true)
  setUpPlatform()
  Notifications.resetCache()
  RoleStore.replace(['NEW_NOTIFICATIONS_FORMAT'])
  User.user = { id: 1, roles: [], unread_notifications: 3, notificationsData: [] } as unknown as UserRecord
})

test('whoever sees groups has seen the newest notification of all, also after opening an older group', async () => {
  const group = { key: 'post-4', read: false, notifications: [notice(8), notice(7)] }
  answerRequests({
    'GET /notifications/stacked/by/user': [{ type: 'important', data: group }],
    'GET /notifications/by/user': [notice(9)],
    'GET /notifications/by/user/post-4': Array.from({ length: 30 }, (_, index) => notice(index + 1)),
    'PUT /users/1': {},
  })
  const list = open()
  await expect.poll(() => User.user?.last_notification_id_viewed_from_panel).toBe(9)
  expect(User.user?.unread_notifications).toBe(0)

  await list.unStack(list.rows![0].data as never)
  expect([list.mode, list.notifications?.length, list.rows![0].data.read]).toEqual(['default', 10, true])
  expect(User.user?.last_notification_id_viewed_from_panel).toBe(9)
})

test('what is changed in a row that holds still is changed in the newer one behind it', async () => {
  const row = () => ({
    type: 'post',
    data: { key: 'post-4', read: false, post: { id: 4 }, notification_subscription: [{}] },
  })
  answerRequests({
    'GET /notifications/stacked/by/user': () => [row(), { type: 'default', data: notice(9) }],
    'GET /notifications/by/user': [],
    'DELETE /posts/4/users/1/subscription': {},
    'PUT /notification': {},
  })
  const list = open()
  await expect.poll(() => list.isLoaded).toBe(true)
  const [held, followed] = list.rows!.map(({ data }) => data) as [NotificationGroup, Notification]
  Notifications.resetCache()
  await list.load()
  await list.toggleFollowing(held)
  void list.goToPage(followed)
  expect(list.rows!.map(({ data }) => data.read)).toEqual([false, true])
  expect(list.rows![0].data).not.toBe(held)
  expect([held, list.rows![0].data]).toEqual(Array(2).fill(expect.objectContaining({ notification_subscription: [] })))
})

test('what could not be marked as read is unread as before', async () => {
  RoleStore.replace([])
  answerRequests({
    'GET /notifications/by/user': [notice(3), notice(2, { read: true })],
    'PUT /users/1': {},
  })
  const list = open()
  await expect.poll(() => list.isLoaded).toBe(true)
  const marking = list.markAllAsRead()
  expect(list.notifications!.map(({ read }) => read)).toEqual([true, true])
  expect(await marking.catch(() => false)).toBe(false)
  expect(list.notifications!.map(({ read }) => read)).toEqual([false, true])
})

test('older notifications than those that are listed are marked as read, too', async () => {
  RoleStore.replace([])
  const listed = [notice(3, { read: true })]
  const requests = answerRequests({
    'GET /notifications/by/user': listed,
    'PUT /notifications': {},
    'PUT /users/1': {},
  })
  const list = open()
  await expect.poll(() => list.isLoaded).toBe(true)
  expect(await list.markAllAsRead()).toBe(true)
  expect(requests.map(({ name }) => name)).toContain('PUT /notifications')
})

test('what one has read stays read in a list that the server made before it knew', async () => {
  const notices = () => [notice(5), notice(4)]
  answerRequests({
    'GET /notifications/by/user': notices,
    'GET /notifications/stacked/by/user': () => notices().map((data) => ({ type: 'default', data })),
    'PUT /notification': {},
    'PUT /users/1': {},
  })
  void Notifications.markNotificationAsRead({ id: 5 })
  const grouped = open()
  await expect.poll(() => grouped.rows?.map(({ data }) => data.read)).toEqual([true, false])
  RoleStore.replace([])
  const list = open()
  await expect.poll(() => list.notifications?.map(({ read }) => read)).toEqual([true, false])
})

test('what comes while somebody uses another window is new until they are back', async () => {
  RoleStore.replace([])
  answerRequests({ 'GET /notifications/by/user': [notice(5)], 'PUT /users/1': {} })
  look(false)
  const list = open()
  await expect.poll(() => list.isLoaded).toBe(true)
  expect(User.user!.unread_notifications).toBe(3)
  look(true)
  await expect.poll(() => User.user!.unread_notifications).toBe(0)
})
