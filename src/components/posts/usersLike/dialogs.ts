/*
 * Lists the dialog of likes and reactions, imported on demand through `withTexts`.
 */
import { withTexts } from '@/components/ui/withTexts'
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'users_like', component: withTexts(() => import('./UsersLikeDialog.vue')) },
]
