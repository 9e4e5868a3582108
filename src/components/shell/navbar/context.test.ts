import { beforeEach, expect, test } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { RoleStore } from '@/core/roles'
import { WindowTitle } from '@/core/shell/windowTitle'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Channels } from '@/services/chat/channels'
import type { ChatChannel } from '@/services/chat/records'
import { useBarContext } from './context'

const message = (created_at: string) => ({ created_at }) as ChatChannel['last_message']

beforeEach(() => {
  User.setIsLoggedIn(true)
  User.user = { id: 7, roles: [] } as unknown as UserRecord
  RoleStore.replace(['HAS_CHANNELS'])
})

test('the bar draws the conversations of the person, the latest first, and the window counts them', async () => {
  Channels.all = [
    { id: 1, name: 'Vente', unread: '0', last_message: message('2026-01-01 10:00:00') },
    { id: 2, name: 'Jardin', unread: 5, last_message: message('2026-01-03 10:00:00') },
    { id: 3, name: 'Direction', unread: 2, pinned: true, last_message: message('2026-01-02 10:00:00') },
  ]
  const scope = effectScope()
  const bar = scope.run(() => useBarContext({ looksLikePhone: () => false, isPreview: false }))!
  expect(bar.channels.map(({ id }) => id)).toEqual([2, 3, 1])
  expect([bar.getTotalUnreadMessages(), WindowTitle.unread_messages]).toEqual([2, 2])
  Channels.noteReading({ channelId: 2 })
  await nextTick()
  expect(WindowTitle.unread_messages).toBe(1)
  scope.stop()
})

test("a phone's bar that somebody composes on a wide screen leaves their own news alone", () => {
  User.user!.unread_notifications = 3
  const scope = effectScope()
  const bar = scope.run(() => useBarContext({ looksLikePhone: () => true, isPreview: true }))!
  bar.clearNotifications()
  expect([bar.isPhone(), bar.getUnreadNotifications()]).toEqual([true, 3])
  scope.stop()
})
