import type { Dayjs } from 'dayjs'
import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { Post } from '@/services/posts/records'

dayjs.extend(isoWeek)

const dateOf = ({ edited_at, created_at }: Post) => toMoment(edited_at ?? created_at)

/** Monday at midnight. */
export const getWeekStart = (post: Post) => dateOf(post).startOf('isoWeek')

export const isBefore = (post: Post, start: Dayjs) => dateOf(post).isBefore(start, 'day')

/** The posts of that week and of every later one. */
export const getPostsSince = (posts: Post[], start: Dayjs) =>
  posts.filter((post) => !isBefore(post, start) && !dateOf(post).isAfter(toMoment(), 'day'))

export interface Week {
  /** The Monday on which it begins. */
  day: string
  key: string
  number: number
  interval: string
  posts: Post[]
}

/** "Du 06 au 12 mai 2024"; with both months where the week begins in another one. */
function describe(start: Dayjs) {
  const end = start.endOf('isoWeek')
  const startDate = start.format(start.date() > end.date() ? 'DD MMM' : 'DD')
  return t('WEEK_START_END_DATE', { startDate, endDate: end.format('DD MMM YYYY') })
}

/** Neighbours of the same week stand together. */
export function groupByWeek(posts: Post[]) {
  const weeks: Week[] = []
  for (const post of posts) {
    const start = getWeekStart(post)
    const day = start.format('YYYY-MM-DD')
    if (weeks.at(-1)?.day === day) {
      weeks.at(-1)!.posts.push(post)
      continue
    }
    // A post that was edited where it stands parts the week around it.
    const parts = weeks.filter((week) => week.day === day).length
    weeks.push({
      day,
      key: `${day}-${parts}`,
      number: start.isoWeek(),
      interval: describe(start),
      posts: [post],
    })
  }
  return weeks
}
