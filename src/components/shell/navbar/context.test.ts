import { beforeEach, expect, test } from 'vitest'
import { effectScope } from 'vue'
import { Dispatcher } from '@/core/dispatcher'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import { WindowTitle } from '@/core/shell/windowTitle'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { ChatChannel } from '@/services/chat/records'
import { useBarContext } from './context'

const settle = () => new Promise((resolve) => setTimeout(resolve, 5))
const message = (created_at: string) => ({ created_at }) as ChatChannel['last_message']

beforeEach(() => {
  User.setIsLoggedIn(true)
  User.user = { id: 7, roles: [] } as unknown as UserRecord
  RoleStore.replace(['HAS_CHANNELS'])
})

test('conversations count once, unless muted, read or on screen', async () => {
  const channels: ChatChannel[] = [
    { id: 1, name: 'Vente', unread: '0', last_message: message('2026-01-01 10:00:00') },
    { id: 2, name: 'Jardin', unread: 5, last_message: message('2026-01-03 10:00:00') },
    { id: 3, name: 'Direction', unread: 2, is_muted: true, last_message: message('2026-01-02 10:00:00') },
    { id: 4, name: 'Accueil', unread: 1, is_muted: true, mute_until_at: '2020-01-01 10:00:00' },
  ]
  const scope = effectScope()
  const bar = scope.run(() =>
    useBarContext({ channelsResolver: Promise.resolve(channels), looksLikePhone: () => false, isPreview: false }),
  )!
  await settle()
  expect(bar.channels.map(({ id }) => id)).toEqual([2, 3, 1, 4])
  expect(bar.getTotalUnreadMessages()).toBe(2)
  expect(WindowTitle.unread_messages).toBe(2)

  const receive = async (id: number, userId: number) => {
    Dispatcher.dispatch('post_message', { channel: { id }, created_at: '2026-02-01 10:00:00', user: { id: userId } })
    await settle()
    return bar.channels.find((channel) => channel.id === id)?.unread
  }
  // Conversation 1 is open: only what arrives in another one is news.
  Object.assign(Route, { name: 'auth.chat.channel', params: { id: '1' } })
  expect(await receive(1, 8)).toBe('0')
  expect(bar.channels[0].id).toBe(1)
  expect(await receive(2, 8)).toBe(6)
  expect(await receive(2, 7)).toBe(6)
  Route.name = 'auth.chat.channels'
  expect(await receive(1, 8)).toBe(1)

  Dispatcher.dispatch('user_7_read_channel', { channelId: 2 })
  await settle()
  expect(WindowTitle.unread_messages).toBe(2)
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
