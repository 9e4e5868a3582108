/*
 * Registers the page for importing missions, restricted through `onlyWith` and imported on demand.
 */
import { onlyWith } from '@/admin/access'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.import-missions',
    url: '/import-missions',
    only: onlyWith('HAS_MISSIONS'),
    component: () => import('./ImportMissions.vue'),
  },
]
