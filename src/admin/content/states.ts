/*
 * Gives brands, tips, events and ambassadors their addresses in the back office. The first three
 * are list definitions that take their address from listAddress; the ambassadors have a page
 * component and a plain url.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.brands', ...listAddress('/brands'), component: () => import('./brands') },
  { name: 'auth.admin.tips', ...listAddress('/tips'), component: () => import('./tips') },
  { name: 'auth.admin.events', ...listAddress('/events'), component: () => import('./events') },
  { name: 'auth.admin.ambassadors', url: '/ambassadors', component: () => import('./Ambassadors.vue') },
]
