import { compareTexts } from '@/core/compareTexts'
import { computed, markRaw, reactive, type ComputedRef } from 'vue'
import { toMoment } from '@/core/moments'
import type { Post } from '@/services/posts/records'
import { isOnDay, toEvent, type CalendarEvent } from './events'
import { findMonth, loadMonth } from './months'
import type { Workspace } from '@/services/workspaces/records'

type Feed = Pick<Workspace, 'id' | 'name' | 'icon_color' | 'calendar_displayed_days'>

const getToday = () => toMoment().format('YYYY-MM-DD')

/** The events of some workspaces, a month at a time, and the day that somebody looks at. */
class AgendaState {
  /** None while it is today, so that the next morning shows its own day. */
  private otherDay: string | null = null
  feeds: Feed[] = []
  /** The ids of those that show. */
  selectedFeeds: number[] = []
  hasFailed = false
  /** The workspaces are loaded. */
  isOpen = false
  /** Somebody has chosen what shows, and wants to hear it. Nobody asks for the events of a page that opens. */
  isAsked = false
  /** Those of the month. */
  readonly events: readonly CalendarEvent[] = []
  private loading = 0
  private question = 0
  private readonly counted = markRaw(new WeakMap<Post[], ComputedRef<CalendarEvent[]>>())

  /** Each workspace has a colour of its own where several stand side by side. */
  constructor(private readonly hasOwnColors: boolean) {}

  /** The weekdays that one workspace leaves out. Several side by side show all. */
  get hiddenDays() {
    return this.hasOwnColors ? getHiddenDays(this.feeds[0]?.calendar_displayed_days) : []
  }

  /** "YYYY-MM-DD" */
  get date() {
    return this.otherDay ?? getToday()
  }

  set date(date) {
    this.otherDay = date === getToday() ? null : date
  }

  get month() {
    return this.date.slice(0, 7)
  }

  get isLoading() {
    return this.loading > 0
  }

  get isToday() {
    return this.date === getToday()
  }

  findEvents() {
    return this.selectedFeeds.flatMap((id) => this.count(findMonth(id, this.month)))
  }

  /** Each workspace that shows has answered for this month. */
  get isComplete() {
    return this.selectedFeeds.every((id) => findMonth(id, this.month))
  }

  get dayEvents() {
    return this.events
      .filter((event) => isOnDay(event, this.date))
      .sort(
        (one, other) =>
          one.start.localeCompare(other.start) ||
          other.end.localeCompare(one.end) ||
          (one.pos ?? 0) - (other.pos ?? 0) ||
          compareTexts(one.title, other.title),
      )
  }

  /** What somebody has hidden stays hidden when the workspaces come anew. */
  show(feeds: Feed[], options?: { isAwaited: boolean }) {
    const hidden = this.feeds.filter((feed) => !this.isFeedSelected(feed)).map(({ id }) => id)
    this.isOpen = true
    this.feeds = feeds
    this.selectedFeeds = feeds.map(({ id }) => id).filter((id) => !hidden.includes(id))
    return this.load(options)
  }

  /** What is there already stays while it is asked for again. Without `isAwaited`, one workspace after the other. */
  async load({ isAwaited = true } = {}) {
    const question = ++this.question
    const isLatest = () => question === this.question
    const ids = this.feeds.map(({ id }) => id)
    this.hasFailed = false
    this.loading++
    const hasAll = await loadMonth(ids, this.month, isAwaited ? 4 : 1, isLatest)
    this.loading--
    if (isLatest()) this.hasFailed = !hasAll && !this.isComplete
  }

  /** Again only where something has changed. */
  private count(posts: Post[] = []) {
    let events = this.counted.get(posts)
    if (!events) {
      events = computed(() =>
        posts.filter(({ isDeleted }) => !isDeleted).map((post) => toEvent(post, this.hasOwnColors)),
      )
      this.counted.set(posts, events)
    }
    return events.value
  }

  select(date: string) {
    const { month } = this
    this.isAsked = true
    this.date = date
    if (month !== this.month) this.load()
  }

  /** On its first day, or on today; where that weekday is hidden, on the nearest one that shows. */
  goToMonth(step: number) {
    const first = toMoment(`${this.month}-01 12:00:00`).add(step, 'month')
    const today = toMoment()
    const start = today.isSame(first, 'month') ? today : first
    const near = [0, 1, 2, 3, 4, 5, 6, -1, -2, -3, -4, -5, -6].map((days) => start.add(days, 'day'))
    const shown = near.find((day) => day.isSame(first, 'month') && !this.hiddenDays.includes(day.day()))
    this.select((shown ?? start).format('YYYY-MM-DD'))
  }

  isFeedSelected({ id }: Feed) {
    return this.selectedFeeds.includes(id)
  }

  toggleFeed({ id }: Feed) {
    this.isAsked = true
    const others = this.selectedFeeds.filter((each) => each !== id)
    this.selectedFeeds = others.length < this.selectedFeeds.length ? others : [...others, id]
  }
}

export type Agenda = AgendaState
export function createAgenda(hasOwnColors: boolean) {
  const agenda = reactive(new AgendaState(hasOwnColors)) as AgendaState
  return Object.assign(agenda, { events: computed(() => agenda.findEvents()) as unknown as CalendarEvent[] })
}

/** Some settings count Sunday as 0, others as 7. Without a choice every day shows. */
function getHiddenDays(displayed?: number[]) {
  const shown = (displayed ?? []).map((day) => Number(day) % 7)
  return shown.length ? [0, 1, 2, 3, 4, 5, 6].filter((day) => !shown.includes(day)) : []
}
