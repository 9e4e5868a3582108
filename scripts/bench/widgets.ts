import type { Browser, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { Widgets } from '../../server/records/widgets'
import { median, pause, turns, type Tell } from './measures'
import { openWindow } from './pages'
import type { Bench } from './server'

const count = 60
/** Opens the widgets of the phone's home. */
const openButton = 'tr:last-child .button.is-primary'

/** The demo's widgets once more, until there are enough. */
function addWidgets({ store, organisation, clock }: RunningServer) {
  const widgets = new Widgets(store, organisation, clock)
  const known = widgets.list('homepage', 3)
  const copied = known.filter(({ type }) => !type.startsWith('section'))
  for (let index = known.length; index < count; index++)
    widgets.save('homepage', { ...copied[index % copied.length], id: null })
}

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  /** Microseconds that the page itself has computed, however busy the machine is. */
  tdur?: number
  args?: { name?: string }
}

/** How long the longest task of the page computes, in ms: a frame comes late when that is more than 16.7. */
async function measureTask(browser: Browser, page: Page, act: () => Promise<unknown>) {
  await browser.startTracing(page, { categories: ['toplevel', 'devtools.timeline', '__metadata'] })
  await pause(500) // tracing itself keeps the browser busy at first
  await act()
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  const mains = traceEvents.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain')
  const own = traceEvents.filter((event) => mains.some(({ pid, tid }) => event.pid === pid && event.tid === tid))
  const begin = Math.min(...own.flatMap(({ ts }) => ts || [])) + 400_000
  const tasks = own.filter(({ name, ts }) => name.endsWith('RunTask') && ts > begin)
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1000
}

async function visit(page: Page, url: string) {
  await page.goto(`${url}/admin/springboard`)
  await page.waitForSelector(openButton)
  await pause(1000)
}

/** From the press to the frame in which the list is on the screen. */
const open = (page: Page) =>
  page.evaluate(async (openButton) => {
    const pressed = performance.now()
    document.querySelector<HTMLElement>(openButton)!.click()
    while (!document.querySelector('.widget-row')) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - pressed
  }, openButton)

/** The first widget is dragged down past the others, and back up. */
async function drag(page: Page) {
  const { x, y, width, height } = (await page.locator('.handle').first().boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  for (const place of [500, y, 500]) await page.mouse.move(x + width / 2, place, { steps: turns(60) })
  await page.mouse.up()
  await pause(500)
}

/** How 60 widgets open for whoever arranges them, and how they are put in order. */
export async function benchWidgets({ browser, server }: Bench, tell: Tell) {
  addWidgets(server)
  const page = await openWindow(browser, server, 'admin')
  page.on('dialog', (question) => question.accept())
  /** Reports the quickest of several rounds: other programs on the machine slow the others. */
  async function tellTask(label: string, act: () => Promise<unknown>, prepare = async () => {}) {
    const longest = []
    for (let round = 0; round < turns(5); round++) {
      await prepare()
      longest.push(await measureTask(browser, page, act))
    }
    tell(label, Math.min(...longest), undefined, ' ms')
  }

  const openings = []
  for (let round = 0; round < turns(5); round++) {
    await visit(page, server.url)
    openings.push(await open(page))
  }
  tell(`${count} widgets open in their editor`, median(openings), undefined, ' ms')
  const openAll = () => open(page).then(() => pause(1500))
  await tellTask('  the longest task', openAll, () => visit(page, server.url))
  tell('  previews that are drawn', await page.locator('.beside .widgets > .item').count())
  await tellTask('One is dragged past the others: longest task', () => drag(page))
  await page.locator('.widget-row .name').nth(2).click()
  await page.locator('.widget-form input').first().focus()
  const type = () => page.keyboard.type('Nos magasins', { delay: 50 }).then(() => pause(1000))
  await tellTask('Its title is typed: longest task', type)
  await page.context().close()
}
