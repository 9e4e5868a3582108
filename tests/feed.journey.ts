/*
 * Drives a browser through the feed and compares what it shows with the server, which the tests
 * hold in the same process: `server.posts.feed` gives the expected order, and the `data-post` ids
 * on the page are held against it. Changes come from three sides: the page itself, a second
 * signed-in person's requests, and direct writes to the server's stores. Posts load as one
 * scrolls, so tests first bring up enough of them with `scrollUntil`. Where the position matters,
 * they let the layout come to rest, measure a card, act, and measure it again, allowing two
 * pixels.
 */
import type { Locator, Page } from '@playwright/test'
import { dateText, minute } from '../server/dates'
import { demoWorkspaces } from '../server/demo/workspaces'
import { findSeriousFaults } from './accessibility'
import {
  demoPassword,
  desktop,
  emailOf,
  expect,
  followInPlace,
  goWithin,
  hide,
  holdBack,
  phone,
  settle,
  stirUntil,
  test,
} from './fixtures'

/** The browser's own search in the page. */
interface Finder {
  /**
   * `window.find` is in no standard and so not in TypeScript's DOM types, which is why the page's
   * window is cast to this type where it is called. The order of the arguments counts: the three
   * flags can be swapped without the compiler noticing.
   */
  find: (words: string, isExact: boolean, isBackwards: boolean, wrapsAround: boolean) => boolean
}

/**
 * Counts campaigns as well as posts, since both are articles. Where only posts may count, use the
 * `data-post` attribute, as `getIds` does.
 */
const cards = (page: Page) => page.getByRole('article')
const main = (page: Page) => page.getByRole('main')
const views = (page: Page) => page.getByRole('navigation', { name: 'Présentation des actualités' })

/**
 * The `main` element scrolls here, not the window. The full height is more than the furthest
 * possible position, so the browser stops at the end.
 */
const scrollToEnd = (page: Page) => main(page).evaluate((area) => area.scrollTo(0, area.scrollHeight))

/** Scrolls on until that many posts are there. */
const scrollUntil = (page: Page, count: number) =>
  expect(async () => {
    // Scrolling is part of what is tried again: once more posts have come in, the old end lies in
    // the middle, and only another scroll reaches the new one.
    await scrollToEnd(page)
    // Posts arrive several at a time, so the count may jump past the wanted number; an exact
    // comparison could then never hold.
    expect(await cards(page).count()).toBeGreaterThanOrEqual(count)
  }).toPass()

/**
 * Gives the ids in document order, including posts whose card is not drawn yet. It reads once and
 * doesn't wait, so callers either scroll until enough posts are there or poll it.
 */
const getIds = (page: Page) =>
  page.locator('[data-post]').evaluateAll((all) => all.map((each) => Number((each as HTMLElement).dataset.post)))

/** The card that is being read, and its position once the cards around it have their final height. */
async function getPlace(page: Page) {
  // Kept outside the retried function, so that each try compares with the reading before it. Two
  // successive readings must agree in both text and position; after a failed try, 200 ms pass
  // before the next.
  let place = await findPlace(page)
  await expect(async () => {
    const before = place
    place = await findPlace(page)
    expect(place).toEqual(before)
  }).toPass({ intervals: [200] })
  return place
}

const findPlace = (page: Page) =>
  main(page).evaluate((area) => {
    // The card being read is the first one that reaches below a line a third of the way down. With
    // the area's top at 60 and a height of 600, the line is at 260: a card ending at 250 is passed
    // over, and the next one counts even if it began above the line. Without any such card this
    // throws, so posts must be there first.
    const line = area.getBoundingClientRect().top + area.clientHeight / 3
    const card = [...area.querySelectorAll('article')].find((each) => each.getBoundingClientRect().bottom > line)!
    // The text tells whether it is the same card, the top whether it stands at the same height.
    // Neither is enough alone: another card could stand at the same height.
    return { text: card.innerText.slice(0, 120), top: Math.round(card.getBoundingClientRect().top) }
  })

/** Opens one of the posts around the one being read. A campaign within it is an article as well. */
async function openPost(page: Page) {
  await followInPlace(page.locator('article a[href*="/post/"]').nth(2))
  await expect(page).toHaveURL(/\/post\/\d+/)
  // A feed holds several posts, so exactly one shows that the post's own page has taken its place.
  // Going back before that could measure the feed that was never left.
  await expect(page.locator('[data-post]')).toHaveCount(1)
}

async function chooseInTree(page: Page, name: string) {
  // Names match by substring unless `exact` is set, so other buttons whose names contain this word
  // would be matched, too.
  await page.getByRole('button', { name: 'Filtrer', exact: true }).click()
  const tree = page.getByRole('dialog', { name: 'Choisissez votre data feed' })
  await tree.getByRole('link', { name }).click()
  await expect(tree).toBeHidden()
}

/**
 * Closes the tree again, because `chooseInTree` opens it by the same button and expects to start
 * from a closed one.
 */
const unfold = async (page: Page, name: string) => {
  await page.getByRole('button', { name: 'Filtrer', exact: true }).click()
  await page.getByRole('button', { name: `Contenu de ${name}` }).click()
  await page.keyboard.press('Escape')
}

for (const [size, viewport] of Object.entries({ phone, desktop }))
  test(`from the whole tree down to one post, and back to the same place, on a ${size}`, async ({ open, server }) => {
    const page = await open('employee', '/posts', viewport)
    await chooseInTree(page, 'Savoir-faire')
    await expect(page).toHaveURL(/\/posts\/category\/3/)
    await expect(main(page).getByRole('heading', { level: 1, name: 'Savoir-faire' })).toBeVisible()

    await chooseInTree(page, 'Jardin et plantes')
    await expect(main(page).getByRole('heading', { level: 1, name: 'Jardin et plantes' })).toBeVisible()
    await scrollUntil(page, 30)
    await expect(page).toHaveURL(/page=\d/)
    // Halfway down there are cards both above and below. Only with cards above can a wrong height
    // there shift the place after coming back.
    await main(page).evaluate((area) => area.scrollTo(0, area.scrollHeight / 2))

    const place = await getPlace(page)
    const count = await cards(page).count()
    await openPost(page)

    // `Object.entries` hands on the very same objects, so comparing by identity is enough to tell
    // the phone's run from the desktop's.
    if (viewport === phone) await page.getByRole('button', { name: 'Retour' }).click()
    else await page.goBack()
    await expect(page).toHaveURL(/\/workspace\/11\?/)
    // The old place exists only once as many cards are back as before. Measured earlier, a shorter
    // list would give another card.
    await expect.poll(() => cards(page).count()).toBeGreaterThanOrEqual(count)
    const found = await getPlace(page)
    expect(found.text).toBe(place.text)
    expect(Math.abs(found.top - place.top)).toBeLessThanOrEqual(2)

    await unfold(page, 'Fiches de saison')
    await chooseInTree(page, 'Fournisseurs et commandes')
    await expect(main(page).getByRole('heading', { level: 1, name: 'Fournisseurs et commandes' })).toBeVisible()
    const folder = server.workspaces.folders.find(({ name }) => name === 'Fournisseurs et commandes')!
    const reader = server.people.byName(emailOf('employee'))!
    // The expected number comes from the server's own feed for this reader, narrowed to the
    // folder. The comparison is exact and nothing is scrolled, so the folder has to be small
    // enough to be loaded at once.
    await expect(cards(page)).toHaveCount(server.posts.feed(reader, ({ folderId }) => folderId === folder.id).length)
  })

for (const [size, viewport] of Object.entries({ phone, desktop }))
  test(`what one reads stays there, though one corrects it or others publish meanwhile, on a ${size}`, async ({
    open,
    server,
    clock,
  }) => {
    const [reader, manager] = (['employee', 'manager'] as const).map((who) => server.people.byName(emailOf(who))!)
    // Leaves out workspaces with a form, as `correct` fills in a single text field.
    const isPlain = ({ workspaceId }: { workspaceId: number }) => !server.workspaces.all.get(workspaceId)!.formId
    const { id } = server.posts.feed(reader, isPlain)[8]
    // The ninth post becomes the reader's own, so that the reader may correct it. This has to come
    // before the page is opened, which would otherwise show the former author's post.
    server.posts.all.update(id, { userId: reader.id })
    const minutesAgo = (minutes: number) => dateText(new Date(clock.now() - minutes * minute))
    // Two minutes old, while the post added later is one minute old. The later one therefore
    // belongs above this one, and would push it down if it were put in without being asked for.
    const latest = server.posts.add({
      workspaceId: 1,
      userId: reader.id,
      created_at: minutesAgo(2),
      content: 'Bonjour',
    })
    const page = await open('employee', '/posts', viewport)
    const [own, first] = [id, latest.id].map((each) => page.locator(`[data-post="${each}"]`))
    const campaign = main(page).locator('article:not([data-post])').first()
    const getTop = (card: Locator) => card.evaluate((element) => Math.round(element.getBoundingClientRect().top))
    /** Once the cards around it have their final height. */
    async function bringUp(card: Locator) {
      // Scrolling brings other cards into view, whose heights may change and move the target away
      // again. So it is scrolled and measured until it stays within 100 pixels of the window's
      // top; the position returned is the one to compare with later.
      await expect(async () => {
        await card.evaluate((element) => element.scrollIntoView())
        await settle(page)
        expect(Math.abs(await getTop(card))).toBeLessThan(100)
      }).toPass()
      return getTop(card)
    }
    const isThere = (card: Locator, place: number) =>
      expect.poll(async () => Math.abs((await getTop(card)) - place)).toBeLessThanOrEqual(2)

    // Corrects a post the way a reader does. The dialogs are told apart by name because both have
    // a button called "Modifier l'actualité". It returns only when the new text is shown, the form
    // is gone and the page has settled, so the caller can measure at once.
    async function correct(card: Locator) {
      await card.getByRole('button', { name: 'Choisir une action' }).first().click()
      await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: "Modifier l'actualité" }).click()
      const form = page.getByRole('dialog', { name: 'Rédigez votre actualité' })
      await form.getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Corrigé')
      await form.getByRole('button', { name: "Modifier l'actualité" }).click()
      await expect(card).toContainText('Corrigé')
      await expect(form).toHaveCount(0)
      await settle(page)
    }

    await settle(page)
    let place = await getTop(first)
    server.posts.add({ workspaceId: 1, userId: manager.id, created_at: minutesAgo(1), content: 'Entre-temps' })
    await correct(first)
    const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
    await expect(news).toBeVisible()
    // The button offers the new post, but its text must not be in the list yet. Together with the
    // position checked next, this shows that nothing was slipped in above the reader.
    await expect(page.getByText('Entre-temps')).toHaveCount(0)
    await isThere(first, place)

    await scrollUntil(page, 20)
    place = await bringUp(own)
    await correct(own)
    await isThere(own, place)

    place = await bringUp(campaign)
    await goWithin(page, '/notifications')
    await expect(page).toHaveURL(/notifications/)
    // Published while the reader is on another page. Coming back has to offer it by the button and
    // still show the campaign at its old height, not the list with a new post on top.
    const post = server.posts.add({ workspaceId: 1, userId: manager.id, content: '<p>Bonjour</p>' })
    server.live.notify([reader.id], 'new_post', { workspace_id: 1, user_id: manager.id, post_id: post.id })
    await page.waitForTimeout(500) // it is known before the way back; a busy machine announces it after that
    await page.goBack()
    await expect(news).toBeVisible()
    await settle(page)
    await isThere(campaign, place)
  })

test('while colleagues write, a feed leaves nothing out, and who comes back to its top has the newest', async ({
  open,
  server,
}) => {
  const [reader, manager] = (['employee', 'manager'] as const).map((who) => server.people.byName(emailOf(who))!)
  const getFeed = () => server.posts.feed(reader).map(({ id }) => id)
  const page = await open('employee', '/posts')
  const colleague = await open('admin')
  const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
  // Both pages must be connected before anything changes, or the reader's page could miss the
  // announcement and the test would fail by chance.
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(2)
  const before = getFeed()

  expect((await colleague.request.delete(`/api/posts/${before[4]}`)).ok()).toBe(true)
  await expect(news).toBeVisible()
  await scrollUntil(page, 20)
  // The deleted post stays until one asks for the news, and its going must leave no gap. With
  // pages of ten, deleting the fifth moves the eleventh post up to tenth place; a second page
  // simply counted from the new order would begin with the former twelfth and leave the eleventh
  // out.
  expect((await getIds(page)).slice(0, 19)).toEqual(before.slice(0, 19))
  await news.click()
  await expect.poll(() => getIds(page)).toEqual(getFeed().slice(0, 10))

  // Looks beyond the first ten, which are the ones loaded after the button was pressed, for a post
  // that still takes comments. It is thus one the page doesn't have yet.
  const older = server.posts.feed(reader).findIndex((post, place) => place > 10 && !server.posts.isClosed(post))
  const data = { post_id: getFeed()[older], content: '<p>Qui s’en charge ?</p>' }
  expect((await colleague.request.post('/api/posts/comments', { data })).ok()).toBe(true)
  // A comment on a post that isn't loaded is no news so far. Only when scrolling gets to where the
  // post would have been does the button appear, in place of a post that is missing from the list.
  await expect(news).toHaveCount(0)
  await scrollUntil(page, 20)
  await expect(news).toBeVisible()
  expect(await getIds(page)).not.toContain(data.post_id)

  await main(page).evaluate((area) => area.scrollTo(0, 0))
  await hide(page, true)
  // More than seven pages of ten, added while the page is hidden at its top. Once it is shown
  // again, the ten newest must be there without a press of the button.
  for (let count = 0; count < 75; count++) server.posts.add({ workspaceId: 1, userId: manager.id, content: 'Bonjour' })
  await hide(page, false)
  await expect.poll(() => getIds(page)).toEqual(getFeed().slice(0, 10))
  await expect(news).toHaveCount(0)
  await expect(page).toHaveURL(/posts(\?page=1)?$/)
  // Ninety reaches past the 75 new posts into fifteen older ones, so the seam between them is
  // checked for gaps and doubles as well.
  await scrollUntil(page, 90)
  expect((await getIds(page)).slice(0, 90)).toEqual(getFeed().slice(0, 90))
})

test('three views of the same posts', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(cards(page).first()).toBeVisible()
  await views(page).getByRole('link', { name: 'Vue condensée' }).click()
  await expect(page).toHaveURL(/\/stacked$/)
  await expect(page.getByText('Vous êtes à jour !')).toBeVisible()
  const all = page.locator('[data-post]') // also those that aren't drawn yet
  const fresh = await all.count()
  await page.getByRole('button', { name: 'Voir les actualités plus anciennes' }).click()
  await expect(all).toHaveCount(fresh + 10)

  await views(page).getByRole('link', { name: "L'essentiel" }).click()
  await expect(page.getByRole('heading', { name: /^Semaine \d+/ }).first()).toBeVisible()
  const weeks = await page.getByRole('heading', { name: /^Semaine/ }).count()
  await page.getByRole('button', { name: 'Semaine précédente' }).click()
  await expect(page.getByRole('heading', { name: /^Semaine/ })).toHaveCount(weeks + 1)
  await page.getByRole('button', { name: 'Sécurité', exact: true }).first().click()
  await expect(page).toHaveURL(/selectedTags=/)
  await expect(page.getByRole('button', { name: 'À savoir', pressed: false }).first()).toBeVisible()
  // Choosing a tag changes the list and the address. The focus must survive that, or someone using
  // the keyboard would have to start again from the top of the page.
  await expect(page.getByRole('button', { name: 'Sécurité', exact: true }).first()).toBeFocused()

  await views(page).getByRole('link', { name: 'Vue dépliée' }).click()
  await expect(page).toHaveURL(/\/posts$/)
})

test('a feed ends, a page that failed is tried again, and the newest posts are one press away', async ({ open }) => {
  const page = await open('employee', '/posts/category/4/workspace/14')
  await expect(cards(page)).toHaveCount(10)
  const newest = await cards(page).first().locator('.post-text').innerText()
  // Only the second page fails, so the first ten posts stay and the button to try again appears
  // below them.
  await page.route('**/workspaces/14/posts?*page=2*', (route) => route.abort())
  const retry = page.getByRole('button', { name: 'Réessayer' })
  await expect(async () => {
    await scrollToEnd(page)
    // The short timeout ends each try soon, so that it scrolls again instead of waiting long at a
    // place that is no longer the end.
    await expect(retry).toBeVisible({ timeout: 500 })
  }).toPass()
  await page.unrouteAll()
  await retry.click()
  // Twenty-one needs a third page after two of ten, so loading goes on by itself after the page
  // that was tried again.
  await scrollUntil(page, 21)
  await expect(main(page).getByRole('status')).toHaveCount(0)

  // This time the workspace's own requests and those for tags fail together. One press has to
  // fetch them all again: the heading, the posts and the button for tags are each looked for
  // below.
  await page.route(/workspaces\/14\/|(user|admin)\/tags/, (route) => route.abort())
  await page.reload()
  await expect(retry).toBeVisible()
  await page.unrouteAll()
  await retry.click()
  await expect(main(page).getByRole('heading', { name: 'Emploi et mobilité' })).toBeVisible()
  await expect(cards(page).first().getByRole('button', { name: "Taguer l'actualité" })).toBeVisible()
  // The address has kept its page number over the reload, so the list begins further down and the
  // newest post isn't in it. The button is then the way to the top, though nothing new was
  // published.
  await expect(page).toHaveURL(/page=\d/)
  await expect(cards(page).getByText(newest)).toHaveCount(0)
  await page.getByRole('button', { name: 'Voir les nouvelles actualités' }).click()
  await expect(cards(page).first()).toContainText(newest)
})

test('short posts fill a tall window', async ({ open, server }) => {
  const userId = server.people.byName(emailOf('manager'))!.id
  for (let count = 0; count < 12; count++) server.posts.add({ workspaceId: 12, userId, content: '<p>Bonjour</p>' })
  const page = await open('employee', '/posts/category/3/workspace/12', { width: 1280, height: 3600 })
  // Nobody scrolls here. Ten short posts don't fill 3600 pixels, so the page has to go on loading
  // until it holds more than the twelve that were added.
  await expect.poll(() => cards(page).count()).toBeGreaterThan(12)
})

test('a post by its address, for who is signed in and may read it', async ({ open, server }) => {
  const address = '/posts/category/1/workspace/1/post/'
  const [post] = server.posts.feed(server.people.byName(emailOf('external'))!, ({ workspaceId }) => workspaceId === 1)
  const page = await open('external', address + post.id)
  await expect(cards(page)).toHaveCount(1)

  await page.goto('/posts/category/5/workspace/4')
  await expect(page.getByText("Vous n'avez pas accès à ce contenu.")).toBeVisible()

  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByLabel('Adresse email').fill(emailOf('employee'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.keyboard.press('Enter')
  // After signing in, the feed is shown and not the address that was refused before. Going back
  // then leads to the refusal again, as this reader has no access there either.
  await expect(page).toHaveURL(/\/posts$/)
  await expect(cards(page).first()).toBeVisible()
  await page.goBack()
  await expect(page.getByText("Vous n'avez pas accès à ce contenu.")).toBeVisible()
})

test('a list of one status leaves nothing out as a colleague settles some, and tells of what comes in', async ({
  open,
  server,
}) => {
  const workspaceId = demoWorkspaces.works
  const [reported, taken, settled] = ['Signalé', 'En cours', 'Résolu'].map((name) => {
    return server.workspaces.statuses.find(({ label }) => label === name)!.id
  })
  const userId = server.people.byName(emailOf('manager'))!.id
  const add = (statusId: number) => server.posts.add({ workspaceId, userId, statusId, content: 'Une fuite' }).id
  const other = add(reported)
  // Enough for more than four pages of ten, so that forty can be compared after one of them has
  // changed.
  for (let count = 0; count < 45; count++) add(taken)
  const page = await open('employee', `/posts/category/2/workspace/${workspaceId}?status=${taken}`)
  const colleague = await open('admin')
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(2)
  // Two requests make one change: the first sets the status, the second writes the entry about it
  // among the comments.
  async function choose(id: number, statusId: number) {
    await colleague.request.put(`/api/posts/${id}/status`, { data: { status_id: statusId } })
    const data = { post_id: id, post_status_id: statusId }
    await colleague.request.post('/api/comments/posts/statuses', { data })
  }
  const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
  const before = server.posts
    .feed(server.people.byName(emailOf('employee'))!, (post) => post.statusId === taken)
    .map(({ id }) => id)

  await scrollUntil(page, 20)
  await settle(page)
  // The nineteenth post stands on the second page of ten. Settling it takes it out of the server's
  // filtered list, while the reader still has it in view, so its card must stay and show the new
  // status.
  const read = page.locator(`[data-post="${before[18]}"]`)
  await read.evaluate((card) => card.scrollIntoView())
  await settle(page)
  await choose(before[18], settled)
  await expect(read).toContainText('Résolu')
  await scrollUntil(page, 40)
  // Without the nineteenth, the former twenty-first post moves up to twentieth place. A third page
  // counted from the new order would begin with the former twenty-second; comparing with the list
  // from before the change shows that none is skipped.
  expect((await getIds(page)).slice(0, 40)).toEqual(before.slice(0, 40))
  await expect(news).toHaveCount(0)
  await choose(other, taken)
  await stirUntil(page, () => expect(news).toBeVisible({ timeout: 500 }))
})

test('a new post is announced, and shown when one asks for it', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  await expect(cards(page).first()).toBeVisible()
  // An announcement reaches only who is connected, so the socket must be there before `notify` is
  // called.
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(1)
  const author = server.people.byName(emailOf('manager'))!
  const { id } = server.posts.add({ workspaceId: 1, userId: author.id, content: '<p>Le marché ouvre demain</p>' })
  const readers = [server.people.byName(emailOf('employee'))!.id]
  server.live.notify(readers, 'new_post', { workspace_id: 1, user_id: author.id, post_id: id })
  await page.getByRole('button', { name: 'Voir les nouvelles actualités' }).click()
  await expect(cards(page).first()).toContainText('Le marché ouvre demain')
})

test('the platform decides when posts load by themselves', async ({ open, server }) => {
  // With this flag the older posts come without a press, whereas the test of the three views has
  // to press a button for them. It is set before the page is opened.
  server.settings.setFlag('HAS_AUTOLOAD_OLD_POSTS_STACKED_VIEW', true)
  const page = await open('employee', '/stacked')
  await expect(page.getByRole('heading', { name: 'Actualités plus anciennes' })).toBeVisible()
  await expect(page).toHaveURL(/\/stacked$/)
  await settle(page) // what stands beside the posts counts campaigns, too

  server.settings.setFlag('ENABLE_LESS_XHR_MODE', true)
  server.live.runningCampaigns.add(1)
  const asked: string[] = []
  // Listens before the next page is opened, so that its very first requests are recorded, too.
  page.on('request', (request) => asked.push(request.url()))
  await page.goto('/campaigns/all/running')
  await page.getByRole('button', { name: 'Quorvel Spark' }).click()
  await expect(page).toHaveURL(/campaigns\/social/)
  await expect(page.getByRole('article').first()).toBeVisible()
  expect(asked.filter((address) => address.includes('limit=false'))).toEqual([]) // nor counted beside them
  await page.goto('/posts')
  await page.getByRole('button', { name: 'Revoir les actualités' }).click()
  await expect(cards(page).first()).toBeVisible()
})

test('cards far from the view rest, and are found, kept up to date and as one has left them', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/posts/category/2/workspace/7')
  const [used, other] = [0, 1].map((index) => cards(page).nth(index))
  // Pressing this button makes the first card one that has been used. Far from the view it must
  // keep its buttons, while the untouched second card loses them and keeps only its text.
  await used.getByRole('button', { name: 'Commenter' }).click()
  const text = await other.locator('.stored-html').first().innerText()
  await scrollUntil(page, 30)
  await expect(other.getByRole('button')).toHaveCount(0)
  await expect(other).toContainText(text.slice(0, 40))
  await expect(used.getByRole('button', { name: 'Commenter' })).toBeAttached()

  const postId = Number(await other.getAttribute('data-post'))
  const colleague = await open('manager')
  await colleague.request.post('/api/posts/likes', { data: { post_id: postId } })
  await main(page).evaluate((area) => area.scrollTo(0, 0))
  await other.scrollIntoViewIfNeeded()
  // Read from the server and not written as a number, since the post may have had likes before
  // this one.
  const likes = server.discussions.likesOf('post', postId).length
  await expect(other.locator('.counter').filter({ hasText: "J'aime" }).first()).toContainText(String(likes))
})

test('whoever scrolls back up finds everything where it was, also in browsers that leave that to the page', async ({
  open,
}) => {
  const page = await open('employee', '/posts', phone)
  await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  await expect(cards(page).first().getByRole('link').first()).toBeVisible()
  const moves = await main(page).evaluate(async (area) => {
    // Scrolls 160 pixels a frame, so that cards are drawn on the way. At the end of what is loaded
    // the position can't grow, and the loop waits frame by frame until more posts make room; a
    // list shorter than 22000 pixels would keep it going until the test times out.
    for (; area.scrollTop < 22000; area.scrollTop += 160) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => setTimeout(resolve, 500))
    const line = area.getBoundingClientRect().top
    const read = [...area.querySelectorAll<HTMLElement>('article[data-post]')].find(
      (card) => card.getBoundingClientRect().bottom > line,
    )!
    const places = new Set<number>()
    for (; area.scrollTop > 2000; area.scrollTop -= 160) {
      await new Promise(requestAnimationFrame)
      // The list may have replaced the card's element, so it is found again by its id.
      const card = area.querySelector(`[data-post="${read.dataset.post}"]`)!
      // The top in the window plus the scrolled distance is the card's place in the list, and
      // scrolling alone doesn't change it: 100 + 5000 is 5100, and after a step up 260 + 4840 is
      // 5100 again. If a card above grew by 50, this would give 5150 even where the page made up
      // for it by scrolling.
      places.add(Math.round(card.getBoundingClientRect().top + area.scrollTop))
    }
    return Math.max(...places) - Math.min(...places)
  })
  expect(moves).toBeLessThanOrEqual(2)
})

test('after a jump far down, cards that are drawn above move nothing, also in Safari', async ({ open }) => {
  // The blank page comes first, because an init script runs only in documents opened after it was
  // added, and the feed must find the changed `CSS.supports` from its start.
  const page = await open('employee', 'about:blank', phone)
  await page.addInitScript(() => {
    const supports = CSS.supports.bind(CSS) as (...rule: string[]) => boolean
    // Makes the page believe that the browser doesn't keep the place by itself. Only the form with
    // property and value is answered so; the style added below turns the real behaviour off.
    CSS.supports = (...rule: string[]) => rule[0] !== 'overflow-anchor' && supports(...rule)
  })
  await page.goto('/posts')
  await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  await expect(cards(page).first().getByRole('link').first()).toBeVisible()
  while ((await cards(page).count()) < 30)
    await main(page).evaluate((area) => {
      // Jumps to the end at once, unlike the frame by frame scrolling of the test before. The
      // cards skipped on the way may never have been drawn, so their heights become known only on
      // the way back up.
      area.scrollTop = area.scrollHeight
      return new Promise((resolve) => setTimeout(resolve, 100))
    })
  const moves = await main(page).evaluate(async (area) => {
    const line = area.getBoundingClientRect().top
    const moves: number[] = []
    // Between two frames, a script sees changes that nobody will: the page puts them right before they are painted.
    const isPainted = () =>
      new Promise((resolve) =>
        requestAnimationFrame(() => {
          // The callback of `requestAnimationFrame` runs before the frame is painted. A message
          // sent from there arrives as a task of its own, after that, when the page has had its
          // chance to put the position right.
          const { port1, port2 } = new MessageChannel()
          port1.onmessage = resolve
          port2.postMessage(null)
        }),
      )
    const findRead = () =>
      [...area.querySelectorAll<HTMLElement>('article[data-post]')].find(
        (card) => card.getBoundingClientRect().top > line,
      )
    for (let step = 0; step < 25; step++) {
      await isPainted()
      while (!findRead()) await isPainted() // none is drawn yet
      // Nothing is awaited between the loop's last check and this line, so the card it found is
      // still there.
      const read = findRead()!
      const getTop = () => area.querySelector(`[data-post="${read.dataset.post}"]`)!.getBoundingClientRect().top
      let seen = Infinity
      // Starts from `Infinity`, so at least one painted frame passes; then it waits until two
      // readings in a row agree. Otherwise a movement left from the step before would be counted
      // in this one.
      while (getTop() !== seen) {
        seen = getTop()
        await isPainted()
      }
      // Scrolling up by 160 should move the card down by exactly that. All 25 steps together need
      // 4000 pixels above; nearer to the top, the browser would stop short and the card would seem
      // to have moved.
      area.scrollTop -= 160
      let least = Infinity
      for (let frame = 0; frame < 6; frame++) {
        await isPainted()
        // Keeps the smallest deviation of six frames, as a correction may come a little late. For
        // a card seen at 200, 360 is right: if it is there in one frame, the result is 0; if it
        // stays at 410, it is 50.
        least = Math.min(least, Math.abs(getTop() - seen - 160))
      }
      moves.push(Math.round(least))
    }
    return moves
  })
  expect(Math.max(...moves)).toBeLessThanOrEqual(2)
})

test('far down a long list, posts above are found, follow what others do, and wait at their place', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/posts')
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(1)
  const canComment = page.getByRole('button', { name: 'Commenter' })
  const postId = Number(await page.locator('[data-post]').filter({ has: canComment }).first().getAttribute('data-post'))
  const post = page.locator(`[data-post="${postId}"]`)
  const text = (await post.locator('.stored-html').first().innerText()).slice(0, 40)
  await scrollUntil(page, 50)
  await expect(post).toContainText(text)
  // A card without buttons is one at rest, though its text is still in the page. What follows
  // depends on the post being in that state.
  await expect(post.getByRole('button')).toHaveCount(0)
  const isFound = (words: string) =>
    page.evaluate((words) => (window as unknown as Finder).find(words, false, false, true), words)
  await main(page).evaluate((area) => area.scrollTo(0, area.scrollHeight / 2))
  const place = await getPlace(page)

  const colleague = await open('manager')
  const data = { post_id: postId, content: '<p>Une question de bouturage</p>' }
  expect((await colleague.request.post('/api/posts/comments', { data })).ok()).toBe(true)
  await colleague.request.post('/api/posts/likes', { data: { post_id: postId } })
  // Only where somebody sees a post does the page ask for what is new below it.
  await expect.poll(() => server.discussions.likesOf('post', postId).length).toBeGreaterThan(0)
  await expect(post.getByRole('button')).toHaveCount(0)
  expect(Math.abs((await getPlace(page)).top - place.top)).toBeLessThanOrEqual(2)

  await openPost(page)
  await page.goBack()
  await expect.poll(() => cards(page).count()).toBeGreaterThanOrEqual(50)
  const found = await getPlace(page)
  // Compares both at once, so that a failure shows whether the card or only its height is wrong.
  expect([found.text, Math.abs(found.top - place.top) <= 2]).toEqual([place.text, true])

  // Comes after the places were compared, because finding words selects them and may scroll the
  // page to them.
  expect(await isFound(text)).toBe(true)
  await main(page).evaluate((area) => area.scrollTo(0, 0))
  await expect(post.getByRole('button', { name: 'Commenter' })).toBeVisible()
  await post.scrollIntoViewIfNeeded()
  await expect(post).toContainText('Une question de bouturage')
  const likes = server.discussions.likesOf('post', postId).length
  await expect(post.locator('.counter').filter({ hasText: "J'aime" }).first()).toContainText(String(likes))
})

test('a deleted post leaves the list, and the list keeps its place', async ({ open }) => {
  const page = await open('admin', '/posts/category/4/workspace/14')
  await scrollUntil(page, 20)
  const ids = await page
    .locator('[data-post]')
    .evaluateAll((all) => all.map((each) => (each as HTMLElement).dataset.post))
  // Positions 9 to 11, counted from zero: the last post of the first page of ten, and the first
  // two of the second.
  const [read, deleted, next] = ids.slice(9, 12).map((id) => page.locator(`[data-post="${id}"]`))
  // The deleted post is the first of its page, while the visible ones belong to the page before.
  await expect(async () => {
    await deleted.evaluate((card) => {
      const area = card.closest('main')!
      // Brings the card's top to the middle of the area. With the card at 900, the area at 60 and
      // a height of 600, it scrolls by 900 - 60 - 300 = 540, and the card ends up at 360. The post
      // before it is then in view above. Cards drawn on the way can shift this, so it is repeated.
      area.scrollTop += card.getBoundingClientRect().top - area.getBoundingClientRect().top - area.clientHeight / 2
    })
    await expect(deleted).toBeInViewport()
    await expect(read).toBeInViewport()
  }).toPass()
  await deleted.getByRole('button', { name: 'Choisir une action' }).first().click()
  await page.getByRole('button', { name: "Supprimer l'actualité" }).click()
  await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).click()
  await expect(page.getByText('Votre actualité a été supprimée.')).toBeVisible()
  await expect(deleted).toHaveCount(0)
  // The following post moves up into the gap. Had the list jumped or started anew, it would be out
  // of view.
  await expect(next).toBeInViewport()
})

test('moderators find what waits for them, others the feed', async ({ open }) => {
  const page = await open('manager', '/posts/review?tab=comments')
  await expect(page.getByRole('tab', { name: 'Commentaires', selected: true })).toBeVisible()
  await page.getByRole('tab', { name: 'À modérer' }).click()
  await expect(page.getByRole('button', { name: 'Publier' }).first()).toBeVisible()
  await page.goto('/posts/scheduled')
  const date = cards(page).getByRole('link', { name: /Publication prévue/ })
  await expect(date).toBeVisible()
  await expect(page.getByRole('button', { name: 'Commenter' })).toHaveCount(0)
  await followInPlace(date)
  await expect(page).toHaveURL(/\/post\/\d+$/)
  await expect(date).toBeVisible()
  const other = await open('employee', '/posts/review')
  await expect(other).toHaveURL(/\/posts$/)
})

test('everybody can use the feed and the tree', async ({ open }) => {
  const findFaults = (page: Page) => findSeriousFaults(page, 'html')
  // `as const` keeps each pair a tuple; otherwise path and viewport would share one union type and
  // `open` would not accept them.
  for (const [path, viewport] of [['/posts/category/2/workspace/7', phone] as const, ['/stacked', desktop] as const]) {
    const page = await open('employee', path, viewport)
    await expect(cards(page).first()).toBeVisible()
    await settle(page)
    expect(await findFaults(page)).toEqual([])
    await page.getByRole('button', { name: 'Filtrer', exact: true }).click()
    await expect(page.getByRole('dialog').getByRole('link').first()).toBeVisible()
    await page.waitForTimeout(400) // the dialog has finished opening
    expect(await findFaults(page)).toEqual([])
  }
})

test('posts wait only a moment for what tells whose they are', async ({ open }) => {
  const page = await open('employee', '/posts')
  const release = await holdBack(page, /\/workspaces\/\d+\/infos/)
  await page.goto('/posts/category/1/workspace/1')
  await expect(cards(page).first()).toBeVisible()
  // The posts are visible while the answer with the workspace's details is still held back, so the
  // heading must be missing here. It appears only after the release, which shows that the posts
  // didn't wait for it.
  await expect(page.getByRole('heading', { level: 1 })).toHaveCount(0)
  release()
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
})
