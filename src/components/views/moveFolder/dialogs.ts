/*
 * Registers the picker under the name MoveFolder opens, loading it on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'move_folder', component: () => import('./MoveFolderDialog.vue') }]
