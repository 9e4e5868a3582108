/*
 * Opens conversations against local answers and checks what they show as live news comes in. News
 * arrives either through the handler that a spy on `Sockets.on` has seen being registered, or
 * directly through `receive`. What depends on an answer is awaited with `vi.waitFor`, and `leave`
 * ends a test. No setup is shared, so a test sets the address and person it needs, and each uses a
 * channel id of its own, which keeps earlier conversations and cached answers out of it.
 */
import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Sockets } from '@/core/sockets'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { openConversation, preloadConversation } from './conversation'

test('what is said between the press and the screen is there', async () => {
  Config.apiUrl = '/api'
  const toMessage = (id: number) => ({ id, user: { id: 8 }, content: `${id}`, created_at: `2026-01-01 10:0${id}:00` })
  const requests = answerRequests({
    'GET /channels/5': { channel: { id: 5, name: 'Cinq' }, users: [{ id: 8 }, { id: 9 }] },
    'GET /channels/5/messages': { messages: [toMessage(1)], lastViewDate: null },
  })
  // The spy has to stand before the preload, which is when the handler for `post_message_5` is
  // registered.
  const heard = vi.spyOn(Sockets, 'on')
  await preloadConversation('5')
  const [, tell] = heard.mock.calls.find(([event]) => event === 'post_message_5')!
  // Message 2 is missing from the page that the server sends, so it can only come from here.
  tell(toMessage(2))
  const { conversation, leave } = openConversation(5, false)
  await vi.waitFor(() => expect(conversation.messages.map(({ id }) => id)).toEqual([1, 2]))
  // One for the info and one for the messages: opening takes over what the preload has fetched.
  expect(requests).toHaveLength(2)
  leave()
})

test('a conversation without messages opens when the server leaves the empty list out', async () => {
  Config.apiUrl = '/api'
  // `users` is left out as well; both must turn into empty lists, not into a failure.
  answerRequests({ 'GET /channels/6': { channel: { id: 6, name: 'Six' } }, 'GET /channels/6/messages': {} })
  const { conversation, leave } = openConversation(6, false)
  await vi.waitFor(() => expect(conversation.areMessagesLoaded && conversation.info).toBeTruthy())
  expect(conversation).toMatchObject({ messages: [], users: [], failure: null })
  leave()
})

test('what one writes in another window is read, and keeps its reactions when it is told once more', async () => {
  Config.apiUrl = '/api'
  User.user = { id: 9, roles: [] } as unknown as UserRecord
  const info = { channel: { id: 7, name: 'Sept' }, users: [] }
  answerRequests({ 'GET /channels/7': info, 'GET /channels/7/messages': { lastViewDate: '2026-01-01 10:00:00' } })
  const { conversation, leave } = openConversation(7, false)
  await vi.waitFor(() => expect(conversation.areMessagesLoaded).toBe(true))
  const write = (id: number, created_at: string, userId = 9) => {
    const message = { id, user: { id: userId }, content: 'Oui', created_at, reactions: [] }
    conversation.receive(message)
    return message
  }
  const own = write(1, '2026-01-01 11:00:00')
  write(2, '2026-01-01 12:00:00', 8)
  // The own message moves the date from 10:00 to 11:00; the one of person 8 at 12:00 doesn't.
  expect(conversation.lastViewDate).toBe('2026-01-01 11:00:00')
  conversation.find(1)!.reactions = [{ message_id: 1, user: { id: 8 }, emoji: '👍' }]
  // The copy has an empty `reactions`, which must not replace the one just added.
  conversation.receive({ ...own })
  expect(conversation.find(1)!.reactions).toHaveLength(1)
  leave()
})

test('the first sign of somebody unknown brings the members anew, once if they have left since', async () => {
  Config.apiUrl = '/api'
  User.user = { id: 9, roles: [] } as unknown as UserRecord
  const info = { channel: { id: 3, name: 'Léa' }, users: [{ id: 8 }, { id: 9 }] }
  // A function that returns a copy: later requests see the changed `info`, and the conversation
  // shares no objects with it.
  const requests = answerRequests({
    'GET /channels/3': () => structuredClone(info),
    'GET /channels/3/messages': {},
    'GET /user': { enabled: '1' },
  })
  const heard = vi.spyOn(Sockets, 'on')
  const { conversation, leave } = openConversation(3, false)
  const tell = (event: string, payload: object) =>
    heard.mock.calls.findLast(([name]) => name === `${event}_3`)![1](payload)
  const countInfos = () => requests.filter(({ name }) => name === 'GET /channels/3').length
  await vi.waitFor(() => expect(conversation.hasReaders && conversation.areMessagesLoaded).toBe(true))

  Object.assign(info, { channel: { id: 3, name: 'À trois' }, users: [...info.users, { id: 10, first_name: 'Zoé' }] })
  tell('user_is_typing', { user: { id: 10 } })
  await vi.waitFor(() => expect(conversation.usersTyping).toMatchObject([{ first_name: 'Zoé' }]))
  expect(conversation.info!.channel.name).toBe('À trois')
  // Person 11 isn't among the members even after the reload, so the second message must not ask
  // again.
  for (const id of [1, 2])
    tell('post_message', { id, user: { id: 11 }, content: 'Adieu', created_at: '2026-01-01 10:00:00' })
  tell('user_update_read_channel', { userId: 10 })
  // One request from opening, one for person 10, one for 11; the reading by 10 adds none, as they
  // are known by then.
  await vi.waitFor(() => expect(countInfos()).toBe(3))
  // `waitFor` ends as soon as the count is 3, so a fourth request would show only after a pause.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(countInfos()).toBe(3)
  leave()
})

test('somebody with another name has it in the title, among the members and on older messages once they write', async () => {
  Config.apiUrl = '/api'
  User.user = { id: 9, roles: [] } as unknown as UserRecord
  const lea = (last_name: string) => ({ id: 8, first_name: 'Léa', last_name })
  const toMessage = (id: number, last_name: string) => {
    return { id, user: lea(last_name), content: 'Oui', created_at: `2026-01-01 10:0${id}:00` }
  }
  const toInfo = (last_name: string) => ({ channel: { id: 2, name: `Léa ${last_name}` }, users: [lea(last_name)] })
  const answers = { 'GET /channels/2': toInfo('Roy'), 'GET /user': { id: 8, enabled: true } }
  answerRequests({ ...answers, 'GET /channels/2/messages': { messages: [toMessage(1, 'Roy'), toMessage(2, 'Roy')] } })
  const heard = vi.spyOn(Sockets, 'on')
  const { conversation, leave } = openConversation(2, false)
  await vi.waitFor(() => expect(conversation.info && conversation.areMessagesLoaded).toBeTruthy())
  // The new answers must be in place before the message, which sets off the reload of the info.
  answerRequests({ ...answers, 'GET /channels/2': toInfo('Haddad') })
  heard.mock.calls.findLast(([name]) => name === 'post_message_2')![1](toMessage(3, 'Haddad'))
  // Checked without waiting: the older messages take the name from the new message, not from an
  // answer.
  expect(conversation.messages.map(({ user }) => user.last_name)).toEqual(['Haddad', 'Haddad', 'Haddad'])
  await vi.waitFor(() => expect(conversation.info).toMatchObject(toInfo('Haddad')))
  leave()
})

test('whoever writes to a closed account is told, also where it is still named among the members', async () => {
  Config.apiUrl = '/api'
  User.user = { id: 9, roles: [] } as unknown as UserRecord
  answerRequests({
    'GET /channels/4': { channel: { id: 4, name: 'Léa' }, users: [{ id: 8 }, { id: 9 }] },
    'GET /channels/4/messages': {},
    'GET /user': { id: 8, enabled: '0' },
  })
  const { conversation, leave } = openConversation(4, false)
  // The listed member counts as a reader at first, until the account's `enabled` takes that back.
  // It comes as the text '0', which is truthy in JavaScript and so has to be converted before it
  // is judged.
  await vi.waitFor(() => expect(conversation.hasReaders).toBe(true))
  await vi.waitFor(() => expect(conversation.hasReaders).toBe(false))
  leave()
})
