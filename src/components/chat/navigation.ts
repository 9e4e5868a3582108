import { ask } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { Channels } from '@/services/chat/channels'
import { preloadConversation } from '@/services/chat/conversation'
import { countUnread, orderByLatestActivity } from '@/services/chat/list'
import type { ChatChannel } from '@/services/chat/records'
import { CreateChat } from './newChat/createChat'

/** The list beside it stays as it is. */
export function goToChannel(channel: ChatChannel) {
  preloadConversation(channel.id)
  go('auth.chat.channel', { id: channel.id, unread: countUnread(channel) > 0 }, { reload: false })
}

export async function createChat() {
  const answer = await ask(CreateChat.createPanel({ user: User.getUserObject() }))
  if (answer) go('auth.chat.channel', { id: answer.channelId })
}

/** After a conversation is left or gone: the next one, or the list. */
export async function goToChannels() {
  await Channels.renew()
  const [first] = orderByLatestActivity(Channels.all)
  if (Viewport.is('xs') || !first) go('auth.chat.channels')
  else go('auth.chat.channel', { id: first.id })
}
