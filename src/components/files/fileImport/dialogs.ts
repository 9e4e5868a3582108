/*
 * Ties the name 'import_faults' to its dialog, loaded through a dynamic import.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'import_faults', component: () => import('./ImportFaultsDialog.vue') }]
