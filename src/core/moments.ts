import dayjs, { type Dayjs } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import timezone from 'dayjs/plugin/timezone'
import utc from 'dayjs/plugin/utc'
import { Config } from './config/config'
import { LastingStore } from './storage'

dayjs.extend(utc)
dayjs.extend(timezone)
dayjs.extend(localizedFormat)

/** Chinese begins with the year and ends with the weekday: 2026年12月25日 星期五. */
const orderInChinese = (pattern: string) =>
  pattern.replace(
    /(?:(d{3,4}) )?(DD? )?M{3,4}( YYYY)?/,
    (_match, weekday?: string, day?: string, year?: string) =>
      `${year ? 'YYYY年' : ''}M月${day ? 'D日' : ''}${weekday ? ` ${weekday}` : ''}`,
  )
/** German counts its days: Freitag, 25. Dez. */
const markInGerman = (pattern: string) =>
  pattern.replace(/(d{3,4}) (?=DD? M{3,4}|LL)/, '$1, ').replace(/DD? (?=M{3,4})/, 'D. ')
const rewordings: Record<string, typeof orderInChinese> = { 'zh-cn': orderInChinese, de: markInGerman }
dayjs.extend((_options, { prototype }) => {
  const { format } = prototype
  prototype.format = function (pattern) {
    return format.call(this, pattern && (rewordings[this.locale()]?.(pattern) ?? pattern))
  }
})

export type DateInput = string | number | Date | Dayjs | null | undefined

let ownZone = ''

/** On each page the browser needs 20 ms to name its zone. The name holds from one visit to the next, unless it has moved. */
function getOwnZone() {
  if (ownZone) return ownZone
  const year = new Date().getFullYear()
  const offsets = Array.from({ length: 12 }, (_, month) => new Date(year, month).getTimezoneOffset()).join()
  const known = LastingStore.get<{ zone: string; offsets: string }>('ownZone')
  if (known?.offsets === offsets) return (ownZone = known.zone)
  ownZone = Intl.DateTimeFormat().resolvedOptions().timeZone
  LastingStore.set('ownZone', { zone: ownZone, offsets })
  return ownZone
}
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
