/*
 * Registers the admin routes for levels, level statistics, organizational units, groups and
 * directory configs. Each component is a dynamic import, so a screen's code is fetched when its
 * `component` function is called. Only the statistics state is limited, through `only`.
 */
import { onlySuperAdmins } from '@/admin/access'
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.levels', url: '/levels', component: () => import('./levels/Levels.vue') },
  {
    name: 'auth.admin.level-stats',
    ...listAddress('/levels/stats', 'noEmployees', 'noRules'),
    only: onlySuperAdmins,
    component: () => import('./levels/levelStats'),
  },
  {
    name: 'auth.admin.organizational-units',
    ...listAddress('/organizational-units'),
    component: () => import('./userGroups'),
  },
  { name: 'auth.admin.groups', ...listAddress('/groups'), component: () => import('./groups/groups') },
  {
    name: 'auth.admin.directory-config',
    ...listAddress('/directory-configs'),
    component: () => import('./directory/directories'),
  },
]
