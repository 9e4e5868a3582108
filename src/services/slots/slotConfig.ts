/*
 * Reads, adds, changes and deletes the weekly slots of a track through its own address on the
 * server.
 */
import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { slotScheduleShape, type SlotSchedule } from './records'

/**
 * Needs a schedule as the server answers with it: one without a track throws here.
 */
const pathOf = ({ id, track }: SlotSchedule) => apiPath`/slot-config/${track!.id}/${id}`

/** The slots that a track repeats every week. */
class SlotConfigService {
  getAllByTrack(trackId: number) {
    return Http.get(apiPath`/slot-config/${trackId}`, { reads: list(slotScheduleShape) })
  }

  /**
   * A new schedule names its track by `trackId`; one that came from the server has only `track`.
   */
  add(schedule: SlotSchedule) {
    return Http.post<SlotSchedule>(apiPath`/slot-config/${schedule.trackId ?? schedule.track!.id}`, schedule, {
      doubles: true,
    })
  }

  put(schedule: SlotSchedule) {
    return Http.put<SlotSchedule>(pathOf(schedule), schedule)
  }

  delete(schedule: SlotSchedule, seen?: string) {
    return Http.delete(pathOf(schedule), { seen })
  }
}

export const SlotConfig = new SlotConfigService()
