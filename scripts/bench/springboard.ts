import type { Browser, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { phone, signIn } from '../../tests/fixtures'
import { median } from './measures'

const rounds = 9
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

interface Opening {
  time: number
  /** What the panel has asked the server for. */
  requests: string[]
  markup: string
  widgets: number
}

/** From the press to the frame in which every widget on the screen shows what it holds. */
const measureOpening = (page: Page) =>
  page.evaluate(async (): Promise<Opening> => {
    performance.clearResourceTimings()
    const button = [...document.querySelectorAll<HTMLElement>('nav button')].find((each) =>
      each.textContent!.includes('Raccourcis'),
    )!
    const pressed = performance.now()
    button.click()
    // One without anything in it waits for its code.
    const waiting = '.springboard .widget:empty, .springboard .placeholder'
    while (
      !document.querySelector('.springboard .widget') ||
      [...document.querySelectorAll(waiting)].some((each) => each.getBoundingClientRect().top < innerHeight)
    )
      await new Promise(requestAnimationFrame)
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    const time = performance.now() - pressed
    await new Promise((resolve) => setTimeout(resolve, 1000))
    const panel = document.querySelector('.springboard')!
    const requests = performance
      .getEntriesByType('resource')
      .filter((entry) => (entry as PerformanceResourceTiming).initiatorType === 'fetch')
      .map(({ name }) => name)
    return { time, requests, markup: panel.outerHTML, widgets: panel.querySelectorAll('.widget').length }
  })

/** The least that a browser can do: the same requests side by side, and the client's own markup. */
const toBarePage = (page: Page, { requests, markup }: Opening) =>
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

/** A colleague writes: which widgets of the open panel change. */
async function countChanges({ chat, people }: RunningServer, page: Page) {
  await page.evaluate(() => {
    const changed = new Set<Element>()
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        const widget = (target instanceof Element ? target : target.parentElement)?.closest('.widget')
        if (widget) changed.add(widget)
      }
    }).observe(document.querySelector('.springboard')!, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    Object.assign(window, { changedWidgets: changed })
  })
  const employee = people.byName('employee@demo.test')!
  const channel = chat.channels.find(({ members }) => members.some(({ id }) => id === employee.id))!
  const writer = people.all.get(channel.members.find(({ id }) => id !== employee.id)!.id)!
  chat.write(channel, writer, { content: 'La livraison est là.' })
  await pause(1500)
  return page.evaluate(() => (window as unknown as { changedWidgets: Set<Element> }).changedWidgets.size)
}

type Tell = (label: string, client: number, bare?: number, unit?: string) => void

/** How the phone's home of widgets opens for the first time in a page. */
export async function benchSpringboard(
  browser: Browser,
  server: RunningServer,
  setBarePage: (html: string) => void,
  tell: Tell,
) {
  const context = await browser.newContext({ viewport: phone, locale: 'fr-FR', timezoneId: 'Europe/Paris' })
  await signIn(context, server, 'employee')
  const page = await context.newPage()
  const open = async () => {
    await page.goto(`${server.url}/posts`)
    await page.waitForLoadState('networkidle')
    await pause(500)
    return measureOpening(page)
  }
  const first = await open()
  setBarePage(await toBarePage(page, first))
  const bare = await context.newPage()
  const times: Record<'client' | 'bare', number[]> = { client: [], bare: [] }
  for (let round = 0; round < rounds; round++) {
    await page.bringToFront()
    times.client.push((await open()).time)
    await bare.bringToFront()
    await bare.goto(`${server.url}/bare`)
    await pause(500)
    times.bare.push(await bare.evaluate(() => (window as unknown as { openPanel(): Promise<number> }).openPanel()))
  }
  await bare.close()
  tell(`The springboard opens with ${first.widgets} widgets`, median(times.client), median(times.bare), ' ms')
  await page.bringToFront()
  tell('  widgets that a message changes', await countChanges(server, page), 1)
  await context.close()
}
