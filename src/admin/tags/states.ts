/*
 * Registers the lists of tags and triggers as screens, each imported when its component is
 * requested.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.tags', ...listAddress('/tags', 'essential'), component: () => import('./tags') },
  { name: 'auth.admin.triggers', ...listAddress('/triggers'), component: () => import('./triggers') },
]
