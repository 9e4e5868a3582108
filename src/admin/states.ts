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
