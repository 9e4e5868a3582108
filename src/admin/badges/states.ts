/*
 * Registers the address of the achievements for super admins and loads its page on demand.
 */
import { onlySuperAdmins } from '@/admin/access'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.achievements',
    url: '/achievements',
    only: onlySuperAdmins,
    component: () => import('./Badges.vue'),
  },
]
