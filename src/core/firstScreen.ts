import { later, wait, whenIdle } from './later'

let settle = () => {}

/** Settled once the first screen is drawn, or when that takes long: what it can do without waits until then. */
export const firstScreen = new Promise<void>((resolve) => (settle = resolve))
later(settle, 2000)

/** The first screen is about to be drawn: the frame after that one begins when it has been. */
export const announceFirstScreen = () => requestAnimationFrame(() => requestAnimationFrame(() => later(settle)))

/**
 * Once it is covered, the frame that the page drew goes, and its styles. They ask what the whole client holds: the browser
 * would look again at every change, for 3 ms on a large screen.
 */
export async function removeFirstFrame() {
  await firstScreen
  while (document.querySelector('.first-frame')?.clientHeight) await wait(1000)
  await whenIdle()
  for (const part of document.querySelectorAll('.first-frame, .first-frame-style')) part.remove()
}
