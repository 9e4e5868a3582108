import { reactive } from 'vue'
import { ask, tell, tellFailure } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { toMoment } from '@/core/moments'
import { isOutdated } from '@/core/sending/outcomes'
import { isFinal } from '@/core/refusals'
import { isWithin, reloadState } from '@/core/router/router'
import type { UserRef } from '@/core/user/records'
import { People } from '@/services/people/people'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { describeMissing, findMissing, getWeekLimit } from '@/services/slots/customSlot'
import type { CustomSlot, PublicationSlot, PublicationTrack } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'

/** With an id, the slot exists already and only its holder is chosen. */
interface PlannedSlot extends CustomSlot {
  hasUser: boolean
}

interface Offered {
  /** Those that the person may plan. */
  tracks: PublicationTrack[]
}

/** A slot made by hand, with or without somebody who has it; or a free one that is given to somebody. */
class PlanSlotService extends EditPanel<PlannedSlot, PublicationSlot, Offered> {
  private foundPeople: UserRef[] = []
  private search: Promise<UserRef[]> | null = null
  private wantedName = ''

  constructor() {
    super({
      name: 'custom_slot',
      onlyExisting: true,
      load: async () => undefined, // a slot that somebody else has taken is refused
      save: (slot) => this.store(slot),
    })
  }

  openCustomSlotModal() {
    const about = reactive<Offered>({ tracks: [] })
    Track.getAllActive().then(
      (tracks) => (about.tracks = tracks.filter((track) => Track.isTrackAdmin(track))),
      () => {}, // the request layer has said why
    )
    return this.plan({ hasUser: false }, about)
  }

  assignSlot({ id, track, startsAt, endsAt, deadline }: PublicationSlot) {
    const toDate = (date: string) => toMoment(date).toDate()
    const dates = { startsAt: toDate(startsAt), endsAt: toDate(endsAt), deadline: toDate(deadline) }
    return this.plan({ id, track, ...dates, hasUser: true }, { tracks: [track] })
  }

  private async plan(slot: PlannedSlot, about: Offered) {
    const saved = await ask(this.edit(slot, { about }))
    if (saved) await Slot.showChange(saved)
  }

  /** A slot lies within one week. */
  get startLimit() {
    return this.model?.endsAt ? getWeekLimit(this.model.endsAt, true) : null
  }
  get endLimit() {
    return this.model?.startsAt ? getWeekLimit(this.model.startsAt, false) : null
  }

  findMissing(slot: PlannedSlot) {
    return findMissing(slot, { ...slot, exists: Boolean(slot.id) })
  }
  tellMissing() {
    const { model } = this
    const missing = model && describeMissing(model, { ...model, exists: Boolean(model.id) })
    if (missing) tell(missing, 3500)
  }

  private store({ hasUser, title, description, user, ...slot }: PlannedSlot) {
    const body = hasUser ? { ...slot, title, description, user } : slot
    return quietly(Slot.postCustomSlot(body)).catch((failure: ErrorBody) => {
      if (isOutdated(failure)) throw failure // it is sent again
      tellFailure(failure, 'ERROR_UNEXPECTED_CAUGHT', 3500)
      if (isFinal(failure) && isWithin('auth.slots.**')) reloadState() // the slot is no longer free
      throw failure
    })
  }

  /** One search at a time. What is typed meanwhile is looked for after it. */
  async querySearchUser(name: string) {
    this.wantedName = name
    if (this.search) await this.search.catch(() => {})
    if (name !== this.wantedName) return this.foundPeople
    this.search ??= People.findUsersByCriteria(name)
      .then((people) => (this.foundPeople = people))
      .finally(() => (this.search = null))
    return this.search
  }
}

export const PlanSlot = new PlanSlotService()
