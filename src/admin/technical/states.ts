/*
 * Registers the technical screens, logs, snippets, variables, queries and commands, under one rule
 * of access and imports each on demand.
 */
import { onlySuperAdmins } from '@/admin/access'
import { dynamic, optional } from '@/core/router/params'
import type { State } from '@/core/router/states'

/**
 * Named `only` so that the entries can use the shorthand property.
 */
const only = onlySuperAdmins

export const states: State[] = [
  {
    name: 'auth.admin.logs',
    url: '/logs?tab',
    params: { tab: optional('errors', dynamic) },
    only,
    component: () => import('./Logs.vue'),
  },
  { name: 'auth.admin.snippets', url: '/snippets', only, component: () => import('./Snippets.vue') },
  { name: 'auth.admin.variables', url: '/variables', only, component: () => import('./Variables.vue') },
  { name: 'auth.admin.queries', url: '/queries', only, component: () => import('./Queries.vue') },
  { name: 'auth.admin.commands', url: '/commands', only, component: () => import('./Commands.vue') },
]
