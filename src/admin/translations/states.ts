/*
 * Registers the translations page for super-administrators, with `page` and `query` in the
 * address, which default to 1 and an empty text.
 */
import { onlySuperAdmins } from '@/admin/access'
import { dynamic, optional } from '@/core/router/params'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.translations',
    url: '/translations?{page:int}&query',
    params: { page: optional(1, dynamic), query: optional('', dynamic) },
    only: onlySuperAdmins,
    component: () => import('./Translations.vue'),
  },
]
