import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'

export const dialogs: Dialog[] = [
  { modalName: 'book_slot', component: () => import('./dialogs/BookSlotDialog.vue') },
  { modalName: 'custom_slot', component: () => import('./dialogs/CustomSlotDialog.vue') },
]

registerActions({
  /** On a phone, the list comes first. */
  resetSlotsView: () =>
    void loadPart(() => import('@/services/slots/slots')).then(
      ({ Slot }) => Object.assign(Slot, { showDetails: false, showSlots: true, displayMySlots: false }),
      () => {}, // the page itself loads it again, and shows a failure
    ),
})
