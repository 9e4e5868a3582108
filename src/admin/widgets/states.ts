/*
 * Declares four admin routes, a list and an editor each for the springboard and the menus, with
 * components imported on demand; editor builds what both editor routes share and leaves the name
 * to its caller.
 */
import { dynamic, optional } from '@/core/router/params'
import type { State } from '@/core/router/states'

const editor = (path: string, position: number): Omit<State, 'name'> => ({
  url: `${path}/{position:int}?tab`,
  params: { position, tab: optional('widgets', dynamic) },
  component: () => import('./WidgetsAdmin.vue'),
})

export const states: State[] = [
  { name: 'auth.admin.springboard', url: '/springboard', component: () => import('./Positions.vue') },
  { name: 'auth.admin.navbar', url: '/navbar', component: () => import('./Positions.vue') },
  { name: 'auth.admin.widgets', ...editor('/widgets', 3) },
  { name: 'auth.admin.navbar-widgets', ...editor('/navbar-widgets', 1) },
]
