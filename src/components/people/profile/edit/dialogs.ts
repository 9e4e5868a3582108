/*
 * Names the profile dialog and imports its component on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'edit-profile', component: () => import('./EditProfileDialog.vue') }]
