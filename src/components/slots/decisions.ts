import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { choice, isConfirmed } from '@/core/alert/questions'
import type { TextAreaOptions } from '@/core/alert/records'
import type { ErrorBody } from '@/core/http'
import { getFailureText, getReason, isFinal } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { getSlotName } from '@/components/slots/date/slotDate'
import type { PublicationSlot } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'

export async function acceptSlotBooking(slot: PublicationSlot) {
  const isSure = await isConfirmed({
    title: t('ACCEPT_SLOT_BOOKING'),
    subject: getSlotName(slot),
    text: t('ACCEPT_SLOT_BOOKING_CONFIRM'),
    button: choice('TAG_VALIDATE'),
  })
  if (isSure) await Slot.change(slot, 'decide', () => Slot.putSlotStatus(slot, 'waiting_for_post'))
}

/** Who gives up finds the reasons again the next time. */
export async function declineSlotBooking(slot: PublicationSlot) {
  const dialog: TextAreaOptions = {
    title: t('DECLINE_SLOT_BOOKING'),
    subject: getSlotName(slot),
    textAreas: [{ label: t('REFUSAL_REASON') }],
    button: choice('DECLINE'),
  }
  await askForTexts({ name: 'slot-refusals.drafts', key: slot.id }, dialog, ([reasons], giveUp) => {
    const failed = (failure: ErrorBody) => {
      dialog.text = getFailureText(failure)
      if (!isFinal(failure)) return ''
      giveUp()
      return getReason(failure) ?? ''
    }
    return Slot.change(slot, 'decide', () => Slot.putSlotStatus(slot, 'free', reasons), failed)
  })
}
