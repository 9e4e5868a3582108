import type { State } from '@/core/router/states'

const component = () => import('./Landing.vue')

/** What somebody sees whom a client has recommended: they come from a message, and have no account. */
export const states: State[] = [
  { name: 'public.landing', url: '/landing?id', component },
  { name: 'public.refuse', url: '/refuse/sponsor?id', component },
]
