/*
 * Measures the ranking of users in a large company: late frames while it scrolls, and the work of
 * sorting and turning pages. The client's page is opened first, since the bare page is made from
 * its finished markup. Both then do the same steps in turn, and in each pair of lists index 0 is
 * the client and index 1 the bare page. Last, a new window counts the chart files that are
 * requested before and after the first chart.
 */
import type { Browser, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { amount, getLateShare, median, pause, turns, type Tell } from './measures'
import { follow, openWindow, readMetrics, type MeasuredPage } from './pages'
import type { Bench } from './server'

/** Adds copies of the demo's colleagues. All share one portrait: drawing new pictures takes longer than the table. */
function addPeople({ people }: RunningServer, total: number) {
  const known = people.all.filter(({ enabled, roles }) => enabled && roles.includes('ROLE_INTERNAL'))
  // The known people get the first one's portrait before they are copied, so the copies have it
  // too. With nobody enabled and internal, this line throws.
  const [{ image_profile_name }] = known
  for (const { id } of known) people.all.update(id, { image_profile_name })
  // The people already there count towards the total: from 40 to 20,000 it adds 19,960, numbered
  // 40 to 19,999.
  for (let index = people.all.size; index < total; index++) {
    const { id: _id, ...person } = known[index % known.length]
    const email = `colleague${index}@orival.test`
    const full_name = `${person.full_name} ${index}`
    people.all.insert({ ...person, email, username: email, last_name: `${person.last_name} ${index}`, full_name })
  }
}

async function show(page: Page, address: string) {
  const measured = await follow(page, 'threadTicks')
  await page.goto(address)
  await page.waitForSelector('tbody td')
  await pause(2000)
  return measured
}

/** What the page computes from the press on a button until other rows are painted. */
async function measurePress(measured: MeasuredPage, name: string) {
  const { page } = measured
  await page.bringToFront()
  const rows = await page.locator('table').textContent()
  const before = await readMetrics(measured)
  await page.evaluate((name) => {
    const buttons = [...document.querySelectorAll<HTMLElement>('button')]
    buttons.find(({ innerText }) => innerText.trim() === name)!.click()
  }, name)
  // Runs in the page, where the outer rows do not exist, so they are handed over as an argument.
  // Asking every 100 ms rather than at each frame keeps the cost of the waiting itself low in the
  // measured work.
  const isChanged = (rows: string | null) => document.querySelector('table')!.textContent !== rows
  await page
    .waitForFunction(isChanged, rows, { polling: 100 })
    .catch(() => Promise.reject(new Error(`${name} changes nothing`)))
  await pause(1500)
  const after = await readMetrics(measured)
  // TaskDuration is in seconds: from 2.31 to 2.36 makes 50 ms.
  return (after.TaskDuration - before.TaskDuration) * 1000
}

/** The same table without the client: it sends the same request and writes its rows again. */
const bareScript = `<script type="module">
const table = document.querySelector('table')
document.onclick = async () => {
  await (await fetch('/api/stats/users/ranking?page=1&count=25&onlyEmployees=true&sortBy=17:desc&t=' + Date.now())).json()
  const rows = [...table.tBodies].reverse().map((body) => body.outerHTML)
  for (const body of [...table.tBodies]) body.remove()
  table.insertAdjacentHTML('beforeend', rows.join(''))
}
</script>`

/** Scrolls down and up, then right and left; answers how long each frame took. */
const measureScrolling = (page: Page) =>
  page.evaluate(
    async (count) => {
      const scroller = document.querySelector<HTMLElement>('.scroller')!
      const name = scroller.querySelector('tbody td')!
      const place = name.getBoundingClientRect().left
      const frames: number[] = []
      let last = await new Promise<number>(requestAnimationFrame)
      for (const direction of ['scrollTop', 'scrollLeft'] as const)
        for (let frame = 0; frame < count; frame++) {
          // 25 frames of 40 pixels forward and 25 back: up to 1,000 pixels out and home again, so
          // each direction ends where it began. The count has to stay a multiple of 50 for that.
          scroller[direction] += frame % 50 < 25 ? 40 : -40
          const now = await new Promise<number>(requestAnimationFrame)
          frames.push(now - last)
          last = now
          // The first column has to keep its place while the others move sideways. Reading the
          // place also makes the browser lay out the page in each frame, for both pages alike.
          if (name.getBoundingClientRect().left !== place) throw new Error('The names have left the view')
        }
      return frames
    },
    50 * turns(4),
  )

/** The ranking of 20,000 people in 27 columns, beside the same table without a client. */
export async function benchRanking({ browser, server }: Bench, tell: Tell) {
  addPeople(server, amount(20_000))
  const page = await openWindow(browser, server, 'admin')
  const context = page.context()
  const client = await show(page, `${server.url}/stats`)
  // The copy loses its scripts, so the client does not start in it. Its address is on the same
  // server and it shares the context, so the request of its own script goes to the same place with
  // the same cookies.
  const body = (await client.page.content()).replace(/<script[\s\S]*?<\/script>/g, '') + bareScript
  await context.route('**/bare-ranking', (route) => route.fulfill({ contentType: 'text/html', body }))
  const bare = await show(await context.newPage(), `${server.url}/bare-ranking`)

  // The two pages take turns, so that a busy moment of the machine slows both alike.
  const frames: number[][] = [[], []]
  for (let round = 0; round < turns(3); round++)
    for (const [index, { page }] of [client, bare].entries()) {
      await page.bringToFront()
      frames[index].push(...(await measureScrolling(page)))
    }
  const [late, bareLate] = frames.map((all) => getLateShare(all))
  tell('The ranking: frames late while scrolling', late, bareLate, ' %')
  tell('  the longest', Math.max(...frames[0]), Math.max(...frames[1]), ' ms')

  const presses = {
    // It comes sorted by the points.
    '  sorts: work': ['Clics QS', 'Nombre de likes', "Nombre d'actualités", 'Points gagnés'],
    '  another page: work': Array<string>(turns(5)).fill('Page suivante'),
  }
  for (const [label, names] of Object.entries(presses)) {
    const work: number[][] = [[], []]
    for (const name of names)
      for (const [index, measured] of [client, bare].entries()) work[index].push(await measurePress(measured, name))
    tell(label, median(work[0]), median(work[1]), ' ms')
  }
  await context.close()
  await benchCharts(browser, server, tell)
}

/** The library that draws charts comes with the first one. */
async function benchCharts(browser: Browser, server: RunningServer, tell: Tell) {
  const page = await openWindow(browser, server, 'admin')
  let count = 0
  // Listens from before the page loads, and the count is not reset, so the second figure includes
  // the first: 0 and then 2 would mean that the chart brought both files.
  page.on('request', (request) => (count += Number(request.url().includes('/chart-js-'))))
  await page.goto(`${server.url}/metrics`)
  await page.waitForSelector('.tile')
  await pause(2000)
  tell('Files for charts, on a page of figures', count)
  await page.getByRole('link', { name: 'Tableau de bord' }).click()
  await page.waitForSelector('canvas')
  tell('  with the first chart', count)
  await page.context().close()
}
