/*
 * Lists two tag dialogs, each imported on demand; only `tag_post` depends on a role.
 */
import type { Dialog } from '@/core/modal/modal'
import { User } from '@/core/user/user'

export const dialogs: Dialog[] = [
  { modalName: 'tag_post', component: () => import('./TagPostDialog.vue'), isOffered: () => User.hasRole('SHOW_TAGS') },
  { modalName: 'tag_resume', component: () => import('./TagResumeDialog.vue') },
]
