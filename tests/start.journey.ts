/*
 * Checks how the client starts when answers, scripts, styles or the live channel are late, refused
 * or cut off. Many tests first open a bare image of the same server, which gives them a signed-in
 * page without a running client; they then set up routes and listeners, and only after that go to
 * the real address. That order matters, since a route or listener does not see requests that went
 * out earlier. Files held back are let go by calling the function that the hold returned.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { Clock } from './clock'
import { desktop, emailOf, expect, holdBack, leavePostFrame, phone, settle, signIn, test } from './fixtures'

/**
 * The list is filled by a script inside the browser and read through evaluate, so both sides need
 * its type.
 */
declare global {
  interface Window {
    places: string[]
  }
}

test.use({ startsCold: true })

const failure = 'Erreur de chargement'

test('a server that does not answer is told, and the page loads once it does', async ({ open, server }) => {
  const page = await open(null, '/favicon.svg')
  await page.route('**/api/**', (route) => route.abort())
  await page.goto('/posts')
  await expect(page.getByText(failure)).toBeVisible()
  // Nothing reloads the page after this. It has to ask again by itself to get from the message to
  // the sign-in page.
  await page.unroute('**/api/**')
  await expect(page).toHaveURL(`${server.url}/login`)
  await expect(page.getByText(failure)).toBeHidden()
})

/** Lets four requests through in five seconds, those that it refuses among them. */
async function limitRequests(page: Page, { now }: Clock) {
  const asked: { at: number; path: string }[] = []
  await page.route('**/api/**', (route) => {
    asked.push({ at: now(), path: new URL(route.request().url()).pathname })
    // The request itself is already in the list, so the fifth within five seconds makes 5 > 4 and
    // is refused. Refused ones count too: a client that keeps asking without waiting stays shut
    // out. One made exactly 5000 ms ago no longer counts.
    const isFull = asked.filter(({ at }) => at > now() - 5000).length > 4
    return isFull ? route.fulfill({ status: 429, headers: { 'retry-after': '5' } }) : route.continue()
  })
  // Counts what was asked, not what was answered, so a request that was refused and then repeated
  // gives 2.
  return { count: (path: string) => asked.filter((request) => request.path === path).length }
}

for (const who of ['employee', null] as const)
  test(`a limiter lets in whoever waits: ${who ?? 'a visitor'}`, async ({ open, clock }) => {
    const page = await open(who, '/favicon.svg')
    const requests = await limitRequests(page, clock)
    let starts = 0
    // Adds 1 for a navigation and 0 for anything else. A client that reloaded itself to get past
    // the limiter would bring this to 2.
    page.on('request', (request) => (starts += Number(request.isNavigationRequest())))
    await page.goto('/posts')
    const content = who ? page.getByRole('article').first() : page.getByLabel('Mot de passe')
    // The default time would be too short, as the client may have to sit out several pauses of
    // five seconds.
    await expect(content).toBeVisible({ timeout: 60_000 })
    expect([starts, requests.count('/api/users/login/history')]).toEqual([1, 1])
  })

test('texts that cannot be loaded are told in words all the same', async ({ open }) => {
  const page = await open(null, '/favicon.svg')
  await page.route(/\/assets\/translates-.*\.js/, (route) => route.abort())
  await page.goto('/login')
  // Either language will do, because the file with the texts is the very one that was cut off.
  await expect(page.getByText(/Erreur de chargement|Loading error/)).toBeVisible()
})

test('a slow line brings what the first screen needs, before anything else', async ({ open }) => {
  const page = await open(null, '/favicon.svg')
  const scripts: string[] = []
  const release = await holdBack(page, /\/assets\/signIn-.*\.js/)
  page.on('request', (request) => request.resourceType() === 'script' && scripts.push(request.url()))
  await page.goto('/login')
  await expect.poll(() => scripts.some((file) => file.includes('/signIn-'))).toBe(true)
  await page.waitForTimeout(2500) // nothing goes on because it takes long
  // The held script is still the last one asked for, so nothing was requested behind it during the
  // wait.
  expect(scripts.at(-1)).toContain('/signIn-')
  release()
  await expect(page.getByLabel('Mot de passe')).toBeVisible()
  await expect.poll(() => scripts.some((file) => file.includes('/afterwards-'))).toBe(true)
})

test('what stands among the posts and beside them waits for its texts, and so do those who reacted', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/favicon.svg')
  const workspaceId = demoWorkspaces.news
  const { id } = server.posts.add({ workspaceId, userId: 2, content: 'Bonjour' })
  const { id: reaction_id, name } = server.workspaces.reactions.find((each) => each.workspaceId === workspaceId)!
  // Requests made through the page carry its cookies, so the reaction belongs to the employee.
  await page.request.post('/api/posts/reactions', { data: { post_id: id, reaction_id } })
  const release = await holdBack(page, /\/assets\/texts-/)
  // The map starts four waits at once, before the navigation that brings the files. Awaiting them
  // one after another would miss those that arrive early.
  const areTheyThere = ['widgets', 'people-badges', 'campaigns-inFeed', 'posts-usersLike'].map((part) =>
    page.waitForResponse((answer) => answer.url().includes(`/assets/${part}-`)),
  )
  await page.goto('/posts')
  await page.locator('.counters').getByRole('button', { name }).first().click()
  await Promise.all(areTheyThere)
  await page.waitForTimeout(500) // they would be drawn by now
  // Matches capitals joined by an underscore, the shape of a text key that was not replaced:
  // FEED_EMPTY would be found, Bonjour would not.
  const keys = /\b[A-Z]+_[A-Z_]+\b/
  // Reads the page a single time, without retrying. A retry would hide keys that show briefly and
  // then give way to texts.
  expect(await page.locator('body').innerText()).not.toMatch(keys)
  release()
  await expect(page.getByRole('dialog', { name: 'Réactions' })).toBeVisible()
  await expect(page.getByText('points à gagner').first()).toBeVisible()
  await expect(page.getByText('Aucun événement').first()).toBeVisible()
  expect(await page.locator('body').innerText()).not.toMatch(keys)
})

test('a page whose scripts are gone is loaded once more, and says so when that does not help', async ({ open }) => {
  const page = await open('employee', '/favicon.svg')
  let starts = 0
  // The first answer names a script that does not exist, since starts is 0 and thus false. On the
  // second, starts is 1 and '$&' puts the matched words back, so the page is whole again.
  await page.route('**/posts', async (route) => {
    const answer = await route.fetch()
    // As it was before the last release.
    const body = (await answer.text()).replace(/assets\/start-/, starts++ ? '$&' : 'assets/earlier-')
    await route.fulfill({ response: answer, body })
  })
  await page.goto('/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  // One failed load and one repeat. A higher number would mean that the client goes on reloading.
  expect(starts).toBe(2)

  // From here the repeat fails as well, so the client has to stop and show the alert instead of
  // reloading without end.
  await page.route('**/assets/start-*.js', (route) => route.abort())
  await page.goto('/blog')
  await expect(page.getByRole('alert')).toContainText(failure)
  await page.unroute('**/assets/start-*.js')
  await page.getByRole('button', { name: 'Rafraîchir la page' }).click()
  await expect(page.getByRole('main')).toBeVisible()
})

test('a part of the client shows in its own styles, also when they come late or have to be asked for again', async ({
  open,
}) => {
  const page = await open('employee', '/posts')
  const post = page.getByRole('article').first()
  await expect(post).toBeVisible()
  const styles = /\/assets\/(feed|parts)-.*\.css/
  // Measured while the styles are in force, as the yardstick for the load with late styles.
  const width = (await post.boundingBox())!.width
  let failures = 2
  await page.route(styles, async (route) => {
    // Both style files share the counter: it is 2, then 1, for the two requests that are cut off,
    // and from 0 on requests pass after half a second.
    if (failures-- > 0) return route.abort()
    await new Promise((resolve) => setTimeout(resolve, 500))
    await route.continue()
  })
  await page.reload()
  await post.waitFor()
  // Measured once, as soon as the post is visible. Had it been shown before its styles, the width
  // would differ at this moment.
  expect((await post.boundingBox())!.width).toBe(width)
})

test('the page itself draws the frame of what comes, until it is there', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  const frame = page.locator('.first-frame div').first()
  await expect(frame).toBeHidden()
  let release = () => {}
  // A promise runs its function at once, so release already is the real one when the next line is
  // reached. The empty function above only gives the variable a value from the start.
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/assets/feed-*.js', async (route) => {
    await isReleased
    await route.continue()
  })
  // Returns as soon as the new document begins to arrive. Waiting for the whole load could let the
  // moment pass in which the frame is to be seen.
  await page.reload({ waitUntil: 'commit' })
  await expect(frame).toBeVisible()
  await expect(page.locator('.main')).toBeAttached()
  // Checked a second time on purpose: now the client has put its own main element there, and the
  // frame must still stand until the feed arrives.
  await expect(frame).toBeVisible()
  release()
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(frame).toBeHidden()
})

/** Notes each place in which the words of the first post have stood, frame by frame. */
function watchWords() {
  const places = (window.places = [] as string[])
  const find = (root?: ParentNode | null) => root?.querySelector<HTMLElement>('.post .stored-html')
  const look = () => {
    // The early post lies in a shadow root, which a query from the document does not enter.
    const ahead = find(document.querySelector('.first-post')?.shadowRoot)
    // A height of 0 means that the early post is hidden or empty; then the words are looked for in
    // the client's own tree.
    const words = ahead?.clientHeight ? ahead : find(document.querySelector('#app'))
    const { left = 0, top = 0 } = words?.getBoundingClientRect() ?? {}
    const place = [left, top, words?.textContent].join()
    // Only a change is noted: words that stand still for a hundred frames give one entry. The text
    // is part of the entry, so other words in the same place count as a change too.
    if (places.at(-1) !== place) places.push(place)
    requestAnimationFrame(look)
  }
  look()
}

for (const viewport of [desktop, phone])
  test(`the first post can be read while the client loads, and stays where it is: ${viewport.width} px`, async ({
    open,
    server,
  }) => {
    const page = await open('employee', '/posts', viewport)
    await expect(page.getByRole('article').first()).toContainText('Nicolas')
    await leavePostFrame(page)
    const content =
      '<p>Le <b>marché</b> ouvre &amp; attend ses <a href="https://quorvel.test">clients</a>' +
      '&#7155;'.repeat(15_000) +
      '</p>'
    const userId = server.people.byName(emailOf('manager'))!.id
    server.posts.add({ workspaceId: demoWorkspaces.news, userId, content })

    // Runs before the page's own scripts at each later load, so no frame goes unwatched. It has to
    // be registered before the reload.
    await page.addInitScript(watchWords)
    // Without this file the client cannot start, so what stands in the early post until the
    // release is drawn without it.
    const release = await holdBack(page, /\/assets\/vue-.*\.js/)
    await page.reload({ waitUntil: 'commit' })
    const ahead = page.locator('.first-post')
    await expect(ahead).toContainText('Nicolas')
    await expect(ahead).toContainText('Le marché ouvre & attend ses clients')
    release()
    await expect(page.getByRole('article').first()).toContainText('Nouveau')
    await expect(ahead).toBeHidden()
    // Frames without words begin with 0,0 and are left out. A single entry remains if the client
    // takes over without moving or altering the words.
    expect((await page.evaluate(() => window.places)).filter((place) => !place.startsWith('0,0'))).toHaveLength(1)

    // Somebody else has signed in meanwhile.
    await signIn(page.context(), server, 'admin')
    await page.reload()
    await expect(page.getByRole('article').first()).toBeVisible()
    // Stricter than hidden: the early post kept for the employee must not even be in the document
    // for the admin.
    await expect(ahead).not.toBeAttached()
  })

test('somebody who comes back without a connection is told at once', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.route('**/api/**', (route) => route.abort())
  await page.reload()
  await expect(page.getByText(failure)).toBeVisible({ timeout: 1500 }) // not after the 2 s for the first screen
})

test('what a colleague writes before the live channel is there shows all the same', async ({ open }) => {
  const [page, author] = [await open('employee', '/favicon.svg'), await open('manager')]
  // The channel is held before the page opens, so the comment below is written while the page
  // cannot hear of it.
  const openChannel = await holdBack(page, /\/socket\//)
  await page.goto('/posts')
  const post = page.locator('[data-post]').first()
  await post.getByText(/./).first().waitFor()
  const data = { post_id: Number(await post.getAttribute('data-post')), content: '<p>Juste à temps</p>' }
  // The comment must be stored before the channel opens, or the channel itself could deliver it
  // and the test would prove nothing.
  expect((await author.request.post('/api/posts/comments', { data })).ok()).toBe(true)
  openChannel()
  await expect(post).toContainText('Juste à temps')
})

test('neither a live channel that never opens nor a forbidden storage keeps anybody out', async ({ open }) => {
  const page = await open('employee', '/favicon.svg')
  await page.route('**/socket/**', (route) => route.abort())
  await page.addInitScript(() => {
    // The getters throw as soon as the property is read, so even a plain check whether storage
    // exists fails unless it is caught.
    for (const name of ['localStorage', 'sessionStorage'])
      Object.defineProperty(window, name, {
        get() {
          throw new DOMException('Denied', 'SecurityError')
        },
      })
  })
  await page.goto('/posts')
  await expect(page.getByRole('main')).toBeVisible()
  await expect(page).toHaveURL(/\/posts$/)
})

test('a start asks for everything once, and for two small answers when the live channel is there', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  // The first load has to be over before listening begins, or its late requests would be taken for
  // repeats.
  await settle(page)
  const asked: string[] = []
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url())
    if (pathname.startsWith('/api/')) asked.push(pathname + search)
  })
  const newest = page.waitForRequest(/\/posts\/all\?page=1&limit=1$/)
  await page.reload()
  await newest
  await settle(page)
  // Keeps an address only where it stood earlier in the list: of a, b, a the last a remains. The
  // request for the newest post is not listed, because its query makes it a different address.
  expect(asked.filter((address, index) => asked.indexOf(address) < index)).toEqual(['/api/user/information'])
})

test('the feed and what follows it come in few files', async ({ open }) => {
  const page = await open('employee', '/posts')
  await page.getByRole('article').first().waitFor()
  await settle(page)
  const files = await page.evaluate(() =>
    performance.getEntriesByType('resource').flatMap(({ name }) => (/\/assets\/.*\.js$/.test(name) ? [name] : [])),
  )
  // The second argument is shown on failure, so the list of files tells which ones were added.
  expect(files.length, files.join('\n')).toBeLessThan(45)
})
