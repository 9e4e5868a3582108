import { ref } from 'vue'
import { ask } from '@/core/alert/questions'
import { go, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { Channels } from '@/services/chat/channels'
import { preloadConversation } from '@/services/chat/conversation'
import { countUnread, orderByLatestActivity } from '@/services/chat/list'
import type { ChatChannel } from '@/services/chat/records'
import { CreateChat } from './newChat/createChat'

export const isOpen = (id: number) => Route.name === 'auth.chat.channel' && Number(Route.params.id) === Number(id)

/** Of the page: rises as somebody presses the conversation that is open already, to go on in it. */
export const pressesOfOpen = ref(0)

/** The list beside it stays as it is. */
export function goToChannel(channel: ChatChannel) {
  if (isOpen(channel.id)) pressesOfOpen.value++
  preloadConversation(channel.id)
  go('auth.chat.channel', { id: channel.id, unread: countUnread(channel) > 0 }, { reload: false })
}

export async function createChat() {
  const answer = await ask(CreateChat.createPanel({ user: User.getUserObject() }))
  if (answer) go('auth.chat.channel', { id: answer.channelId })
}

/** After a conversation is left or gone: the next one, or the list. Whoever has moved on meanwhile stays where they are. */
export async function goToChannels(goneId: number) {
  await Channels.renew()
  if (!isOpen(goneId)) return
  const first = orderByLatestActivity(Channels.all).find(({ id }) => Number(id) !== goneId)
  if (Viewport.is('xs') || !first) go('auth.chat.channels')
  else go('auth.chat.channel', { id: first.id })
}
