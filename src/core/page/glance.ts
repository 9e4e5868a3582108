/** Sooner than this, nobody has seen what has come or changed, and a press is for what lay there before; in ms. */
export const glance = 400
/** How long people take to read what has become of their press, in ms. */
export const readingTime = 2000

/** For `isKept` of what comes by itself: the press that was for the page may not close it unread. */
export function whileUnread() {
  const readAt = performance.now() + readingTime
  return () => performance.now() < readAt
}
