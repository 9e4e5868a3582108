import { defineRoutes } from '../requests'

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
})
