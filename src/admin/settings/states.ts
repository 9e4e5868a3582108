/*
 * Registers the settings page for super admins, sends others to the posts feed, and loads the page
 * and its opening data, for the unit in `ou`, when it is visited.
 */
import { onlySuperAdmins } from '@/admin/access'
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.settings',
    url: '/settings?ou&search',
    params: { search: optional('', dynamic) },
    only: { ...onlySuperAdmins, otherwise: 'auth.posts.feed' },
    component: () => import('./Settings.vue'),
    resolve: {
      openingResolver: pending(async ({ ou }) => (await loadPart(() => import('./openSettings'))).loadOpening(ou)),
    },
  },
]
