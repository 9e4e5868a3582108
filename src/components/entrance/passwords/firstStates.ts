/*
 * Offers the `reset` route, whose view loads through a dynamic import.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [{ name: 'reset', url: '/reset/:token', component: () => import('./LinkedReset.vue') }]
