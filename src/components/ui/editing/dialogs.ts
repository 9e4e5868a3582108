/*
 * Lists the dialog that `Conflicts` opens, under the same name.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'edit_conflicts', component: () => import('./ConflictsDialog.vue') }]
