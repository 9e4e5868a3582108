import { expect, signIn, stirUntil, test } from './fixtures'

test('a cut line is told once, and what it has kept away comes by itself when it is back', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(page.getByRole('link', { name: 'Annuaire' })).toBeVisible()
  const notice = page.getByText('Pas de réseau')
  // The screen's code has loaded, but not its data.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'))
  await page.getByRole('link', { name: 'Blog' }).click()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.").first()).toBeVisible()
  await expect(notice).toHaveCount(1)
  await expect(notice).toBeVisible()
  await expect(page.locator('.toasts')).toHaveText('')

  const isChecked = page.waitForResponse((answer) => answer.request().method() === 'HEAD')
  await page.unroute('**/api/**')
  expect((await isChecked).status()).toBe(200) // a refusal would stand in the platform's log
  await expect(page.getByRole('main').getByRole('article').first()).toBeVisible()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.")).toHaveCount(0)
  await expect(notice).toHaveCount(0)
})

test('whoever goes on after a restart of the server has what was missed', async ({ open, server, browser }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  const { sockets } = server.live.io.sockets
  await expect.poll(() => sockets.size).toBe(1)
  const manager = await browser.newContext({ baseURL: server.url })
  await signIn(manager, server, 'manager')

  for (const { conn } of sockets.values()) conn.close()
  await expect.poll(() => sockets.size).toBe(0)
  const data = { workspace: { id: 1 }, workspace_id: 1, content: 'Pendant le redémarrage' }
  expect((await manager.request.post('/api/posts', { data })).ok()).toBe(true)
  await stirUntil(page, () => expect(page.getByText(data.content)).toBeVisible({ timeout: 1000 }))
  await manager.close()
})
