import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { choice } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { getSlotName } from '@/components/slots/date/slotDate'
import type { PublicationSlot } from '@/services/slots/records'
import { isActing } from '@/services/actions'
import { Slot } from '@/services/slots/slots'

/** Until the server has answered, its buttons would ask the same again. */
export const isChanging = (slot: PublicationSlot) =>
  ['decide', 'end', 'deadline', 'move'].some((name) => isActing(slot, name))

export function acceptSlotBooking(slot: PublicationSlot) {
  const holder = slot.user?.id
  return Slot.change(slot, 'decide', (state) => Slot.putSlotStatus(slot, 'waiting_for_post', undefined, state), {
    question: {
      title: t('ACCEPT_SLOT_BOOKING'),
      subject: getSlotName(slot),
      text: t('ACCEPT_SLOT_BOOKING_CONFIRM'),
      button: choice('TAG_VALIDATE'),
    },
    seen: Slot.see(slot, ({ status, user }) => status === 'waiting_for_post' && user?.id === holder),
  })
}

/** Who gives up finds the reasons again the next time, for the same booking. */
export async function declineSlotBooking(slot: PublicationSlot) {
  const seen = Slot.see(slot, ({ status }) => status === 'free')
  const dialog = {
    title: t('DECLINE_SLOT_BOOKING'),
    subject: getSlotName(slot),
    textAreas: [{ label: t('REFUSAL_REASON') }],
    button: choice('DECLINE'),
  }
  const draft = { name: 'slot-refusals.drafts', key: `${slot.id} ${slot.user?.id}` }
  await askForTexts(draft, dialog, ([reasons], { failed }) =>
    Slot.change(slot, 'decide', (state) => Slot.putSlotStatus(slot, 'free', reasons, state), { seen, failed }),
  )
}
