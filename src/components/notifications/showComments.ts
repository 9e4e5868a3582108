import { Broadcast } from '@/core/dispatcher'
import { later, whenPainted } from '@/core/later'
import { watchPage } from '@/core/router/currentPage'
import { focusOn } from '@/core/shell/focus'
import { holdInSight } from '@/components/ui/display/keepInSight'
import type { Notification } from '@/services/notifications/records'

/** What comes later than this is no part of the page that opens, and moves nothing. */
const longestOpening = 10_000

/** A comment that waits for review opens by itself. */
export const isAboutComment = ({ type = '', campaignComment, commentReviewId }: Notification) =>
  !commentReviewId && Boolean(campaignComment || /comment/i.test(type))

/**
 * A notification doesn't tell which comment it is about: the page that it has opened shows the latest one by then, also if
 * others have folded it away.
 */
export async function showComments({ created }: Notification) {
  const isHere = watchPage() // the next one may show in the same element
  await whenPainted()
  const page = document.querySelector<HTMLElement>('#content > :last-child')
  if (!page) return
  const { activeElement: start } = document // such as the bell, whose list has closed
  let isFound = false
  const { begin, end } = holdInSight(page, () => {
    if (!isHere()) return null
    const comments = page.querySelector<HTMLElement>('.comment-list > ul:last-child')
    if (comments && !isFound) {
      isFound = true
      const { activeElement } = document
      // Whoever moves by keyboard goes on there, unless they are somewhere already.
      if (activeElement === start || activeElement?.contains(comments)) focusOn(comments)
      Broadcast.dispatch('comments:sought', { created })
      void whenPainted().then(begin)
    }
    return page.querySelector('[data-sought]') ?? comments?.lastElementChild ?? null
  })
  later(end, longestOpening)
}
