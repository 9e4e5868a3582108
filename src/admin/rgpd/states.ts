/*
 * Registers the data protection page and imports it lazily.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.rgpd', url: '/rgpd', component: () => import('./DataProtection.vue') },
]
