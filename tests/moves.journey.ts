/*
 * Moves between views by presses, by goWithin and by going back, and checks that the right view
 * wins and is found as it was left. Tests of going back note a scroll place, a focus or a choice,
 * leave, return and compare, and they wait for the other address first so that the page has really
 * been left. Where the order of answers matters, requests are held by promises and let go one at a
 * time. Fixed pauses stand where something must not happen or can't be seen, so there is nothing
 * to wait for.
 */
import type { Page } from '@playwright/test'
import { desktop, emailOf, expect, goWithin, holdBack, phone, settle, signIn, test } from './fixtures'

test('the last press counts, however long each screen takes', async ({ open, server }) => {
  server.settings.setFlag('HAS_SPRINGBOARD', false) // otherwise it replaces the directory in the bar
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  const { id } = server.people.byName(emailOf('employee'))!

  let arrive = () => {}
  // The function given to a promise runs at once, so arrive is the real release from the next line
  // on. The empty one above just gives it a value to begin with.
  const code = new Promise<void>((resolve) => (arrive = resolve))
  // Holds the script of the notifications view, so the first press stays unfinished while the
  // second is made.
  await page.route('**/assets/notifications-*.js', async (route) => {
    await code
    await route.continue()
  })
  await bar.getByText('Notifications').click()

  // After a live event, the client loads the signed-in person again before the next screen opens.
  server.live.notify([id], 'new_like', { id: 1 })
  let answer = () => {}
  // A second hold, for the person's data, so that both presses wait for something of their own and
  // can be let go in a chosen order.
  const guard = new Promise<void>((resolve) => (answer = resolve))
  const isAsked = page.waitForRequest('**/api/user/information')
  await page.route('**/api/user/information', async (route) => {
    await guard
    await route.continue()
  })
  // Nothing on the page shows that the live event has come, so it gets a moment before the next
  // press.
  await page.waitForTimeout(300)
  await bar.getByText('Mon activité').click()
  await isAsked
  // The code for the earlier press arrives first, while the later one still waits for the person.
  // The pause after it gives the earlier screen time to open wrongly, and only then may the later
  // one finish.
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
  // Both windows share the context and its cookies, so the first one now holds a page of the
  // employee under the session of the manager.
  await signIn(page.context(), server, 'manager')
  // Created before the other window loads, because the first page may be renewed as soon as that
  // happens.
  const isRenewed = page.waitForEvent('framenavigated')
  await other.goto('/posts')
  await isRenewed
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('going back finds a list with its pages, its place and the focus', async ({ open, server }) => {
  const { all } = server.campaigns
  const shown = all.find((one) => one.type === 'product' && server.campaigns.isRunning(one))!
  // The id is cleared after the spread, so no copy claims that of the original. With 25 copies and
  // 10 cards at a time the list has at least three parts.
  for (let index = 0; index < 25; index++) all.insert({ ...shown, id: undefined, title: `Offre ${index}` })
  const page = await open('employee', '/campaigns/product/running')
  const cards = page.getByRole('main').getByRole('article')
  const content = page.locator('#content')
  await expect(cards).toHaveCount(10)
  await content.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await expect.poll(() => cards.count()).toBeGreaterThan(15)
  const control = cards.nth(14).getByRole('button').first()
  await control.focus()
  // Read after the focus is set, since focusing a control can scroll it into view.
  const [place, name] = [await content.evaluate(({ scrollTop }) => scrollTop), await control.textContent()]

  await goWithin(page, '/notifications')
  await expect(page).toHaveURL(/notifications/)
  // The cards have to be gone from the document, so what stands there after going back was built
  // again.
  await expect(cards).toHaveCount(0)
  await page.goBack()
  await expect.poll(() => cards.count()).toBeGreaterThan(15)
  await expect.poll(() => content.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(place - 50)
  // The control is a new element after the return, so the focus is compared by its text.
  await expect(page.locator(':focus')).toHaveText(name!)
})

test('going back finds the place and the focus in a view whose header comes late', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  const content = page.locator('#content')
  const getTop = () => content.evaluate(({ scrollTop }) => scrollTop)
  await goWithin(page, '/tile/category/2/workspace/6')
  // Header and tiles are held apart, and only after the view has been left, so that the first
  // visit loads normally. On the return the header comes late, then the tiles once the
  // placeholders have gone.
  async function leaveAndReturn() {
    await goWithin(page, '/notifications')
    await expect(page).toHaveURL(/notifications/)
    const showHeader = await holdBack(page, /\/api\/workspaces\/6\/infos/)
    const showTiles = await holdBack(page, /\/api\/.*tile/)
    await page.goBack()
    const placeholders = page.locator('.waiting-scope')
    await expect(placeholders).toBeVisible()
    await page.waitForTimeout(1200) // a place that has been found is held for a second
    showHeader()
    await expect(placeholders).toHaveCount(0)
    showTiles()
  }
  await settle(page)
  const link = page.getByRole('main').getByRole('link', { name: 'Vue documentaire' })
  await link.focus()
  await leaveAndReturn()
  await expect(link).toBeFocused()

  await settle(page)
  // The first round tests the focus and this one the place. A link that still had the focus could
  // pull the view back to itself.
  await link.blur()
  await content.evaluate((element) => element.scrollTo(0, 600))
  await leaveAndReturn()
  await expect(page.locator('.tile-view .content li').first()).toBeAttached()
  await expect.poll(getTop).toBeGreaterThan(300) // a tile in sight keeps its place, whatever height stands above it
})

test('going back finds what one has pressed where it was, also with nothing else to press near it', async ({
  open,
}) => {
  // A small window, so that little else to press is in sight beside the author's link.
  const page = await open('manager', '/meili/search?query=plante', { width: 640, height: 400 })
  const author = page.getByRole('main').getByRole('article').nth(4).getByRole('link').first()
  await expect(author).toBeVisible()
  await settle(page)
  await author.evaluate((element) => element.scrollIntoView({ block: 'center' }))
  await author.focus()
  await page.waitForTimeout(300)
  // Measures where the link stands in the window and not how far the page is scrolled, since posts
  // above it may change their height.
  const getTop = () => author.evaluate((element) => Math.round(element.getBoundingClientRect().top))
  const place = await getTop()
  await goWithin(page, '/notifications')
  await expect(page).toHaveURL(/notifications/)
  await page.goBack()
  await expect(author).toBeFocused()
  await page.waitForTimeout(500) // the posts above it get their real height
  // The absolute value allows up to 20 pixels in either direction, so a jump upwards fails as
  // well.
  expect(Math.abs((await getTop()) - place)).toBeLessThan(20)
})

test('going back finds the posts where they were, also when one has left by the column beside them', async ({
  open,
}) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  const content = page.locator('#content')
  const getTop = () => content.evaluate(({ scrollTop }) => scrollTop)
  await content.evaluate((element) => element.scrollTo(0, 1800))
  await settle(page)
  // Read once the page has settled, as posts that get their height after the scrolling could still
  // shift the place.
  const place = await getTop()
  const column = page.getByRole('complementary', { name: 'Colonne de droite' })
  // What stands above the link gets another height.
  await column.locator('.calendar').getByRole('button', { name: 'Précédent' }).click()
  const link = column.getByRole('button', { name: /Quorvel Voice/ })
  await link.click()
  await expect(page).toHaveURL(/campaigns/)
  await page.goBack()
  await expect(link).toBeFocused()
  await settle(page) // the posts above have got their real height
  // From a place of 1800, anything between 1651 and 1949 passes.
  await expect.poll(async () => Math.abs((await getTop()) - place)).toBeLessThan(150)
})

test('one’s own post is there when one goes back to the list from which one has written it', async ({ open }) => {
  const page = await open('employee', '/posts')
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const dialog = page.getByRole('dialog')
  for (const name of [/Vie de l’entreprise/, /Vie des équipes/]) await dialog.getByRole('button', { name }).click()
  await dialog.getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Les gants sont arrivés')
  await dialog.getByRole('button', { name: 'Publier', exact: true }).click()
  // Publishing leads to another view, so the list is reached by going back, where a copy kept from
  // before would lack the new post.
  await expect(page).toHaveURL(/workspace/)
  await page.goBack()
  await expect(page).toHaveURL(/posts$/)
  await expect(page.getByRole('article').filter({ hasText: 'Les gants sont arrivés' })).toBeVisible()
})

test('an answer that comes late leaves the page alone that one has gone on to', async ({ open }) => {
  const page = await open('admin', '/posts')
  await page.getByRole('article').first().getByRole('button', { name: 'Choisir une action' }).first().click()
  let answer = () => {}
  const isReleased = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/posts/*', async (route) => {
    // Only the deletion waits. Other requests for posts go on, so the page isn't held up by them.
    if (route.request().method() === 'DELETE') await isReleased
    await route.continue()
  })
  const isSent = page.waitForRequest((request) => request.method() === 'DELETE')
  for (let press = 0; press < 2; press++)
    // in the menu, then to confirm
    await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité", exact: true }).click()
  await isSent
  await goWithin(page, '/notifications')
  const title = page.getByRole('heading', { level: 1 })
  await expect(title).toHaveText('Notifications')
  // A handle stays with this very element, where a locator would find the heading of a reloaded
  // page as well.
  const shown = await title.elementHandle()
  answer()
  // The late answer is still reported, so the test doesn't pass just because the page ignored it.
  await expect(page.getByText('Votre actualité a été supprimée.')).toBeVisible()
  await page.waitForTimeout(500) // a reload would have begun by now
  expect(await shown!.evaluate((element) => element.isConnected)).toBe(true)
})

/** Lists that are longer than the page, and what one chooses in others. */
const lists: { path: string; choose?: (page: Page) => Promise<unknown>; chosen?: (page: Page) => Promise<unknown> }[] =
  [
    {
      path: '/channels',
      choose: (page) => page.getByRole('banner').getByRole('textbox').fill('a'),
      chosen: (page) => page.getByRole('banner').getByRole('textbox').inputValue(),
    },
    {
      path: '/calendar/category/2/workspace/7',
      choose: (page) => page.getByRole('main').getByRole('button', { name: 'Précédent' }).click(),
      chosen: (page) => page.locator('.calendar header h2').textContent(),
    },
    { path: '/notifications' },
    { path: '/missions/dashboard/inbox' },
    { path: '/phonebook' },
    { path: '/blog' },
    { path: '/tile/category/2/workspace/6' },
    { path: '/shared/documents' },
    { path: '/ranking' },
    { path: '/slots?track=1' },
  ]

// Builds one test for each width when the file is loaded, and the width in the title keeps their
// names apart.
for (const width of [phone.width, desktop.width])
  test(`each list is found as it was left, ${width} pixels wide`, async ({ open, server }) => {
    const { id } = server.people.byName(emailOf('manager'))!
    // Nine notices make the list of notifications longer than the window, which is only 400 pixels
    // high.
    for (let index = 0; index < 9; index++)
      server.notices.give([id], 'new_like', { type: 'information', title: `Note ${index}`, route: '/stacked' })
    const page = await open('manager', '/posts', { width, height: 400 })
    await expect(page.getByRole('article').first()).toBeVisible()
    // With a place it scrolls each area that matches, without one it just reads. The areas that
    // can't scroll stay at 0, so the greatest value is that of the list. A place of 0 would count
    // as none.
    const scroll = (place?: number) =>
      page.locator('#content, #content .scrollable, #content .scroller').evaluateAll((areas, wanted) => {
        if (wanted) for (const area of areas) area.scrollTop = wanted
        return Math.max(...areas.map(({ scrollTop }) => scrollTop))
      }, place)
    for (const { path, choose, chosen } of lists) {
      if (path === '/channels' && width > 600) continue // its search stands beside each conversation
      await test.step(path, async () => {
        await goWithin(page, path)
        // The query is cut off, since a question mark has its own meaning in a pattern:
        // /slots?track=1 is looked for as /slots.
        await expect(page).toHaveURL(new RegExp(path.split('?')[0]))
        await settle(page) // people scroll what they see
        await page.waitForTimeout(300)
        await choose?.(page)
        // The poll scrolls again each time, because a list that is still short stops before 150.
        // Lists with a choice are left out, as the choice may make them too short to scroll.
        if (!choose) await expect.poll(() => scroll(150)).toBeGreaterThan(50)
        // The place really reached is noted, which may be less than the 150 asked for.
        const [place, choice] = [await scroll(), await chosen?.(page)]
        await goWithin(page, '/helpdesk')
        await expect(page).toHaveURL(/helpdesk/)
        await page.goBack()
        await expect.poll(() => scroll()).toBe(place)
        await page.waitForTimeout(100) // and stays there
        // Read a second time, since a list that grows after the return could move off the right
        // place again.
        expect(await scroll()).toBe(place)
        // Entries without a choice give undefined both times and so pass.
        expect(await chosen?.(page)).toEqual(choice)
      })
    }
  })

test('whoever presses one essential tag after the other goes on from there', async ({ open }) => {
  const page = await open('employee', '/essentials')
  const tags = page.getByRole('main').locator('li button[aria-pressed]')
  // The pairs are 0 with 1 and 1 with 2: after the first press the address ends in one
  // selectedTags, after the second in two, such as selectedTags=3&selectedTags=5.
  for (const [index, count] of [1, 2].entries()) {
    await tags.nth(index).click()
    await expect(page).toHaveURL(new RegExp(`(selectedTags=[^&]+&?){${count}}$`))
    // The focus has to stay on the pressed tag although the address has changed, or the next one
    // would have to be reached from the top again.
    await expect(tags.nth(index)).toBeFocused()
  }
})
