/*
 * Counts what one employee's window asks of the server when the feed starts, after its live
 * connection is cut, and while a colleague writes posts. `listRequests` listens only during its
 * own stretch, so what is asked between two stretches isn't counted. All stretches follow one
 * another in the same page, each beginning in the state that the last one left.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { signIn } from '../../tests/fixtures'
import { addTree } from './dataFeeds'
import { amount, pause, turns, type Tell } from './measures'
import { openWindow } from './pages'
import type { Bench } from './server'

function addConversations({ chat, people }: RunningServer, count: number) {
  const employee = people.byName('employee@demo.test')!
  const others = people.all.filter(({ id, enabled }) => enabled && id !== employee.id).map(({ id }) => id)
  for (let index = 0; index < count; index++) {
    // With 10 others this runs from 0 to 6, so each group gets three people, the last start taking
    // those at 6, 7 and 8. There must be more than three others.
    const first = index % (others.length - 3)
    chat.create(employee, others.slice(first, first + 3), `Groupe ${index + 1}`)
  }
}

/** What the client asks the server for while something happens, and for so many seconds after it. */
async function listRequests(page: Page, seconds: number, act: () => unknown) {
  const paths: string[] = []
  const note = (request: { url(): string; resourceType(): string }) => {
    const { pathname } = new URL(request.url())
    // Leaves out the document, scripts, images and XHR. The path has no query, so calls that
    // differ only in their parameters count as the same path.
    if (request.resourceType() === 'fetch' && pathname.startsWith('/api/')) paths.push(pathname)
  }
  page.on('request', note)
  await act()
  await pause(seconds * 1000)
  page.off('request', note)
  const calendars = paths.filter((path) => path.endsWith('/posts/calendar')).length
  // The trees are also among the others: 12 requests with 5 calendars and 1 tree give 7 others.
  return { calendars, others: paths.length - calendars, trees: paths.filter((path) => path === '/api/tree').length }
}

/** What one open window asks of the server: in a large company there are thousands of them. */
export async function benchLoad({ browser, server }: Bench, tell: Tell) {
  addTree(server)
  addConversations(server, amount(2000))
  const page = await openWindow(browser, server, 'employee')
  await page.goto(`${server.url}/posts`)
  await pause(5000)
  const start = await listRequests(page, 20, () => page.reload())
  tell('Requests when the feed starts', start.others)
  tell('  then for its calendars, one after the other', start.calendars)

  // The server keeps running: only the transports under its sockets close, which the client meets
  // as a lost connection.
  const restart = () => {
    for (const { conn } of server.live.io.sockets.sockets.values()) conn.close()
  }
  const early = await listRequests(page, 5, restart)
  // Nothing is done here but listening, from the end of the five seconds on.
  const late = await listRequests(page, 60, () => {})
  tell('Requests within 5 s after the server starts again', early.others + early.calendars)
  tell('  within the minute after that', late.others + late.calendars)

  const colleague = await browser.newContext({ baseURL: server.url })
  await signIn(colleague, server, 'manager')
  const news = await listRequests(page, 20, async () => {
    for (let index = 0; index < turns(10); index++) {
      const data = { workspace: { id: 1 }, workspace_id: 1, content: `Nouvelle ${index + 1}` }
      const answer = await colleague.request.post('/api/posts', { data })
      if (!answer.ok()) throw new Error(`No post: ${answer.status()}`)
      await pause(500)
    }
  })
  tell('Requests after ten new posts', news.others + news.calendars)
  tell('  for the whole tree', news.trees)
  await colleague.close()
  await page.context().close()
}
