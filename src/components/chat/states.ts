/**
 * Conversations. `Channels.all` (`services/chat/channels`) is the one list of them, kept up to date by itself;
 * `getOutbox(id)` (`services/chat/outbox`) is what is being written in one, and what is on its way.
 */
import { wait } from '@/core/later'
import { dynamic, optional } from '@/core/router/params'
import { Route } from '@/core/router/router'
import { awaited, type State } from '@/core/router/states'

/** Asked for while the screen itself still loads. The conversation before stays until the next one is there. */
async function preload({ id }: { id?: number }) {
  const canWait = Route.name === 'auth.chat.channel'
  const { preloadConversation } = await import('@/services/chat/conversation')
  const isThere = preloadConversation(id!)
  if (canWait) await Promise.race([isThere, wait(100)])
}

export const states: State[] = [
  {
    name: 'auth.chat',
    url: '/channels',
    abstract: true,
    component: () => import('./Chat.vue'),
    only: { roles: ['HAS_CHANNELS'], otherwise: 'auth.posts.feed' },
  },
  { name: 'auth.chat.channels', url: '', component: () => import('./channels/ChannelsPage.vue') },
  {
    name: 'auth.chat.channel',
    url: '/{id:int}?{unread:bool}',
    params: { id: dynamic, unread: optional(false, dynamic) },
    component: () => import('./conversation/Conversation.vue'),
    resolve: { userMessagesResolver: awaited(preload) },
  },
]
