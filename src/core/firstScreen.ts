import { later, wait, whenIdle } from './later'

let settle = () => {}

/**
 * Settles once the first screen is drawn, however long that takes: whatever it doesn't need waits for this, and so leaves
 * a slow line to what people wait for.
 */
export const firstScreen = new Promise<void>((resolve) => (settle = resolve))

let isAnnounced = false
/** Whether there is something that people can press. */
export const hasFirstScreen = () => isAnnounced

/** Called right before the first screen is drawn: it is visible two frames later. */
export function announceFirstScreen() {
  isAnnounced = true
  requestAnimationFrame(() => requestAnimationFrame(() => later(settle)))
  later(settle, 2000) // a hidden window draws nothing
}

/**
 * Removes the placeholder frame of the page and its styles, once the client covers it. Its selectors depend on the
 * whole page, so the browser would check them again at every change, which takes 3 ms on a large screen.
 */
export async function removeFirstFrame() {
  await firstScreen
  while (document.querySelector('.first-frame')?.clientHeight) await wait(1000)
  await whenIdle()
  for (const part of document.querySelectorAll('.first-frame, .first-frame-style')) part.remove()
}
