/*
 * Works out who uses the platform, and how often, from stored daily sums and from single
 * connections. `read` merges both into histories with one entry for each day from the first known
 * one to today, and the other methods address days by their position there. Positions mean
 * something only after `read`, which `span` calls first; it builds the histories again when the
 * date or one of the two collections has changed. Callers choose people with `members` and dates
 * with `periodOf`, and pass both to the statistics. Crowds of people are cached for days and
 * ranges, as the same ones are asked for repeatedly.
 */
import { day, toDayText } from '../dates'
import type { Server } from '../server'
import type { Connection } from '../session'
import { Crowd } from './crowd'
import type { Person } from './people'
import type { Employee } from './staff'

/** All visits of a past day. */
export interface VisitDay {
  /** "YYYY-MM-DD" */
  id: string
  /**
   * Needs one entry per person: `countVisits` adds a day for each entry, so somebody listed twice
   * would have come on two days.
   */
  visits: [personId: number, onDesktop: number, onPhone: number, minutes: number][]
}

/** A person in the company, or a partner. Without an account, they can't use the platform. */
export interface Member {
  levelIds: number[]
  unitIds: number[]
  person?: Person
}

/** How often somebody has connected, and on how many days. */
interface Visits {
  days: number
  desktop: number
  phone: number
  minutes: number
  /** On how many of the days somebody has measured the minutes. */
  timedDays: number
}
const none: Visits = { days: 0, desktop: 0, phone: 0, minutes: 0, timedDays: 0 }

/** Both days are included. The last 24 hours begin at an hour of yesterday. */
export interface Period {
  /**
   * Can carry a time after the date, which `isWithin` respects; `to` counts as a whole day.
   */
  from: string
  to: string
}

export interface PeriodQuery {
  period?: string
  startDate?: string
  endDate?: string
}

/** In days, today included. */
const lengths: Record<string, number> = {
  last_week: 7,
  last_month: 30,
  last_three_monthes: 90,
  last_three_months: 90,
}
/**
 * Month and day, so they apply to every year.
 */
const holidays = ['01-01', '05-01', '05-08', '07-14', '08-15', '11-01', '11-11', '12-25']

/** A custom period may have no start. */
export function readMetricsPeriod({ period = 'last_month', startDate, endDate }: PeriodQuery, now: string): Period {
  // With a `now` of "2024-05-10T14:30", the last day runs from "2024-05-09T14:30" to "2024-05-10",
  // and the last week from "2024-05-04", as today is one of its seven days. Unknown names give 30
  // days.
  const today = now.slice(0, 10)
  if (period === 'custom') return { from: startDate || '1970-01-01', to: endDate || today }
  if (period === 'last_day') return { from: `${dateOf(numberOf(today) - 1)}${now.slice(10)}`, to: today }
  return periodBefore(today, lengths[period] ?? 30)
}

/**
 * Whole days since 1970, counted in UTC so that no change to summer time shifts a date. A time
 * after the date is cut off.
 */
const numberOf = (date: string) => Math.round(Date.parse(`${date.slice(0, 10)}T00:00Z`) / day)
const dateOf = (number: number) => toDayText(number * day)

export function isBusinessDay(date: string, withSaturday = false) {
  // Sunday is 0 and Saturday 6, so the upper limit alone decides whether Saturdays count.
  const weekday = new Date(numberOf(date) * day).getUTCDay()
  return weekday > 0 && weekday < (withSaturday ? 7 : 6) && !holidays.includes(date.slice(5, 10))
}

/**
 * Rounds to two decimals: 1 of 3 gives 3333 / 100 = 33.33. An empty whole gives 0 instead of NaN.
 */
const percent = (part: number, whole: number) => (whole ? Math.round((10_000 * part) / whole) / 100 : 0)
const mean = (values: number[]) => (values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0)
const round = (value: number) => Math.round(100 * value) / 100

/** Statistics on who uses the platform, and how often. */
export class Usage {
  /**
   * The day number of position 0 in `visits` and `business`. It can move when the histories are
   * read again, so positions must not be kept across reads.
   */
  private first = 0
  /** Of each day since the first. */
  private visits: VisitDay['visits'][] = []
  /** For each day, whether people work, without and with Saturdays. */
  private business: [boolean, boolean][] = []
  /**
   * The date and collection versions that the histories were built from.
   */
  private readFor = ''
  /**
   * Keyed by the list of visits itself, so an entry can go once its list is no longer used.
   */
  private readonly crowds = new WeakMap<VisitDay['visits'], Crowd>()
  /**
   * Keyed by first and last position.
   */
  private readonly cameIn = new Map<string, Crowd>()
  private counted = { key: '', totals: new Map<number, Visits>() }

  constructor(private readonly server: Server) {}

  get days() {
    return this.server.store.collection<VisitDay>('visit_days')
  }
  private get connections() {
    return this.server.store.collection<Connection>('connections')
  }
  get today() {
    return this.server.now().slice(0, 10)
  }

  periodOf(query: PeriodQuery) {
    return readMetricsPeriod(query, this.server.now())
  }

  /** The dates of a period, limited to the last few years. */
  datesOf({ from, to }: Period) {
    // The limit cuts off the beginning: a period from 1970 keeps the 1500 dates that end with
    // `to`. One that ends before it starts has no dates.
    const length = Math.min(1500, numberOf(to) - numberOf(from) + 1)
    return Array.from({ length: Math.max(0, length) }, (_, index) => dateOf(numberOf(to) - length + 1 + index))
  }

  /** Past days are stored as sums; the others are counted from the single connections. */
  private read() {
    const version = [this.today, this.days.version, this.connections.version].join()
    if (this.readFor === version) return
    this.readFor = version
    const summed = this.days.all()
    // A day that has sums is left out here, so its connections aren't counted twice.
    const live = this.connections.filter(({ at }) => !this.days.get(at.slice(0, 10)))
    // Dates in this form sort as text in order of time. Today is in the list, so there is a first
    // day even without data.
    const [first] = [...summed.map(({ id }) => id), ...live.map(({ at }) => at.slice(0, 10)), this.today].sort()
    this.first = numberOf(first)
    // Runs without gaps up to today; a day on which nobody came gets an empty list, which keeps
    // position and date in step.
    const dates = Array.from({ length: numberOf(this.today) - this.first + 1 }, (_, at) => dateOf(this.first + at))
    this.business = dates.map((date) => [isBusinessDay(date), isBusinessDay(date, true)])
    const connected = groupBy(live, ({ at }) => at.slice(0, 10))
    this.visits = dates.map((date) => {
      const people = groupBy(connected.get(date) ?? [], ({ personId }) => personId)
      const onPhone = (list: Connection[]) => list.filter(({ is_mobile }) => is_mobile).length
      return (
        this.days.get(date)?.visits ??
        [...people].map(([id, list]) => [id, list.length - onPhone(list), onPhone(list), 0])
      )
    })
    // The keys are positions, which may now stand for other dates.
    this.cameIn.clear()
  }

  /** The days of a period for which there is data, as positions in the histories. */
  private span({ from, to }: Period) {
    this.read()
    // Works in whole days: a period that begins at 14:30 yesterday includes all of yesterday's
    // visits. A start before the first day becomes position 0.
    const start = Math.max(0, numberOf(from) - this.first)
    const end = Math.min(this.visits.length - 1, numberOf(to) - this.first)
    return Array.from({ length: Math.max(0, end - start + 1) }, (_, index) => start + index)
  }

  /**
   * The position must exist in the histories. The crowd is shared through the cache, so callers
   * must not change it.
   */
  private cameOn(index: number) {
    const visits = this.visits[index]
    let crowd = this.crowds.get(visits)
    if (!crowd) this.crowds.set(visits, (crowd = new Crowd(visits.map(([id]) => id))))
    return crowd
  }
  /** Who came on at least one of these days, both included, as far as there is data. */
  private cameBetween(start: number, end: number) {
    // The range can begin before position 0, as windows near the first day do. The loop limits it,
    // while the key keeps it as asked.
    const key = `${start} ${end}`
    let crowd = this.cameIn.get(key)
    if (!crowd) {
      // Starts with a new crowd, because those of single days are cached and must stay as they
      // are.
      crowd = new Crowd()
      const last = Math.min(end, this.visits.length - 1)
      for (let index = Math.max(0, start); index <= last; index++) crowd.join(this.cameOn(index))
      if (this.cameIn.size > 5000) this.cameIn.clear()
      this.cameIn.set(key, crowd)
    }
    return crowd
  }

  /** Who was there in the period. Those who have left since were: figures of the past stay as they were. */
  members({ from }: Period, isMeant: (member: Member) => boolean = () => true): Member[] {
    const { people, store } = this.server
    // Somebody who left on 3 May is still a member for a period from 1 May, but not for one from 4
    // May. Without a leaving date, a disabled account is left out, as '' sorts before any date.
    const accounts = people.all
      .filter(({ enabled, left_at = '' }) => enabled || left_at >= from)
      .map((person) => ({
        levelIds: person.employee.levels.map(({ id }) => id),
        unitIds: person.organizational_units.map(({ id }) => id),
        person,
      }))
    // Employees without an account have no units here, so a filter that asks for a unit drops
    // them. They still count in the totals that rates are divided by.
    const others = store
      .collection<Employee>('employees')
      .filter(({ user_id, has_left }) => !user_id && !has_left)
      .map(({ levels }) => ({ levelIds: levels.map(({ id }) => id), unitIds: [] }))
    return [...accounts, ...others].filter(isMeant)
  }

  /** Returns a function that tells how often a person has connected in the period, and on how many days. */
  countVisits(period: Period): (personId: number) => Visits {
    const days = this.span(period)
    // The positions are consecutive, so the first one and their number identify the period.
    // `readFor` makes the key change with the data.
    const key = [this.readFor, days[0], days.length].join()
    if (this.counted.key !== key) {
      const totals = new Map<number, Visits>()
      for (const index of days)
        for (const visit of this.visits[index]) {
          let total = totals.get(visit[0])
          // Copies `none`, which is also the answer for everybody who never came; adding to it
          // directly would give them visits.
          if (!total) totals.set(visit[0], (total = { ...none }))
          total.days += 1
          total.desktop += visit[1]
          total.phone += visit[2]
          total.minutes += visit[3]
          // Days without measured minutes, such as those counted from connections, must not lower
          // the average duration.
          total.timedDays += Number(visit[3] > 0)
        }
      this.counted = { key, totals }
    }
    // Holds on to these totals, so the returned function stays right when another period replaces
    // `counted`.
    const { totals } = this.counted
    return (personId) => totals.get(personId) ?? none
  }
  /** Returns a function for the days on which a person came. */
  findDates(period: Period) {
    const days = this.span(period).map((index) => ({ date: dateOf(this.first + index), came: this.cameOn(index) }))
    return (personId: number) => days.flatMap(({ date, came }) => (came.has(personId) ? date : []))
  }

  /** How people use the platform in a period. */
  summary(members: Member[], period: Period) {
    const accounts = accountsOf(members, period)
    const countFor = this.countVisits(period)
    const visits = accounts.map(({ id }) => countFor(id)).filter(({ days }) => days)
    const total = (kind: keyof Visits) => visits.reduce((sum, visit) => sum + visit[kind], 0)
    // The first flag leaves Saturdays out.
    const business = this.span(period).filter((index) => this.business[index][0])
    const crowd = new Crowd(accounts.map(({ id }) => id))
    // Sums person-days: 10 accounts over 5 business days could reach 50, so 20 of them make a
    // ratio of 40.
    const worked = business.reduce((sum, index) => sum + crowd.countSharedWith(this.cameOn(index)), 0)
    const timedDays = total('timedDays')
    // Without timed days this is NaN, but the duration is then left out of the result. 125 minutes
    // on 2 timed days give 3750 seconds, hence [1, 2, 30].
    const seconds = Math.round((60 * total('minutes')) / timedDays)
    const duration = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
    // Drops leading zeros alone: [0, 10, 0] becomes [10, 0]. The last part stays in any case, so
    // zero seconds give [0].
    const withoutZeros = duration.slice(duration.findIndex((part, index) => part || index === 2))
    return {
      exploitation: {
        total_unique_connections: visits.length,
        utilisation_rate_current_period: percent(visits.length, members.length),
        sockets_data: visits.length
          ? {
              connections: {
                total_connections: visits.length,
                desktop_connections: visits.filter(({ desktop }) => desktop).length,
                mobile_connections: visits.filter(({ phone }) => phone).length,
              },
              brut_connections: {
                total_connections: total('desktop') + total('phone'),
                desktop_connections: total('desktop'),
                mobile_connections: total('phone'),
              },
              ...(timedDays && { average_socket_duration: withoutZeros }),
            }
          : {},
      },
      activation: {
        total_users: members.length,
        total_activations: accounts.length,
        activation_rate: percent(accounts.length, members.length),
        activations_for_period: accounts.filter(({ created_at }) => isWithin(created_at, period)).length,
      },
      business_day_ratio: percent(worked, business.length * accounts.length),
      retention_rate: percent(visits.length, accounts.length),
    }
  }

  /** The statistics of some people for each day of a period. */
  daily(members: Member[], period: Period) {
    const people = members.flatMap(({ person }) => person ?? [])
    const comings = inOrder(people, ({ created_at }) => created_at)
    // Disabled accounts without a leaving date don't appear here and go on counting.
    const leavings = inOrder(people, ({ enabled, left_at }) => (enabled ? undefined : left_at))
    const known = new Crowd()
    let [came, left] = [0, 0]
    return this.span(period).map((at) => {
      const date = dateOf(this.first + at)
      // Both lists are walked once, as the days ascend; the first day catches up with everything
      // before it. Arrivals must come first: otherwise somebody who arrived and left before that
      // day would be put back in.
      for (; comings[came]?.date <= date; came++) known.put(comings[came].id)
      // Strictly before, so people still count on the day they leave.
      for (; leavings[left]?.date < date; left++) known.put(leavings[left].id, false)
      const count = came - left
      const staff = members.length - left
      // Counts the visitors of a window that ends on this day, but among them just those known on
      // this day: somebody who left earlier drops out, even if they came within the window.
      const countOver = (length: number) => known.countSharedWith(this.cameBetween(at - length + 1, at))
      // Oldest day first, with this day at the end, so that shorter windows can be cut from the
      // end. Near the first day there are fewer than 30.
      const lastMonth = Array.from({ length: Math.min(30, at + 1) }, (_, day) => at - day)
        .reverse()
        .map((day) => known.countSharedWith(this.cameOn(day)))
      const ratioOver = (length: number, withSaturday = false) => {
        const window = lastMonth.slice(-length)
        // Turns a place in the window into a position: at 40 with 7 days, index 0 is 34 and index
        // 6 is 40.
        const worked = window.filter((_, index) => this.business[at - window.length + 1 + index][Number(withSaturday)])
        return percent(
          worked.reduce((sum, came) => sum + came, 0),
          worked.length * count,
        )
      }
      const uniqueConnections = countOver(1)
      return {
        createdAt: `${date} 23:59:00`,
        uniqueConnections,
        lastPastWeekConnections: countOver(7),
        lastPastMonthConnections: countOver(30),
        employeeWithUserCount: count,
        employeeWithoutUserCount: staff - count,
        utilisationRates: percent(uniqueConnections, staff),
        lastPassWeekBusinessDaysRatio: ratioOver(7),
        lastMonthBusinessDaysRatio: ratioOver(30),
        lastPassWeekBusinessDaysRatioWithSaturday: ratioOver(7, true),
        lastMonthBusinessDaysRatioWithSaturday: ratioOver(30, true),
      }
    })
  }

  /** The averages of `daily` over the period. */
  averages(members: Member[], period: Period) {
    const points = this.daily(members, period)
    const average = (value: (point: (typeof points)[number]) => number) => round(mean(points.map(value)))
    // Unlike `percent`, doesn't round, so that the average is rounded once, at the end.
    const rate = (part: number, whole: number) => (whole ? (100 * part) / whole : 0)
    const accounts = accountsOf(members, period)
    return {
      averageUniqueConnections7j: average((point) => point.lastPastWeekConnections),
      averageUniqueConnections30j: average((point) => point.lastPastMonthConnections),
      averageUtilisationRate7j: average((point) => rate(point.lastPastWeekConnections, members.length)),
      averageUtilisationRate30j: average((point) => rate(point.lastPastMonthConnections, members.length)),
      deltaTotalActivations: accounts.filter(({ created_at }) => isWithin(created_at, period)).length,
      activation_rate: percent(accounts.length, members.length),
      averageRetentionRate7j: average((point) => rate(point.lastPastWeekConnections, point.employeeWithUserCount)),
      averageRetentionRate30j: average((point) => rate(point.lastPastMonthConnections, point.employeeWithUserCount)),
      total_employees: members.length,
    }
  }

  /** Who has visited the platform in the week from this day. */
  cameAfter(date: string, to: string) {
    // Needed before `first` is used below, as `cameBetween` doesn't read by itself.
    this.read()
    const start = numberOf(date)
    // The week is cut short at `to`: from 1 May with a `to` of 4 May, it covers four days.
    return this.cameBetween(start - this.first, Math.min(start + 6, numberOf(to)) - this.first)
  }
}

const toDay = (date: string) => date.slice(0, 10)
/**
 * The start is compared in full, to respect an hour, and the end by its day: a moment in the
 * evening of `to` is still within.
 */
export const isWithin = (date: string, { from, to }: Period) => date >= from && toDay(date) <= to
/** Those that there were by the end of the period. */
const accountsOf = (members: Member[], { to }: Period) =>
  members.flatMap(({ person }) => (person && toDay(person.created_at) <= to ? person : []))

/** People by the day of something that has happened to them. */
const inOrder = (people: Person[], dateOf: (person: Person) => string | undefined) =>
  people
    .flatMap((person) => {
      // Calls the parameter, which hides the function of the same name that turns day numbers into
      // dates.
      const date = dateOf(person)
      return date === undefined ? [] : { id: person.id, date: toDay(date) }
    })
    .sort((one, other) => (one.date < other.date ? -1 : 1))

/** The period of `length` days that ends on this day. */
export const periodBefore = (to: string, length: number): Period => ({ from: dateOf(numberOf(to) - length + 1), to })
/**
 * Groups come in the order in which their keys first appear, and records keep their order within
 * them. Keys are compared as in a Map, so objects with equal content would form separate groups.
 */
export function groupBy<Record, Key>(records: Record[], keyOf: (record: Record) => Key) {
  const groups = new Map<Key, Record[]>()
  for (const record of records) {
    const group = groups.get(keyOf(record))
    if (group) group.push(record)
    else groups.set(keyOf(record), [record])
  }
  return groups
}
export { mean, percent, round }
