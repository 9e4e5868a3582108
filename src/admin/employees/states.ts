/*
 * Gives the staff import its address, for holders of HAS_EMPLOYEE_ACCOUNT only, and loads its page
 * on demand.
 */
import { onlyWith } from '@/admin/access'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.import-employees',
    url: '/import-employees',
    only: onlyWith('HAS_EMPLOYEE_ACCOUNT'),
    component: () => import('./ImportEmployees.vue'),
  },
]
