import dayjs, { type Dayjs } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import timezone from 'dayjs/plugin/timezone'
import utc from 'dayjs/plugin/utc'
import { shallowRef } from 'vue'
import { Config } from './config/config'
import { LastingStore } from './storage'

dayjs.extend(utc)
dayjs.extend(timezone)
dayjs.extend(localizedFormat)

/** Chinese begins with the year and ends with the weekday: 2026年12月25日 星期五. */
const orderInChinese = (pattern: string) =>
  pattern
    .replace(/^(d{3,4}) (?:(LL)|DD?)$/, (_match, weekday: string, date?: string) => `${date ?? 'D日'} ${weekday}`)
    .replace(
      /(?:(d{3,4}) )?(DD? )?M{3,4}( YYYY)?/,
      (_match, weekday?: string, day?: string, year?: string) =>
        `${year ? 'YYYY年' : ''}M月${day ? 'D日' : ''}${weekday ? ` ${weekday}` : ''}`,
    )
const markWeekday = (pattern: string) => pattern.replace(/dddd (?=DD? M{3,4}|LL)/, 'dddd, ')
/** German counts its days: Freitag, 25. Dez. A single "D" is a cell of a calendar. */
const markInGerman = (pattern: string) => markWeekday(pattern).replace(/(?<=^|[ ,])(DD?(?= M{3,4})|DD$)/, 'D.')
/** Spanish and Portuguese join the parts: viernes, 25 de diciembre de 2026. */
const joinParts = (pattern: string) =>
  markWeekday(pattern)
    .replace(/DD? (?=M{3,4})/, 'D [de] ')
    .replace(/(M{3,4}) (?=YYYY)/, '$1 [de] ')
const rewordings: Record<string, typeof orderInChinese> = {
  'zh-cn': orderInChinese,
  de: markInGerman,
  es: joinParts,
  pt: joinParts,
}
dayjs.extend((_options, { prototype }) => {
  const { format } = prototype
  prototype.format = function (pattern) {
    return format.call(this, pattern && (rewordings[this.locale()]?.(pattern) ?? pattern))
  }
})

export type DateInput = string | number | Date | Dayjs | null | undefined

let ownZone = ''
let ownOffset = NaN

/**
 * The browser needs 20 ms to name its time zone, so the name is stored, and asked again only after the offset changed: also
 * on a page that has been on a flight.
 */
function getOwnZone() {
  const offset = new Date().getTimezoneOffset()
  if (offset === ownOffset) return ownZone
  ownOffset = offset
  const year = new Date().getFullYear()
  const offsets = Array.from({ length: 12 }, (_, month) => new Date(year, month).getTimezoneOffset()).join()
  const known = LastingStore.get<{ zone: string; offsets: string }>('ownZone')
  if (known?.offsets === offsets) return (ownZone = known.zone)
  ownZone = Intl.DateTimeFormat().resolvedOptions().timeZone
  LastingStore.set('ownZone', { zone: ownZone, offsets })
  return ownZone
}
const hasZone = /(z|[+-]\d\d:?\d\d)$/i

const today = shallowRef('')

/** Notices midnight, also on a device that slept through it. */
export function followDays() {
  const look = () => (today.value = `${toMoment(Date.now()).format('YYYY-MM-DD')} ${new Date().getTimezoneOffset()}`)
  look()
  setInterval(look, 60_000)
  document.addEventListener('visibilitychange', look)
}

/**
 * A moment in the platform's time zone. Dates of the server that name no zone are meant in that one. Without a date it is
 * now, and what is drawn or computed from it changes with the day.
 */
export function toMoment(date?: DateInput): Dayjs {
  if (!date) void today.value
  const zone = Config.timezone
  if (!zone || zone === getOwnZone()) return dayjs(date ?? undefined)
  return typeof date === 'string' && !hasZone.test(date) ? dayjs.tz(date, zone) : dayjs(date ?? undefined).tz(zone)
}

const wallClock = 'YYYY-MM-DDTHH:mm:ss.SSS'

/**
 * The platform's local date and time as a moment without a zone, so that every day has 24 hours. Calendars compute with
 * these; `fromClock` converts them back.
 */
export const toClock = (date?: DateInput) => dayjs.utc(toMoment(date).format(wallClock))

export const fromClock = (clock: Dayjs) => toMoment(clock.format(wallClock)).toDate()
