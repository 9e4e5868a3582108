import type { Page } from '@playwright/test'
import { median, pause, turns } from './measures'

const rounds = 9

/** Something that a press opens within a page, described by selectors. */
interface Panel {
  button: string
  label: string
  panel: string
  /** Its entries, and the placeholders shown until they are loaded. */
  entry: string
  waiting: string
}

/** What the client has drawn, and what it has asked the server for. */
interface Drawing {
  requests: string[]
  markup: string
}

/** What an element shows, and what the page has asked for since its resource timings were cleared. */
export const readDrawing = (page: Page, selector: string) =>
  page.evaluate((selector): Drawing => {
    const requests = performance
      .getEntriesByType('resource')
      .filter((resource) => (resource as PerformanceResourceTiming).initiatorType === 'fetch')
      .map(({ name }) => name)
    return { requests, markup: document.querySelector(selector)!.outerHTML }
  }, selector)

/** How long people hold a button down: the client may use that time, but it doesn't count as waiting. */
const pressTime = 80

/** From the click to the frame in which everything on the screen shows what it holds. */
export const measureOpening = (page: Page, opened: Panel) =>
  page.evaluate(
    async ({ button, label, panel, entry, waiting, pressTime }) => {
      performance.clearResourceTimings()
      const opener = [...document.querySelectorAll<HTMLElement>(button)].find((each) =>
        each.textContent!.includes(label),
      )!
      const [entries, blanks] = [entry, waiting].map((selector) => `${panel} :is(${selector})`)
      opener.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      await new Promise((resolve) => setTimeout(resolve, pressTime))
      const pressed = performance.now()
      opener.click()
      while (
        !document.querySelector(entries) ||
        [...document.querySelectorAll(blanks)].some((each) => each.getBoundingClientRect().top < innerHeight)
      )
        await new Promise(requestAnimationFrame)
      // This frame is still being drawn: wait until it is on the screen.
      await new Promise((resolve) => setTimeout(resolve))
      return performance.now() - pressed
    },
    { ...opened, pressTime },
  )

/** The least that a browser can do: the same requests side by side, and the client's own markup. */
export const toBarePage = (page: Page, { requests, markup }: Drawing) =>
  page.evaluate(
    ([requests, markup]) => {
      const script = `window.openPanel = async () => {
        const pressed = performance.now()
        await Promise.all(${JSON.stringify(requests)}.map(async (address) => (await fetch(address)).text()))
        document.querySelector('#place').innerHTML = ${JSON.stringify(markup).replaceAll('<', '\\u003c')}
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
        return performance.now() - pressed
      }`
      const styles = [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML).join('')
      return `<!doctype html><html lang="fr"><head><base href="/">${styles}</head>
        <body><div id="place"></div><script type="module">${script}</script></body></html>`
    },
    [requests, markup] as const,
  )

/** How long something takes to open for the first time in a page, and a bare page in turn with it. */
export async function compareOpenings(page: Page, address: string, panel: Panel, setBarePage: (html: string) => void) {
  const open = async () => {
    await page.bringToFront()
    await page.goto(address)
    await page.waitForLoadState('networkidle')
    await pause(500)
    return measureOpening(page, panel)
  }
  await open()
  await pause(1000)
  const entries = await page.locator(`${panel.panel} :is(${panel.entry})`).count()
  setBarePage(await toBarePage(page, await readDrawing(page, panel.panel)))
  const bare = await page.context().newPage()
  const times: Record<'client' | 'bare', number[]> = { client: [], bare: [] }
  for (let round = 0; round < turns(rounds); round++) {
    times.client.push(await open())
    await pause(1000)
    await bare.bringToFront()
    await bare.goto(new URL('/bare', address).href)
    await pause(500)
    times.bare.push(await bare.evaluate(() => (window as unknown as { openPanel(): Promise<number> }).openPanel()))
  }
  await bare.close()
  await page.bringToFront()
  return { client: median(times.client), bare: median(times.bare), entries }
}
