import { onlySuperAdmins } from '@/admin/access'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.settings',
    url: '/settings?ou',
    only: { ...onlySuperAdmins, otherwise: 'auth.posts.feed' },
    component: () => import('./Settings.vue'),
  },
]
