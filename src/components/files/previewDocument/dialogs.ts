/*
 * Pairs the name `PreviewDocument` opens with its component, imported on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'preview-document', component: () => import('./PreviewDocumentDialog.vue') },
]
