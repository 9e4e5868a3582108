/*
 * Checks how the conversation list follows live news and server answers, with `GET /channels`
 * answered locally. Handlers given to `Sockets.on` land in `heard`, from where `tell` runs them as
 * if the server had spoken, while topics go through the real `Dispatcher`. The shared `Channels`
 * object outlives a test, so `beforeEach` makes it forget, subscribe and load again. The person
 * must be set before that load, because the name of the reading topic contains their id.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { wait } from '@/core/later'
import { Route } from '@/core/router/router'
import { Sockets } from '@/core/sockets'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Dispatcher } from '@/services/notifications/topics'
import { Channels } from './channels'
import { orderByLatestActivity } from './list'
import { filterBy } from './names'
import type { ChatChannel, ChatMessage } from './records'

/**
 * `vi.mock` is lifted above the imports, so what its factory uses must be lifted too. An object
 * lets a test change `isHere` later.
 */
const attention = vi.hoisted(() => ({ isHere: true }))
vi.mock('@/core/windowFocus', () => ({ hasAttention: () => attention.isHere }))

const settle = () => new Promise((resolve) => setTimeout(resolve, 5))
/**
 * Comes from person 8 by default, not from the signed-in 7, so it can raise the unread count.
 */
const message = (id: number, created_at: string, userId = 8, channelId = 1) =>
  ({ id, channel: { id: channelId }, user: { id: userId }, content: 'Oui', created_at }) as ChatMessage
const heard = new Map<string, (payload: unknown) => void>()
const tell = async (event: string, payload: unknown) => {
  heard.get(event)!(payload)
  await settle()
}

/**
 * Read anew at each request: assigning another array decides what the next load brings.
 */
let channels: ChatChannel[]
let requests: ReturnType<typeof answerRequests>
beforeEach(async () => {
  Config.apiUrl = '/api'
  User.user = { id: 7, roles: [] } as unknown as UserRecord
  attention.isHere = true
  Route.name = 'auth.posts.feed'
  vi.spyOn(Sockets, 'on').mockImplementation((event, run) => {
    heard.set(event, run as never)
    return () => {}
  })
  // These differ in what counts: a number sent as text, an active mute, and a mute that ran out in
  // 2020 and so no longer hides its unread message.
  channels = [
    { id: 1, name: 'Vente', unread: '0', last_message: message(10, '2026-01-01 10:00:00') },
    { id: 2, name: 'Jardin', unread: 5, last_message: message(11, '2026-01-03 10:00:00') },
    { id: 3, name: 'Direction', unread: 2, is_muted: true, last_message: message(12, '2026-01-02 10:00:00') },
    { id: 4, name: 'Accueil', unread: 1, is_muted: true, mute_until_at: '2020-01-01 10:00:00' },
  ]
  requests = answerRequests({ 'GET /channels': () => channels })
  Channels.forget()
  Channels.resetCache()
  await Channels.getChannels()
})

// The three share one key, `1/8/2026-02-01 10:00:00`, so only counting tells them apart. Event 20
// counts and its topic cancels it; two topics without an id then raise unread to 3. The late
// events 21 and 22 meet a count of 2 and add nothing, but replace the last message, which was
// still 20.
test('a message told as event and as topic counts once, whichever comes first, also two of one second', async () => {
  const news = [20, 21, 22].map((id) => message(id, '2026-02-01 10:00:00'))
  await tell('post_message', news[0])
  Dispatcher.dispatch('post_message', news[0])
  // The topic may have fewer details than the event.
  for (const { id: _, content: _content, ...topic } of news.slice(1))
    Dispatcher.dispatch('post_message', topic as ChatMessage)
  await settle()
  for (const each of news.slice(1)) await tell('post_message', each)
  expect(Channels.find(1)).toMatchObject({ unread: 3, last_message: { id: 22, content: 'Oui' } })
  expect(Channels.getTotalUnreadMessages()).toBe(3) // all but the muted one
})

test('what stands on the screen of the window in use is no news, nor is what one writes oneself', async () => {
  Object.assign(Route, { name: 'auth.chat.channel', params: { id: '1' } })
  await tell('post_message', message(20, '2026-02-01 10:00:00'))
  expect(Channels.find(1)).toMatchObject({ unread: 0, last_message: { id: 20 } })
  attention.isHere = false
  await tell('post_message', message(21, '2026-02-01 10:00:01', 7))
  expect(Channels.find(1)!.unread).toBe(0)
  await tell('post_message', message(22, '2026-02-01 10:00:02'))
  expect(Channels.find(1)!.unread).toBe(1)
})

test('reading, muting, pinning and deleting show on the one record', async () => {
  const record = Channels.find(2)!
  await tell('user_7_read_channel', { channelId: '2', muted: true })
  expect([record.unread, record.is_muted]).toEqual([0, true])
  await tell('user_7_read_channel', { channelId: 2 })
  expect(record.is_muted).toBe(true)
  await tell('delete_message', { id: 11, channel: { id: 2 } })
  expect(record.last_message!.deleted_at).toBeTruthy()
  Dispatcher.dispatch('pinned_channel', { channel: 2, pinned: true })
  await settle()
  expect(orderByLatestActivity(Channels.all)[0]).toBe(record)
})

test('what is deleted before somebody has read it no longer counts', async () => {
  // The server would now say 4 while the list still shows 5, so the number reveals whether a
  // reload took place.
  channels = [channels[0], { ...channels[1], unread: 4 }]
  await tell('delete_message', { id: 9, channel: { id: 1 } })
  dispatchEvent(new Event('keydown'))
  await settle()
  expect(Channels.find(2)).toMatchObject({ unread: 5 }) // nothing was unread there
  await tell('delete_message', { id: 11, channel: { id: 2 } })
  dispatchEvent(new Event('keydown'))
  await settle()
  expect(Channels.find(2)).toMatchObject({ unread: 4 })
})

test('a message in a conversation that is not known yet brings the list anew', async () => {
  channels = [...channels, { id: 5, name: 'Neuf', unread: 1 }]
  await tell('post_message', message(30, '2026-02-01 10:00:00', 8, 5))
  expect(Channels.find(5)).toMatchObject({ unread: 1 })
  expect(requests.filter(({ name }) => name === 'GET /channels')).toHaveLength(2)
})

test('a message counts that comes in while the list is on its way', async () => {
  Channels.forget()
  Channels.resetCache()
  const isThere = Channels.getChannels()
  const before = channels
  channels = [{ ...before[0], unread: 1 }, ...before.slice(1)]
  // The list is still empty, so there is no record to count the message on, and it asks for a
  // second load. That answer includes the message already, hence 1 and not 2.
  await tell('post_message', message(20, '2026-02-01 10:00:00'))
  await isThere
  await settle()
  expect(Channels.find(1)).toMatchObject({ unread: 1 })
})

test('a list is loaded once more if the live channel was late, unless it is long', async () => {
  // Length of the list, `silentSince` when it is asked for, expected requests. 400 exceeds the
  // limit of 100, so that list isn't loaded again.
  for (const [count, silentSince, times] of [
    [4, 0, 1],
    [4, 1, 2],
    [400, 1, 1],
  ]) {
    Sockets.silentSince.value = silentSince
    const all = Array.from({ length: count }, (_, index) => ({ id: index + 1, name: 'Vente', unread: 0 }))
    requests = answerRequests({ 'GET /channels': () => wait(60).then(() => all) })
    Channels.forget()
    const isThere = Channels.getChannels()
    // Lets `list` note the silence before the next line ends it; otherwise the load wouldn't count
    // as behind.
    await wait(0)
    Sockets.silentSince.value = 0
    Broadcast.dispatch('socket:opened')
    await isThere
    await settle()
    expect(requests, `${count} conversations`).toHaveLength(times)
  }
})

// 1 has the oldest message but is pinned; 4 has none and goes before 2 of 3 January and 3 of 2
// January.
test('pinned ones come first, then the latest; a new one without a message leads its group', () => {
  const ordered = orderByLatestActivity([{ ...channels[0], pinned: true }, ...channels.slice(1)])
  expect(ordered.map(({ id }) => id)).toEqual([1, 4, 2, 3])
})

// A null last name must not break the search, and `anne lise LEO` has to match across hyphen,
// accent and case.
test('finds conversations by their name and their members', () => {
  const team = [
    { id: 1, name: 'Vente', users: [{ id: 4, last_name: null as never }] },
    { id: 2, name: 'Jardin', users: [{ id: 3, first_name: 'Anne-Lise', last_name: 'Léon' }] },
  ]
  expect(['', 'jar', 'anne lise LEO', 'x'].map((text) => filterBy(team, text).map(({ id }) => id))).toEqual([
    [1, 2],
    [2],
    [2],
    [],
  ])
})
