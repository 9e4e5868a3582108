import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'send-notification', component: () => import('./sendNotification/SendNotificationDialog.vue') },
]
