/*
 * Registers the tracks page for super-administrators; its component is imported on demand.
 */
import { onlySuperAdmins } from '@/admin/access'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.tracks', url: '/tracks', only: onlySuperAdmins, component: () => import('./Tracks.vue') },
]
