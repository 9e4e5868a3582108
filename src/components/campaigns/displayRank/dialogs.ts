/*
 * Ties the ranking dialog to its modal name, loaded on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'display_rank', component: () => import('./DisplayRankDialog.vue') }]
