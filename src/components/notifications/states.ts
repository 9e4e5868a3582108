/** Where a notification leads is a rule in `./targets`: the first that holds decides. */
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.notifications', url: '/notifications', component: () => import('./NotificationsPage.vue') },
]
