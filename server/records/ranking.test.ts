import { expect, it } from 'vitest'
import { startServer } from '../testing'

it('counts the points of a post, and those of its status once', async () => {
  const { server, visitor } = await startServer()
  const { workspaces, posts, people } = server
  const admin = await visitor('admin@demo.test')
  const author = people.byName('employee@demo.test')!
  const status = workspaces.statuses.find(({ has_points }) => has_points)!
  const [other] = workspaces.statusesOf(status.workspaceId).filter(({ id }) => id !== status.id)
  const ask = async () => {
    const { body } = await admin.get(`/stats/users/ranking?filterBy=${encodeURIComponent(author.full_name)}`)
    const { posts_points, post_status_total_points, other_points, total_points } = body.users[0]
    return [posts_points, post_status_total_points, other_points, total_points]
  }
  const before = await ask()

  const post = posts.add({ workspaceId: status.workspaceId, userId: author.id })
  for (const { id } of [status, other, status])
    expect((await admin.put(`/posts/${post.id}/status`, { status_id: id })).status).toBe(200)
  const ideas = workspaces.all.find(({ rewards }) => Number(rewards) === 20)!
  const employee = await visitor('employee@demo.test')
  expect((await employee.post('/posts', { workspace_id: ideas.id, content: 'Une idée' })).status).toBe(200)

  const more = [20, status.points, 0, 20 + status.points]
  expect(await ask()).toEqual(before.map((points, index) => points + more[index]))
  await server.close()
})

it('begins with those who have the most points', async () => {
  const { server, visitor } = await startServer()
  const { body } = await (await visitor('admin@demo.test')).get('/stats/users/ranking')
  const points = (body.users as { total_points: number }[]).map(({ total_points }) => total_points)
  expect(points).toEqual([...points].sort((one, other) => other - one))
  expect(points[0]).toBeGreaterThan(points.at(-1)!)
  await server.close()
})
