import { onlyWith } from '@/admin/access'
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.sponsorship-client',
    ...listAddress('/sponsorship-client'),
    only: onlyWith('HAS_SPONSORSHIP_CLIENT'),
    component: () => import('./programs'),
  },
]
