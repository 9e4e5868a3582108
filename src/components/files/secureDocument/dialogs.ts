/*
 * Pairs the name `SecureDocument` opens with its component, imported on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'secure-document', component: () => import('./SecureDocumentDialog.vue') },
]
