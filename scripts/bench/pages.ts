import type { Browser, CDPSession, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { desktop, signIn } from '../../tests/fixtures'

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

export async function openPage(browser: Browser, server: RunningServer, path: string): Promise<MeasuredPage> {
  const context = await browser.newContext({ viewport: desktop, locale: 'fr-FR', timezoneId: 'Europe/Paris' })
  await signIn(context, server, 'employee')
  const page = await context.newPage()
  const protocol = await context.newCDPSession(page)
  await protocol.send('Performance.enable')
  await page.goto(server.url + path)
  await page.waitForFunction(() => window.marks.firstCard)
  return { page, protocol }
}

/** Counts and seconds since the page began, as the browser keeps them. */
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
