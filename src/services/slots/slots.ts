import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import { reactive } from 'vue'
import { toMoment } from '@/core/moments'
import { go, Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Viewport } from '@/core/viewport'
import { slotStatuses, type PublicationSlot, type SlotStatus } from './records'
import { SlotRequests } from './requests'

dayjs.extend(isoWeek)

const closed: SlotStatus[] = ['waiting_for_review', 'ready_to_post', 'posted', 'expired']
const writing: SlotStatus[] = ['waiting_for_post', 'post_is_draft']
const hoursBefore = 48

type Placed = Pick<PublicationSlot, 'id' | 'startsAt' | 'track'>

/** The slots of publication tracks. */
class SlotService extends SlotRequests {
  // Which panes a phone shows
  showDetails = false
  showSlots = true
  displayMySlots = false

  /** Whether its post may still be put aside. */
  canBeDrafted(status: SlotStatus) {
    return !closed.includes(status)
  }

  getStatus(slot?: Pick<PublicationSlot, 'status'> | null) {
    return slot && slotStatuses.includes(slot.status) ? t(`SLOT_STATUS_LABEL_${slot.status.toUpperCase()}`) : undefined
  }

  /** Within a sentence. */
  getStatusLabel(status: SlotStatus) {
    const label = status === 'posted' ? t('BLOG_ARTICLE_PUBLISHED') : this.getStatus({ status })
    return label?.toLowerCase()
  }

  isSlotFree({ status }: Pick<PublicationSlot, 'status'>) {
    return status === 'free'
  }

  isCloseToDeadline({ status, deadline, track }: Pick<PublicationSlot, 'status' | 'deadline' | 'track'>) {
    return (
      writing.includes(status) && toMoment(deadline).diff(toMoment(), 'hour') <= (track.slotDeadline || hoursBefore)
    )
  }

  async goToSlot({ id, startsAt, track }: Placed, reload = false) {
    if (Viewport.is('xs')) this.toggleDetails()
    const start = toMoment(startsAt)
    const week = start.isoWeek()
    const place = {
      slot: id,
      track: track.id,
      week,
      year: start.isoWeekYear(),
      reset: Number(Route.params.week) !== week,
    }
    await go('auth.slots.slot', place, { reload, inherit: true })
  }

  /** On a phone, either the list or the slot; hiding the slot leads back to the list of its track. */
  toggleDetails(show = true, slot: Pick<PublicationSlot, 'track'> | null = null) {
    Object.assign(this, { showDetails: show, showSlots: !show })
    if (!show) go('auth.slots', { track: slot?.track.id }, { reload: false, inherit: true })
  }

  toggleMySlotsMobile() {
    this.displayMySlots = !this.displayMySlots
  }
}

export const Slot = reactive(new SlotService()) as SlotService
