/*
 * Registers the address of the profile fields and imports their list lazily.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.profile', ...listAddress('/profile'), component: () => import('./profileFields') },
]
