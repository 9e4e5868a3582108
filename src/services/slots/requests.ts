import { count, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { toMoment, type DateInput } from '@/core/moments'
import {
  publicationSlotShape,
  slotListShape,
  type CustomSlot,
  type PublicationSlot,
  type SlotBooking,
  type SlotStatus,
} from './records'

interface SlotFilter {
  track?: number | null
  status?: SlotStatus | null
  /** The ISO week. `year` is its ISO year, which may differ in the first and last days of a year. */
  week?: number | null
  year?: number | null
  user?: number | null
  excludeStatus?: SlotStatus | null
  searchUserId?: number | null
}

const deletedShape = shape<{ total_slots: number }>({ total_slots: count })

type Identified = Pick<PublicationSlot, 'id'>

const toServerDate = (date: DateInput) => toMoment(date).format('YYYY-MM-DD HH:mm:ss')
const toWholeHour = (date: DateInput) => toServerDate(toMoment(date).minute(0).second(0))

const toBooking = ({ title = null, description = null }: Partial<SlotBooking>) => ({ title, description })

/** Requests about slots. */
export class SlotRequests {
  getAllByTrack(filter: SlotFilter = {}) {
    return Http.get('/slots', { params: { ...filter }, reads: slotListShape })
  }

  /** The bookings that the person may approve or refuse. */
  getSlotsForAdmin(searchUserId: number | null = null) {
    return Http.get('/slots/for-admin', { params: { searchUserId }, reads: slotListShape })
  }

  getSlot({ id }: Identified) {
    return Http.get(apiPath`/slots/slot/${id}`, { reads: publicationSlotShape })
  }

  postSlot(slot: Identified & Partial<SlotBooking>) {
    return Http.post(apiPath`/slots/slot/${slot.id}/booking`, toBooking(slot), { doubles: false })
  }

  putSlotDescription(slot: Identified & Partial<SlotBooking>) {
    return Http.put(apiPath`/slots/slot/${slot.id}/description`, toBooking(slot))
  }

  /** The dates are rounded to the hour. */
  postCustomSlot(form: CustomSlot) {
    const names = (['startsAt', 'endsAt', 'deadline'] as const).filter((name) => form[name])
    const dates = Object.fromEntries(names.map((name) => [name, toWholeHour(form[name])]))
    return Http.post<PublicationSlot>('/slots/slot/custom', { ...form, ...dates }, { doubles: !form.id })
  }

  /** For a refusal, `content` is the reason. */
  putSlotStatus({ id }: Identified, status: SlotStatus, content?: string, seen?: string) {
    return Http.put(apiPath`/slots/slot/${id}/status`, { status, content }, { seen })
  }

  putSlotDeadline({ id }: Identified, date: DateInput) {
    return Http.put(apiPath`/slots/slot/${id}/deadline`, { deadline: date ? toWholeHour(date) : null })
  }

  putSlotToken(token: string) {
    return Http.put<PublicationSlot>('/slots/slot/token', { token })
  }

  deleteSlot({ id }: Identified, seen?: string) {
    return Http.delete(apiPath`/slots/slot/${id}`, { seen })
  }

  freeSlot({ id }: Identified, seen?: string) {
    return Http.put(apiPath`/slots/slot/${id}/free`, {}, { seen })
  }

  /** Deletes the free slots of a period, given in Unix seconds. A dry run only counts them. */
  deleteSlotsByTrackAndDate(trackId: number, start: number, end: number, dryRun = false, seen?: string) {
    const params = { start, end, dryRun }
    return Http.delete(apiPath`/slots/delete/${trackId}`, { params, reads: deletedShape, seen })
  }

  /** Moves a booking to another slot. */
  cloneSlot({ id }: Identified, target: Identified): Promise<PublicationSlot | undefined> {
    return Http.post<PublicationSlot>(apiPath`/slots/slot/${id}/clone/${target.id}`, undefined, { doubles: false })
  }

  editPostPostdateAt({ id }: PublicationSlot, date: DateInput): Promise<unknown> {
    return Http.put(
      apiPath`/slots/slot/${id}/post/postdate`,
      { postdated_at: toServerDate(date) },
      { changes: ['posts'] },
    )
  }
}
