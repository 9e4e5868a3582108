/**
 * Journeys by touch: `openByTouch` opens a phone's window, and `finger` moves a finger in it, at the pace of people. The
 * browser makes taps, scrolling and long presses of its touches, as it does on phones.
 */
import type { Locator, Page } from '@playwright/test'
import { phone, signIn, test as base, type Who } from './fixtures'
import { leaveWindow, openWindow } from './windows'

interface Point {
  x: number
  y: number
}
type Place = Locator | Point

async function find(place: Place): Promise<Point> {
  if (!('boundingBox' in place)) return place
  await place.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await place.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

export async function useFinger(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })

  return {
    async tap(place: Place) {
      await send('touchStart', await find(place))
      await page.waitForTimeout(70)
      await send('touchEnd')
    },
    /** Stays until the returned function is called. */
    async hold(place: Place, duration = 800) {
      await send('touchStart', await find(place))
      await page.waitForTimeout(duration)
      return () => send('touchEnd')
    },
    /**
     * Moves from one place by so much, after a rest of so many ms, and rests there for a moment: the page doesn't run on.
     */
    async drag(place: Place, { x = 0, y = 0 }: Partial<Point>, rest = 0) {
      const from = await find(place)
      const steps = 12
      await send('touchStart', from)
      await page.waitForTimeout(rest)
      for (let step = 1; step <= steps; step++) {
        await page.waitForTimeout(16)
        await send('touchMove', { x: from.x + (x * step) / steps, y: from.y + (y * step) / steps })
      }
      await page.waitForTimeout(100)
      await send('touchEnd')
    },
  }
}

/** Behaves like a phone: the page keeps its size, and the keyboard covers a part of it. */
export const openKeyboard = (page: Page, height: number) =>
  page.evaluate((covered) => {
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - covered, configurable: true })
    visualViewport!.dispatchEvent(new Event('resize'))
  }, height)

interface Fixtures {
  openByTouch: (who: Who, path: string) => Promise<{ page: Page; finger: Awaited<ReturnType<typeof useFinger>> }>
}

export const test = base.extend<Fixtures>({
  async openByTouch({ browser, server, clock, startsCold, timezoneId }, use) {
    const windows: Awaited<ReturnType<typeof openWindow>>[] = []
    await use(async (who, path) => {
      const options = { baseURL: server.url, viewport: phone, timezoneId, hasTouch: true, isMobile: true }
      const window = await openWindow(browser, options, startsCold)
      windows.push(window)
      const { page } = window
      await clock.add(page.context())
      await signIn(page.context(), server, who)
      await page.goto(path)
      return { page, finger: await useFinger(page) }
    })
    for (const window of windows) await leaveWindow(window)
  },
})
