import { Broadcast } from '@/core/dispatcher'
import { whenPainted } from '@/core/later'
import { focusOn } from '@/core/shell/focus'
import { showOnPage } from '@/components/ui/display/keepInSight'
import type { Notification } from '@/services/notifications/records'

/** A comment that waits for review opens by itself. */
export const isAboutComment = ({ type = '', campaignComment, commentReviewId }: Notification) =>
  !commentReviewId && Boolean(campaignComment || /comment/i.test(type))

/**
 * A notification doesn't tell which comment it is about: the page that it has opened shows the latest one by then, also if
 * others have folded it away.
 */
export async function showComments({ created }: Notification) {
  let start: Element | null = null // such as the bell, whose list has closed
  let isFound = false
  const held = await showOnPage((page) => {
    start ??= document.activeElement
    const comments = page.querySelector<HTMLElement>('.comment-list > ul:last-child')
    if (comments && !isFound) {
      isFound = true
      const { activeElement } = document
      // Whoever moves by keyboard goes on there, unless they are somewhere already.
      if (activeElement === start || activeElement?.contains(comments)) focusOn(comments)
      Broadcast.dispatch('comments:sought', { created })
      void whenPainted().then(() => held?.begin())
    }
    return page.querySelector('[data-sought]') ?? comments?.lastElementChild ?? null
  })
}
