/*
 * Builds the bar's context outside any component and checks what it reports before and after the
 * conversations are loaded. An effect scope owns the context's watchers in each test, and stopping
 * it ends them. The loaded channels belong to the module, so they outlive the first test.
 */
import { beforeEach, expect, test } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { WindowTitle } from '@/core/shell/windowTitle'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Channels } from '@/services/chat/channels'
import { loadChannels, useBarContext } from './context'

/**
 * The sender, 8, is somebody other than the signed-in person, 7.
 */
const message = (id: number, created_at: string) => ({ id, created_at, user: { id: 8 } })

beforeEach(() => {
  Config.apiUrl = '/api'
  User.setIsLoggedIn(true)
  User.user = { id: 7, roles: [] } as unknown as UserRecord
  RoleStore.replace(['HAS_CHANNELS'])
})

test('the bar leads to the latest conversation, and the window counts the unread ones, once they are there', async () => {
  // Channel 2 has the newest message, so it wins over the pinned channel 3. Unread values of "0",
  // 5 and 2 make two unread conversations, not seven messages.
  const channels = [
    { id: 1, name: 'Vente', unread: '0', last_message: message(4, '2026-01-01 10:00:00') },
    { id: 2, name: 'Jardin', unread: 5, last_message: message(6, '2026-01-03 10:00:00') },
    { id: 3, name: 'Direction', unread: 2, pinned: true, last_message: message(5, '2026-01-02 10:00:00') },
  ]
  answerRequests({ 'GET /channels': () => channels })
  const scope = effectScope()
  const bar = scope.run(() => useBarContext({ looksLikePhone: () => false, isPreview: false }))!
  expect([bar.latestChannel, bar.getTotalUnreadMessages()]).toEqual([undefined, 0])
  await loadChannels()
  // The watcher that writes the window's count runs after the change, not during it.
  await nextTick()
  expect(bar.latestChannel).toMatchObject({ id: 2 })
  expect([bar.getTotalUnreadMessages(), WindowTitle.unread_messages]).toEqual([2, 2])
  // Reading channel 2 leaves only channel 3 unread, so the count falls from 2 to 1.
  Channels.noteReading({ channelId: 2 })
  await nextTick()
  expect(WindowTitle.unread_messages).toBe(1)
  scope.stop()
})

test("a phone's bar that somebody composes on a wide screen leaves their own news alone", () => {
  User.user!.unread_notifications = 3
  const scope = effectScope()
  const bar = scope.run(() => useBarContext({ looksLikePhone: () => true, isPreview: true }))!
  // Returns at once in a preview, so the 3 stays.
  bar.clearNotifications()
  expect([bar.isPhone(), bar.getUnreadNotifications()]).toEqual([true, 3])
  scope.stop()
})
