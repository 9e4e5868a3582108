/*
 * Checks in real browser windows how posts keep up with what happens elsewhere: likes, tags, new
 * posts and lost connections. The tests act on two sides, pressing in the page and changing the
 * running server's collections directly, and then compare what the page shows. Where an event has
 * to reach a window, they first wait until its socket is open. Most lookups go through the card of
 * one post, found by its id.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { delayViewReports, emailOf, expect, followInPlace, settle, signIn, stirUntil, test } from './fixtures'

const path = '/posts/category/2/workspace/7'

const person = ({ people }: RunningServer, who: 'employee' | 'manager' = 'employee') => people.byName(emailOf(who))!

/** The latest posts of the workspace that people can like, liked by nobody yet. */
function findPosts(server: RunningServer) {
  const { posts, discussions } = server
  // Clears the likes of posts in every workspace, not just in 7, at each call. It therefore has to
  // run before a test gives likes of its own, or they would be lost.
  discussions.likes.removeWhere(({ kind }) => kind === 'post')
  return posts.feed(person(server), ({ workspaceId }) => workspaceId === 7).filter((post) => !posts.isClosed(post))
}

const cardOf = (page: Page, id: number) => page.locator(`[data-post="${id}"]`)
/**
 * The name is matched exactly, since Playwright otherwise accepts any button whose name merely
 * contains these words.
 */
const like = (card: Locator) => card.locator('.actions').getByRole('button', { name: "J'aime", exact: true })
const likes = (card: Locator) => card.locator('.counters .counter').filter({ hasText: "J'aime" })
/**
 * Polls until the server has exactly this many open sockets, one for a window. What the server
 * sends before a socket is open can't reach that window.
 */
const isLive = (server: RunningServer, windows = 1) =>
  expect.poll(() => server.live.io.sockets.sockets.size).toBe(windows)

test('a like given in a dialog shows on the card behind it, and in the other window of the same person', async ({
  open,
  server,
}) => {
  const [post] = findPosts(server)
  // Turns the record into pairs, such as key "title" with value "À la une", which is how the
  // widget is stored.
  const fields = Object.entries({
    title: 'À la une',
    link: `${server.url}${path}/post/${post.id}`,
    linkTarget: '_popup',
  }).map(([key, value]) => ({ key, value }))
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const widget = { id: 901, page: 'navbar', position: 2, order: 1, type: 'externalLink', styling: [] }
  server.store
    .collection<{ id: number; [field: string]: unknown }>('widgets')
    .insert({ ...widget, fields, organizational_units: [], excluded_organizational_units: [] })

  const [page, other] = [await open('employee', path), await open('employee', path)]
  await isLive(server, 2)
  const [card, second] = [page, other].map((window) => cardOf(window, post.id))
  // Starting from a checked 0 makes the 1 further down a change that this window has received.
  await expect(likes(second)).toContainText('0')
  await page.getByRole('button', { name: 'À la une' }).click()
  await like(page.getByRole('dialog')).first().click()
  for (const each of [card, second]) {
    await expect(likes(each)).toContainText('1')
    await expect(like(each)).toHaveAttribute('aria-pressed', 'true')
  }
  await page.keyboard.press('Escape')

  // The like was removed elsewhere, and this window wasn't informed.
  server.discussions.likes.removeWhere(({ kind, subjectId }) => kind === 'post' && subjectId === post.id)
  // This window still shows the like as given. The first press takes away what the server no
  // longer has, and must end as "false" without an error; the second gives it again and ends as
  // "true".
  for (const pressed of ['false', 'true']) {
    await like(second).click()
    await expect(like(second)).toHaveAttribute('aria-pressed', pressed)
  }
  await expect(other.getByText("Une erreur s'est produite")).toHaveCount(0)
  await expect(likes(card)).toContainText('1')
})

test('a long list of likes goes on to its end on a busy machine', async ({ page, server }) => {
  const [post] = findPosts(server)
  // At most 130 people. The test compares with the length of this list, so fewer people on the
  // server would still work.
  const fans = server.people.all.all().slice(0, 130)
  for (const { id } of fans)
    server.discussions.likes.insert({ kind: 'post', subjectId: post.id, personId: id, created_at: server.now() })
  // This and the sign-in come before goto, because the page loads with whatever is in place by
  // then.
  await delayViewReports(page)
  await signIn(page.context(), server, 'employee')
  await page.goto(path)
  await likes(cardOf(page, post.id)).click()
  const people = page.getByRole('dialog').getByRole('listitem')
  // The wheel turns what lies under the pointer, so the pointer has to rest inside the list first.
  await people.first().hover()
  // Reaching the end may load more people and make the list longer, so scrolling is repeated with
  // the count. The short timeout leaves room for the next round.
  await expect(async () => {
    await page.mouse.wheel(0, 5000)
    await expect(people).toHaveCount(fans.length, { timeout: 1000 })
  }).toPass()
})

test('whoever comes back reads on, is told what is new above, and sees what rests in view as it is by now', async ({
  open,
  server,
}) => {
  const page = await open('employee', path)
  const main = page.getByRole('main')
  await isLive(server)
  const requests: string[] = []
  page.on('request', (request) => /workspaces\/7\/posts\?/.test(request.url()) && requests.push(request.url()))
  await expect(async () => {
    await main.evaluate((area) => area.scrollTo(0, area.scrollHeight))
    expect(await page.getByRole('article').count()).toBeGreaterThanOrEqual(40)
  }).toPass()
  // splice(0) hands over the addresses and empties the array, so a later look covers just what was
  // asked since the one before.
  const known = requests.splice(0)
  // At the end of the list more posts may load, but none a second time, except the first page.
  const findRepeated = () => requests.splice(0).filter((url) => known.includes(url))

  const colleague = await open('manager')
  const [first, ...others] = findPosts(server)
  // Taken from the other posts, so that the like and the removed status are checked on two
  // different cards.
  const settled = others.find(({ statusId }) => statusId)!
  const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
  const leave = async () => {
    await followInPlace(page.locator('article a[href*="/post/"]').last())
    await expect(page.getByRole('article')).toHaveCount(1)
  }
  const comeBack = async () => {
    // The wait starts before going back, or a quick answer could be missed. The \b lets page=1
    // match but not page=10.
    const isAsked = page.waitForResponse(/workspaces\/7\/posts\?page=1\b/)
    await page.goBack()
    await isAsked
    await expect.poll(() => page.getByRole('article').count()).toBeGreaterThanOrEqual(40)
    await settle(page)
  }
  await leave()
  // Sent with the manager's own session, so the like comes from somebody other than the reader.
  await colleague.request.post('/api/posts/likes', { data: { post_id: first.id } })
  await comeBack()
  expect(findRepeated()).toHaveLength(1)
  // A like is no new post, so nothing is announced.
  await expect(news).toHaveCount(0)

  await leave()
  const { id } = server.posts.add({
    workspaceId: 7,
    userId: person(server, 'manager').id,
    content: '<p>Tout nouveau</p>',
  })
  server.posts.all.update(settled.id, { statusId: null })
  await comeBack()
  expect(findRepeated()).toHaveLength(1)
  await expect(news).toBeVisible()
  // The new post is announced but not yet put into the list, which would move what is being read.
  // It comes in when the button is pressed.
  await expect(cardOf(page, id)).toHaveCount(0)
  await cardOf(page, settled.id).scrollIntoViewIfNeeded()
  await expect(cardOf(page, settled.id).locator('.post-header')).toBeVisible()
  await expect(cardOf(page, settled.id).locator('.statuses')).toHaveCount(0)
  await expect(likes(cardOf(page, first.id))).toContainText('1')
  await news.click()
  await expect(page.getByRole('article').first()).toContainText('Tout nouveau')
})

test('a tag given just before one closes the dialog is on the post', async ({ open }) => {
  const page = await open('employee', path)
  const card = page.getByRole('article').first()
  // Holds the tag request for 700 ms, so that the dialog is closed while it is still on its way.
  await page.route('**/api/posts/*/tag*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 700))
    await route.continue()
  })
  await card.getByRole('button', { name: "Taguer l'actualité" }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('checkbox', { checked: false }).first().click()
  const name = (await dialog.getByRole('checkbox').first().innerText()).trim()
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(dialog).toBeHidden()
  await expect(card.getByRole('button', { name, exact: true })).toBeVisible()
})

test('in the condensed view the mark stays after all that is new, also once more has come', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/stacked')
  // Gives the number of articles before the mark: with five above it the result is 5, and without
  // a mark it is -1.
  const getPlace = () =>
    page
      .getByRole('main')
      .evaluate((main) =>
        [...main.querySelectorAll('article, .up-to-date')].findIndex((each) => each.matches('.up-to-date')),
      )
  await isLive(server)
  const older = page.getByRole('button', { name: 'Voir les actualités plus anciennes' })
  await older.click()
  await expect(page.getByRole('heading', { name: 'Actualités plus anciennes' })).toBeVisible()
  const place = await getPlace()
  for (const content of ['Un', 'Deux'])
    server.posts.add({ workspaceId: 7, userId: person(server, 'manager').id, content })
  // Cuts the connections from the server's side. The client connects again by itself, and the page
  // has to find out what it missed meanwhile.
  for (const socket of server.live.io.sockets.sockets.values()) socket.conn.close()
  const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
  await stirUntil(page, () => expect(news).toBeVisible({ timeout: 1000 }))
  expect(await getPlace()).toBe(place)
  await news.click()
  await expect(page.getByRole('article').first()).toContainText('Deux')
  // Two posts came in above, so a mark at 5 must now be at 7.
  expect(await getPlace()).toBe(place + 2)
})
