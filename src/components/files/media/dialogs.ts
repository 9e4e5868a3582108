/*
 * Importing it registers the `playMedia` action, which hands an address to `MediaPopup.show`, and
 * lists the popup's dialog for loading on demand.
 */
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { MediaPopup } from './mediaPopup'

registerActions({ playMedia: (media) => MediaPopup.show(media) })

export const dialogs: Dialog[] = [{ modalName: 'media-popup', component: () => import('./MediaPopupDialog.vue') }]
