import { Config } from '@/core/config/config'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import type { PostPages } from '@/services/posts/pages'
import type { Post } from '@/services/posts/records'

type Entry = Pick<Post, 'id'>
type Reader = Pick<UserRecord, 'unread_posts' | 'own_unread_posts' | 'bottom_line_date'>

/** After which post the reader has seen everything new; -1 for none. */
export function findUnreadEnd(posts: Entry[], { unread_posts = [], own_unread_posts = [] }: Reader) {
  const unread = [...unread_posts, ...own_unread_posts].map(Number)
  const last = posts[unread.length - 1]
  return last && unread.includes(last.id) ? unread.length - 1 : -1
}

/** In the condensed view: after which post the new ones end; -1 before the first, null without a mark. */
export const findNewsEnd = ({ batches: [first], firstPage }: Pick<PostPages, 'batches' | 'firstPage'>) =>
  firstPage === 1 ? (first?.length ?? 0) - 1 : null

/** Since when the reader has seen everything. */
export function getUpToDateText({ bottom_line_date: line }: Reader) {
  if (line?.date) {
    const visit = toMoment(line.date)
    const date = `${visit.format('L')} ${t('POST_DATE_AT_HOUR')} ${visit.format('LT')}`
    return t('FEED_STACKED_VIEW_UPTODATE_SINCE_SESSION_DATE', { date })
  }
  const days = Number(Config.max_bottom_line_days) || 10
  return t('FEED_STACKED_VIEW_UPTODATE_SINCE_DATE', { date: toMoment().subtract(days, 'day').format('L') })
}
