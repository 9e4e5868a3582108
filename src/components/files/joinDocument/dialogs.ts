/*
 * Ties the name 'join_document' to its dialog, loaded through a dynamic import.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'join_document', component: () => import('./JoinDocumentDialog.vue') }]
