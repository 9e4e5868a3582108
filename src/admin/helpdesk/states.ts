/*
 * Registers the routes of the help desk administration: an abstract parent and three list pages
 * named below it, whose code is fetched by dynamic imports when the component is asked for.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.helpdesk',
    url: '/helpdesk',
    abstract: true,
    component: () => import('@/core/router/Container.vue'),
  },
  { name: 'auth.admin.helpdesk.categories', ...listAddress('/categories'), component: () => import('./categories') },
  { name: 'auth.admin.helpdesk.articles', ...listAddress('/articles'), component: () => import('./articles') },
  { name: 'auth.admin.helpdesk.homescreens', ...listAddress('/homescreens'), component: () => import('./homescreens') },
]
