import type { RunningServer } from '../../server/app'
import type { Page } from '@playwright/test'
import { readMetrics, type MeasuredPage } from './pages'

/** Prints a line: the client's figure, and that of a bare page where there is one. */
export type Tell = (label: string, client: number, bare?: number, unit?: string) => void

export const median = (values: number[]) => values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)]

/** A trial does everything once, with little data: it shows that each part still runs, and its figures say nothing. */
export const trial = { isOn: false }

/** How often something is measured. */
export const turns = (count: number) => (trial.isOn ? 1 : count)
/** How many records there are. */
export const amount = (count: number) => (trial.isOn ? Math.min(count, 50) : count)

/** Lets the page come to rest. */
export const pause = (time: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, trial.isOn ? Math.min(time, 200) : time))

/** In percent. A frame is due every 16.7 ms, and the clock isn't exact. */
export const getLateShare = (frames: number[], limit = 17.7) =>
  (100 * frames.filter((frame) => frame > limit).length) / frames.length

/** Script, style and layout while something happens, and a little after, in milliseconds. */
export async function measureWork(measured: MeasuredPage, act: () => Promise<unknown>, after = 150) {
  const before = await readMetrics(measured)
  await act()
  await pause(after)
  const now = await readMetrics(measured)
  const parts = ['ScriptDuration', 'RecalcStyleDuration', 'LayoutDuration']
  return parts.reduce((sum, part) => sum + now[part] - before[part], 0) * 1000
}

/** The work for each key typed, including what follows it: drafts, searches, previews. */
export async function measureKeys(measured: MeasuredPage, text = 'Une réponse assez longue pour que cela compte.') {
  return (await measureWork(measured, () => measured.page.keyboard.type(text, { delay: 60 }), 600)) / text.length
}

interface Change {
  /** From the event's arrival to the changed card on the screen. */
  time: number
  /** Script, style and layout. */
  work: number
  cards: number
}

/** What a page does when somebody changes the post; `act` makes that change on the server. */
export async function measureChange(measured: MeasuredPage, event: string, act: () => Promise<unknown>) {
  const { page } = measured
  await page.evaluate(() => Object.assign(window.marks, { events: {}, changedAt: 0, changedCards: [] }))
  const work = await measureWork(measured, async () => {
    await act()
    await page.waitForFunction((event) => window.marks.events[event] && window.marks.changedAt, event)
  })
  const { events, changedAt, changedCards } = await page.evaluate(() => window.marks)
  return { time: changedAt - events[event], work, cards: changedCards.length } satisfies Change
}

/** A post in the middle of the list that can be liked; it comes into view. */
export function findPost({ page }: MeasuredPage) {
  return page.evaluate(async () => {
    const ids = [...document.querySelectorAll<HTMLElement>('[data-post]')].map(({ dataset }) => dataset.post)
    const middle = Math.floor(ids.length / 2)
    // A busy browser draws late what has come into view.
    for (const patience of [300, 2000])
      for (const id of [...ids.slice(middle), ...ids.slice(0, middle)]) {
        const card = `[data-post="${id}"]`
        document.querySelector(card)!.scrollIntoView({ block: 'center' })
        await new Promise((resolve) => setTimeout(resolve, patience))
        if (document.querySelector(`${card} .counter .icon-like`)) return Number(id)
      }
    throw new Error('No post here can be liked')
  })
}

/** Scrolls on, 2,400 pixels a second, to the end or for so many frames, and answers how long each of them took. */
export const measureFrames = (page: Page, selector: string, count = 0) =>
  page.evaluate(
    async ([selector, count]) => {
      const scroller = document.querySelector(selector)!
      const frames: number[] = []
      let last = await new Promise<number>(requestAnimationFrame)
      while (count ? frames.length < count : scroller.scrollTop + scroller.clientHeight < scroller.scrollHeight - 1) {
        scroller.scrollTop += 40
        const now = await new Promise<number>(requestAnimationFrame)
        frames.push(now - last)
        last = now
      }
      return frames
    },
    [selector, trial.isOn ? 9 : count] as const,
  )

/** Measures the list of posts from a position on: 0 is its top, 0.5 its middle. */
export async function measureListFrames({ page }: MeasuredPage, part: number) {
  await page.evaluate((part) => {
    const scroller = document.querySelector('.scrollable')!
    scroller.scrollTop = scroller.scrollHeight * part
  }, part)
  await pause(1000)
  return measureFrames(page, '.scrollable', 400)
}

/** Megabytes of script memory and thousands of nodes, after garbage collection. */
export async function measureMemory(measured: MeasuredPage) {
  await pause(1500)
  await measured.protocol.send('HeapProfiler.collectGarbage')
  const { JSHeapUsedSize, Nodes } = await readMetrics(measured)
  return { heap: JSHeapUsedSize / 1e6, nodes: Nodes / 1000 }
}

/** Adds copies of the demo's posts to the employee's feed. */
export function addPosts({ posts }: RunningServer, count: number) {
  const known = posts.all.filter((post) => posts.isPublished(post))
  const oldest = known.reduce((date, { created_at }) => (created_at < date ? created_at : date), '9')
  for (let index = 0; index < count; index++) {
    const { id: _id, ...post } = known[index % known.length]
    const created_at = oldest.replace(/^\d+/, (year) => String(Number(year) - 1 - Math.floor(index / known.length)))
    posts.all.insert({ ...post, created_at, edited_at: created_at, updated_at: created_at })
  }
}
