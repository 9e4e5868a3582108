/*
 * Times how long the server takes to answer for three sets of figures. People and workspaces are
 * added first, because the visits and posts are spread over those that exist by then. The requests
 * go straight to the API from a signed-in window, so no drawing is included, and the first answer
 * is kept apart from the median of the later ones.
 */
import type { RunningServer } from '../../server/app'
import type { VisitDay } from '../../server/records/usage'
import { openWindow } from './pages'
import { amount, median, turns, type Tell } from './measures'
import { addPeople, addWorkspaces } from './people'
import type { Bench } from './server'

/** Four people in ten come each day, and write 1,300 posts a month in all data feeds. Each store has 20 missions. */
function addActivity({ people, posts, workspaces, campaigns, missions, store, now }: RunningServer) {
  const ids = people.all.filter(({ enabled }) => enabled).map(({ id }) => id)
  const days = store.collection<VisitDay>('visit_days')
  // Ten ids in a row give ten different remainders, four of them below 4, and the date shifts who
  // they are. At date 0 person 3 comes (21 % 10 = 1) and person 1 doesn't (7).
  const came = (date: number) => ids.filter((id) => (id * 7 + date * 3) % 10 < 4)
  for (const [index, { id }] of days.all().entries())
    days.update(id, { visits: came(index).map((person) => [person, 1, 0, 12]) })
  const feeds = workspaces.all.all()
  const today = Date.parse(now().slice(0, 10))
  for (let index = 0; index < amount(1300); index++) {
    // Goes back 0 to 29 whole days, so 1,300 posts make 43 or 44 a day. Parsing and printing both
    // use UTC, so no date slips.
    const date = new Date(today - (index % 30) * 86_400_000).toISOString().slice(0, 10)
    const created_at = `${date} 06:00:00`
    const place = { workspaceId: feeds[index % feeds.length].id, userId: ids[index % ids.length] }
    posts.add({ ...place, content: `<p>Nouvelle ${index + 1}</p>`, created_at })
  }
  const { id: _id, ...mission } = missions.all.find((one) => missions.isStarted(one))!
  for (let index = 0; index < amount(20); index++) campaigns.all.insert({ ...mission, target: 0 })
}

/** What the server computes for pages of figures, while everybody else waits. */
export async function benchFigures({ browser, server }: Bench, tell: Tell) {
  addPeople(server)
  addWorkspaces(server, amount(60))
  addActivity(server)
  const page = await openWindow(browser, server, 'admin')
  const measure = async (path: string) => {
    const begun = performance.now()
    // Shares the cookies of the window's context, so it is signed in although the page itself goes
    // nowhere.
    const answer = await page.request.get(`${server.url}/api${path}`)
    // A quick refusal would otherwise pass for a good figure.
    if (!answer.ok()) throw new Error(`${path} answers ${answer.status()}`)
    return performance.now() - begun
  }
  const figures = {
    'by data feed': '/metrics/workspace',
    'by level': '/level/metrics?levelIndex=1',
    'of the missions of all stores': '/dashboard/levels/statistics',
  }
  for (const [label, path] of Object.entries(figures)) {
    const first = await measure(path)
    const others = []
    for (let round = 0; round < turns(5); round++) others.push(await measure(path))
    tell(`Figures ${label}, the first time`, first, undefined, ' ms')
    tell('  then', median(others), undefined, ' ms')
  }
  await page.context().close()
}
