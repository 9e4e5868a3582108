/**
 * What journeys use: a server of their own, and `open` for its windows.
 *
 * - `clock` tells the time of both, and moves it on. A journey about days and hours begins at a moment of its own:
 *   `test.use({ moment: '2027-02-28T23:50' })`.
 * - The server is like most customers': it sends and takes what `./interface` names, and nothing else. A journey about
 *   more than that says so: `test.use({ habit: 'ids' })`, and likewise for the other habits in `./habits`.
 *   `HABIT=gaps npm run journeys -- tests/chat.journey.ts` sends all others through one.
 * - `DELAY=500 SEED=1 npm run journeys -- tests/chat.journey.ts` holds back each answer: see `./delays`.
 * - A journey fails when a window opens an address that no state has. One about that takes it out of `unknownAddresses`.
 * - Windows are used again, except with `test.use({ startsCold: true })`.
 * - A piece of the gallery has the `test` of `./gallery`.
 */
import { resolve } from 'node:path'
import {
  expect,
  test as base,
  type Browser,
  type BrowserContext,
  type Locator,
  type Page,
  type Request,
} from '@playwright/test'
import { beyondSwitches } from '../src/core/sending/beyondSwitches'
import type { RunningServer, ServerOptions } from '../server/app'
import { demoPassword } from '../server/demo/people'
import { cookieName } from '../server/session'
import { moment } from '../scripts/moment'
import { clock, type Clock } from './clock'
import { holdAnswersBack, holdEventsBack } from './delays'
import { answerBy, findHabit, tellBy, type HabitName } from './habits'
import { watchRequests } from './interface/extra'
import { comeToControls } from './presses'
import { leaveWindow, openWindow, showsDocuments } from './windows'

process.env.QUORVEL_TEST = '1'

export { expect } from '@playwright/test'
export { demoPassword }

export type Who = 'employee' | 'manager' | 'admin' | 'external'
export const emailOf = (who: Who) => `${who}@demo.test`
export const phone = { width: 390, height: 844 }
export const desktop = { width: 1280, height: 800 }

/** Signs in without the sign-in page, for journeys about other things: checking a password is slow on purpose. */
export async function signIn(context: BrowserContext, server: RunningServer, who: Who) {
  const { key } = server.sessions.open(server.people.byName(emailOf(who))!)
  await context.addCookies([{ name: cookieName, value: key, url: server.url, httpOnly: true, sameSite: 'Lax' }])
}

/** Whoever comes back after a lost session reads what hasn't left, as soon as the page is quiet. */
export async function closeReminder(page: Page) {
  const sheet = page.getByRole('dialog').filter({ hasText: 'Pas encore parti' })
  await sheet.getByRole('button', { name: 'Annuler' }).click()
  await expect(sheet).toHaveCount(0)
}

/**
 * The server carries out the next such request, but its answer is lost, and so is the line until the returned function is
 * called: only then can the client find out what has become of it, and its form waits for that. Nothing else is lost.
 */
export async function loseAnswer(page: Page, method: string, address: RegExp) {
  await settle(page)
  let isLost = false
  const find = (url: URL) => url.pathname.startsWith('/api/')
  await page.route(find, async (route) => {
    const request = route.request()
    const isMeant = !isLost && request.method() === method && address.test(new URL(request.url()).pathname)
    if (isMeant) await route.fetch()
    isLost ||= isMeant
    return isLost ? route.abort('connectionreset') : route.fallback()
  })
  return {
    isStored: () => expect.poll(() => isLost).toBe(true),
    /** The line is back, and the browser says so. */
    async restore() {
      await page.unroute(find)
      await page.evaluate(() => void dispatchEvent(new Event('online')))
    },
  }
}

/**
 * Everything is there, also what the page loads ahead in an idle moment: from now on it can do without the line. Quiet alone
 * doesn't tell that of a busy browser.
 */
export async function settle(page: Page) {
  const underWay = new Set<Request>()
  const begin = (request: Request) => request.url().includes('/socket/') || underWay.add(request)
  const end = (request: Request) => underWay.delete(request)
  page.on('request', begin).on('requestfinished', end).on('requestfailed', end)
  await page.waitForLoadState('networkidle')
  await page.evaluate(() => new Promise((resolve) => requestIdleCallback(() => setTimeout(resolve), { timeout: 5000 })))
  await expect.poll(() => underWay.size).toBe(0)
  page.off('request', begin).off('requestfinished', end).off('requestfailed', end)
}

/** How many files the browser keeps for drafts. */
export const countKeptFiles = (page: Page) =>
  page.evaluate(async () => {
    const [database] = await indexedDB.databases()
    if (!database) return 0
    const toPromise = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => (request.onsuccess = () => resolve(request.result)))
    const opened = await toPromise(indexedDB.open(database.name!))
    const count = await toPromise(opened.transaction('files').objectStore('files').count())
    opened.close()
    return count
  })

/** Presses once more after the line is back. By then, the client may have found out by itself that all has arrived. */
export const pressUnlessGone = (button: Locator) =>
  expect(async () => {
    if (await button.isVisible()) await button.click({ timeout: 1000 }) // a longer one would press in the next form
  }).toPass()

/** From the list of accounts on, an administrator does everything for the employee. */
export async function assistEmployee(page: Page) {
  await page.getByRole('searchbox').first().fill('roussel')
  const row = page.getByRole('row').filter({ hasText: 'Camille Roussel' })
  await row.getByRole('button', { name: 'Mode Assistance' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Activer' }).click()
}

/** Opens a card's link in the same window. A click would open a new one. */
export async function followInPlace(link: Locator) {
  await goWithin(link.page(), await link.evaluate((element: HTMLAnchorElement) => element.href))
}

/** After the live channel was cut, each window catches up in its turn, or as soon as somebody does something. */
export const stirUntil = (page: Page, check: () => Promise<void>) =>
  expect(async () => {
    await page.keyboard.press('Shift')
    await check()
  }).toPass()

/** What screen readers are told from now on. */
export const listen = (page: Page) =>
  page.evaluateHandle(() => {
    const said: string[] = []
    const isTold = (node: Node) =>
      (node instanceof Element ? node : node.parentElement)
        ?.closest('[aria-live], [role=log], [role=status], [role=alert]')
        ?.matches(':not([aria-live=off])')
    new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes)
        for (const { textContent } of isTold(target) ? addedNodes : [])
          if (textContent) said.push(textContent.trim().replace(/\s+/g, ' '))
    }).observe(document.body, { childList: true, subtree: true })
    return said
  })

/** Opens another screen without reloading the page. */
export const goWithin = (page: Page, address: string) =>
  page.evaluate((href) => {
    const link = Object.assign(document.createElement('a'), { href })
    document.body.append(link)
    link.click()
    link.remove()
  }, address)

/** Somebody goes to another tab, or comes back. */
export const hide = (page: Page, isHidden: boolean) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { value, configurable: true })
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  }, isHidden)

/** The window is hidden for a moment: the feed leaves the frame in which the next start draws its first post. */
export async function leavePostFrame(page: Page) {
  // Only the second visit keeps a place for what stands above the posts.
  await page.waitForFunction(() =>
    ['hasScheduledPosts', 'hasSuggestedPost'].every((name) => `quorvel.noted.${name}` in localStorage),
  )
  await page.reload()
  await page.locator('[data-post] a').first().waitFor()
  await hide(page, true)
  await page.waitForFunction(() => 'quorvel.noted.postFrame' in localStorage)
  await hide(page, false)
}

/** Busy browsers tell late what has come into view, and then several things at once. */
export const delayViewReports = (page: Page) =>
  page.addInitScript(() => {
    const Observer = IntersectionObserver
    // The second name shows that the window can't be used for another journey.
    window.IntersectionObserver = (window as { LateObserver?: typeof Observer }).LateObserver = class extends Observer {
      constructor(report: IntersectionObserverCallback, options?: IntersectionObserverInit) {
        const waiting: IntersectionObserverEntry[] = []
        super((entries, observer) => {
          if (!waiting.length) setTimeout(() => report(waiting.splice(0), observer), 1000)
          waiting.push(...entries)
        }, options)
      }
    }
  })

/** Delays some of the client's files until the returned function is called. */
export async function holdBack(page: Page, files: RegExp) {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route(files, async (route) => {
    await released
    await route.continue()
  })
  return release
}

/**
 * All servers of a worker have one address, so that its windows know the client's files again. It lies below the ports
 * that connections take for themselves: one of those could hold it between two journeys.
 */
const port = 22_000 + (process.pid % 10_000)
/** The one that journeys share runs beside the others, and above 10080, which browsers refuse to open. */
const sharedPort = port - 10_000

async function startServer(habitName: HabitName | null, options: ServerOptions) {
  const { createServer } = await import('../server/app')
  const habit = findHabit(habitName)
  const unnamed: string[] = []
  const server = await createServer({
    port,
    prepare(pages) {
      holdAnswersBack(pages)
      watchRequests(pages, habit, (extra, { method, url }, reply) => {
        unnamed.push(`${method} ${url} ${extra}`)
        return reply.code(400).send({ message: 'This form should not contain extra fields.' })
      })
      answerBy(habit, pages)
    },
    ...options,
  })
  for (const name of Object.values(beyondSwitches)) server.settings.setFlag(name, habit.knowsWriteIds)
  tellBy(habit, server.live)
  holdEventsBack(server.live)
  return {
    ...server,
    async close() {
      await server.close()
      expect(unnamed, 'members that tests/interface/requests.ts does not name').toEqual([])
    },
  }
}

/** The client shows the home screen instead, where a journey might go on as if it had been meant. */
const unknownAddresses: string[] = []
export const watchAddresses = (browser: Browser) =>
  browser.on('context', (context) =>
    context.on('console', (message) => {
      if (message.text().includes('No screen has this address'))
        unknownAddresses.push(new URL(message.page()!.url()).pathname)
    }),
  )

const builtClient = resolve(process.env.QUORVEL_DIST ?? 'dist')

/**
 * What belongs to a worker stands here for all journeys, and is only made where one asks for it: a worker can't go on with
 * those that have others, and a new one spends more on its first page than most journeys do on the rest.
 */
interface SharedFixtures {
  sharedServer: RunningServer
}

interface Fixtures {
  /** Where the client is that the server hands out. */
  distDir: string
  /** What sets the server apart from most: see `habits.ts`. */
  habit: HabitName | null
  /** A separate server for this test, with fresh demo data. */
  server: RunningServer
  /** When the journey begins. One about days and hours chooses its own. */
  moment: string
  /** The time of the server and of all windows. */
  clock: Clock
  /** Those that windows have opened although no state has them. */
  unknownAddresses: string[]
  /** For journeys about the start itself: none of their windows has loaded the client before. */
  startsCold: boolean
  /** Opens a separate window in which this person is signed in. */
  open: (who: Who | null, path?: string, viewport?: typeof phone) => Promise<Page>
}

export const test = base.extend<Fixtures, SharedFixtures>({
  distDir: builtClient,
  startsCold: [false, { option: true }],
  unknownAddresses: [
    async ({}, use) => {
      unknownAddresses.length = 0
      await use(unknownAddresses)
      expect(unknownAddresses, 'addresses that no state has').toEqual([])
    },
    { auto: true },
  ],
  habit: [(process.env.HABIT as HabitName) ?? null, { option: true }],
  moment: [moment, { option: true }],
  clock: async ({ moment }, use) => {
    clock.begin(moment)
    await use(clock)
    await clock.end()
  },
  server: async ({ distDir, clock, habit }, use) => {
    const server = await startServer(habit, { distDir, clock: clock.now })
    await use(server)
    await server.close()
  },
  // Normal browsers can show PDF files. The one for tests can't, but says that it can.
  context: async ({ context, clock }, use) => {
    await context.addInitScript(showsDocuments)
    await clock.add(context)
    await use(context)
  },
  baseURL: async ({ server }, use) => use(server.url),
  open: async ({ browser, server, clock, startsCold, timezoneId }, use) => {
    const windows: Awaited<ReturnType<typeof openWindow>>[] = []
    await use(async (who, path = '/', viewport = desktop) => {
      const window = await openWindow(browser, { baseURL: server.url, viewport, timezoneId }, startsCold)
      windows.push(window)
      const { page } = window
      comeToControls(page)
      await clock.add(page.context())
      if (who) await signIn(page.context(), server, who)
      await page.goto(path)
      return page
    })
    for (const window of windows) await leaveWindow(window)
  },
  browser: [
    async ({ browser }, use) => {
      watchAddresses(browser)
      await use(browser)
    },
    { scope: 'worker' },
  ],
  sharedServer: [
    async ({}, use) => {
      clock.begin(moment)
      const options = { port: sharedPort, distDir: builtClient, clock: clock.now }
      const server = await startServer((process.env.HABIT as HabitName) ?? null, options)
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],
})

/** For journeys that change no data: they share one server for each worker. */
export const testWithSharedServer = test.extend({ server: ({ sharedServer }, use) => use(sharedServer) })
