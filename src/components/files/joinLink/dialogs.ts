/*
 * Ties the name `join_link` to its dialog, which is imported only when `component` is called.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'join_link', component: () => import('./JoinLinkDialog.vue') }]
