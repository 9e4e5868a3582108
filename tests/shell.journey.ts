/*
 * Tests what surrounds the screens: the bell with its live notices, signing out, lost connections,
 * scrolling and the bars of buttons. Some tests reach into the server, to give notices and to ask
 * whether a person is connected, and watch the open windows for the effect. Others cut requests
 * with page.route and lift that again, usually after `settle`, so that requests already under way
 * don't disturb the step. The last three measure the drawn page instead of reading its texts.
 */
import type { Page } from '@playwright/test'
import { desktop, emailOf, expect, phone, settle, signIn, test } from './fixtures'

/**
 * Matches by part of the name, since the button may carry a count as well.
 */
const bell = (page: Page) => page.getByRole('navigation').getByRole('button', { name: /Notifications/ })

test('a live notification reaches every open window: badge, title and list', async ({ open, server }) => {
  const windows = [await open('external', '/posts', desktop), await open('external', '/posts', desktop)]
  const small = await open('external', '/posts', phone)
  for (const page of [...windows, small]) await expect(bell(page)).toHaveText('Notifications')
  // A notice given before all three windows are connected would not test the live way, so the
  // server's own count of sockets is awaited.
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(3)
  for (const page of [...windows, small]) await settle(page) // they ask what they have missed so far

  const notice = { type: 'information', title: 'Le catalogue de printemps est en ligne' }
  const { id } = server.people.byName(emailOf('external'))!
  server.notices.give([id], 'new_post_notification', notice)
  for (const page of [...windows, small]) {
    await expect(bell(page)).toHaveText(/1/)
    await expect(page).toHaveTitle(/^\(1\) /)
  }

  const [first] = windows
  await bell(first).click()
  const row = first.getByRole('region', { name: 'Notifications' }).getByRole('button', { name: notice.title })
  await expect(row).toContainText('non lue')
  // Matches a title that does not begin with a bracket: opening the list takes the "(1)" away,
  // although the row still says it is unread.
  await expect(first).toHaveTitle(/^(?!\()/)
  await row.click()
  await expect(row).toBeHidden()
  // The click on the row closed the list. Opened again, it must show that this click marked the
  // notice as read.
  await bell(first).click()
  await expect(row).not.toContainText('non lue')

  // On a phone, notifications have their own page. New ones appear while it is open.
  await bell(small).click()
  await expect(small).toHaveURL(/notifications/)
  server.notices.give([id], 'new_post_notification', { type: 'information', title: 'Réunion déplacée' })
  // New notices come first, so the one just given has to be the top button without a reload.
  await expect(small.getByRole('main').getByRole('button').first()).toContainText('Réunion déplacée')
})

test('a list that cannot be loaded says so and can be asked again', async ({ open, server }) => {
  const { id } = server.people.byName(emailOf('employee'))!
  server.notices.give([id], 'new_post_notification', { type: 'information', title: 'Réunion déplacée' })
  const page = await open('employee', '/posts')
  await expect(bell(page)).toBeVisible()
  // Cut off after the page has loaded, so that it is the list alone that fails.
  await page.route('**/notifications/by/user*', (route) => route.abort())
  await bell(page).click()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.")).toBeVisible()
  await page.unrouteAll()
  await page.getByRole('button', { name: 'Réessayer' }).click()
  await expect(page.getByRole('button', { name: 'Réunion déplacée' })).toBeVisible()
})

test('signing out asks first', async ({ open }) => {
  for (const viewport of [desktop, phone]) {
    const page = await open('employee', '/posts', viewport)
    const leave = async (answer: string) => {
      await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
      await page.getByRole('button', { name: 'Déconnexion' }).click()
      const question = page.getByText('Voulez-vous vraiment vous déconnecter')
      await expect(question).toBeVisible()
      // "Déconnexion" names both the entry in the menu and the answer to the question. The answer
      // comes later in the page, hence last().
      await page.getByRole('button', { name: answer }).last().click()
      await expect(question).toBeHidden()
    }
    await leave('Fermer')
    await expect(page).toHaveURL(/posts/)
    await leave('Déconnexion')
    await expect(page).toHaveURL(/login/)
    // Asking for the page anew shows that the session itself is over, not just the view.
    await page.goto('/posts')
    await expect(page).toHaveURL(/login/)
  }
})

test('another window hears live events again once its person has signed in again', async ({ open, server }) => {
  const page = await open('external', '/posts')
  const { id } = server.people.byName(emailOf('external'))!
  const isConnected = () => server.live.isConnected(id)
  await expect.poll(isConnected).toBe(true)
  await settle(page)
  // A refused request would lead to the sign-in page, and some are only sent after a while.
  await page.route('**/api/**', (route) => route.abort())
  // page.route does not touch requests sent through page.request, so this one gets through. The
  // session ends without the window being told by its own doing.
  await page.request.post('/api/user/logout')
  await expect.poll(isConnected).toBe(false)
  // Signs in through the shared cookies of the context, as another window would. The page is not
  // reloaded, so it has to find its connection again by itself.
  await signIn(page.context(), server, 'external')
  await page.unroute('**/api/**')
  await expect.poll(isConnected).toBe(true)
  // The text begins with the count if there is one. Plain "Notifications" gives NaN, which becomes
  // 0, and the pattern below then expects a text that starts with 1.
  const count = parseInt(await bell(page).innerText()) || 0
  server.notices.give([id], 'new_post_notification', { type: 'information', title: 'Réunion déplacée' })
  await expect(bell(page)).toHaveText(new RegExp(`^${count + 1}`))
})

test('without a connection, signing out and taking a file along say that they did not work', async ({ open }) => {
  const page = await open('employee', '/posts')
  await page.locator('article .photo-grid button').first().click()
  const download = page.getByRole('button', { name: 'Télécharger' })
  await expect(download).toBeVisible()
  await settle(page) // a late answer would say that the line is there
  await page.route('**/api/**', (route) => route.abort())
  const told = page.getByText('La connexion est perdue ou trop lente')

  await download.click()
  // Exactly one message, so that a failed download is not reported twice.
  await expect(told).toHaveCount(1)
  await page.keyboard.press('Escape')
  await expect(told).toBeHidden()

  // The line is back, but for the sign-out.
  await page.unroute('**/api/**')
  await page.route('**/api/user/logout*', (route) => route.abort())
  // Blocking routes never took the browser offline, so it sends no event of its own when they are
  // lifted. `void` keeps the result of dispatchEvent from being returned.
  await page.evaluate(() => void dispatchEvent(new Event('online')))
  await settle(page)
  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  await expect(told).toHaveCount(1)
  // A sign-out that did not reach the server must leave the person where they are.
  await expect(page).toHaveURL(/posts/)
})

test('the content is what scrolls, by keys before any click and by the wheel over the bar', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  const getPosition = () => page.getByRole('main').evaluate((area) => area.scrollTop)
  // Nothing has been clicked yet, so the keys have to reach the content by themselves.
  await page.keyboard.press('PageDown')
  await expect.poll(getPosition).toBeGreaterThan(300)
  await page.keyboard.press('Home')
  await expect.poll(getPosition).toBe(0)
  await settle(page)
  // This point lies over the bar at the top. Turning the wheel by 400 there must move the content
  // by exactly 400.
  await page.mouse.move(600, 20)
  await page.mouse.wheel(0, 400)
  await expect.poll(getPosition).toBe(400)
  await page.keyboard.press('End')
  await expect.poll(getPosition).toBeGreaterThan(1000)
  // Runs inside the browser. It is true if the document is taller than the window or has been
  // scrolled, which would mean a second scrollbar beside that of the content.
  const hasMore = () => document.documentElement.scrollHeight > innerHeight || scrollY > 0
  expect(await page.evaluate(hasMore)).toBe(false)

  // The low window makes sure that there is something to scroll for a visitor who isn't signed in.
  const visitor = await open(null, '/public/blog', { width: 1280, height: 500 })
  await expect(visitor.getByRole('article').first()).toBeVisible()
  await visitor.keyboard.press('PageDown')
  await expect.poll(() => visitor.getByRole('main').evaluate((area) => area.scrollTop)).toBeGreaterThan(100)
})

test('a screen beside the menu of its area scrolls as well, and on a phone with it', async ({ open }) => {
  // Compares the positions of all scrollable areas before and after a move; a change in one of
  // them is enough. The move is part of what toPass repeats, because a key or wheel turn before
  // the content is long enough has no effect.
  const scrolls = (page: Page, move: () => Promise<void>) => {
    const getPositions = () => page.locator('.scrollable').evaluateAll((all) => all.map(({ scrollTop }) => scrollTop))
    return expect(async () => {
      const before = await getPositions()
      await move()
      await expect.poll(getPositions, { timeout: 1000 }).not.toEqual(before)
    }).toPass()
  }
  const page = await open('admin', '/admin/tree')
  await page.getByRole('link', { name: 'Gérer les traductions' }).press('Enter')
  await expect(page.getByRole('heading', { level: 1, name: /traductions/ })).toBeVisible()
  // The keys below go to the focused element, so the group has to have the focus before PageDown
  // is pressed.
  await expect(page.getByRole('group', { name: 'Gestion des traductions' })).toBeFocused()
  await scrolls(page, () => page.keyboard.press('PageDown'))
  await page.mouse.move(600, 20)
  await scrolls(page, () => page.mouse.wheel(0, 400))

  for (const path of ['/admin/translations', '/metrics']) {
    const small = await open('admin', path, phone)
    await small.mouse.move(200, 400)
    await scrolls(small, () => small.mouse.wheel(0, 400))
  }
})

test('where a bar does not hold all its buttons or filters in one row, none is left alone on the next', async ({
  open,
}) => {
  for (const address of ['/admin/users', '/admin/tree', '/dashboard/campaigns/home']) {
    const page = await open('admin', address)
    await expect(page.locator('.even-rows').first()).toBeVisible()
    for (const width of [1280, 1024]) {
      await page.setViewportSize({ width, height: 800 })
      const leftAlone = await page.locator('.even-rows').evaluateAll((bars) =>
        bars.filter(({ children }) => {
          // Dividing by 20 puts buttons of slightly different height in the same row: tops of 100
          // and 104 both give 5, while 140 gives 7.
          const tops = [...children].map((each) => Math.round(each.getBoundingClientRect().top / 20))
          // More than one row, and just one child in the row of the last child. Rows 5, 5, 5, 7
          // are reported; 5, 5, 7, 7 and a single row are not.
          return new Set(tops).size > 1 && tops.filter((top) => top === tops.at(-1)).length === 1
        }),
      )
      // The message names the page and the width, which the loops would otherwise hide.
      expect(leftAlone, `${address} at ${width}`).toHaveLength(0)
    }
  }
})
