import { Http } from '@/core/http'
import type { SlotSchedule } from './records'

const pathOf = ({ id, track }: SlotSchedule) => `/slot-config/${track!.id}/${id}`

/** The slots that a track repeats every week. */
class SlotConfigService {
  getAllByTrack(trackId: number) {
    return Http.get<SlotSchedule[]>(`/slot-config/${trackId}`)
  }

  add(schedule: SlotSchedule) {
    return Http.post<SlotSchedule>(`/slot-config/${schedule.trackId}`, schedule)
  }

  put(schedule: SlotSchedule) {
    return Http.put<SlotSchedule>(pathOf(schedule), schedule)
  }

  delete(schedule: SlotSchedule) {
    return Http.delete(pathOf(schedule))
  }
}

export const SlotConfig = new SlotConfigService()
