/*
 * Names the subscriptions dialog and imports its component on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'manage-subscriptions', component: () => import('./ManageSubscriptionsDialog.vue') },
]
