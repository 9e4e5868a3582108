/*
 * Serves conversations over HTTP routes and live socket events, from creating a channel to the
 * signs that somebody is typing. `needs` and `takes` state which permission each id in the path or
 * body calls for, and handlers then find the records under `named`. Handlers check what is special
 * to a request and leave the rest to `chat`; where they alter a member in place, they have to
 * report the change afterwards. The typing events share a set of channel ids on the socket, which
 * is also read when the line drops.
 */
import type { Static } from 'typebox'
import { toChannelState } from '../../src/services/chat/comparedState'
import { isEmoji } from '../../src/services/chat/emoji'
import { dateText, day, hour } from '../dates'
import { Each, Fields, Figure, Id, Known, List, LongText, Named, Text } from '../bodies'
import type { Channel } from '../records/chat'
import type { Person } from '../records/people'
import { Link, TurnedFile } from '../forms'
import { checkSeen, defineRoutes, found, needs, pageOf, refuse, takes } from '../requests'

/**
 * Query values arrive as text: the messages route converts `page` itself, while the lists of files
 * hand it to `pageOf` as it is.
 */
type Paged = { Querystring: { page?: string } }
/** For people from the staff register, `user_id` is the id of the account. */
const users = List(Fields(Each(Figure, 'id', 'user_id')))
const message = {
  content: LongText,
  attachments: List(TurnedFile),
  link: Link,
  answer: Id('read message'),
  from: Known('answer message'),
}

const filesPerPage = 9

/**
 * A year counts as 365 days, leap years included. The keys have to match the units in the pattern
 * of `readPeriod`, or its product would be NaN.
 */
const units: Record<string, number> = { hours: hour, weeks: 7 * day, years: 365 * day }

/** The length of a period such as "+8 hours" or "+1 weeks", in milliseconds. */
function readPeriod(text: string) {
  // The plus sign and one to three digits are required, so "8 hours" and "+1000 hours" both end in
  // 400. "+2 weeks" gives the count "2" and the unit "weeks", hence 2 × 7 = 14 days.
  const [, count, unit] = /^\+(\d{1,3}) (hours|weeks|years)$/.exec(text) ?? refuse(400)
  return Number(count) * units[unit]
}

/** The conversations of the signed-in person. */
export default defineRoutes(({ api, chat, people, files, live, clock }) => {
  // A missing list is refused through the default value. `user_id` goes before `id`, so an entry
  // with id 5 and user_id 9 means account 9. The set drops duplicates, so somebody chosen twice
  // counts once.
  const toIds = (sent: Static<typeof users> = refuse(400)) => [
    ...new Set(sent.map(({ id, user_id }) => found(people.all.get(user_id ?? id)).id)),
  ]
  /** Somebody may have left since they were chosen. */
  function checkAccounts(ids: number[]) {
    // An id without an account counts as closed too, since `?.` then gives undefined.
    const closed = ids.find((id) => !people.all.get(id)?.enabled)
    if (closed) refuse(403, { error: 'UI_ACCOUNT_CLOSED' })
    return ids
  }

  api.get('/channels', ({ user }) => chat.of(user).map((channel) => chat.listRecord(channel, user)))

  api.post('/channels', takes({ name: Text, users }), ({ user, body }) => {
    if (user.isAssisted) refuse(403)
    // The creator is handed to `chat.create` separately, so they are left out here. Who chose only
    // themselves is left with an empty list and gets 409.
    const others = toIds(body.users).filter((id) => id !== user.id)
    if (!others.length) refuse(409)
    const name = body.name?.trim() ?? ''
    if (!name && others.length > 1) refuse(400)
    // Finds the nameless conversation that two people already have: for person 3 choosing 7, one
    // whose members are exactly 3 and 7. The length matters, as `every` alone would also accept a
    // channel with only one of them left.
    const isSame = ({ name: known, isGroup, members }: Channel) =>
      !known && !isGroup && members.length === 2 && members.every(({ id }) => [user.id, others[0]].includes(id))
    const channel = !name && chat.channels.find(isSame)
    // The answer carries the id of the existing conversation. This comes before the check of
    // accounts, so it is also given where the other account is closed.
    if (channel) refuse(409, { channel: { id: channel.id } })
    checkAccounts(others)
    return { id: chat.create(user, others, name).id }
  })

  const reading = needs({ id: 'read channel' })
  const managing = needs({ id: 'manage channel' })
  api.get('/channels/:id(\\d+)', reading, ({ user, named }) => chat.informationRecord(named.channel, user))
  api.put('/channels/:id(\\d+)', takes({ name: Text }, managing), ({ user, named: { channel }, body }) => {
    const name = body.name?.trim() || refuse(400)
    // A conversation between two people has no name of its own, but that of the other person.
    if (name !== chat.appearanceOf(channel, user).name) chat.change(channel, { name })
  })
  api.delete('/channels/:id(\\d+)', managing, ({ user, named: { channel }, query }) => {
    // The state is taken from the same record that the GET route sends this person, and is checked
    // before anything is removed.
    checkSeen(query, toChannelState(chat.informationRecord(channel, user)))
    chat.removeChannel(channel)
  })
  api.post('/channels/:id(\\d+)/pictures', managing, async (request) => {
    const { file } = await files.receive(request, { field: 'attachment', picture: true })
    chat.change(request.named.channel, { cover: file.id })
  })

  // A missing, unreadable or zero `page` becomes undefined, as both NaN and 0 are falsy.
  api.get<Paged>('/channels/:id(\\d+)/messages', reading, ({ user, named, query }) =>
    chat.pageOf(named.channel, user, Number(query.page) || undefined),
  )
  api.post('/channels/:id(\\d+)/messages', takes(message, reading), async ({ user, named, body, need }) => {
    // The files are turned side by side, and one failure rejects the whole request before a
    // message is written.
    const turned = body.attachments?.map((file) => files.turn(file, file.rotate ?? 0, user))
    const attachments = turned && (await Promise.all(turned))
    // Meanwhile, the person may have left, or the others.
    const channel = need('read channel', named.channel.id)
    if (!chat.readersOf(channel).some(({ id }) => id !== user.id)) refuse(403, { error: 'CHANNEL_ALONE' })
    return chat.write(channel, user, { ...body, attachments })
  })
  api.delete('/channels/message/:id(\\d+)', needs({ id: 'delete message' }), ({ named }) =>
    chat.removeMessage(named.message),
  )

  const reacting = takes({ message_id: Named('answer message'), emoji: Text })
  api.post('/message/reaction', reacting, ({ user, named, body }) =>
    chat.react(named.message, user, isEmoji(body.emoji) ? body.emoji : refuse(400)),
  )
  api.get('/message/reaction/:id(\\d+)', needs({ id: 'read message' }), ({ named: { message } }) =>
    (message.reactions ?? []).map(({ userId, emoji }) => {
      const { full_name, image_profile_name } = people.ref(userId)
      return { emoji, full_name, imageProfileName: image_profile_name }
    }),
  )

  // The kind serves as the end of the path and as the key of the answer: `/channels/4/images`
  // gives `images` and a `limit` of 9.
  for (const kind of ['images', 'documents'] as const)
    api.get<Paged>(`/channels/:id(\\d+)/${kind}`, reading, ({ user, named, query }) => {
      const all = chat.filesOf(named.channel, user, kind === 'images')
      return { [kind]: pageOf(all, query.page, filesPerPage), limit: filesPerPage }
    })

  api.put('/channels/:id(\\d+)/user', reading, ({ user, named }) => chat.markRead(named.channel, user))
  // Leaving takes only the right to read, while removing somebody else, further down, takes the
  // right to manage.
  api.delete('/channels/:id(\\d+)/user', reading, ({ user, named }) => chat.removeMember(named.channel, user.id))
  api.put('/channels/:id(\\d+)/user/mute', takes({ muteTo: Text }, reading), ({ user, named, body }) => {
    // Without `muteTo`, null is passed on. "+8 hours" at 10:00 gives 18:00, counted from
    // `clock()`.
    const until = body.muteTo ? dateText(new Date(clock() + readPeriod(body.muteTo))) : null
    chat.mute(named.channel, user, until)
  })
  api.put('/channels/:id(\\d+)/pin', reading, ({ user, named: { channel } }) => {
    const member = chat.memberOf(channel, user.id)
    // The flag sits on the member, so others keep their own. It is altered in place, which is why
    // `update` has to follow.
    member.pinned = !member.pinned
    chat.channels.update(channel.id)
  })

  const managingMember = needs({ id: 'manage channel', userId: 'know person' })
  api.put('/channels/:id(\\d+)/user/:userId(\\d+)/admin', managingMember, ({ user, named: { channel, person } }) => {
    // The owner's flag can't be switched, nor can one's own.
    if ([channel.ownerId, user.id].includes(person.id)) refuse(403)
    const member = chat.memberOf(channel, person.id)
    member.is_admin = !member.is_admin
    chat.change(channel)
  })
  api.delete('/channels/:id(\\d+)/user/:userId(\\d+)/remove', managingMember, ({ named: { channel, person } }) =>
    chat.removeMember(channel, chat.memberOf(channel, person.id).id),
  )
  // The id is that of the conversation.
  api.post('/users/:id(\\d+)/channel', takes({ users }, managing), ({ user, named, body }) =>
    chat.addMembers(named.channel, user, checkAccounts(toIds(body.users))),
  )

  /** Returns whether the person may tell them. */
  function tellMembers(event: string, id: number, person: Person) {
    const channel = chat.channels.get(id)
    const isMember = Boolean(channel && chat.mayRead(channel, person))
    if (isMember) chat.tell(channel!, `${event}_${id}`, { user: { id: person.id, first_name: person.first_name } })
    return isMember
  }
  type InChannel = { channel?: { id?: number } }

  live.on('start_typing', ({ channel }: InChannel, { person, socket }) => {
    const id = Number(channel?.id)
    if (!tellMembers('user_is_typing', id, person)) return
    if (!socket.data.typing) {
      // The listener below holds this very set, so ids added or deleted later count. Putting a new
      // set on the socket would leave it with the old one.
      const typing = (socket.data.typing = new Set<number>())
      // Whoever loses the line, or whose browser crashes, doesn't say that they have stopped.
      socket.once('disconnect', () => typing.forEach((each) => tellMembers('user_stop_typing', each, person)))
    }
    socket.data.typing.add(id)
  })
  live.on('end_typing', ({ channel }: InChannel, { person, socket }) => {
    const id = Number(channel?.id)
    tellMembers('user_stop_typing', id, person)
    // Without this, a later disconnect would announce the stop a second time.
    socket.data.typing?.delete(id)
  })
})
