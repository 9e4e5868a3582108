import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { toMoment, type DateInput } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import { findMissing, getWeekLimit } from '@/services/slots/customSlot'
import type { CustomSlot, PublicationSlot, PublicationTrack } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'
import { getReason, placeOf } from './drafts'

type DateName = 'startsAt' | 'endsAt' | 'deadline'

/** A slot made by hand, with or without somebody who has it; or a free one that is given to somebody. */
class PlanSlotService {
  customSlot: CustomSlot = {}
  /** The slot exists already: only its holder is chosen. */
  disableFields = false
  slotAttachUser = false
  startLimit: Date | null = null
  endLimit: Date | null = null
  /** Those that the person may plan. */
  tracks: PublicationTrack[] = []
  private drafts: Drafts<CustomSlot & { hasUser?: boolean }> | null = null
  private foundPeople: UserRef[] = []
  private search: Promise<UserRef[]> | null = null
  private wantedName = ''

  openCustomSlotModal() {
    this.open({}, false)
    Track.getAllActive().then(
      (tracks) => (this.tracks = tracks.filter((track) => Track.isTrackAdmin(track))),
      () => {}, // told by the request
    )
  }

  assignSlot({ id, track, startsAt, endsAt, deadline }: PublicationSlot) {
    this.tracks = [track]
    const toDate = (date: string) => toMoment(date).toDate()
    const dates = { startsAt: toDate(startsAt), endsAt: toDate(endsAt), deadline: toDate(deadline) }
    this.open({ id, track, ...dates }, true)
  }

  private open(form: CustomSlot, exists: boolean) {
    this.drafts = new Drafts('slots.drafts')
    const { hasUser, ...typed } = this.drafts.get(placeOf(form, 'custom')) ?? {}
    Object.assign(this, {
      customSlot: { ...typed, ...form },
      disableFields: exists,
      slotAttachUser: exists || Boolean(hasUser),
    })
    this.limitDates()
    Modal.open('custom_slot')
  }

  keep() {
    const { customSlot: form, slotAttachUser: hasUser } = this
    this.drafts?.set(placeOf(form, 'custom'), { ...form, hasUser })
  }

  closeCustomSlotModal() {
    this.drafts?.remove(placeOf(this.customSlot, 'custom'))
    Modal.close('custom_slot')
  }

  setDate(name: DateName, date: DateInput) {
    this.customSlot[name] = date as Date | null
    this.limitDates()
  }

  /** A slot lies within one week. */
  private limitDates() {
    const { startsAt, endsAt } = this.customSlot
    this.startLimit = endsAt ? getWeekLimit(endsAt, true) : null
    this.endLimit = startsAt ? getWeekLimit(startsAt, false) : null
  }

  async addCustomSlot() {
    const { customSlot: form, slotAttachUser: hasUser, disableFields: exists } = this
    const missing = findMissing(form, { hasUser, exists })
    if (missing) return tell(missing, 3500)
    const { title, description, user, ...slot } = form
    const body = hasUser ? { ...slot, title, description, user } : slot
    const fail = (failure: ErrorBody) => {
      const text = getReason(failure) ?? t('ERROR_UNEXPECTED_CAUGHT')
      if (failure.status !== 401) Alert.showToast({ text, duration: 3500 })
      throw failure
    }
    let saved: PublicationSlot | undefined
    await act(form, 'save', {
      send: () => quietly(Slot.postCustomSlot(body)).catch(fail),
      settle: (answer) => (saved = answer),
      failed: null,
    })
    if (!saved) return
    if (this.customSlot === form) this.closeCustomSlotModal()
    await Slot.showChange(saved)
  }

  /** One search at a time. What is typed meanwhile is looked for after it. */
  async querySearchUser(name: string) {
    this.wantedName = name
    if (this.search) await this.search.catch(() => {})
    if (name !== this.wantedName) return this.foundPeople
    this.search ??= User.findUsersByCriteria(name)
      .then((people) => (this.foundPeople = people))
      .finally(() => (this.search = null))
    return this.search
  }
}

export const PlanSlot = reactive(new PlanSlotService()) as PlanSlotService
User.onPersonChange(() => Object.assign(PlanSlot, { customSlot: {}, tracks: [] }))
