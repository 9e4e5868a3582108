import dayjs, { type Dayjs } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import timezone from 'dayjs/plugin/timezone'
import utc from 'dayjs/plugin/utc'
import { Config } from './config/config'

dayjs.extend(utc)
dayjs.extend(timezone)
dayjs.extend(localizedFormat)

export type DateInput = string | number | Date | Dayjs | null | undefined

let ownZone = ''
// Asked only when it matters: the browser needs 20 ms for the first formatter of a page.
const getOwnZone = () => (ownZone ||= Intl.DateTimeFormat().resolvedOptions().timeZone)
const hasZone = /(z|[+-]\d\d:?\d\d)$/i

/** A moment on the platform's clock. Dates of the server name no zone: they are meant in that of the platform. */
export function toMoment(date?: DateInput): Dayjs {
  const zone = Config.timezone
  if (!zone || zone === getOwnZone()) return dayjs(date ?? undefined)
  return typeof date === 'string' && !hasZone.test(date) ? dayjs.tz(date, zone) : dayjs(date ?? undefined).tz(zone)
}

const wallClock = 'YYYY-MM-DDTHH:mm:ss.SSS'

/**
 * What the platform's clock and calendar show, as a moment without a zone, so that a day is always a day and an hour an
 * hour. Calendars count in these; `fromClock` leads back.
 */
export const toClock = (date?: DateInput) => dayjs.utc(toMoment(date).format(wallClock))

export const fromClock = (clock: Dayjs) => toMoment(clock.format(wallClock)).toDate()
