import { day, toDayText } from '../dates'
import type { Server } from '../server'
import type { Connection } from '../session'
import type { Person } from './people'
import type { Employee } from './staff'

/** All visits of a past day. */
export interface VisitDay {
  /** "YYYY-MM-DD" */
  id: string
  visits: [personId: number, onDesktop: number, onPhone: number, minutes: number][]
}

/** A person in the company, or a partner. Without an account, they can't use the platform. */
export interface Member {
  levelIds: number[]
  unitIds: number[]
  person?: Person
}

/** Both days are included. */
export interface Period {
  from: string
  to: string
}

export interface PeriodQuery {
  period?: string
  startDate?: string
  endDate?: string
}

const lengths: Record<string, number> = {
  last_day: 1,
  last_week: 7,
  last_month: 30,
  last_three_monthes: 90,
  last_three_months: 90,
}
const holidays = ['01-01', '05-01', '05-08', '07-14', '08-15', '11-01', '11-11', '12-25']

/** A custom period may have no start. */
export function readMetricsPeriod({ period = 'last_month', startDate, endDate }: PeriodQuery, today: string): Period {
  if (period === 'custom') return { from: startDate || '1970-01-01', to: endDate || today }
  return { from: dateOf(numberOf(today) - (lengths[period] ?? 30)), to: today }
}

const numberOf = (date: string) => Math.round(Date.parse(`${date.slice(0, 10)}T00:00Z`) / day)
const dateOf = (number: number) => toDayText(number * day)

export function isBusinessDay(date: string, withSaturday = false) {
  const weekday = new Date(numberOf(date) * day).getUTCDay()
  return weekday > 0 && weekday < (withSaturday ? 7 : 6) && !holidays.includes(date.slice(5, 10))
}

/** The visits of one person on each day since the beginning. */
class History {
  readonly desktop: Uint16Array
  readonly phone: Uint16Array
  readonly minutes: Uint16Array
  constructor(length: number) {
    this.desktop = new Uint16Array(length)
    this.phone = new Uint16Array(length)
    this.minutes = new Uint16Array(length)
  }
  came = (index: number) => this.desktop[index] + this.phone[index] > 0
}

const percent = (part: number, whole: number) => (whole ? Math.round((10_000 * part) / whole) / 100 : 0)
const mean = (values: number[]) => (values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0)
const round = (value: number) => Math.round(100 * value) / 100

/** Statistics on who uses the platform, and how often. */
export class Usage {
  private histories = new Map<number, History>()
  private first = 0
  private count = 0
  private readFor = ''
  private known: { key: string; days: number[] } = { key: '', days: [] }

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
    return readMetricsPeriod(query, this.today)
  }

  /** The dates of a period, limited to the last few years. */
  datesOf({ from, to }: Period) {
    const length = Math.min(1500, numberOf(to) - numberOf(from) + 1)
    return Array.from({ length: Math.max(0, length) }, (_, index) => dateOf(numberOf(to) - length + 1 + index))
  }

  /** Past days are stored as sums; the others are counted from the single connections. */
  private read() {
    const version = [this.today, this.days.version, this.connections.version].join()
    if (this.readFor === version) return
    this.readFor = version
    const summed = this.days.all()
    const live = this.connections.filter(({ at }) => !this.days.get(at.slice(0, 10)))
    const dates = [...summed.map(({ id }) => id), ...live.map(({ at }) => at.slice(0, 10)), this.today].sort()
    this.first = numberOf(dates[0])
    this.count = numberOf(this.today) - this.first + 1
    this.histories = new Map()
    for (const { id, visits } of summed) {
      const index = numberOf(id) - this.first
      for (const [personId, onDesktop, onPhone, minutes] of visits) {
        const history = this.historyOf(personId)
        history.desktop[index] += onDesktop
        history.phone[index] += onPhone
        history.minutes[index] += minutes
      }
    }
    for (const { personId, at, is_mobile } of live) {
      this.historyOf(personId)[is_mobile ? 'phone' : 'desktop'][numberOf(at) - this.first] += 1
    }
  }
  private historyOf(personId: number) {
    let history = this.histories.get(personId)
    if (!history) this.histories.set(personId, (history = new History(this.count)))
    return history
  }

  /** The days of a period for which there is data, as positions in the histories. */
  private span(period: Period) {
    this.read()
    // Cached, since this is called for each person in turn.
    const key = `${this.readFor} ${period.from} ${period.to}`
    if (this.known.key !== key) this.known = { key, days: this.findSpan(period) }
    return this.known.days
  }
  private findSpan({ from, to }: Period) {
    const start = Math.max(0, numberOf(from) - this.first)
    const end = Math.min(this.count - 1, numberOf(to) - this.first)
    return Array.from({ length: Math.max(0, end - start + 1) }, (_, index) => start + index)
  }

  members(isMeant: (member: Member) => boolean = () => true): Member[] {
    const { people, store } = this.server
    const accounts = people.all
      .filter(({ enabled }) => enabled)
      .map((person) => ({
        levelIds: person.employee.levels.map(({ id }) => id),
        unitIds: person.organizational_units.map(({ id }) => id),
        person,
      }))
    const others = store
      .collection<Employee>('employees')
      .filter(({ user_id }) => !user_id)
      .map(({ levels }) => ({ levelIds: levels.map(({ id }) => id), unitIds: [] }))
    return [...accounts, ...others].filter(isMeant)
  }

  /** How often a person has connected. */
  visitsOf(personId: number, period: Period) {
    const days = this.span(period)
    const history = this.histories.get(personId)
    const came = history ? days.filter(history.came) : []
    const sum = (kind: 'desktop' | 'phone' | 'minutes') => came.reduce((total, at) => total + history![kind][at], 0)
    return {
      days: came.map((at) => dateOf(this.first + at)),
      desktop: sum('desktop'),
      phone: sum('phone'),
      minutes: sum('minutes'),
    }
  }

  /** How people use the platform in a period. */
  summary(members: Member[], period: Period) {
    const accounts = members.flatMap(({ person }) => person ?? [])
    const visits = accounts.map(({ id }) => this.visitsOf(id, period)).filter(({ days }) => days.length)
    const total = (kind: 'desktop' | 'phone' | 'minutes') => visits.reduce((sum, visit) => sum + visit[kind], 0)
    const business = this.span(period)
      .map((at) => dateOf(this.first + at))
      .filter((date) => isBusinessDay(date))
    const worked = visits.reduce((sum, { days }) => sum + days.filter((date) => isBusinessDay(date)).length, 0)
    const personDays = visits.reduce((sum, { days }) => sum + days.length, 0)
    const seconds = Math.round((60 * total('minutes')) / (personDays || 1))
    const duration = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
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
              average_socket_duration: withoutZeros,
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
    const days = this.span(period)
    const accounts = members.flatMap(({ person }) =>
      person ? { since: person.created_at.slice(0, 10), history: this.histories.get(person.id) } : [],
    )
    return days.map((at) => {
      const date = dateOf(this.first + at)
      const known = accounts.filter(({ since }) => since <= date)
      const within = (length: number) => Array.from({ length }, (_, back) => at - back).filter((index) => index >= 0)
      const countOver = (length: number) => {
        const window = within(length)
        return known.filter(({ history }) => history && window.some(history.came)).length
      }
      const ratioOver = (length: number, withSaturday = false) => {
        const window = within(length).filter((index) => isBusinessDay(dateOf(this.first + index), withSaturday))
        const came = known.reduce((sum, { history }) => sum + (history ? window.filter(history.came).length : 0), 0)
        return percent(came, window.length * known.length)
      }
      const uniqueConnections = countOver(1)
      return {
        createdAt: `${date} 23:59:00`,
        uniqueConnections,
        lastPastWeekConnections: countOver(7),
        lastPastMonthConnections: countOver(30),
        employeeWithUserCount: known.length,
        employeeWithoutUserCount: members.length - known.length,
        utilisationRates: percent(uniqueConnections, members.length),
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
    const rate = (part: number, whole: number) => (whole ? (100 * part) / whole : 0)
    const accounts = members.filter(({ person }) => person)
    return {
      averageUniqueConnections7j: average((point) => point.lastPastWeekConnections),
      averageUniqueConnections30j: average((point) => point.lastPastMonthConnections),
      averageUtilisationRate7j: average((point) => rate(point.lastPastWeekConnections, members.length)),
      averageUtilisationRate30j: average((point) => rate(point.lastPastMonthConnections, members.length)),
      deltaTotalActivations: accounts.filter(({ person }) => isWithin(person!.created_at, period)).length,
      activation_rate: percent(accounts.length, members.length),
      averageRetentionRate7j: average((point) => rate(point.lastPastWeekConnections, point.employeeWithUserCount)),
      averageRetentionRate30j: average((point) => rate(point.lastPastMonthConnections, point.employeeWithUserCount)),
      total_employees: members.length,
    }
  }

  /** Whether somebody has visited the platform in the week from this day. */
  cameAfter(personId: number, date: string, to: string) {
    const week = { from: date.slice(0, 10), to: dateOf(Math.min(numberOf(date) + 6, numberOf(to))) }
    const days = this.span(week)
    const history = this.histories.get(personId)
    return Boolean(history && days.some(history.came))
  }
}

export const isWithin = (date: string, { from, to }: Period) => date.slice(0, 10) >= from && date.slice(0, 10) <= to
/** The period of `length` days that ends on this day. */
export const periodBefore = (to: string, length: number): Period => ({ from: dateOf(numberOf(to) - length + 1), to })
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
