/*
 * Measures three heavy screens in a real browser: a calendar month full of events, a long table,
 * and a post with thousands of comments. Each benchmark first puts copies of existing records into
 * the running server, then opens a page as the manager, lets a measuring function act on it, and
 * reports through `tell`. The month is also measured on a page with little more than the calendar
 * library, for comparison. The inserted records stay in the server, so the table counts on the
 * month's posts being there already.
 */
import type { Browser } from '@playwright/test'
import { build } from 'esbuild'
import type { RunningServer } from '../../server/app'
import { demoWorkspaces } from '../../server/demo/workspaces'
import { allAnswers, storeAnswers } from '../../server/records/postAnswers'
import { amount, getLateShare, measureFrames, measureWork, median, pause, turns, type Tell } from './measures'
import { follow, openWindow, type MeasuredPage } from './pages'
import type { Bench } from './server'

const { windows, works } = demoWorkspaces
export const monthPath = `/calendar/category/2/workspace/${works}`

/**
 * The route has to exist before `goto`, or the request for `/bare-month` would go to the server.
 * The bare page is answered under the server's own address, so its relative request to `/api`
 * reaches the same server as the client's.
 */
async function open(browser: Browser, server: RunningServer, path: string, html?: string) {
  const page = await openWindow(browser, server, 'manager')
  if (html) await page.route('**/bare-month', (route) => route.fulfill({ contentType: 'text/html', body: html }))
  const measured = await follow(page)
  await page.goto(server.url + path)
  return measured
}

/** The first day of next month. */
function getNextMonth() {
  const date = new Date()
  // Day 1 exists in every month, and month 12 rolls over: in December this gives 1 January of the
  // next year.
  return new Date(date.getFullYear(), date.getMonth() + 1, 1)
}
/**
 * Swedish dates read year-month-day with zeros, in local time; `toISOString` would give the day
 * before wherever local midnight is ahead of UTC.
 */
const toText = (date: Date) => date.toLocaleDateString('sv')

/** Adds posts of a form, each with a date in next month. */
export function addMonth({ posts }: RunningServer, count: number) {
  // The list is taken before the loop, so copies aren't copied again. It must not be empty: `index
  // % 0` is NaN, and there would be no post to take apart.
  const known = posts.all.filter(({ workspaceId }) => workspaceId === works)
  for (let index = 0; index < count; index++) {
    const { id: _id, ...post } = known[index % known.length]
    const day = getNextMonth()
    // Days 1 to 28 exist in every month: index 27 gives the 28th, index 28 the 1st again. So 300
    // posts put 10 or 11 on each of these days.
    day.setDate(1 + (index % 28))
    const answers = allAnswers(post).map((answer) =>
      [15, 16].includes(answer.inputId) ? { ...answer, date: `${toText(day)} 08:00:00` } : answer,
    )
    posts.all.insert({ ...post, answers: storeAnswers(answers) })
  }
}

/** The same calendar library with the same events, without the client. */
async function createBareMonth() {
  const script = `
    import { Calendar } from '@fullcalendar/core'
    import dayGrid from '@fullcalendar/daygrid'
    const calendar = new Calendar(document.querySelector('main'), {
      plugins: [dayGrid], initialView: 'dayGridMonth', headerToolbar: false, height: 'auto', dayMaxEventRows: 4,
    })
    calendar.render()
    document.querySelector('button').onclick = async () => {
      const time = ${getNextMonth().getTime() / 1000}
      calendar.next()
      const items = await (await fetch('/api/workspaces/${works}/posts/calendar?timestamp=' + time)).json()
      calendar.setOption('events', items.map(({ post }) => {
        const find = (id) => post.workspace_form_input_values.find((value) => value.workspace_form_input.id === id)
        return { title: find(11)?.text, start: find(15)?.date.slice(0, 10), color: post.post_status?.color, allDay: true }
      }))
    }`
  const { outputFiles } = await build({
    stdin: { contents: script, resolveDir: process.cwd() },
    bundle: true,
    minify: true,
    write: false,
  })
  // The button has the name that `measureMonth` presses, so the same steps drive this page and the
  // client.
  return `<!doctype html><button>Suivant</button><main></main><script type="module">${outputFiles[0].text}</script>`
}

/** Script, style and layout from the press to the month with its events. */
async function measureMonth(measured: MeasuredPage) {
  const { page } = measured
  await page.waitForSelector('.fc-daygrid')
  await pause(1000)
  const show = async () => {
    await page.getByRole('button', { name: 'Suivant' }).click()
    await page.waitForFunction(() => document.querySelectorAll('.fc-event').length > 60)
  }
  const work = await measureWork(measured, show, 500)
  await page.context().close()
  return work
}

async function measureTable({ page }: MeasuredPage) {
  await page.waitForSelector('tbody .eye')
  const sorts = await page.evaluate(async () => {
    const sorts: number[] = []
    for (const button of document.querySelectorAll<HTMLElement>('thead button')) {
      const start = performance.now()
      button.click()
      // The frame callback runs before the browser lays out and paints, the timeout after it, so
      // the time includes style and layout of the sorted rows.
      await new Promise<number>(requestAnimationFrame)
      await new Promise((resolve) => setTimeout(resolve))
      sorts.push(performance.now() - start)
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
    return sorts
  })
  return { sorts, frames: await measureFrames(page, '[role=region]:has(> table)', 400) }
}

/** A month with 300 events, and a table of 2,000 rows. */
export async function benchViews({ browser, server }: Bench, tell: Tell) {
  addMonth(server, 300)
  const html = await createBareMonth()
  const months: [client: number[], bare: number[]] = [[], []]
  // The two pages take turns, so that a machine that slows down for a while affects both medians.
  for (let round = 0; round < turns(5); round++) {
    months[0].push(await measureMonth(await open(browser, server, monthPath)))
    months[1].push(await measureMonth(await open(browser, server, '/bare-month', html)))
  }
  tell('A month with 300 events: work', median(months[0]), median(months[1]), ' ms')

  // Added to the 300 posts above, 1,700 more make the 2,000 rows of the label.
  addMonth(server, amount(1700))
  const table = await open(browser, server, `/tables/category/2/workspace/${works}?filters=created_at%3Dall`)
  const { sorts, frames } = await measureTable(table)
  await table.page.context().close()
  tell('A table of 2,000 rows sorts, at worst', Math.max(...sorts), undefined, ' ms')
  tell('  frames later than 17 ms while scrolling', getLateShare(frames), undefined, ' %')
  tell('  the longest', Math.max(...frames), undefined, ' ms')
}

/** A post opens from its tile, with 5,000 comments below it. */
export async function benchComments({ browser, server }: Bench, tell: Tell) {
  const { posts, discussions, people } = server
  const { id: _id, ...comment } = discussions.comments.find(
    ({ kind, waiting_for_review, isReviewInstruction, statusId }) =>
      kind === 'post' && !waiting_for_review && !isReviewInstruction && !statusId,
  )!
  const persons = people.all.all()
  const shown = posts.all.filter(({ workspaceId }) => workspaceId === windows)
  // The comments go to the newest post, and the press below lands on the first opener of the tile
  // page: the measurement counts on both being the same post.
  const [{ id: subjectId }] = shown.toSorted((one, other) => other.created_at.localeCompare(one.created_at))
  for (let index = 0; index < amount(5000); index++)
    discussions.comments.insert({ ...comment, subjectId, personId: persons[index % persons.length].id })
  const measured = await open(browser, server, `/tile/category/2/workspace/${windows}`)
  const opener = measured.page.locator('.tile-card .open, .body .open').first()
  await opener.waitFor()
  await pause(1500)
  const work = await measureWork(measured, async () => {
    await opener.click()
    await measured.page.locator('.comment-list .link-button').waitFor()
  })
  await measured.page.context().close()
  tell('A post with 5,000 comments opens: work', work, undefined, ' ms')
}
