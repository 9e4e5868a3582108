import { setTimeout as wait } from 'node:timers/promises'
import type { Browser, BrowserContextOptions, Page } from '@playwright/test'
import { waits } from '../scripts/waits.mjs'

interface Window {
  page: Page
  options: BrowserContextOptions
  /** How many names a page finds here before anybody has added some. */
  names: number
}

/**
 * What journeys of this worker have left, emptied. The process of such a window holds the compiled client: a new one
 * spends more on that than most journeys do on the rest.
 */
const warmWindows: Window[] = []
const mostOfAKind = 3

const isOfKind = (options: BrowserContextOptions) => {
  const kind = JSON.stringify(options)
  return (window: Window) => JSON.stringify(window.options) === kind
}

const countNames = (page: Page) => page.evaluate(() => Object.getOwnPropertyNames(window).length)

// People's browsers show documents; the one for tests doesn't, so it only says so.
export const showsDocuments = () => Object.defineProperty(navigator, 'pdfViewerEnabled', { value: true })

/**
 * Right after a dialog has closed, the client steps back in the browser's history, which stops whatever is just being
 * opened. A person would press once more.
 */
function pressAgain(page: Page) {
  const goto = page.goto.bind(page)
  page.goto = (...address) =>
    goto(...address).catch((error: Error) => {
      if (!error.message.includes('ERR_ABORTED')) throw error
      return goto(...address)
    })
  const reload = page.reload.bind(page)
  page.reload = async (options) => {
    const document = await page.evaluateHandle(() => window.document)
    return reload({ timeout: waits.one, ...options }).catch(async (error: Error) => {
      if (error.name !== 'TimeoutError') throw error
      // The browser doesn't say whether it has stopped, or is only slow.
      const hasStopped = await document.evaluate(() => true).catch(() => false)
      if (hasStopped) return reload(options)
      await page.waitForLoadState()
      return null
    })
  }
}

export async function openWindow(browser: Browser, options: BrowserContextOptions, isCold: boolean): Promise<Window> {
  const warm = isCold ? -1 : warmWindows.findIndex(isOfKind(options))
  if (warm >= 0) return warmWindows.splice(warm, 1)[0]
  const context = await browser.newContext(options)
  await context.addInitScript(showsDocuments)
  const page = await context.newPage()
  pressAgain(page)
  return { page, options, names: await countNames(page) }
}

/**
 * Keeps a window for the next journey if nothing of this one is left in it, and closes it otherwise, also when it can't be
 * emptied soon: a page may refuse to go.
 */
export async function leaveWindow(window: Window) {
  const isKept = warmWindows.filter(isOfKind(window.options)).length < mostOfAKind
  const emptied = isKept && Promise.race([empty(window).catch(() => false), wait(waits.one, false, { ref: false })])
  if (await emptied) warmWindows.unshift(window)
  else await window.page.context().close()
}

const events = ['console', 'dialog', 'download', 'filechooser', 'framenavigated', 'pageerror', 'popup'] as const
const requestEvents = ['request', 'requestfailed', 'requestfinished', 'response', 'websocket'] as const

async function empty({ page, options, names }: Window) {
  const context = page.context()
  for (const event of [...events, ...requestEvents]) page.removeAllListeners(event)
  await page.unrouteAll({ behavior: 'ignoreErrors' })
  await context.unrouteAll({ behavior: 'ignoreErrors' })
  for (const other of context.pages()) if (other !== page) await other.close()
  await page.goto('about:blank')
  await page.mouse.move(0, 0) // as in a new window: outside the page, its wheel would turn nothing
  await page.setViewportSize(options.viewport!)
  await context.setOffline(false)
  await context.clearPermissions()
  await context.clearCookies()
  const browser = await context.newCDPSession(page)
  await browser.send('Storage.clearDataForOrigin', { origin: options.baseURL!, storageTypes: 'all' })
  await browser.send('Page.resetNavigationHistory')
  await browser.detach()
  // A clock or a script that a journey has put into every page can't be taken out again.
  return (await countNames(page)) === names
}
