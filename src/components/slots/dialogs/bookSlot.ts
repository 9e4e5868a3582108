import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { isWithin, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import type { PublicationSlot, SlotBooking } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'
import { getReason, placeOf } from './drafts'

/** Somebody books a slot, or changes what they have said about the post to come. */
class BookSlotService {
  slot: PublicationSlot | null = null
  /** The slot is booked already. */
  edit = false
  slotTitle: string | null = null
  slotDescription: string | null = null
  private drafts: Drafts<SlotBooking> | null = null

  openBookSlotModal(slot: PublicationSlot, edit = false) {
    const drafts = new Drafts<SlotBooking>('slots.drafts')
    const refused = edit ? null : drafts.get(placeOf(slot.track, 'refused'))
    const { title = null, description = null } = refused ?? drafts.get(placeOf(slot, 'booking')) ?? slot
    Object.assign(this, { drafts, slot, edit, slotTitle: title, slotDescription: description })
    Modal.open('book_slot')
    if (!refused) return
    drafts.remove(placeOf(slot.track, 'refused'))
    this.keep()
  }

  keep() {
    const { slot, slotTitle: title, slotDescription: description } = this
    if (slot) this.drafts?.set(placeOf(slot, 'booking'), { title, description })
  }

  closeBookSlotModal() {
    this.drafts?.remove(placeOf(this.slot, 'booking'))
    Object.assign(this, { slot: null, slotTitle: null, slotDescription: null })
    Modal.close('book_slot')
  }

  /** A refused booking stays open, with what was typed. */
  async bookSlot() {
    const { slot, edit, slotTitle: title, slotDescription: description, drafts } = this
    if (!slot) return
    const booking = { id: slot.id, title, description }
    const send = () => quietly(edit ? Slot.putSlotDescription(booking) : Slot.postSlot(booking))
    const fail = (failure: ErrorBody) => {
      if (failure.status === 409 && !edit) this.keepForNext(slot)
      if (failure.status !== 401) Alert.showToast({ title: t('COMMENT_UP_FAIL'), text: getReason(failure) })
      throw failure
    }
    if (!(await act(slot, 'book', { send: () => send().catch(fail), failed: null }))) return
    if (this.slot === slot) this.closeBookSlotModal()
    else drafts?.remove(placeOf(slot, 'booking'))
    await Slot.showChange(slot)
    const isAtOnce = slot.track.isAutoBooking || Track.isTrackAdmin(slot.track)
    const confirmation = isAtOnce ? 'SLOT_AUTO_BOOKING_CONFIRMATION' : 'SLOT_BOOKING_CONFIRMATION'
    await ask(Alert.showConfirm({ title: t(`${confirmation}_TITLE`), text: t(`${confirmation}_TEXT`) }))
  }

  /** Somebody else was faster: the words wait for the next slot of the track, and the list shows what is left. */
  private keepForNext({ track }: PublicationSlot) {
    const { slotTitle: title, slotDescription: description } = this
    if (title || description) this.drafts?.set(placeOf(track, 'refused'), { title, description })
    if (isWithin('auth.slots.**')) reloadState()
  }
}

export const BookSlot = reactive(new BookSlotService()) as BookSlotService
User.onPersonChange(() => void (BookSlot.slot = null))
