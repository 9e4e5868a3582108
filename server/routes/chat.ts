import { dateText, day, hour } from '../dates'
import type { Channel, SentMessage } from '../records/chat'
import { allowed, defineRoutes, found, pageOf, refuse } from '../requests'

interface ById {
  Params: { id: number }
}
interface ByMember {
  Params: { id: number; userId: number }
}
interface SentPerson {
  id?: number
  user_id?: number
}

const filesPerPage = 9

const units: Record<string, number> = { hours: hour, weeks: 7 * day, years: 365 * day }

/** The length of a period such as "+8 hours" or "+1 weeks", in milliseconds. */
function readPeriod(text: string) {
  const [, count, unit] = /^\+(\d{1,3}) (hours|weeks|years)$/.exec(text) ?? refuse(400)
  return Number(count) * units[unit]
}

/** The conversations of the signed-in person. */
export default defineRoutes(({ api, chat, people, files, live, clock }) => {
  // For people from the staff register, `user_id` is the id of the account.
  const toIds = (users: SentPerson[] = refuse(400)) => [
    ...new Set(users.map(({ id, user_id }) => found(people.all.get(Number(user_id ?? id))).id)),
  ]

  api.get('/channels', ({ user }) => chat.of(user).map((channel) => chat.listRecord(channel, user)))

  api.post<{ Body: { name?: string; users?: SentPerson[] } }>('/channels', ({ user, body }) => {
    const others = toIds(body.users).filter((id) => id !== user.id)
    if (!others.length) refuse(409)
    const name = body.name?.trim() ?? ''
    if (!name && others.length > 1) refuse(400)
    const isSame = ({ name: known, members }: Channel) =>
      !known && members.length === 2 && members.every(({ id }) => [user.id, others[0]].includes(id))
    const channel = !name && chat.channels.find(isSame)
    if (channel) refuse(409, { channel: { id: channel.id } })
    return { id: chat.create(user, others, name).id }
  })

  api.get<ById>('/channels/:id(\\d+)', ({ user, params }) => chat.informationRecord(chat.get(params.id, user), user))
  api.put<ById & { Body: { name?: string } }>('/channels/:id(\\d+)', ({ user, params, body }) => {
    const channel = chat.getManaged(params.id, user)
    const name = body.name?.trim() || refuse(400)
    // A conversation between two people has no name of its own, but that of the other person.
    if (name !== chat.appearanceOf(channel, user).name) chat.channels.update(channel.id, { name })
  })
  api.delete<ById>('/channels/:id(\\d+)', ({ user, params }) => chat.removeChannel(chat.getManaged(params.id, user)))
  api.post<ById>('/channels/:id(\\d+)/pictures', async (request) => {
    const channel = chat.getManaged(request.params.id, request.user)
    const { file } = await files.receive(request, { field: 'attachment', picture: true })
    chat.channels.update(channel.id, { cover: file.id })
  })

  api.get<ById & { Querystring: { page?: string } }>('/channels/:id(\\d+)/messages', ({ user, params, query }) =>
    chat.pageOf(chat.get(params.id, user), user, Number(query.page) || undefined),
  )
  api.post<ById & { Body: SentMessage }>('/channels/:id(\\d+)/messages', async ({ user, params, body }) => {
    chat.get(params.id, user)
    const turned = body.attachments?.map((file) => files.turn(file, file.rotate ?? 0, user))
    const attachments = turned && (await Promise.all(turned))
    return chat.write(chat.get(params.id, user), user, { ...body, attachments })
  })
  api.delete<ById>('/channels/message/:id(\\d+)', ({ user, params }) => chat.removeMessage(params.id, user))

  api.post<{ Body: { message_id?: number; emoji?: string } }>('/message/reaction', ({ user, body }) => {
    const message = allowed(chat.messages.get(Number(body.message_id)), ({ deleted_at }) => !deleted_at)
    if (!body.emoji || body.emoji.length > 40) refuse(400)
    return chat.react(message, user, body.emoji)
  })
  api.get<ById>('/message/reaction/:id(\\d+)', ({ user, params }) => {
    const message = found(chat.messages.get(params.id))
    chat.get(message.channelId, user)
    return (message.reactions ?? []).map(({ userId, emoji }) => {
      const { full_name, image_profile_name } = people.ref(userId)
      return { emoji, full_name, imageProfileName: image_profile_name }
    })
  })

  for (const kind of ['images', 'documents'] as const)
    api.get<ById & { Querystring: { page?: string } }>(`/channels/:id(\\d+)/${kind}`, ({ user, params, query }) => {
      const all = chat.filesOf(chat.get(params.id, user), kind === 'images')
      return { [kind]: pageOf(all, query.page, filesPerPage), limit: filesPerPage }
    })

  api.put<ById>('/channels/:id(\\d+)/user', ({ user, params }) => chat.markRead(chat.get(params.id, user), user))
  api.delete<ById>('/channels/:id(\\d+)/user', ({ user, params }) =>
    chat.removeMember(chat.get(params.id, user), user.id),
  )
  api.put<ById & { Body: { muteTo?: string | null } }>('/channels/:id(\\d+)/user/mute', ({ user, params, body }) => {
    const until = body.muteTo ? dateText(new Date(clock() + readPeriod(body.muteTo))) : null
    chat.mute(chat.get(params.id, user), user, until)
  })
  api.put<ById>('/channels/:id(\\d+)/pin', ({ user, params }) => {
    const channel = chat.get(params.id, user)
    const member = chat.memberOf(channel, user.id)
    member.pinned = !member.pinned
    chat.channels.update(channel.id)
  })

  api.put<ByMember>('/channels/:id(\\d+)/user/:userId(\\d+)/admin', ({ user, params }) => {
    const channel = chat.getManaged(params.id, user)
    if ([channel.ownerId, user.id].includes(params.userId)) refuse(403)
    const member = chat.memberOf(channel, params.userId)
    member.is_admin = !member.is_admin
    chat.channels.update(channel.id)
  })
  api.delete<ByMember>('/channels/:id(\\d+)/user/:userId(\\d+)/remove', ({ user, params }) => {
    const channel = chat.getManaged(params.id, user)
    chat.removeMember(channel, chat.memberOf(channel, params.userId).id)
  })
  api.post<ById & { Body: { users?: SentPerson[] } }>('/users/:id(\\d+)/channel', ({ user, params, body }) =>
    chat.addMembers(chat.getManaged(params.id, user), user, toIds(body.users)),
  )

  for (const [sent, told] of [
    ['start_typing', 'user_is_typing'],
    ['end_typing', 'user_stop_typing'],
  ])
    live.on(sent, ({ channel }: { channel?: { id?: number } }, { person }) => {
      const id = Number(channel?.id)
      const members = chat.channels.get(id)?.members ?? []
      if (!members.some((member) => member.id === person.id)) return
      const { first_name } = person
      live.sendToUsers(
        members.map((member) => member.id),
        `${told}_${id}`,
        { user: { id: person.id, first_name } },
      )
    })
})
