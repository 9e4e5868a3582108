/*
 * Colours the phone's status bar and answers taps on it with a scroll animation.
 */
import { Config } from '@/core/config/config'
import { Phone } from './phone'

const duration = 400

function scrollToTop(area: Element) {
  const from = area.scrollTop
  const startedAt = performance.now()
  const step = (now: number) => {
    // Halfway, at 200 ms, `rest` is 0.5 and a quarter of the way remains; at 0 the frames stop.
    const rest = Math.max(0, 1 - (now - startedAt) / duration)
    area.scrollTop = from * rest ** 2
    if (rest) requestAnimationFrame(step)
  }
  if (from) requestAnimationFrame(step)
}

/** In the platform's colour; a tap on it scrolls everything up. */
export function configureStatusBar() {
  Phone.setStatusBar(Config.theme_color)
  Phone.listen('statusTap', () => document.querySelectorAll('.scrollable').forEach(scrollToTop))
}
