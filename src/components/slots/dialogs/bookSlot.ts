import { Alert, isCancelled } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { isOutdated } from '@/core/sending/outcomes'
import { getFailureText, isFinal } from '@/core/refusals'
import { watchPage } from '@/core/router/currentPage'
import { isWithin, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { getSlotName } from '@/components/slots/date/slotDate'
import type { Held } from '@/core/modal/panel'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { asRead } from '@/services/drafts/asRead'
import { Drafts } from '@/services/drafts/drafts'
import { findLost } from '@/services/findLost'
import type { PublicationSlot, SlotBooking } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'

type Words = Pick<SlotBooking, 'title' | 'description'>
type Booking = Words & { id: number }

const toBooking = ({ id, title = null, description = null }: PublicationSlot): Booking => ({ id, title, description })

/** Words for a slot that somebody else was faster to book: the next one of its track begins with them. */
const openRefused = () => new Drafts<Words>('refused-slots.drafts')
function keepForNext({ track }: PublicationSlot, { title, description }: Booking) {
  if (title || description) openRefused().set(track.id, { title, description })
}

/** An earlier press may have booked it, and only the answer was lost. */
async function isBookedSo({ id, title, description }: Booking) {
  const now = await Slot.getSlot({ id })
  return (
    User.isMe(now.user?.id) && asRead(now.title) === asRead(title) && asRead(now.description) === asRead(description)
  )
}

interface Chosen {
  slot: PublicationSlot
  isBooked: boolean
}

/** Somebody books a slot, or changes what they have said about the post to come. */
class BookSlotService extends EditPanel<Booking, unknown, Chosen> {
  constructor() {
    super({
      name: 'book_slot',
      onlyExisting: true,
      load: async (booking, { isBooked }) => (isBooked ? toBooking(await Slot.getSlot(booking)) : undefined),
      save: (booking, chosen, dialog) => this.store(booking, chosen, dialog),
      labels: () => ({ title: t('CUSTOM_SLOT_TITLE'), description: t('CUSTOM_SLOT_DESCRIPTION') }),
    })
  }

  openBookSlotModal(slot: PublicationSlot, isBooked = false) {
    const isStillThere = watchPage()
    const savedCallback = (_: Booking, isHere: boolean) => void (isHere && this.tellBooked(slot, isStillThere))
    const answer = this.edit(toBooking(slot), { about: { slot, isBooked }, savedCallback })
    const refused = openRefused()
    const words = isBooked ? null : refused.get(slot.track.id)
    if (words) {
      Object.assign(this.model!, { title: words.title, description: words.description })
      this.keepDraft()
      refused.remove(slot.track.id)
    }
    return ask(answer)
  }

  private store(booking: Booking, { slot, isBooked }: Chosen, { cancel }: Held<unknown>) {
    const send = isBooked ? Slot.putSlotDescription(booking) : Slot.postSlot(booking)
    return quietly(send).catch(async (failure: ErrorBody) => {
      if (isOutdated(failure) || isCancelled(failure)) throw failure // it is sent again, or nobody waits for it
      if (!isBooked && (await findLost(failure, () => isBookedSo(booking)))) return
      if (isFinal(failure) && !isBooked) {
        keepForNext(slot, booking)
        cancel()
        if (isWithin('auth.slots.**')) reloadState() // there, it is no longer free
      }
      if (failure.status !== 401) Alert.showToast({ title: t('COMMENT_UP_FAIL'), text: getFailureText(failure) })
      throw failure
    })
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
