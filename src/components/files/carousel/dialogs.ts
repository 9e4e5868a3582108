/*
 * Ties the name 'carousel' to its dialog, loaded through a dynamic import.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'carousel', component: () => import('./CarouselDialog.vue') }]
