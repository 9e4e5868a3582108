/*
 * Pairs the name `VideoView` opens with its component, imported on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'video-view', component: () => import('./VideoViewDialog.vue') }]
