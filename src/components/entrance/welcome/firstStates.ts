/*
 * Offers the `welcome` route, whose view loads through a dynamic import.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [{ name: 'welcome', url: '/welcome', component: () => import('./Welcome.vue') }]
