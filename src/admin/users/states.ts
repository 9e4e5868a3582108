/*
 * Declares the addresses of the account pages; their components are imported when the router asks
 * for them.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.users',
    ...listAddress('/users', 'letter', 'onlyDisabled', 'onlyExternal', 'onlyAdmins', 'role'),
    component: () => import('./users'),
  },
  { name: 'auth.admin.hide-list-users', url: '/hide-list-users', component: () => import('./HideList.vue') },
]
