/*
 * Checks what `applyTopic` does with each kind of live notification: which caches it empties,
 * whether it raises the unread count and whether it has the feed refreshed. A table covers the
 * single topics through `receive`, which applies one and reports its effects. The tests after it
 * look at the user's own lists, where several notifications build on one another.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getCache } from '@/core/cache'
import { Broadcast } from '@/core/dispatcher'
import { registerActions } from '@/core/navbar/actions'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { applyTopic, type LiveNotification } from './notificationTopics'

/**
 * Their order counts: `receive` joins the emptied names in this order, so the table has to list
 * them likewise.
 */
const caches = ['posts', 'notifications', 'user', 'channels', 'channel.message', 'campaigns', 'achievements'] as const
const settle = () => new Promise((resolve) => setTimeout(resolve, 5))

beforeEach(() => {
  // Workspace 4 is the only one that can be read, so a new post in workspace 5 has no effect.
  RoleStore.replace(['4_READ'])
  User.user = {
    id: 7,
    roles: [],
    unread_notifications: 1,
    notificationsData: Array.from({ length: 40 }, (_, index) => ({ id: index + 1 })),
    unread_comments: [11],
  } as unknown as UserRecord
})

/** What a topic empties, and whether it counts or refreshes the feed. */
async function receive(topic: string, notification: LiveNotification) {
  // Puts a spy on each cache; a spy is truthy, so the filter keeps every name. Clearing the calls
  // matters where a test calls `receive` twice.
  const emptied = caches.filter((name) => vi.spyOn(getCache(name), 'removeAll').mockClear())
  const refresh = vi.fn()
  const stop = Broadcast.addListener('posts:update-tree', refresh)
  applyTopic(topic, notification)
  // Some effects may come only after `applyTopic` has returned; the listener stays until then.
  await settle()
  stop()
  return {
    caches: emptied.filter((name) => vi.mocked(getCache(name).removeAll).mock.calls.length).join(' '),
    counts: User.user!.unread_notifications - 1,
    refreshes: refresh.mock.calls.length,
  }
}

const notice = { id: 90 }

// Each row gives topic, notification, emptied caches and the one further effect, if any. A post by
// user '7' does nothing, as the reader has id 7, though as a number. For
// `update_post_notification` an empty list as `params` is like none and refreshes the feed, while
// `push` makes it count instead.
test.each<[string, LiveNotification, string, 'counts' | 'refreshes' | null]>([
  ['new_post', { workspace_id: 4, user_id: '8' }, 'posts user', 'refreshes'],
  ['new_post', { workspace_id: 4, user_id: '7' }, '', null],
  ['new_post', { workspace_id: 5, user_id: 8 }, '', null],
  ['delete_post_notification', {}, 'posts', 'refreshes'],
  ['update_post_notification', notice, 'posts notifications', 'refreshes'],
  ['update_post_notification', { ...notice, params: [] as object }, 'posts notifications', 'refreshes'],
  ['update_post_notification', { ...notice, params: { push: 1 } }, 'posts notifications', 'counts'],
  ['add_post_reaction', notice, 'posts', null],
  ['post_status_changed_9', { post_status_id: 4 }, 'posts', null],
  ['add_slot_notification', { notification: notice }, 'posts notifications user', 'counts'],
  ['new_like', {}, 'posts notifications user', null],
  ['new_campaign', { ...notice, read: true }, 'notifications user campaigns', null],
  ['delete_comment_posts', notice, 'posts notifications user', null],
  ['post_message', notice, 'channel.message', null],
  ['new_channel_invitation', notice, 'notifications user channels channel.message', 'counts'],
  ['update_campaign', notice, 'campaigns', null],
  ['new_campaign_submit', notice, 'notifications user campaigns', 'counts'],
  ['delete_comment_campaigns', notice, 'notifications user campaigns', null],
  ['sponsorship_new_lead', notice, 'notifications', 'counts'],
  ['new_achievements', notice, 'notifications achievements', 'counts'],
  ['something_else', notice, '', null],
])('%s %j empties "%s", then: %s', async (topic, notification, emptied, effect) => {
  // Turns the effect into two numbers, so a row that counts also proves that nothing was
  // refreshed, and the other way round.
  expect(await receive(topic, notification)).toEqual({
    caches: emptied,
    counts: Number(effect === 'counts'),
    refreshes: Number(effect === 'refreshes'),
  })
})

// The list begins with ids 1 to 40. After 90 and 91 have come it starts with 91, 90, 1 and is
// still 40 long, so two old ones have dropped out. Comment 11 was unread before and isn't added
// twice.
test('the newest notification comes first and the list keeps its length; a comment is unread only once', async () => {
  const showAchievement = vi.fn()
  registerActions({ showAchievement })
  await receive('add_comment_notification', { notification: notice, params: { id: 11 } })
  await receive('new_achievements', { id: 91 })
  const { notificationsData, unread_comments } = User.user!
  expect(notificationsData.map(({ id }) => id).slice(0, 3)).toEqual([91, 90, 1])
  expect(notificationsData).toHaveLength(40)
  expect(unread_comments).toEqual([11])
  expect(showAchievement).toHaveBeenCalledExactlyOnceWith({ id: 91 })
})

// The invitation raises the count from 1 to 2 and leaving takes it back to 1, which `receive`
// reports as 0.
test('whoever is taken out of a conversation keeps no notification with its name', async () => {
  await receive('new_channel_invitation', { id: 90, title: 'La discussion « Fermeture »', channelId: 5 })
  expect((await receive('leave_channel', { channelId: 5 })).counts).toBe(0)
  expect(User.user!.notificationsData.map(({ id }) => id)).not.toContain(90)
})
