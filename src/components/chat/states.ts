import { optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

/** Asked for while the screen itself still loads; it finds the answers under way. */
const loadConversation = async ({ id }: { id?: number }) => {
  const { Channel } = await import('@/services/chat/channel')
  Channel.resetCache()
  return Promise.all([Channel.getMessages(id!), Channel.getChannelInfo(id!)]).catch(() => null)
}

export const states: State[] = [
  { name: 'auth.chat', url: '/channels', abstract: true, component: () => import('./Chat.vue') },
  { name: 'auth.chat.channels', url: '', component: () => import('./channels/ChannelsPage.vue') },
  {
    name: 'auth.chat.channel',
    url: '/{id:int}?{unread:bool}',
    params: { unread: optional(false) },
    component: () => import('./conversation/Conversation.vue'),
    resolve: { userMessagesResolver: pending(loadConversation) },
  },
]
