import { optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

let hasScreen = false
const loadScreen = async () => {
  const screen = await import('./conversation/Conversation.vue')
  hasScreen = true
  return screen
}

/** Asked for while the screen itself still loads. */
async function preload({ id }: { id?: number }) {
  if (hasScreen) return
  const { preloadConversation } = await import('@/services/chat/conversation')
  if (!hasScreen) preloadConversation(id!)
}

export const states: State[] = [
  { name: 'auth.chat', url: '/channels', abstract: true, component: () => import('./Chat.vue') },
  { name: 'auth.chat.channels', url: '', component: () => import('./channels/ChannelsPage.vue') },
  {
    name: 'auth.chat.channel',
    url: '/{id:int}?{unread:bool}',
    params: { unread: optional(false) },
    component: loadScreen,
    resolve: { userMessagesResolver: pending(preload) },
  },
]
