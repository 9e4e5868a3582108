import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.notifications', url: '/notifications', component: () => import('./NotificationsPage.vue') },
]
