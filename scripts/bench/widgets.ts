import type { Browser, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { Widgets } from '../../server/records/widgets'
import { desktop, signIn } from '../../tests/fixtures'
import { median } from './measures'

type Tell = (label: string, client: number, bare?: number, unit?: string) => void

const count = 60
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** The demo's widgets once more, until there are enough. */
function addWidgets({ store, organisation, clock }: RunningServer) {
  const widgets = new Widgets(store, organisation, clock)
  const known = widgets.list('homepage', 3)
  const copied = known.filter(({ type }) => !type.startsWith('section'))
  for (let index = known.length; index < count; index++)
    widgets.save('homepage', { ...copied[index % copied.length], id: null })
}

/** Notes how long each frame takes until `stopFrames` is called. */
const startFrames = (page: Page) =>
  page.evaluate(() => {
    const frames: number[] = []
    let last = performance.now()
    let isOver = false
    const note = (now: number) => {
      frames.push(now - last)
      last = now
      if (!isOver) requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
    Object.assign(window, { stopFrames: () => ((isOver = true), frames.slice(1)) })
  })
const stopFrames = (page: Page) => page.evaluate(() => (window as unknown as { stopFrames(): number[] }).stopFrames())

/** From the press to the frame in which the list is on the screen. */
async function open(page: Page, url: string) {
  await page.goto(`${url}/admin/springboard`)
  await page.waitForLoadState('networkidle')
  await startFrames(page)
  const time = await page.evaluate(async () => {
    const pressed = performance.now()
    document.querySelector<HTMLElement>('tr:last-child .button.is-primary')!.click()
    while (!document.querySelector('.widget-row')) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - pressed
  })
  await pause(1500)
  return { time, frames: await stopFrames(page) }
}

/** The first widget is dragged down past the others, and back up. */
async function drag(page: Page) {
  const { x, y, width, height } = (await page.locator('.handle').first().boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + 40, { steps: 5 })
  await startFrames(page)
  for (const place of [500, y, 500]) await page.mouse.move(x + width / 2, place, { steps: 60 })
  await page.mouse.up()
  await pause(500)
  return stopFrames(page)
}

async function typeTitle(page: Page) {
  await page.locator('.widget-row .name').nth(2).click()
  await page.locator('.widget-form input').first().focus()
  await startFrames(page)
  await page.keyboard.type('Les nouvelles de nos magasins', { delay: 50 })
  await pause(1000)
  return stopFrames(page)
}

/** How 60 widgets open for whoever arranges them, and how they are put in order. */
export async function benchWidgets(browser: Browser, server: RunningServer, tell: Tell) {
  addWidgets(server)
  const context = await browser.newContext({ viewport: desktop, locale: 'fr-FR', timezoneId: 'Europe/Paris' })
  await signIn(context, server, 'admin')
  const page = await context.newPage()
  page.on('dialog', (question) => question.accept())
  const tellFrames = (frames: number[]) => {
    const late = frames.filter((frame) => frame > 17.7).length
    tell('  frames later than 17 ms', (100 * late) / frames.length, undefined, ' %')
    tell('  the longest', Math.max(...frames), undefined, ' ms')
  }

  const openings = []
  for (let round = 0; round < 5; round++) openings.push(await open(page, server.url))
  tell(`${count} widgets open in their editor`, median(openings.map(({ time }) => time)), undefined, ' ms')
  tell('  the longest frame', median(openings.map(({ frames }) => Math.max(...frames))), undefined, ' ms')
  tell('  previews that are drawn', await page.locator('.beside .widgets > .item').count())
  const dragged = await drag(page)
  tell('A widget is dragged past others: frames', dragged.length)
  tellFrames(dragged)
  const typed = await typeTitle(page)
  tell('A title is typed: frames', typed.length)
  tellFrames(typed)
  await context.close()
}
