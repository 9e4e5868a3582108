/*
 * Registers the list of sponsorship programmes as a screen, imported when its component is
 * requested.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.sponsorship-client',
    ...listAddress('/sponsorship-client'),
    component: () => import('./programs'),
  },
]
