import { defineRoutes, found, refuse } from '../requests'

export interface Channel {
  id: number
  /** Empty for a chat of two. */
  name: string
  cover: string
  ownerId: number
  members: ChannelMember[]
}

export interface ChannelMember {
  id: number
  is_admin: boolean
  pinned: boolean
  mute_until_at: string | null
  /** Everything written until then is read. */
  updated_at: string
}

export interface Message {
  id: number
  channelId: number
  userId: number
  content: string
  created_at: string
  deleted_at?: string | null
}

/** Chats of the signed-in person, with what he has not read yet. */
export default defineRoutes(({ api, store, people, now }) => {
  const channels = store.collection<Channel>('channels')
  const messages = store.collection<Message>('messages')

  api.get('/channels', ({ user }) =>
    channels
      .filter(({ members }) => members.some(({ id }) => id === user.id))
      .map((channel) => {
        const self = channel.members.find(({ id }) => id === user.id)!
        const other = channel.members.find(({ id }) => id !== user.id)
        const written = messages.filter((message) => message.channelId === channel.id && !message.deleted_at)
        const last = written.at(-1)
        const isNew = (message: Message) => message.userId !== user.id && message.created_at > self.updated_at
        return {
          id: channel.id,
          name: channel.name || people.ref(other?.id ?? user.id).full_name,
          cover: channel.cover || (channel.name ? '' : people.ref(other?.id ?? user.id).image_profile_name),
          pinned: self.pinned,
          unread: written.filter(isNew).length,
          is_muted: Boolean(self.mute_until_at && self.mute_until_at > now()),
          mute_until_at: self.mute_until_at,
          users: channel.members.map(({ id }) => people.ref(id)),
          last_message: last ? { ...last, user: people.ref(last.userId), reactions: [] } : null,
        }
      }),
  )

  // A person of the staff register comes with the id of their account beside the register's.
  api.post<{ Body: { name?: string; users?: { id?: number; user_id?: number }[] } }>('/channels', ({ user, body }) => {
    const ids = (body.users ?? refuse(400)).map((one) => Number(one.user_id ?? one.id))
    const others = [...new Set(ids)].filter((id) => id !== user.id).map((id) => found(people.all.get(id)).id)
    if (!others.length) refuse(409)
    const name = body.name?.trim() ?? ''
    const isSame = ({ name: known, members }: Channel) =>
      !known && members.length === 2 && [user.id, others[0]].every((id) => members.some((member) => member.id === id))
    const channel = !name && others.length === 1 && channels.find(isSame)
    if (channel) refuse(409, { channel: { id: channel.id } })
    const members = [user.id, ...others].map((id) => ({
      ...{ id, is_admin: id === user.id, pinned: false, mute_until_at: null, updated_at: now() },
    }))
    return { id: channels.insert({ name, cover: '', ownerId: user.id, members }).id }
  })
})
