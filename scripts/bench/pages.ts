import type { Browser, CDPSession, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { desktop, signIn, type Who } from '../../tests/fixtures'
import { comeToControls } from '../../tests/presses'

/** What watch.js notes in a page. */
interface Marks {
  firstCard: number
  /** When each live event arrived, by name. */
  events: Record<string, number>
  changedAt: number
  changedCards: number[]
}

declare global {
  interface Window {
    marks: Marks
  }
}

export interface MeasuredPage {
  page: Page
  protocol: CDPSession
}

/** A window of its own for somebody of the demo. */
export async function openWindow(browser: Browser, server: RunningServer, who: Who, viewport = desktop) {
  const context = await browser.newContext({ viewport, locale: 'fr-FR', timezoneId: 'Europe/Paris' })
  await signIn(context, server, who)
  const page = await context.newPage()
  comeToControls(page)
  return page
}

/**
 * Makes the browser collect figures of a page: with `threadTicks` its own computing time, however busy the machine is.
 */
export async function follow(page: Page, timeDomain?: 'threadTicks'): Promise<MeasuredPage> {
  const protocol = await page.context().newCDPSession(page)
  await protocol.send('Performance.enable', { timeDomain })
  return { page, protocol }
}

export async function openPage(browser: Browser, server: RunningServer, path: string) {
  const measured = await follow(await openWindow(browser, server, 'employee'))
  await measured.page.goto(server.url + path)
  await measured.page.waitForFunction(() => window.marks.firstCard)
  return measured
}

/** Counts and seconds since the page began. */
export async function readMetrics({ protocol }: MeasuredPage): Promise<Record<string, number>> {
  const { metrics } = await protocol.send('Performance.getMetrics')
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]))
}

/** Scrolls on until the page has loaded that many posts. */
export function loadPosts({ page }: MeasuredPage, count: number) {
  return page.evaluate(async (count) => {
    const scroller = document.querySelector('.scrollable')!
    while (document.querySelectorAll('[data-post]').length < count) {
      scroller.scrollTop = scroller.scrollHeight
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
  }, count)
}
