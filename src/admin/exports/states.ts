/*
 * Gives the list of PDF exports its address and loads it on demand.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.export-pdf', ...listAddress('/exports-pdf'), component: () => import('./pdfExports') },
]
