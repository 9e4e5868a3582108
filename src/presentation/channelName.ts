import { computed, toRaw } from 'vue'
import { User } from '@/core/user/user'
import { Channels } from '@/services/chat/channels'
import type { ChatChannel } from '@/services/chat/records'
import { getFullName } from './foundPerson'
import { addDetail, tellApart } from './namesakes'

/** The other one of a chat between two people, which has their name. */
export function findPartner({ name, users = [] }: Pick<ChatChannel, 'name' | 'users'>) {
  const other = users.length === 2 ? users.find(({ id }) => !User.isMe(id)) : undefined
  return other && getFullName(other) === name ? other : undefined
}

const details = computed(() => {
  const partners = Channels.all.map(toRaw).map((channel) => ({ ...findPartner(channel), id: channel.id }))
  return tellApart(partners, { nameOf: getFullName, keyOf: ({ id }) => String(id) })
})

/** What a conversation is called. Of two with people of one name, it says which is which. */
export const getChannelName = ({ id, name }: Pick<ChatChannel, 'id' | 'name'>) =>
  addDetail(name, details.value.get(String(id)))
