import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import { Http } from '@/core/http'
import { toMoment } from '@/core/moments'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import type { PublicationSlot, SlotStatus } from './records'

dayjs.extend(isoWeek)

interface SlotFilter {
  track?: number | null
  status?: SlotStatus | null
  week?: number | null
  year?: number | null
  user?: number | null
  excludeStatus?: SlotStatus | null
  searchUserId?: number | null
}

const closed: SlotStatus[] = ['waiting_for_review', 'ready_to_post', 'posted', 'expired']

/** The slots of publication tracks. */
class SlotService {
  getAllByTrack(filter: SlotFilter) {
    return Http.get<{ slots: PublicationSlot[] }>('/slots', { params: { ...filter } })
  }

  /** Whether its post may still be put aside. */
  canBeDrafted(status: SlotStatus) {
    return !closed.includes(status)
  }

  getStatus({ status }: Pick<PublicationSlot, 'status'>) {
    return t(`SLOT_STATUS_LABEL_${status.toUpperCase()}`)
  }

  goToSlot({ id, startsAt, track }: PublicationSlot) {
    const start = toMoment(startsAt)
    return go('auth.slots.slot', { slot: id, track: track?.id, week: start.isoWeek(), year: start.isoWeekYear() })
  }
}

export const Slot = new SlotService()
