// @vitest-environment node
import { type Socket, io } from 'socket.io-client'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer, type Visitor } from '../testing'
import { messagesPerPage } from './chat'

/**
 * One server, started once, serves the tests of this file in turn, so conversations and messages
 * made by one test are still there for the next. Tests therefore make conversations of their own
 * and find them by id, never by name: two of them even share the name "Serre". People act over
 * HTTP through their visitors, while `listen` records what reaches one of them live; since an
 * answer may arrive before the event it causes, a test has to wait before it looks at what was
 * heard.
 */
let started: Awaited<ReturnType<typeof startServer>>
/**
 * Undefined until `beforeAll` has signed them in, so they can be used inside tests only, like
 * `idOf`.
 */
let [employee, manager, admin] = [] as Visitor[]
const sockets: Socket[] = []
const idOf = (name: string) => started.server.people.byName(`${name}@demo.test`)!.id

beforeAll(async () => {
  started = await startServer()
  ;[employee, manager, admin] = await Promise.all(
    ['employee', 'manager', 'admin'].map((name) => started.visitor(`${name}@demo.test`)),
  )
})
afterAll(async () => {
  // Clients go first: a socket that loses its server would otherwise try to reconnect.
  for (const socket of sockets) socket.close()
  await started.server.close()
})

/**
 * Opens a live connection for a visitor and resolves once it stands. `heard` keeps growing
 * afterwards, so read it only after `settle` or by polling.
 */
async function listen(visitor: Visitor) {
  const socket = io(started.server.url, { path: '/socket', forceNew: true, extraHeaders: { cookie: visitor.cookie } })
  sockets.push(socket)
  const heard: string[] = []
  // Registered before the connection stands, so no early event is lost. Topics get a prefix,
  // because the same name can arrive both as an event and as a notification, as `post_message`
  // does.
  socket.onAny((event, payload) => heard.push(event === 'notification' ? `topic ${payload.topic}` : event))
  await new Promise((resolve) => socket.once('connect', () => resolve(true)))
  // The acknowledgement travels on the same ordered connection as the events, so whatever the
  // server sent before it has been heard by then. Without an answer within two seconds it rejects.
  return { socket, heard, settle: () => socket.timeout(2000).emitWithAck('any event', {}) }
}
/**
 * The conversation as this visitor's own list shows it, with their unread count and mute;
 * undefined if they aren't a member.
 */
const found = async (visitor: Visitor, id: number) =>
  (await visitor.get('/channels')).body.find((channel: { id: number }) => channel.id === id)

/**
 * The employee owns the group and is its only administrator at first; the manager and the admin
 * are plain members, whatever their roles elsewhere.
 */
async function addGroup(name: string) {
  const users = [{ id: idOf('manager') }, { id: idOf('admin') }]
  return (await employee.post('/channels', { name, users })).body.id as number
}

it('keeps a link within its conversation, whatever number somebody sends', async () => {
  const outsider = await started.visitor('external@demo.test')
  const id = await addGroup('Liens')
  const link = (await employee.post('/links', { url: 'https://exemple.test/salaires' })).body
  await employee.post(`/channels/${id}/messages`, { content: 'Entre nous', link })
  // 302 leads on to the address of the link, 403 means that no message readable by this visitor
  // carries it.
  const openLink = async (visitor: Visitor) => (await visitor.get(`/download/links/${link.id}/user/1`)).status
  expect([await openLink(employee), await openLink(manager), await openLink(outsider)]).toEqual([302, 302, 403])

  // A new conversation comes back as such; one that already exists for these two comes wrapped in
  // `channel`.
  const own = (await outsider.post('/channels', { users: [{ id: idOf('employee') }] })).body
  // The message has a text, so it is written even if the link is dropped; only the missing address
  // tells the difference.
  const take = async (visitor: Visitor, channelId: number) =>
    (await visitor.post(`/channels/${channelId}/messages`, { content: 'Vu', link })).body.link?.url
  expect([await take(outsider, own.id ?? own.channel.id), await take(manager, id)]).toEqual([undefined, link.url])
})

it('people talk: messages, answers, reactions and reading reach everybody in the conversation', async () => {
  const id = await addGroup('Serre')
  const { socket, heard, settle } = await listen(manager)
  const write = async (sender: Visitor, body: object) => (await sender.post(`/channels/${id}/messages`, body)).body
  const first = await write(employee, { content: 'Bonjour' })
  const answer = await write(admin, { content: 'Salut', answer: { id: first.id } })
  expect(answer.answer).toMatchObject({ id: first.id, content: 'Bonjour' })
  // Both messages come from others and the manager has read nothing yet, hence 2.
  expect(await found(manager, id)).toMatchObject({ unread: 2, last_message: { id: answer.id } })
  // Sent one after the other, because the second has to replace the first: one person keeps one
  // reaction for each message.
  for (const emoji of ['👍', '❤️']) await admin.post('/message/reaction', { message_id: first.id, emoji })
  expect((await admin.post('/message/reaction', { message_id: first.id, emoji: 'Supprimé' })).status).toBe(400)
  expect((await manager.get(`/message/reaction/${first.id}`)).body).toMatchObject([{ emoji: '❤️' }])
  await manager.put(`/channels/${id}/user`)
  expect(await found(manager, id)).toMatchObject({ unread: 0 })
  // The manager's own socket sends this, and the manager is expected to hear it too.
  socket.emit('start_typing', { channel: { id } })
  // The manager is neither the author nor an administrator of this group.
  expect((await manager.request('DELETE', `/api/channels/message/${first.id}`)).status).toBe(403)
  const { body } = await employee.request('DELETE', `/api/channels/message/${first.id}`)
  expect(body).toMatchObject({ id: first.id, deleted_at: expect.any(String) })
  expect((await manager.get(`/channels/${id}/messages`)).body.messages[0].content).toBe('…')
  await settle()
  const events = [
    'post_message',
    'post_message_reaction',
    'user_update_read_channel',
    'user_is_typing',
    'delete_message',
  ]
  // Order and further events don't matter here. One message arrives three ways: as `post_message`,
  // with the id of the conversation appended, and as a notification.
  expect(heard).toEqual(expect.arrayContaining([...events.map((event) => `${event}_${id}`), 'topic post_message']))
})

it('whoever writes and loses the line has stopped, in each conversation', async () => {
  const [left, sent, quiet] = [await addGroup('Serre'), await addGroup('Caisse'), await addGroup('Accueil')]
  const { heard } = await listen(manager)
  const writer = await listen(employee)
  for (const id of [left, sent, quiet]) writer.socket.emit('start_typing', { channel: { id } })
  writer.socket.emit('end_typing', { channel: { id: quiet } })
  // The server must have handled all four events before the line is cut.
  await writer.settle()
  writer.socket.disconnect()
  const getStops = () => heard.filter((event) => event.startsWith('user_stop_typing'))
  // `quiet` comes first because it was ended by its own event; the disconnect then ends the other
  // two in the order in which they began. The writer can no longer ask for an acknowledgement,
  // hence the polling.
  await expect.poll(getStops).toEqual([quiet, left, sent].map((id) => `user_stop_typing_${id}`))
})

it('a chat of two exists once, and nobody else reads it or forwards from it', async () => {
  // This conversation comes with the demo data, and already holds a message.
  const { id } = (await employee.get('/channels')).body.find(
    ({ users }: { users: { id: number }[] }) => users.length === 2 && users.some((user) => user.id === idOf('manager')),
  )
  const again = await manager.post('/channels', { users: [{ id: idOf('employee') }] })
  expect([again.status, again.body.channel.id]).toEqual([409, id])
  expect((await manager.post('/channels', { users: [{ id: idOf('manager') }] })).status).toBe(409)
  const { messages } = (await employee.get(`/channels/${id}/messages`)).body
  expect((await admin.get(`/channels/${id}/messages`)).status).toBe(403)
  const other = await addGroup('Autre')
  await admin.post(`/channels/${other}/messages`, { content: 'Pas encore lu' })
  // Being a member of the target isn't enough: the admin can't read the source.
  expect((await admin.post(`/channels/${other}/messages`, { from: { id: messages[0].id } })).status).toBe(403)
  const forwarded = await employee.post(`/channels/${other}/messages`, { from: { id: messages[0].id } })
  expect(forwarded.body.from).toMatchObject({ content: messages[0].content, user: { id: messages[0].user.id } })
  // Forwarding doesn't mark the target as read, so the admin's message still counts, while the
  // employee's own never does. An ordinary message would have brought this to 0.
  expect(await found(employee, other)).toMatchObject({ unread: 1 })
})

it('a forwarded file can be opened in the other conversation, and stays when the first one ends', async () => {
  const outsider = await started.visitor('external@demo.test')
  const [first, second] = [
    await addGroup('Photos'),
    (await admin.post('/channels', { users: [{ id: idOf('external') }] })).body,
  ]
  const form = new FormData()
  form.append('file', new Blob(['Plan']), 'plan.txt')
  const { hard_name } = (await employee.post('/attachments', form)).body
  const sent = (await employee.post(`/channels/${first}/messages`, { attachments: [{ hard_name, name: 'plan.txt' }] }))
    .body
  // The admin belongs to both conversations and can therefore carry the file over. The copy gets
  // an attachment id of its own.
  const forwarded = (await admin.post(`/channels/${second.id}/messages`, { from: { id: sent.id } })).body.from
  const open = async ({ id }: { id: number }) =>
    (await outsider.get(`/download/attachments/${id}/internal.json`)).status
  expect([await open(sent.attachment), await open(forwarded.attachment)]).toEqual([403, 200])
  await employee.request('DELETE', `/api/channels/message/${sent.id}`)
  // A deleted message stays in the list, but its file loses its names.
  expect(JSON.stringify((await admin.get(`/channels/${first}/messages`)).body)).not.toMatch(/plan\.txt/)
  // Removes the messages of the group together with their files; the copy belongs to the other
  // conversation and survives.
  await employee.request('DELETE', `/api/channels/${first}`)
  expect(await open(forwarded.attachment)).toBe(200)
})

it('administrators keep order; who leaves takes nothing with them, and somebody is always in charge', async () => {
  const id = await addGroup('Marché')
  expect((await manager.put(`/channels/${id}`, { name: 'À moi' })).status).toBe(403)
  await employee.put(`/channels/${id}/user/${idOf('manager')}/admin`)
  expect((await manager.put(`/channels/${id}`, { name: 'Grand marché' })).status).toBe(200)
  await manager.put(`/channels/${id}/user/mute`, { muteTo: '+8 hours' })
  expect(await found(manager, id)).toMatchObject({ name: 'Grand marché', is_muted: true })
  await manager.put(`/channels/${id}/user/mute`, { muteTo: null })
  expect(await found(manager, id)).toMatchObject({ is_muted: false })
  await employee.request('DELETE', `/api/channels/${id}/user`)
  // The owner has left, and a remaining administrator takes over before any plain member.
  expect((await manager.get(`/channels/${id}`)).body).toMatchObject({ channel: { owner: { id: idOf('manager') } } })
  await manager.request('DELETE', `/api/channels/${id}`)
  expect(await found(admin, id)).toBeUndefined()
})

it('a conversation of two that has grown bears the names of those who read it by now', async () => {
  const { people } = started.server
  const [first, second, third] = ['lea', 'marc', 'nina'].map((name) =>
    people.add({ email: `${name}@orival.test`, first_name: name, last_name: 'Test' }),
  )
  const visitor = await started.visitor(first.email)
  const { id } = (await visitor.post('/channels', { users: [{ id: second.id }] })).body
  people.close(second)
  await visitor.post(`/users/${id}/channel`, { users: [{ id: third.id }] })
  const nameNow = async () => (await found(visitor, id)).name
  // Three members make it a group, named after those whose account is open: marc is still a
  // member, but closed.
  expect(await nameNow()).toBe('lea, nina')
  people.reopen(second)
  people.all.update(third.id, { first_name: 'Nina' })
  expect(await nameNow()).toBe('lea, marc, Nina')
  await (await started.visitor(third.email)).request('DELETE', `/api/channels/${id}/user`)
  // It remains a group with two members left, so both first names stay instead of the other
  // person's full name.
  expect(await nameNow()).toBe('lea, marc')
  // Those who have left have read it: between the two alone, a new one begins.
  expect((await visitor.post('/channels', { users: [{ id: second.id }] })).status).toBe(200)
})

it('keeps from a member what others wrote while their account was closed', async () => {
  const { people } = started.server
  const member = people.byName('manager@demo.test')!
  const id = await addGroup('Budget')
  const write = async (content: string) => (await employee.post(`/channels/${id}/messages`, { content })).body.id
  const readNow = async () => {
    const visitor = await started.visitor(member.email)
    const { messages } = (await visitor.get(`/channels/${id}/messages`)).body
    return { visitor, texts: messages.map(({ content }: { content: string }) => content) }
  }
  await write('Avant')
  people.close(member)
  const hidden = await write('Sans toi')
  // A change to an account that is already closed must not begin a second gap.
  people.all.update(member.id, { full_name: 'Nom d’usage' })
  people.reopen(member)
  await write('Bon retour')
  const { visitor, texts } = await readNow()
  // If "Avant" has id 40, closing notes a gap after 40 and reopening ends it at 41, so 41 is
  // hidden and 42 is readable.
  expect(texts).toEqual(['Avant', 'Bon retour'])
  expect((await found(visitor, id)).unread).toBe(2)
  expect((await visitor.get(`/message/reaction/${hidden}`)).status).toBe(403)
  const { socket, settle } = await listen(visitor)
  const told: unknown[] = []
  socket.onAny((_event, payload) => told.push(payload))
  // The answer itself is for everybody, but the manager must get it without the quoted text, both
  // live and in the list.
  await employee.post(`/channels/${id}/messages`, { content: 'Comme dit', answer: { id: hidden } })
  await settle()
  const read = JSON.stringify([told, (await visitor.get(`/channels/${id}/messages`)).body])
  expect([read.includes('Comme dit'), read.includes('Sans toi')]).toEqual([true, false])
  // Nothing is written in between, so this gap begins and ends at the same id and hides nothing.
  people.close(member)
  people.reopen(member)
  expect((await readNow()).texts).toEqual(['Avant', 'Bon retour', 'Comme dit'])
})

it('gives older messages page by page, without a gap', async () => {
  const id = await addGroup('Longue')
  const { messages } = started.server.chat
  // Inserted straight into the store with one and the same date, so that only the ids can keep
  // pages apart.
  const written = Array.from({ length: messagesPerPage * 2 + 5 }, (_, index) =>
    messages.insert({ channelId: id, userId: idOf('admin'), content: `${index}`, created_at: '2026-01-01 10:00:00' }),
  )
  const read: number[] = []
  // Each page goes in front of the newer ones, and its oldest id asks for the next. With 30 to a
  // page, the 65 messages come as 30, 30 and 5; the fourth, empty page ends the loop.
  for (let page: { id: number }[]; ; read.unshift(...page.map((message) => message.id))) {
    const query = read.length ? `?page=${read[0]}` : ''
    page = (await employee.get(`/channels/${id}/messages${query}`)).body.messages
    if (!page.length) break
  }
  expect(read).toEqual(written.map((message) => message.id))
})

it('everybody hears who reads along, and nobody writes to a closed account', async () => {
  const { people, chat } = started.server
  const outsider = people.add({ email: 'depart@demo.test', first_name: 'Paul', last_name: 'Départ' })
  const { id } = (await employee.post('/channels', { users: [{ id: outsider.id }] })).body
  const group = await addGroup('Départs')
  const { heard, settle } = await listen(manager)
  const countNews = async () => (await settle(), heard.filter((event) => event === 'topic update_channel').length)
  expect((await employee.post(`/users/${group}/channel`, { users: [{ id: outsider.id }] })).status).toBe(200)
  await employee.put(`/channels/${group}`, { name: 'À quatre' })
  // One for the new member and one for the new name.
  expect(await countNews()).toBe(2)

  const write = async (channelId: number) =>
    (await employee.post(`/channels/${channelId}/messages`, { content: 'Toujours là ?' })).status
  const begin = async () => (await manager.post('/channels', { users: [{ id: outsider.id }] })).status
  const readersOf = async (channelId: number) => (await employee.get(`/channels/${channelId}`)).body.users.length
  expect([await write(id), await write(group), await readersOf(id), await readersOf(group)]).toEqual([200, 200, 2, 4])
  people.all.update(outsider.id, { enabled: false })
  // Paul's account closes in both of his conversations, but the manager belongs to the group alone
  // and hears of it once.
  expect(await countNews()).toBe(3)
  // Nobody else would read the chat of two, whereas the group still has readers.
  expect([await write(id), await write(group), await begin()]).toEqual([403, 200, 403])
  expect([await readersOf(id), await readersOf(group)]).toEqual([1, 3])
  expect(await found(employee, id)).toMatchObject({ name: 'Paul Départ' })
  people.all.update(outsider.id, { enabled: true, full_name: 'Paul Retour' })
  // Account and name change in one update, which makes one notification.
  expect(await countNews()).toBe(4)
  expect(await write(id)).toBe(200)
  chat.removeMember(chat.channels.get(id)!, outsider.id)
  // Paul is no longer a member, yet the conversation remembers who left last and keeps his current
  // name.
  expect([await write(id), await found(employee, id)]).toMatchObject([403, { name: 'Paul Retour' }])
})

it('a notification leads a partner to the first words that they have not read', async () => {
  const outsider = started.server.people.add({ email: 'rosa@demo.test', first_name: 'Rosa', last_name: 'Lima' })
  const partner = await started.visitor(outsider.email)
  const countNotices = async (visitor: Visitor) => {
    const notices: { title: string }[] = (await visitor.get('/notifications/by/user')).body
    // Invitations to a named conversation end differently and aren't counted.
    return notices.filter(({ title }) => title.endsWith('vous a écrit')).length
  }
  for (const [index, name] of [undefined, 'Chantier de Brest'].entries()) {
    const { id } = (await employee.post('/channels', { name, users: [{ id: outsider.id }] })).body
    await partner.put(`/channels/${id}/user`) // opened before there is anything to read
    expect(await countNotices(partner)).toBe(2 * index)
    for (const writer of [employee, employee, partner, employee])
      await writer.post(`/channels/${id}/messages`, { content: 'Oui' })
    // The first message calls Rosa, the second doesn't, as she hasn't read the first. By answering
    // she has read everything, so the last one calls her again: two for each conversation. The
    // employee is internal and gets none.
    expect([await countNotices(partner), await countNotices(employee)]).toEqual([2 * index + 2, 0])
  }
})

it('whoever is taken out of a conversation keeps no notification with its name', async () => {
  const id = await addGroup('Fermeture de Brest')
  const read = async () => JSON.stringify((await manager.get('/notifications/by/user')).body)
  // The invitation to the group carries its name.
  expect(await read()).toContain('Fermeture de Brest')
  await employee.request('DELETE', `/api/channels/${id}/user/${idOf('manager')}/remove`)
  expect(await read()).not.toContain('Fermeture de Brest')
})
