/*
 * Describes the suggestion dialog: imported on demand, offered to holders of one role.
 */
import type { Dialog } from '@/core/modal/modal'
import { User } from '@/core/user/user'

export const dialogs: Dialog[] = [
  {
    modalName: 'suggest_post',
    component: () => import('./SuggestPostDialog.vue'),
    isOffered: () => User.hasRole('ROLE_TOP_AMBASSADOR'),
  },
]
