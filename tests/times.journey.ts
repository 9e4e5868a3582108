import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, test } from './fixtures'

// The server runs in UTC, and the reader's clock is nine hours ahead.
const zone = process.env.TZ
test.beforeAll(() => void (process.env.TZ = 'UTC'))
test.afterAll(() => void (process.env.TZ = zone))
test.use({ timezoneId: 'Asia/Tokyo' })

test('times are right wherever the server and the browser stand', async ({ open, server }) => {
  const { id: userId } = server.people.byName(emailOf('manager'))!
  const workspaceId = demoWorkspaces.news
  const post = server.posts.add({ workspaceId, userId, content: '<p>Marché</p>' } as never)
  const page = await open('employee', `/posts/category/1/workspace/${workspaceId}/post/${post.id}`)
  const card = page.getByRole('article').filter({ hasText: 'Marché' })
  await expect(card.getByRole('time').first()).toHaveText("à l'instant")
  await card.getByRole('button', { name: 'Écrire un commentaire' }).click()
  await page.keyboard.type('Merci')
  await card.getByRole('button', { name: 'Envoyer' }).click()
  await expect(card.getByRole('listitem').filter({ hasText: 'Merci' }).getByRole('time')).toHaveText("à l'instant")
})
