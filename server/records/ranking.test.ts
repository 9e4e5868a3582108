/*
 * Checks the users' ranking and the personal rank against a server started anew for each test and
 * closed at its end. Data goes in either through requests, as a visitor would send them, or
 * straight into the server's records where a test needs exact values. Results are mostly read back
 * over HTTP, with the rows narrowed to one person by filterBy.
 */
import { expect, it } from 'vitest'
import { startServer } from '../testing'

it('counts the points of a post, and those of its status once', async () => {
  const { server, visitor } = await startServer()
  const { workspaces, posts, people } = server
  const admin = await visitor('admin@demo.test')
  const author = people.byName('employee@demo.test')!
  const status = workspaces.statuses.find(({ has_points }) => has_points)!
  const [other] = workspaces.statusesOf(status.workspaceId).filter(({ id }) => id !== status.id)
  // Gives four figures in a fixed order that the array of expected increases below has to follow.
  const ask = async () => {
    const { body } = await admin.get(`/stats/users/ranking?filterBy=${encodeURIComponent(author.full_name)}`)
    const { posts_points, post_status_total_points, other_points, total_points } = body.users[0]
    return [posts_points, post_status_total_points, other_points, total_points]
  }
  // The demo data may already give the author points, so the test compares increases and not
  // absolute figures.
  const before = await ask()

  const post = posts.add({ workspaceId: status.workspaceId, userId: author.id })
  // The post gets the status with points, leaves it and gets it again. The second time must not
  // pay once more.
  for (const { id } of [status, other, status])
    expect((await admin.put(`/posts/${post.id}/status`, { status_id: id })).status).toBe(200)
  const ideas = workspaces.all.find(({ rewards }) => Number(rewards) === 20)!
  const employee = await visitor('employee@demo.test')
  expect((await employee.post('/posts', { workspace_id: ideas.id, content: 'Une idée' })).status).toBe(200)

  // The 20 is the reward for the idea alone; the post added directly is expected to bring only the
  // points of its status. With a status worth 10, the increases would be 20, 10, 0 and 30.
  const more = [20, status.points, 0, 20 + status.points]
  expect(await ask()).toEqual(before.map((points, index) => points + more[index]))

  // A deleted post takes along its points, and what was said of it.
  const [idea] = server.posts.all.filter(({ workspaceId }) => workspaceId === ideas.id).slice(-1)
  await employee.post('/posts/likes', { post_id: idea.id })
  const countLikes = () => server.activities.likes(author.id).length
  const likes = countLikes()
  // Both have to go before the figures can return to their start: the idea carries the 20 points,
  // the other post those of its status. The like given to the idea must vanish too, hence one
  // less.
  for (const { id } of [idea, post]) await admin.request('DELETE', `/api/posts/${id}`)
  expect([await ask(), countLikes()]).toEqual([before, likes - 1])
  await server.close()
})

it('counts each network as a share, and the points of whoever has brought a colleague', async () => {
  const { server, visitor } = await startServer()
  const { people, campaigns, settings } = server
  const admin = await visitor('admin@demo.test')
  const sponsor = people.add({
    first_name: 'Ana',
    last_name: 'Essai',
    email: 'ana@essai.test',
    roles: ['ROLE_INTERNAL'],
  })
  people.add({ first_name: 'Luc', last_name: 'Essai', email: 'luc@essai.test', allow_sponsorship: true })
  const campaign = campaigns.all.find((one) => one.type === 'social' && campaigns.isRunning(one))!
  // Three clicks on two networks make two shares, because the second click on twitter adds no
  // network. The limit is set on a copy, so the stored campaign keeps its own.
  for (const network of ['linkedin', 'twitter', 'twitter'] as const)
    campaigns.countClick({ ...campaign, share_limit: 100 }, sponsor.id, network)
  settings.setText('SPONSORSHIP_POINTS', 30)
  const colleague = await visitor('luc@essai.test')
  expect((await colleague.post('/sponsorship', { email: sponsor.email })).status).toBe(200)
  const { body } = await admin.get('/stats/users/ranking?filterBy=Ana Essai')
  // The total equals the sponsorship points, so the clicks are expected to add none here.
  expect(body.users[0]).toMatchObject({ social_total_shares: 2, sponsorship_points: 30, total_points: 30 })
  await server.close()
})

it('counts as hired whom a manager has taken, and not whoever has only brought points', async () => {
  const { server, visitor } = await startServer()
  const { people, campaigns } = server
  const admin = await visitor('admin@demo.test')
  const referrer = people.add({
    first_name: 'Ana',
    last_name: 'Essai',
    email: 'ana@essai.test',
    roles: ['ROLE_INTERNAL'],
  })
  const { id: campaignId } = campaigns.all.find(({ type }) => type === 'recruiting')!
  // The rewards run against the decisions: the rejected application has 100 points, the accepted
  // one 0. Both count as applications, but only the accepted one as a success.
  for (const [decision, reward] of [
    ['rejects', 100],
    ['rewards', 0],
  ] as const) {
    const { id } = campaigns.submits.insert({
      campaignId,
      personId: referrer.id,
      kind: 'application',
      created_at: server.now(),
      status: 1,
      reward,
      application: { email: `${decision}@essai.test` } as never,
    })
    expect((await admin.post(`/dashboard/recruitments/${id}/campaigns/submits/${decision}`, {})).status).toBe(200)
  }
  const { body } = await admin.get('/stats/users/ranking?filterBy=Ana Essai')
  expect(body.users[0]).toMatchObject({ recruiting_total_applications: 2, recruiting_total_successful_cooptions: 1 })
  await server.close()
})

it('begins with those who have the most points', async () => {
  const { server, visitor } = await startServer()
  const { body } = await (await visitor('admin@demo.test')).get('/stats/users/ranking')
  const points = (body.users as { total_points: number }[]).map(({ total_points }) => total_points)
  // The copy matters: sort works in place, so sorting points itself would compare the array with
  // itself and pass in any order.
  expect(points).toEqual([...points].sort((one, other) => other - one))
  // A list of equal totals would pass the check above, so the first must really exceed the last.
  expect(points[0]).toBeGreaterThan(points.at(-1)!)
  await server.close()
})

it('counts the points of the period that the platform has chosen, unless somebody asks for another one', async () => {
  const { server, visitor } = await startServer({ clock: () => Date.parse('2026-05-20T10:00') })
  const { people, settings, store } = server
  const { id } = people.byName('employee@demo.test')!
  const rewards = store.collection<{ id: number; userId: number; reward: number; created_at: string }>('rewards')
  // The days lie at the edges of the periods, seen from 20 May 2026: the year drops the first, the
  // quarter starts with 1 April, and the month keeps only 19 May. The custom period holds both its
  // first and its last day, which makes 2.
  for (const day of ['2025-12-31', '2026-03-31', '2026-04-01', '2026-05-19'])
    rewards.insert({ userId: id, reward: 1000, created_at: `${day} 12:00:00` } as never)
  settings.setText('HAS_RANK_CURRENT_CUSTOM_START_DATE', '2026-03-31')
  settings.setText('HAS_RANK_CURRENT_CUSTOM_END_DATE', '2026-04-01')
  const employee = await visitor('employee@demo.test')
  for (const [period, thousands] of Object.entries({ ALL: 4, YEAR: 3, QUARTER: 2, MONTH: 1, CUSTOM: 2 })) {
    settings.setText('GLOBAL_RANK_FILTER', period)
    const { total } = (await employee.get('/my/position')).body.main
    const read = async (query: string) =>
      (await employee.get(`/global/rank${query}`)).body.find(({ user }: { user: { id: number } }) => user.id === id)
        .points
    // Rounding down to thousands leaves aside the smaller sums that the person has from elsewhere.
    expect([period, Math.floor(total / 1000), await read('')]).toEqual([period, thousands, total])
    // With the setting back at ALL, only the filter in the query can bring about the same total.
    // It also leaves ALL in force for the resets below.
    settings.setText('GLOBAL_RANK_FILTER', 'ALL')
    expect(await read(`?filter=${period}`)).toBe(total)
  }
  // The points of badges count as well, so they are reset like the others.
  const admin = await visitor('admin@demo.test')
  // The request takes seconds, while Date.parse gives milliseconds.
  const reset = (day: string) => admin.request('DELETE', `/api/reset/points?since=${Date.parse(day) / 1000}`)
  await reset('2026-03-31')
  // The reward of 31 December 2025 lies before the reset day and has to survive it.
  expect((await employee.get('/my/position')).body.main.total).toBeGreaterThanOrEqual(1000)
  await reset('2000-01-01')
  expect([(await employee.get('/my/position')).body, server.badges.ranking(100, 'ALL')]).toEqual([{}, []])
  await server.close()
})
