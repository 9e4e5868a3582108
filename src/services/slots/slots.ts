import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask, isConfirmed, tell, warning } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { toMoment, type DateInput } from '@/core/moments'
import { go, isWithin, reloadState, Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import { Posts } from '@/services/posts/posts'
import { findMissing, getWeekLimit } from './customSlot'
import { slotStatuses, type CustomSlot, type PublicationSlot, type PublicationTrack, type SlotStatus } from './records'
import { SlotRequests } from './requests'
import { Track } from './tracks'
import { getWeek, isSameWeek, type Week } from './weeks'

const closed: SlotStatus[] = ['waiting_for_review', 'ready_to_post', 'posted', 'expired']
const writing: SlotStatus[] = ['waiting_for_post', 'post_is_draft']
const hoursBefore = 48

/** What the server says when a token can't be used. */
const tokenErrors: Record<string, string> = {
  'No slot': 'NO_SLOT_TOKEN_ERROR',
  'Slot can not be taken': 'SLOT_TOKEN_STATUS_ERROR',
  'Slot is expired': 'SLOT_TOKEN_EXPIRED_ERROR',
  'Already your slot': 'ALREADY_YOUR_SLOT_TOKEN_ERROR',
  'User is not track contrib': 'NOT_TRACK_CONTRIB_TOKEN_ERROR',
}

type Placed = Pick<PublicationSlot, 'id' | 'startsAt' | 'track'>
type DateName = 'start' | 'end' | 'deadline'

/** Made when a dialog opens: what somebody types there outlives a closed dialog and a reload. */
const openDrafts = () => new Drafts<CustomSlot & { hasUser?: boolean }>('slots.drafts')
let drafts: ReturnType<typeof openDrafts>
const placeOf = (slot: { id?: number } | null, kind: string) => `${kind}/${slot?.id ?? ''}`

/** Tells later on whether the person is still where they are now. */
export function watchPlace() {
  const { name, params } = Route
  return () => Route.name === name && Route.params.slot === params.slot
}

/** The slots of publication tracks, and the dialogs in which people book and plan them. */
class SlotService extends SlotRequests {
  // Which panes a phone shows
  showDetails = false
  showSlots = true
  displayMySlots = false

  // The dialog "book_slot"
  slot: PublicationSlot | null = null
  /** It changes what the holder has written about the post to come. */
  edit = false
  slotTitle: string | null = null
  slotDescription: string | null = null
  bookSlotModalTitle = ''
  bookSlotModalConfirm = ''
  trackInstructions: string | false = false

  // The dialog "custom_slot"
  customSlot: CustomSlot = {}
  customSlotModalTitle = ''
  customSlotModalConfirm = ''
  /** The slot exists already: only its holder is chosen. */
  disableFields = false
  slotAttachUser = false
  startLimit: Date | null = null
  endLimit: Date | null = null
  selectedUsers: UserRef[] = []
  /** Those that the person may plan. */
  tracks: PublicationTrack[] = []

  /** The last token that was refused, to be mended. */
  private typedToken = ''
  private userSearch: Promise<UserRef[]> | null = null
  private wantedUser = ''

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

  // Where one is

  async goToSlot({ id, startsAt, track }: Placed, reload = false) {
    if (Viewport.is('xs')) this.toggleDetails()
    const week = getWeek(startsAt)
    const reset = !isSameWeek(week, Route.params as Week)
    const place = { slot: id, track: track.id, ...week, reset }
    await go('auth.slots.slot', place, { reload, inherit: true })
  }

  /** What was done to a slot shows there, unless the person has gone on to another one or elsewhere meanwhile. */
  private async showChange(slot: Placed, isStillThere = () => true) {
    if (!isWithin('auth.slots.**')) return
    await (isStillThere() ? this.goToSlot(slot, true) : reloadState())
  }

  async change(slot: Placed, name: string, send: () => Promise<unknown>, failed?: null) {
    const isStillThere = watchPlace()
    const isDone = await act(slot, name, { send, failed })
    if (isDone) await this.showChange(slot, isStillThere)
    return isDone
  }

  /** On a phone, either the list or the slot; hiding the slot leads back to the list of its track. */
  toggleDetails(show = true, slot: Pick<PublicationSlot, 'track'> | null = null) {
    Object.assign(this, { showDetails: show, showSlots: !show })
    if (!show) go('auth.slots', { track: slot?.track.id }, { reload: false, inherit: true })
  }

  toggleMySlotsMobile() {
    this.displayMySlots = !this.displayMySlots
  }

  // Booking

  getTrackInstructionText({ description }: Pick<PublicationTrack, 'description'>) {
    return description || false
  }

  openBookSlotModal(slot: PublicationSlot, edit = false) {
    drafts = openDrafts()
    const refused = edit ? null : drafts.get(placeOf(slot.track, 'refused'))
    const { title = null, description = null } = refused ?? drafts.get(placeOf(slot, 'booking')) ?? slot
    Object.assign(this, { slot, edit, slotTitle: title, slotDescription: description })
    this.bookSlotModalTitle = t('SLOT_BOOK')
    this.bookSlotModalConfirm = t('CUSTOM_SLOT_CONFIRM')
    this.trackInstructions = this.getTrackInstructionText(slot.track)
    Modal.open('book_slot')
    if (!refused) return
    drafts.remove(placeOf(slot.track, 'refused'))
    this.keepBooking()
  }

  keepBooking() {
    const { slot, slotTitle: title, slotDescription: description } = this
    if (slot) drafts.set(placeOf(slot, 'booking'), { title, description })
  }

  closeBookSlotModal() {
    drafts.remove(placeOf(this.slot, 'booking'))
    Object.assign(this, { disableFields: false, slotAttachUser: false })
    Object.assign(this, { slot: null, slotTitle: null, slotDescription: null })
    Modal.close('book_slot')
  }

  /** A refused booking stays open, with what was typed. */
  async bookSlot() {
    const { slot, edit, slotTitle: title, slotDescription: description } = this
    if (!slot) return
    const booking = { id: slot.id, title, description }
    const send = () => quietly(edit ? this.putSlotDescription(booking) : this.postSlot(booking))
    const fail = (failure: ErrorBody) => {
      if (failure.status === 409 && !edit) this.keepForNext(slot)
      return tellRefusal(failure)
    }
    if (!(await act(slot, 'book', { send: () => send().catch(fail), failed: null }))) return
    if (this.slot === slot) this.closeBookSlotModal()
    else drafts.remove(placeOf(slot, 'booking'))
    await this.showChange(slot)
    const isAtOnce = slot.track.isAutoBooking || Track.isTrackAdmin(slot.track)
    const confirmation = isAtOnce ? 'SLOT_AUTO_BOOKING_CONFIRMATION' : 'SLOT_BOOKING_CONFIRMATION'
    await ask(Alert.showConfirm({ title: t(`${confirmation}_TITLE`), text: t(`${confirmation}_TEXT`) }))
  }

  /** Somebody else was faster: the words wait for the next slot of the track, and the list shows what is left. */
  private keepForNext({ track }: PublicationSlot) {
    const { slotTitle: title, slotDescription: description } = this
    if (title || description) drafts.set(placeOf(track, 'refused'), { title, description })
    if (isWithin('auth.slots.**')) reloadState()
  }

  async acceptSlotBooking(slot: PublicationSlot) {
    const isSure = await isConfirmed({
      title: t('ACCEPT_SLOT_BOOKING'),
      text: t('ACCEPT_SLOT_BOOKING_CONFIRM'),
      button: warning('TAG_VALIDATE'),
    })
    if (isSure) await this.change(slot, 'decide', () => this.putSlotStatus(slot, 'waiting_for_post'))
  }

  /** Asks again, with the reasons as typed, until they have arrived. Who gives up finds them again the next time. */
  async declineSlotBooking(slot: PublicationSlot) {
    const begun = openDrafts()
    const place = placeOf(slot, 'refusal')
    const reasons = reactive({ label: t('REFUSAL_REASON'), value: begun.get(place)?.description ?? '' })
    watch(reasons, ({ value: description }) => (description ? begun.set(place, { description }) : begun.remove(place)))
    const question = {
      title: t('DECLINE_SLOT_BOOKING'),
      textAreas: [reasons],
      button: { label: t('DECLINE'), classes: ['bold'] },
      cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
    }
    const send = () => this.putSlotStatus(slot, 'free', reasons.value)
    let text: string | undefined
    while (await ask(Alert.showTextArea({ ...question, text }))) {
      if (await this.change(slot, 'decide', send, null)) return begun.remove(place)
      if (!User.user) return
      text = t('ERROR_UNEXPECTED_CAUGHT')
    }
  }

  // Planning by hand

  openCustomSlotModal() {
    this.customSlotModalTitle = t('NEW_CUSTOM_SLOT')
    this.customSlotModalConfirm = t('CUSTOM_SLOT_CONFIRM')
    this.openCustomSlot({}, false)
    Track.getAllActive().then(
      (tracks) => (this.tracks = tracks.filter((track) => Track.isTrackAdmin(track))),
      () => {}, // told by the request
    )
  }

  /** Gives a free slot to somebody. */
  assignSlot({ id, track, startsAt, endsAt, deadline }: PublicationSlot) {
    this.customSlotModalTitle = t('ASSIGN_SLOT_TITLE')
    this.customSlotModalConfirm = t('ASSIGN_SLOT_CONFIRM')
    this.tracks = [track]
    const dates = { startsAt: toMoment(startsAt), endsAt: toMoment(endsAt), deadline: toMoment(deadline) }
    const form = Object.fromEntries(Object.entries(dates).map(([name, date]) => [name, date.toDate()]))
    this.openCustomSlot({ id, track, ...form }, true)
  }

  private openCustomSlot(form: CustomSlot, exists: boolean) {
    drafts = openDrafts()
    const { hasUser, ...begun } = drafts.get(placeOf(form, 'custom')) ?? {}
    Object.assign(this, { customSlot: { ...begun, ...form }, startLimit: null, endLimit: null })
    Object.assign(this, { disableFields: exists, slotAttachUser: exists || Boolean(hasUser) })
    this.setDateLimit(this.customSlot.startsAt, true)
    this.setDateLimit(this.customSlot.endsAt, false)
    Modal.open('custom_slot')
  }

  keepCustomSlot() {
    const { customSlot, slotAttachUser: hasUser } = this
    drafts.set(placeOf(customSlot, 'custom'), { ...customSlot, hasUser })
  }

  closeCustomSlotModal() {
    drafts.remove(placeOf(this.customSlot, 'custom'))
    Object.assign(this, { disableFields: false, slotAttachUser: false })
    Modal.close('custom_slot')
  }

  /** A slot lies within one week. */
  setDateLimit(date: DateInput, isStart: boolean) {
    if (!date) return
    if (isStart) this.endLimit = getWeekLimit(date, false)
    else this.startLimit = getWeekLimit(date, true)
  }

  clearDateData(which: DateName) {
    if (which === 'start') Object.assign(this, { endLimit: null }).customSlot.startsAt = null
    if (which === 'end') Object.assign(this, { startLimit: null }).customSlot.endsAt = null
    if (which === 'deadline') this.customSlot.deadline = null
  }

  async addCustomSlot() {
    const { customSlot: form, slotAttachUser: hasUser, disableFields: exists } = this
    const missing = findMissing(form, { hasUser, exists })
    if (missing) return tell(missing, 3500)
    const { title, description, user, ...slot } = form
    const body = hasUser ? { ...slot, title, description, user } : slot
    let saved: PublicationSlot | undefined
    await act(form, 'save', {
      send: () => quietly(this.postCustomSlot(body)).catch(tellReason),
      settle: (answer) => (saved = answer),
      failed: null,
    })
    if (!saved) return
    if (this.customSlot === form) this.closeCustomSlotModal()
    await this.showChange(saved)
  }

  /** One search at a time. What is typed meanwhile is looked for after it. */
  async querySearchUser(text: string) {
    this.wantedUser = text
    if (this.userSearch) await this.userSearch.catch(() => {})
    if (text !== this.wantedUser) return this.selectedUsers
    this.userSearch ??= User.findUsersByCriteria(text)
      .then((people) => (this.selectedUsers = people))
      .finally(() => (this.userSearch = null))
    return this.userSearch
  }

  // Moving

  override async cloneSlot(slot: PublicationSlot, target: PublicationSlot) {
    let moved: PublicationSlot | undefined
    const isStillThere = watchPlace()
    await act(slot, 'move', { send: () => super.cloneSlot(slot, target), settle: (answer) => (moved = answer) })
    if (!moved) return
    await this.showChange(moved, isStillThere)
    const place = moved
    if (place.post) later(() => this.changePostDate(place))
    return moved
  }

  /** Lets somebody choose when the post of a slot comes out, within the slot. */
  async changePostDate(slot: PublicationSlot) {
    const { startsAt, endsAt, post } = slot
    const date = toMoment(post?.postdated_at)
    const isWithin = post?.postdated_at && !date.isBefore(toMoment(startsAt)) && !date.isAfter(toMoment(endsAt))
    const seconds = await ask(
      Alert.showPromptDate({
        title: t('EDIT_SLOT_POST_POSTDATE'),
        placeholder: 'Date',
        fullDate: true,
        defaultValue: isWithin ? post.postdated_at : startsAt,
        minDate: startsAt,
        maxDate: endsAt,
        button: warning('EDITOR_EDIT_FORM'),
      }),
    )
    if (seconds) await this.editPostPostdateAt(slot, new Date(seconds * 1000))
  }

  override async editPostPostdateAt(slot: PublicationSlot, date: DateInput) {
    await this.change(slot, 'postdate', async () => {
      await super.editPostPostdateAt(slot, date)
      Posts.resetCache()
    })
  }

  // Tokens

  async useSlotToken() {
    const token = await ask(
      Alert.showPrompt({
        title: t('TAKE_TOKEN'),
        text: t('INSERT_TOKEN'),
        placeholder: t('SLOT_TOKEN'),
        defaultValue: this.typedToken,
        clickOutsideToDismiss: false,
        button: warning('TAG_VALIDATE'),
      }),
    )
    if (!token) return
    this.typedToken = token
    try {
      const slot = await quietly(this.putSlotToken(token))
      this.typedToken = ''
      await this.showChange(slot)
    } catch (failure) {
      if (failure instanceof Error) throw failure
      const { status, data } = failure as ErrorBody
      const text = status === 403 ? t(tokenErrors[`${data}`] ?? 'SLOT_TOKEN_ERROR') : t('UI_TOKEN_FAILED')
      if (status !== 401) Alert.showToast({ text, duration: 2500 })
    }
  }

  async copyToken(token: string) {
    try {
      await navigator.clipboard.writeText(token)
      tell('SLOT_TOKEN_COPIED', 3500)
    } catch {
      tell('ERROR_UNEXPECTED_CAUGHT')
    }
  }
}

/** What the server has against it, such as that somebody else was faster. */
const getReason = ({ data }: ErrorBody) => (typeof data === 'object' && data?.message ? t(data.message) : null)

function tellRefusal(failure: ErrorBody): never {
  if (failure.status !== 401) Alert.showToast({ title: t('COMMENT_UP_FAIL'), text: getReason(failure) })
  throw failure
}
function tellReason(failure: ErrorBody): never {
  const text = getReason(failure) ?? t('ERROR_UNEXPECTED_CAUGHT')
  if (failure.status !== 401) Alert.showToast({ text, duration: 3500 })
  throw failure
}

export const Slot = reactive(new SlotService()) as SlotService
User.onPersonChange(() => Object.assign(Slot, { slot: null, customSlot: {}, tracks: [], typedToken: '' }))
