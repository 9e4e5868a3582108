import type { Dayjs } from 'dayjs'
import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { FeedItem } from '@/services/posts/records'

dayjs.extend(isoWeek)

const dateOf = ({ post }: FeedItem) => toMoment(post.edited_at ?? post.created_at)

/** Monday at midnight. */
export const getWeekStart = (item: FeedItem) => dateOf(item).startOf('isoWeek')

export const isBefore = (item: FeedItem, start: Dayjs) => dateOf(item).isBefore(start, 'day')

/** The posts of that week and of every later one. */
export const getPostsSince = (items: FeedItem[], start: Dayjs) =>
  items.filter((item) => !isBefore(item, start) && !dateOf(item).isAfter(toMoment(), 'day'))

export interface Week {
  key: string
  number: number
  interval: string
  items: FeedItem[]
}

/** "Du 06 au 12 mai 2024"; with both months where the week begins in another one. */
function describe(start: Dayjs) {
  const end = start.endOf('isoWeek')
  const startDate = start.format(start.date() > end.date() ? 'DD MMM' : 'DD')
  return t('WEEK_START_END_DATE', { startDate, endDate: end.format('DD MMM YYYY') })
}

/** Neighbours of the same week stand together. */
export function groupByWeek(items: FeedItem[]) {
  const weeks: Week[] = []
  for (const item of items) {
    const start = getWeekStart(item)
    const key = start.format('YYYY-MM-DD')
    if (weeks.at(-1)?.key === key) weeks.at(-1)!.items.push(item)
    else weeks.push({ key: `${key}`, number: start.isoWeek(), interval: describe(start), items: [item] })
  }
  return weeks
}
