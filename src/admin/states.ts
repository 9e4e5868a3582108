/**
 * The back office. Most of its screens list records: `components/ui/list/list`.
 *
 * - `./shell/menu` gives a screen its place and says what it is for, `./shell/switches` which switch it depends on, and
 *   `./access` who may enter.
 * - A setting of data feeds is a line in `./tree/settings/settingsFields`; one of the platform that the catalogue
 *   doesn't hold, an entry of `./settings/blocks`. `./fields/RightsTable` gives rights in data feeds.
 */
import type { State } from '@/core/router/states'

/** Each folder of the back office brings the states of its screens. */
const areas = import.meta.glob<State[]>('./*/states.ts', { eager: true, import: 'states' })

export const states: State[] = [
  {
    name: 'auth.admin',
    url: '/admin',
    abstract: true,
    component: () => import('./shell/Admin.vue'),
    only: { roles: ['ROLE_ADMIN'], otherwise: 'auth.posts.feed' },
  },
  ...Object.values(areas).flat(),
]
