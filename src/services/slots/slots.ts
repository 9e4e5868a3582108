import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask, choice } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { toMoment, type DateInput } from '@/core/moments'
import { isGone } from '@/core/refusals'
import { watchPage } from '@/core/router/currentPage'
import { go, goBack, isWithin, reloadState, Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Viewport } from '@/core/viewport'
import { act, type Action } from '@/services/actions'
import { see } from '@/services/decisions'
import { slotStatuses, type PublicationSlot, type SlotStatus } from './records'
import { SlotRequests } from './requests'
import { toSlotState } from './comparedState'
import { getWeek, isSameWeek, type Week } from './weeks'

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

  /** Whether its post can still be turned into a draft. */
  canBeDrafted(status: SlotStatus) {
    return !closed.includes(status)
  }

  getStatus(slot?: Pick<PublicationSlot, 'status'> | null) {
    return slot && slotStatuses.includes(slot.status) ? t(`SLOT_STATUS_LABEL_${slot.status.toUpperCase()}`) : undefined
  }

  /** In small letters, for the middle of a sentence. */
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
    const week = getWeek(startsAt)
    const reset = !isSameWeek(week, Route.params as Week)
    const params = { slot: id, track: track.id, ...week, reset }
    await go('auth.slots.slot', params, { reload, inherit: true })
  }

  /**
   * Shows a slot after a change. If the person has gone to another page meanwhile, only that page is updated; likewise
   * where the server doesn't tell which slot it was.
   */
  async showChange(slot: Placed, isStillThere = () => true) {
    if (!isWithin('auth.slots.**')) return
    await (isStillThere() && slot.id ? this.goToSlot(slot, true) : reloadState())
  }

  /** After a refusal: the slot as it is by now, or the list once it is gone. */
  showRefused(slot: Placed, failure: ErrorBody, isStillThere: () => boolean) {
    if (!isGone(failure) || !isStillThere() || !isWithin('auth.slots.**')) return this.showChange(slot, isStillThere)
    return this.goToList(true)
  }

  /** What somebody decides about, as they see it. */
  see(slot: PublicationSlot, isDone?: (now: PublicationSlot) => boolean) {
    return see(slot, toSlotState, { load: () => this.getSlot(slot), isDone })
  }

  async change(
    slot: Placed,
    name: string,
    send: (seen?: string) => Promise<unknown>,
    decision: Pick<Action, 'question' | 'seen' | 'failed'> = {},
  ) {
    const isStillThere = watchPage()
    const refused = (failure: ErrorBody) => this.showRefused(slot, failure, isStillThere)
    const isDone = await act(slot, name, { ...decision, send, refused })
    if (isDone) await this.showChange(slot, isStillThere)
    return isDone
  }

  /** On a phone, shows either the slot or the list. Hiding the slot leads to the list of its track. */
  toggleDetails(show = true, slot: Pick<PublicationSlot, 'track'> | null = null) {
    Object.assign(this, { showDetails: show, showSlots: !show })
    if (!show) go('auth.slots', { track: slot?.track.id }, { reload: false, inherit: true })
  }

  /** Back to the week that one came from, or to the current one for those who came straight to the slot. */
  goToList(reload = false) {
    const { week, year, reset } = Route.params
    Object.assign(this, { showDetails: false, showSlots: true, displayMySlots: false })
    const move = reload || reset ? go : goBack
    return move('auth.slots', reset ? getWeek() : { week, year }, { inherit: true, reload })
  }

  toggleMySlotsMobile() {
    this.displayMySlots = !this.displayMySlots
  }

  override async cloneSlot(slot: PublicationSlot, target: PublicationSlot) {
    let moved: PublicationSlot | undefined
    const isStillThere = watchPage()
    await act(slot, 'move', {
      send: () => super.cloneSlot(slot, target),
      settle: (answer) => (moved = answer),
      refused: (failure) => this.showRefused(slot, failure, isStillThere),
    })
    if (!moved) return
    await this.showChange(moved, isStillThere)
    const slotNow = moved
    if (slotNow.post) later(() => this.changePostDate(slotNow))
    return moved
  }

  /** Asks when the post is to be published, within the time of its slot. */
  async changePostDate(slot: PublicationSlot) {
    const { startsAt, endsAt, post } = slot
    const date = toMoment(post?.postdated_at)
    const isWithin = post?.postdated_at && !date.isBefore(toMoment(startsAt)) && !date.isAfter(toMoment(endsAt))
    const seconds = await ask(
      Alert.showPromptDate({
        title: t('EDIT_SLOT_POST_POSTDATE'),
        subject: slot.track.name,
        placeholder: t('FOLDER_HEAD_DATE'),
        fullDate: true,
        defaultValue: isWithin ? post.postdated_at : startsAt,
        minDate: startsAt,
        maxDate: endsAt,
        button: choice('EDITOR_EDIT_FORM'),
      }),
    )
    if (seconds) await this.editPostPostdateAt(slot, new Date(seconds * 1000))
  }

  override async editPostPostdateAt(slot: PublicationSlot, date: DateInput) {
    await this.change(slot, 'postdate', () => super.editPostPostdateAt(slot, date))
  }
}

export const Slot = reactive(new SlotService()) as SlotService
