import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask, choice, isConfirmed } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { getFailureText, getReason, isFinal } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Drafts } from '@/services/drafts/drafts'
import type { PublicationSlot } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'

export async function acceptSlotBooking(slot: PublicationSlot) {
  const isSure = await isConfirmed({
    title: t('ACCEPT_SLOT_BOOKING'),
    text: t('ACCEPT_SLOT_BOOKING_CONFIRM'),
    button: choice('TAG_VALIDATE'),
  })
  if (isSure) await Slot.change(slot, 'decide', () => Slot.putSlotStatus(slot, 'waiting_for_post'))
}

/** Asks again, with the reasons as typed, until they have arrived. Who gives up finds them again the next time. */
export async function declineSlotBooking(slot: PublicationSlot) {
  const drafts = new Drafts<{ reasons: string }>('slot-refusals.drafts')
  const reasons = reactive({ label: t('REFUSAL_REASON'), value: drafts.get(slot.id)?.reasons ?? '' })
  watch(reasons, ({ value }) => (value ? drafts.set(slot.id, { reasons: value }) : drafts.remove(slot.id)))
  const question = {
    title: t('DECLINE_SLOT_BOOKING'),
    textAreas: [reasons],
    button: choice('DECLINE'),
    cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
  }
  const send = () => Slot.putSlotStatus(slot, 'free', reasons.value)
  let text: string | undefined
  let isOver = false
  const failed = (failure: ErrorBody) => {
    isOver = isFinal(failure)
    text = getFailureText(failure)
    return (isOver && getReason(failure)) || ''
  }
  while (!isOver && (await ask(Alert.showTextArea({ ...question, text })))) {
    if (await Slot.change(slot, 'decide', send, failed)) return drafts.remove(slot.id)
    if (!User.user) return
  }
}
