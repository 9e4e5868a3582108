/*
 * Ties modal names to chat dialogs, each imported only when its function is called.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'create_channel', component: () => import('./newChat/CreateChatDialog.vue') },
  { modalName: 'reaction_message', component: () => import('./whoReacted/ReactionMessageDialog.vue') },
]
