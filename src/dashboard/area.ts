/*
 * Registers the abstract parent state of the dashboard and defers loading the activities subtree
 * until it is needed.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.dashboard', url: '/dashboard', abstract: true, component: () => import('@/core/router/Container.vue') },
  { name: 'auth.dashboard.activities.**', url: '/activities', lazyStates: () => import('./states') },
]
