import { Alert } from '@/core/alert/alert'
import { ask, choice, warning } from '@/core/alert/questions'
import { Modal } from '@/core/modal/modal'
import type { ErrorBody } from '@/core/http'
import { isWithin, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { getSlotName } from '@/components/slots/date/slotDate'
import { isMySlot } from '@/components/slots/holder'
import { act, withdraw } from '@/services/actions'
import { getFirstDeadline } from '@/services/slots/customSlot'
import type { PublicationSlot } from '@/services/slots/records'
import { acceptSlotBooking, declineSlotBooking } from '@/components/slots/decisions'
import { BookSlot } from '@/components/slots/dialogs/bookSlot'
import { PlanSlot } from '@/components/slots/dialogs/planSlot'
import { Slot } from '@/services/slots/slots'
import { watchPage } from '@/core/router/currentPage'
import { Track } from '@/services/slots/tracks'

interface SlotAction {
  label: string
  isOffered: boolean
  isMain?: boolean
  run: (slot: PublicationSlot) => unknown
}

const isFreeable = ({ status }: PublicationSlot) => status !== 'posted' && status !== 'free'

async function end(slot: PublicationSlot, key: string, send: (seen?: string) => Promise<unknown>) {
  const question = {
    title: t(key),
    subject: getSlotName(slot),
    text: t(`${key}_CONFIRM`),
    button: warning('TAG_VALIDATE'),
  }
  const isStillThere = watchPage()
  const refused = (failure: ErrorBody) => Slot.showRefused(slot, failure, isStillThere)
  if (!(await act(slot, 'end', { question, seen: Slot.see(slot), send, refused })) || !isWithin('auth.slots.**')) return
  if (!isStillThere()) return reloadState()
  Slot.goToList(true)
}
const deleteSlot = (slot: PublicationSlot) =>
  end(slot, 'DELETE_SLOT_BOOKING', (seen) => withdraw(Slot.deleteSlot(slot, seen)))
const freeSlot = (slot: PublicationSlot) => end(slot, 'FREE_SLOT_BOOKING', (seen) => Slot.freeSlot(slot, seen))

async function updateSlotDeadline(slot: PublicationSlot) {
  const seconds = await ask(
    Alert.showPromptDate({
      title: t('WHEN_NEW_DEADLINE'),
      subject: getSlotName(slot),
      fullDate: true,
      defaultValue: slot.deadline,
      minDate: getFirstDeadline(),
      button: choice('TABLE_RESET_BUTTON'),
    }),
  )
  if (!seconds) return
  await Slot.change(slot, 'deadline', () => Slot.putSlotDeadline(slot, new Date(seconds * 1000)))
}

/** What the reader may do with a slot now, in the order of the buttons. */
export function getSlotActions(slot: PublicationSlot): SlotAction[] {
  const { status } = slot
  if (status === 'expired') return []
  const isAdmin = Track.isTrackAdmin(slot.track)
  const isMine = isMySlot(slot)
  const isWaiting = isAdmin && status === 'waiting_for_validation'
  const isFree = Slot.isSlotFree(slot)
  const actions: SlotAction[] = [
    { label: 'ACCEPT', isOffered: isWaiting, isMain: true, run: () => acceptSlotBooking(slot) },
    { label: 'DECLINE', isOffered: isWaiting, run: () => declineSlotBooking(slot) },
    { label: 'UPDATE_DEADLINE', isOffered: isAdmin, run: updateSlotDeadline },
    { label: 'SLOT_BOOK', isOffered: isFree, isMain: true, run: () => BookSlot.openBookSlotModal(slot) },
    { label: 'SLOT_USER_ASSIGN', isOffered: isAdmin && isFree, run: () => PlanSlot.assignSlot(slot) },
    { label: 'DELETE_SLOT', isOffered: isAdmin, run: deleteSlot },
    { label: 'CLONE_SLOT', isOffered: isAdmin && isFreeable(slot), run: () => Modal.open('clone_slot') },
    { label: 'FREE_SLOT', isOffered: isAdmin || (isMine && isFreeable(slot)), run: freeSlot },
    {
      label: 'SLOT_MODIFY_DESCRIPTION',
      isOffered: isMine && status !== 'posted',
      run: () => BookSlot.openBookSlotModal(slot, true),
    },
  ]
  return actions.filter(({ isOffered }) => isOffered)
}
