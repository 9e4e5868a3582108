import { emailOf, expect, goWithin, phone, signIn, test } from './fixtures'

test('the last press counts, however long each screen takes', async ({ open, server }) => {
  server.settings.setFlag('HAS_SPRINGBOARD', false) // otherwise it replaces the directory in the bar
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.waitForLoadState('networkidle')
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  const { id } = server.people.byName(emailOf('employee'))!

  let arrive = () => {}
  const code = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/assets/notifications-*.js', async (route) => {
    await code
    await route.continue()
  })
  await bar.getByText('Notifications').click()

  // After a live event, the client loads the signed-in person again before the next screen opens.
  server.live.notify([id], 'new_like', { id: 1 })
  let answer = () => {}
  const guard = new Promise<void>((resolve) => (answer = resolve))
  const isAsked = page.waitForRequest('**/api/user/information')
  await page.route('**/api/user/information', async (route) => {
    await guard
    await route.continue()
  })
  await page.waitForTimeout(300)
  await bar.getByText('Mon activité').click()
  await isAsked
  arrive()
  await page.waitForTimeout(500)
  answer()
  await expect(page).toHaveURL(/ranking/)
  await expect(page.getByRole('main')).toContainText('Mon classement')
  await bar.getByText('Actualités').click()
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('nobody goes on in the name of somebody who has left in another window', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  const other = await page.context().newPage()
  await signIn(page.context(), server, 'manager')
  const isRenewed = page.waitForEvent('framenavigated')
  await other.goto('/posts')
  await isRenewed
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('going back finds a list with its pages, its place and the focus', async ({ open, server }) => {
  const { all } = server.campaigns
  const shown = all.find((one) => one.type === 'product' && server.campaigns.isRunning(one))!
  for (let index = 0; index < 25; index++) all.insert({ ...shown, id: undefined, title: `Offre ${index}` })
  const page = await open('employee', '/campaigns/product/running')
  const cards = page.getByRole('main').getByRole('article')
  const content = page.locator('#content')
  await expect(cards).toHaveCount(10)
  await content.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await expect.poll(() => cards.count()).toBeGreaterThan(15)
  const control = cards.nth(14).getByRole('button').first()
  await control.focus()
  const [place, name] = [await content.evaluate(({ scrollTop }) => scrollTop), await control.textContent()]

  await goWithin(page, '/notifications')
  await expect(page).toHaveURL(/notifications/)
  await expect(cards).toHaveCount(0)
  await page.goBack()
  await expect.poll(() => cards.count()).toBeGreaterThan(15)
  await expect.poll(() => content.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(place - 50)
  await expect(page.locator(':focus')).toHaveText(name!)
})

test('an answer that comes late leaves the page alone that one has gone on to', async ({ open }) => {
  const page = await open('admin', '/posts')
  await page.getByRole('article').first().getByRole('button', { name: 'Choisir une action' }).first().click()
  let answer = () => {}
  const isReleased = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/posts/*', async (route) => {
    if (route.request().method() === 'DELETE') await isReleased
    await route.continue()
  })
  const isSent = page.waitForRequest((request) => request.method() === 'DELETE')
  for (const _question of ['menu', 'confirmation'])
    await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité", exact: true }).click()
  await isSent
  await goWithin(page, '/notifications')
  const title = page.getByRole('heading', { level: 1 })
  await expect(title).toHaveText('Notifications')
  const shown = await title.elementHandle()
  answer()
  await expect(page.getByText('Votre actualité a été supprimée.')).toBeVisible()
  await page.waitForTimeout(500) // a reload would have begun by now
  expect(await shown!.evaluate((element) => element.isConnected)).toBe(true)
})
