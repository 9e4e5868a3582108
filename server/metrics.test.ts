/*
 * Reads metrics as an administrator and compares two readings. The first test changes the rules of
 * workspaces between them and expects the reach to fall to zero, while the number of followers
 * stays. The second asks for two periods that must have the same figures. Each test starts and
 * closes its own server, so the changed rules don't touch the other.
 */
import { expect, test } from 'vitest'
import type { CategoryMetrics, LevelDay, SharedTagViews } from '../src/services/metrics/records'
import { startServer } from './testing'

test('a post reaches the subscribers who see it in their feed', async () => {
  const { server, visitor } = await startServer()
  const { workspaces, people, organisation, posts, settings } = server
  const admin = await visitor('admin@demo.test')
  const news = workspaces.all.get(1)!
  const readNews = async () => {
    const { body } = await admin.get('/metrics/workspace?period=last_month')
    const all = (body as CategoryMetrics[]).flatMap((category) => Object.values(category.workspaces))
    return all.find(({ name }) => name === news.name)!
  }
  const shop = organisation.levels.find(({ name }) => name === 'Orival Nantes')!
  settings.setText('SHARED_TAGS_REACHES', String(posts.tags.find(({ name }) => name === 'À savoir')!.id))
  // The monthly figures are JSON text inside the JSON answer and need a second parse. Without
  // entries `Math.max` would give -Infinity, which fails both expectations on this list.
  const readShop = async () => {
    const { body } = await admin.get(`/level/metrics/deeply?levelId=${shop.id}`)
    return (body as LevelDay[]).flatMap((day) =>
      (JSON.parse(String(day.sharedTagsPastMonthViews)) as SharedTagViews[]).map(({ month }) => Number(month!.reach)),
    )
  }
  const { reach, numberFollowers } = await readNews()
  expect(reach).toBeGreaterThan(0)
  expect(Math.max(...(await readShop()))).toBeGreaterThan(0)

  for (const person of people.all.all()) workspaces.setRule(news, person, { is_half_readable: true })
  expect(await readNews()).toMatchObject({ reach: 0, numberFollowers })
  // The shop's figures are not bound to one workspace, so its people lose the right to read in all
  // of them.
  for (const person of organisation.peopleWithLevel([shop.id]))
    for (const workspace of workspaces.all.all()) workspaces.setRule(workspace, person, { is_readable: false })
  expect(Math.max(...(await readShop()))).toBe(0)
  await server.close()
})

test('a period that goes on beyond today has the figures of its days so far', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  const read = async (endDate: string) => {
    const { status, body } = await admin.get(`/metrics/workspace?period=custom&startDate=2000-01-01&endDate=${endDate}`)
    return { status, body }
  }
  const soFar = await read('')
  expect(soFar.status).toBe(200)
  expect(await read('2999-12-31')).toEqual(soFar)
  await server.close()
})
