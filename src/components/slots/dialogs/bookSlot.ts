import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { isOutdated } from '@/core/outcomes'
import { getFailureText, isFinal } from '@/core/refusals'
import { watchPlace } from '@/core/router/place'
import { isWithin, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { getSlotName } from '@/components/slots/date/slotDate'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { Drafts } from '@/services/drafts/drafts'
import type { PublicationSlot, SlotBooking } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'

type Words = Pick<SlotBooking, 'title' | 'description'>
type Booking = Words & { id: number }

const toBooking = ({ id, title = null, description = null }: PublicationSlot): Booking => ({ id, title, description })

/** Words for a slot that somebody else was faster to book: the next one of its track begins with them. */
const openRefused = () => new Drafts<Words>('refused-slots.drafts')

/** Somebody books a slot, or changes what they have said about the post to come. */
class BookSlotService extends EditPanel<Booking> {
  slot: PublicationSlot | null = null
  private isBooked = false

  constructor() {
    super({
      name: 'book_slot',
      onlyExisting: true,
      load: async (booking) => (this.isBooked ? toBooking(await Slot.getSlot(booking)) : undefined),
      save: (booking) => this.store(booking),
      labels: () => ({ title: t('CUSTOM_SLOT_TITLE'), description: t('CUSTOM_SLOT_DESCRIPTION') }),
    })
  }

  openBookSlotModal(slot: PublicationSlot, isBooked = false) {
    Object.assign(this, { slot, isBooked })
    const isStillThere = watchPlace()
    const answer = this.edit(toBooking(slot), { savedCallback: () => void this.tellBooked(slot, isStillThere) })
    const refused = openRefused()
    const words = isBooked ? null : refused.get(slot.track.id)
    if (words) {
      Object.assign(this.model!, { title: words.title, description: words.description })
      this.keepDraft()
      refused.remove(slot.track.id)
    }
    return ask(answer)
  }

  private store(booking: Booking) {
    const { slot, isBooked } = this
    const send = isBooked ? Slot.putSlotDescription(booking) : Slot.postSlot(booking)
    return quietly(send).catch((failure: ErrorBody) => {
      if (isOutdated(failure)) throw failure // it is sent again
      if (isFinal(failure) && !isBooked) this.keepForNext(slot!, booking)
      if (failure.status !== 401) Alert.showToast({ title: t('COMMENT_UP_FAIL'), text: getFailureText(failure) })
      throw failure
    })
  }

  /** Keeps the words for another slot, and leads back to the list, where this one is no longer free. */
  private keepForNext({ track }: PublicationSlot, { title, description }: Booking) {
    if (title || description) openRefused().set(track.id, { title, description })
    this.cancel()
    if (isWithin('auth.slots.**')) reloadState()
  }

  private async tellBooked(slot: PublicationSlot, isStillThere: () => boolean) {
    await Slot.showChange(slot, isStillThere)
    const isAtOnce = slot.track.isAutoBooking || Track.isTrackAdmin(slot.track)
    const confirmation = isAtOnce ? 'SLOT_AUTO_BOOKING_CONFIRMATION' : 'SLOT_BOOKING_CONFIRMATION'
    const [title, text] = [t(`${confirmation}_TITLE`), t(`${confirmation}_TEXT`)]
    await ask(Alert.showConfirm({ title, subject: getSlotName(slot), text }))
  }
}

export const BookSlot = new BookSlotService()
