/*
 * Takes a browser page through cut lines, restarts, foreign error pages and ended sessions, then
 * checks both what people are told and what the server has kept. The line is broken either in the
 * browser, by routes and offline mode, or on the `server` object, whose sockets and records the
 * tests reach directly. Whatever a page needs is loaded before the cut, and a wait for a response,
 * request or event is set up before the action that causes it. Pages of one context share cookies
 * and storage, so the tests with several windows open them there and use a second context only for
 * another person.
 */
import type { IncomingMessage } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from '@playwright/test'
import { waits } from '../scripts/waits.mjs'
import { assistEmployee, emailOf, expect, listen, settle, signIn, stirUntil, test } from './fixtures'

test('a cut line is told once, and what it has kept away comes by itself when it is back', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(page.getByRole('link', { name: 'Annuaire' })).toBeVisible()
  const notice = page.getByText('Pas de réseau')
  // The handle is taken before the cut and read with jsonValue() after it, so it has to exist
  // before the notice appears.
  const said = await listen(page)
  // The screen's code has loaded, but not its data.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'))
  await page.getByRole('link', { name: 'Blog' }).click()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.").first()).toBeVisible()
  // Many requests fail at once here, yet the notice may stand on the page only once. The toasts
  // are checked to be empty below, so that the same failure isn't told there as well.
  await expect(notice).toHaveCount(1)
  await expect(notice).toBeVisible()
  expect(await said.jsonValue()).toContain('Pas de réseau')
  await expect(page.locator('.toasts')).toHaveText('')

  // The longer the line is cut, the rarer the client looks.
  const isChecked = page.waitForResponse((answer) => answer.request().method() === 'HEAD', { timeout: 2 * waits.one })
  await page.unroute('**/api/**')
  expect((await isChecked).status()).toBe(200) // a refusal would stand in the platform's log
  // Nothing is clicked or reloaded after the route is lifted, so the articles can only come from
  // the page's own recovery.
  await expect(page.getByRole('main').getByRole('article').first()).toBeVisible()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.")).toHaveCount(0)
  await expect(notice).toHaveCount(0)
})

test('what was missed during a restart of the server waits above what one reads, and is announced', async ({
  open,
  server,
  browser,
}) => {
  const page = await open('employee', '/posts')
  // The ids come in the order of the page, so comparing two such lists shows a post that has moved
  // as well as one that was added.
  const getIds = () =>
    page.locator('[data-post]').evaluateAll((all) => all.map((each) => (each as HTMLElement).dataset.post))
  const { sockets } = server.live.io.sockets
  // Without this wait the loop below could find no socket to close, and the page would never miss
  // anything.
  await expect.poll(() => sockets.size).toBe(1)
  await settle(page)
  const before = await getIds()
  // Cookies belong to a context, so the manager needs their own. They post through its request API
  // and open no page, which leaves the employee's socket as the one that is counted.
  const manager = await browser.newContext({ baseURL: server.url })
  await signIn(manager, server, 'manager')

  // Closing the engine's connection looks like a lost line to the client, which then connects
  // again by itself. A disconnect() of the socket would count as the server's wish, and Socket.IO
  // doesn't reconnect after that.
  for (const { conn } of sockets.values()) conn.close()
  await expect.poll(() => sockets.size).toBe(0)
  const data = { workspace: { id: 1 }, workspace_id: 1, content: 'Pendant le redémarrage' }
  expect((await manager.request.post('/api/posts', { data })).ok()).toBe(true)
  const news = page.getByRole('button', { name: 'Voir les nouvelles actualités' })
  await stirUntil(page, () => expect(news).toBeVisible({ timeout: 1000 }))
  // The new post is known but not yet shown: the list must stay as it was until the reader asks
  // for the news, so that nothing moves under their eyes.
  expect(await getIds()).toEqual(before)
  await news.click()
  await expect(page.getByRole('article').first()).toContainText(data.content)
  await manager.close()
})

test('where something cuts each WebSocket, a window soon does without, and hears the rest', async ({
  open,
  server,
}) => {
  const { live, people, chat } = server
  const [own, other] = (['employee', 'manager'] as const).map((who) => people.byName(emailOf(who))!)
  const channel = chat.create(own, [other.id], 'Quai')
  // Connections on long polling are spared, as by a proxy that lets only plain HTTP through. Once
  // the page has settled for polling, a cut therefore closes nothing.
  const cut = () => {
    for (const { conn } of live.io.sockets.sockets.values()) if (conn.transport.name === 'websocket') conn.close()
  }
  const page = await open('employee', `/channels/${channel.id}`)
  // The whole list is compared, so this waits for exactly one connection with that transport. One
  // left over from before a cut would make it [polling, websocket] and keep the poll going.
  const isOpen = (transport: string) =>
    expect.poll(() => [...live.io.sockets.sockets.values()].map(({ conn }) => conn.transport.name)).toEqual([transport])
  // Each round waits for a WebSocket, cuts it, and waits until the channel's messages are answered
  // again. With cuts at 0, 1 and 2, the page has to come back by WebSocket twice, and only after
  // the third cut does it stay with polling.
  for (let cuts = 0; cuts < 3; cuts++) {
    await isOpen('websocket') // once may be another Wi-Fi
    // A page that has lost its line reads the messages again. Waiting for that answer keeps the
    // next cut from falling into the recovery from this one.
    const isAnswered = page.waitForResponse(/channels.\d+.messages/)
    cut()
    await isAnswered
  }
  await isOpen('polling')
  await page.waitForTimeout(1000) // longer than until a WebSocket takes over
  cut()
  // Written on the server after the last cut, so it reaches the page only if the polling
  // connection still works.
  chat.write(channel, other, { content: 'Toujours là ?' })
  await expect(page.getByRole('log').getByText('Toujours là ?')).toBeVisible()
  await isOpen('polling')
})

test('a live channel that never answers leaves no request behind', async ({ open, server }) => {
  const { engine } = server.live.io
  // begun counts the handshakes that came in, isHeld those whose connection is still open. With
  // begun at 3 and isHeld at 1, two have been given up.
  let [begun, isHeld] = [0, 0]
  // Engine.IO hands allowRequest a callback and goes on only when it is called. This one never
  // calls it, so each handshake hangs until the client closes it. It has to be set before the page
  // opens, or the first connection would succeed.
  Object.assign(engine.opts, {
    allowRequest({ socket }: IncomingMessage) {
      begun++
      isHeld++
      socket.once('close', () => isHeld--)
    },
  })
  await open('employee', '/posts')
  // More than one closed request is asked for, so the client must have given up at least twice,
  // not just once by chance.
  await expect.poll(() => begun - isHeld).toBeGreaterThan(1)
})

// Answers such as a proxy gives while the platform is away: none of them is JSON, and one is
// empty. Status and body are both in the title because Playwright refuses two tests with the same
// one.
for (const [status, body] of [
  [404, '<!doctype html><title>Not Found</title>'],
  [404, '404 page not found'],
  [403, ''],
] as const)
  test(`what answers ${status} "${body}" in place of the platform neither deletes nor closes anything`, async ({
    open,
    server,
  }) => {
    const { id: userId } = server.people.byName(emailOf('employee'))!
    const { id } = server.posts.add({ workspaceId: 1, userId, content: '<p>Avant le redémarrage</p>' })
    const page = await open('employee', '/posts')
    const post = page.getByRole('article').filter({ hasText: 'Avant le redémarrage' })
    await post.getByRole('button', { name: 'Écrire un commentaire' }).click()
    const box = page.getByRole('textbox', { name: 'Écrire un commentaire' })
    await box.fill('Toujours là')
    await settle(page)
    // From here on the browser itself answers each API request, so neither the comment nor the
    // deletion reaches the server.
    await page.route('**/api/**', (route) => route.fulfill({ status, body }))
    await page.getByRole('button', { name: 'Envoyer' }).click()
    // The page can't tell from such an answer whether the comment was taken, so it may claim
    // neither success nor a refusal.
    await expect(page.locator('.toasts')).toContainText("c'est peut-être déjà fait")
    await expect(page.getByRole('button', { name: 'Supprimer le brouillon' })).toHaveCount(0)
    await post.getByRole('button', { name: 'Choisir une action' }).first().click()
    // The action in the menu and the button that confirms it have the same name, so it is pressed
    // twice: once to ask and once to confirm.
    for (let question = 0; question < 2; question++)
      await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).click()
    await expect(page.locator('.toasts')).toContainText("Une erreur s'est produite. Merci de ré-essayer.")
    await expect(post).toBeVisible()
    await page.getByRole('button', { name: 'Discussions' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Quitter' }).click()
    const retry = page.getByRole('main').getByRole('button', { name: 'Réessayer' }).last()
    await expect(retry).toBeVisible()

    await page.unroute('**/api/**')
    await retry.click()
    await expect(page.getByRole('textbox', { name: 'Taper un message' })).toBeVisible()
    // The deletion was answered in the browser. This shows that it wasn't sent again behind the
    // user's back once the route was lifted.
    expect(server.posts.isGone(server.posts.all.get(id)!)).toBe(false)
  })

test('a single stray page deletes nothing, and holds up what it came for', async ({ open, server }) => {
  const { id: userId } = server.people.byName(emailOf('employee'))!
  const { id } = server.posts.add({ workspaceId: 1, userId, content: '<p>De trop</p>' })
  const page = await open('employee', '/posts')
  const post = page.getByRole('article').filter({ hasText: 'De trop' })
  // An HTML page with status 404, which a client that looks at the status alone would take for a
  // record that is gone.
  const stray = { status: 404, contentType: 'text/html', body: '<!doctype html><title>Not Found</title>' }
  await page.route(
    (url) => url.pathname.startsWith(`/api/posts/${id}`),
    (route) => (route.request().method() === 'DELETE' ? route.fulfill(stray) : route.fallback()),
    { times: 1 },
  )
  await post.getByRole('button', { name: 'Choisir une action' }).first().click()
  for (let question = 0; question < 2; question++)
    await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).click()
  // The route gives the stray answer without asking the server, so the post can only be gone there
  // if another DELETE got through. The user pressed nothing more, so the page repeated it by
  // itself.
  await expect(post).toHaveCount(0)
  expect(server.posts.isGone(server.posts.all.get(id)!)).toBe(true)
})

test('a refusal that the platform itself sends as a page says what has become of the record', async ({
  open,
  server,
}) => {
  const { id: userId } = server.people.byName(emailOf('employee'))!
  const { id } = server.posts.add({ workspaceId: 1, userId, content: '<p>Bientôt disparue</p>' })
  const page = await open('employee', '/posts')
  const post = page.getByRole('article').filter({ hasText: 'Bientôt disparue' })
  await post.getByRole('button', { name: 'Écrire un commentaire' }).click()
  await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill('Trop tard')
  // Here the request does reach the server, and only the body of a 404 is replaced by a page.
  // Spreading `false` adds nothing, so other answers keep their own body and type.
  await page.route(/\/api\/posts\//, async (route) => {
    const response = await route.fetch()
    const page = '<!doctype html><title>Not Found</title>'
    return route.fulfill({ response, ...(response.status() === 404 && { contentType: 'text/html', body: page }) })
  })
  await page.route('**/api/sso_configs', (route) => route.fulfill({ status: 404, json: {} })) // some have none
  // The record is marked as deleted behind the open page, which still shows the post and its
  // comment box.
  server.posts.all.update(id, { deleted_at: server.now() })
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await expect(page.getByText("Ce que vous commentez n'existe plus")).toBeVisible()
  await page.goto(`/posts/category/1/workspace/1/post/${id}`)
  await expect(page.getByRole('main').getByText("Ce contenu n'existe plus")).toBeVisible()
  // Trying again can't bring back what is deleted, so no such button may be offered.
  await expect(page.getByRole('button', { name: 'Réessayer' })).toBeHidden()
})

/**
 * A focus event sent by hand stands for somebody who comes back to the window.
 */
const look = (page: Page) => page.evaluate(() => void dispatchEvent(new Event('focus')))

test('where no live channel opens, a look at the window brings what was missed', async ({ open, server, clock }) => {
  // The icon has the platform's origin but runs none of its code. That leaves time to set the
  // route and both waits before the application starts.
  const page = await open('employee', '/favicon.svg')
  await page.route('**/socket/**', (route) => route.abort())
  const isListed = page.waitForResponse((answer) => /\/api\/channels(\?|$)/.test(answer.url()))
  const isTried = page.waitForRequest('**/socket/**')
  await page.goto('/channels')
  // finished() waits for the whole body, not just the headers. The channel is created only after
  // that, so the first list can't contain it by accident.
  await (await isListed).finished()
  await isTried
  const [employee, manager] = (['employee', 'manager'] as const).map((who) => server.people.byName(emailOf(who))!)
  const channel = server.chat.create(manager, [employee.id], 'Sans liaison')
  const created_at = new Date(clock.now()).toISOString()
  // Inserted straight into the collection, with a date from the test's clock rather than from the
  // real time.
  server.chat.messages.insert({ channelId: channel.id, userId: manager.id, content: 'Tu viens ?', created_at })
  const chat = page.getByRole('button', { name: /Sans liaison/ })
  // A minute on the clock passes first and the chat must still be missing, which shows that the
  // look below brings it and not the time that went by.
  await clock.forward(60_000)
  await expect(chat).toHaveCount(0)
  await look(page)
  await expect(chat).toContainText('Tu viens ?')

  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page.getByRole('article').first()).toBeVisible()
  server.posts.add({ workspaceId: 1, userId: manager.id, content: 'Pendant la réunion' })
  await clock.forward(60_000)
  await look(page)
  await expect(page.getByText('Pendant la réunion')).toBeVisible()
})

test('whoever waits for a busy server hears why, but not of a part beside the page', async ({ open }) => {
  const page = await open('employee', '/favicon.svg')
  const told = page.locator('.toasts').getByText('très occupé')
  const refuse = (path: RegExp) =>
    page.route(path, (route) => route.fulfill({ status: 503, headers: { 'retry-after': '5' } }))
  // The running campaigns stand beside the posts. Their refusal is awaited first, as the absence
  // of a message means nothing before it has arrived.
  await refuse(/campaign.running/)
  const refusal = page.waitForResponse((answer) => answer.status() === 503)
  await page.goto('/posts')
  await refusal
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.waitForTimeout(1000) // it would have been told by now
  await expect(told).toHaveCount(0)
  // Now it is the content of the page itself that is refused, and the same answer has to be told.
  await refuse(/blog.articles/)
  await page.getByRole('link', { name: 'Blog' }).click()
  await expect(told).toBeVisible()
})

test('a comment that is begun without a line is sent once it is back, and nobody has to leave the page', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/posts')
  await settle(page) // but for the editor, which comes with its first use
  // This cuts the whole context and makes the browser report itself offline, whereas an aborting
  // route would only make single requests fail.
  await page.context().setOffline(true)
  await expect(page.getByText('Pas de réseau')).toBeVisible()
  await page.getByRole('button', { name: 'Écrire un commentaire' }).first().click()
  await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill('Depuis le train')
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await page.context().setOffline(false)
  await expect(page.getByRole('listitem').filter({ hasText: 'Depuis le train' })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Counted on the server, because a comment that was sent twice could still look like one on the
  // page.
  expect(server.discussions.comments.filter(({ content }) => content.includes('Depuis le train'))).toHaveLength(1)
})

test('a comment that two windows send without a line is there once', async ({ open, server }) => {
  const first = await open('employee', '/posts')
  const context = first.context()
  const editor = (page: Page) => page.getByRole('textbox', { name: 'Écrire un commentaire' })
  await first.getByRole('button', { name: 'Écrire un commentaire' }).first().click()
  await editor(first).fill('Du même brouillon')
  const second = await context.newPage()
  await second.goto('/posts')
  // The second window was never typed in: it has the text from the draft that both share.
  await expect(editor(second)).toHaveText('Du même brouillon')
  const pages = [first, second]
  for (const page of pages) await settle(page)
  await context.setOffline(true)
  // Both windows are asked to send and both promise it, so two sends are waiting for one and the
  // same comment.
  for (const page of pages) {
    await expect(page.getByText('Pas de réseau')).toBeVisible()
    await page.getByRole('button', { name: 'Envoyer' }).click()
    await expect(page.getByText('votre envoi partira').first()).toBeVisible()
  }
  await context.setOffline(false)
  for (const page of pages) {
    await expect(page.getByRole('listitem').filter({ hasText: 'Du même brouillon' })).toHaveCount(1)
    await expect(page.getByText('Pas de réseau')).toHaveCount(0)
    await expect(page.getByRole('button', { name: 'Envoyer' })).toHaveCount(0)
  }
  // Two sends have left and one record may remain, so the second must be recognised as the same
  // comment rather than added.
  expect(server.discussions.comments.filter(({ content }) => content.includes('Du même brouillon'))).toHaveLength(1)
})

for (const status of [200, 500])
  test(`whose session has ended signs in again, also where the server answers ${status} to its renewal`, async ({
    open,
  }) => {
    const page = await open('employee', '/posts')
    await expect(page.getByRole('article').first()).toBeVisible()
    const context = page.context()
    const second = await context.newPage()
    await second.goto('/channels')
    await expect(second.getByRole('link', { name: 'Blog' })).toBeVisible()
    // The renewal answers with an empty object and sets no cookie. Even with status 200 nobody is
    // signed in afterwards, so the client may not take the status for a new session.
    await context.route('**/token/refresh', (route) => route.fulfill({ status, json: {} }))
    await context.clearCookies()
    const password = (at: Page) => at.getByRole('textbox', { name: 'Mot de passe' })
    for (const each of [page, second]) {
      // One of them may have noticed by itself.
      await each.getByRole('link', { name: 'Blog' }).or(password(each)).first().click()
      await expect(password(each)).toBeVisible()
    }
    await page.goto('/channels')
    await expect(password(page)).toBeVisible()
  })

test('windows that find their session run out renew it one after the other', async ({ open }) => {
  const page = await open('employee', '/posts')
  const context = page.context()
  const second = await context.newPage()
  await second.goto('/posts')
  const links = [page, second].map((each) => each.getByRole('link', { name: 'Annuaire' }))
  for (const link of links) await expect(link).toBeVisible()
  let isOver = true
  let isRenewing = false
  const refused = new Set<Page>()
  // Plays a server whose session has run out, for both windows. While isOver holds, ordinary
  // requests get a 401 and their page is noted in refused. A renewal is accepted only if no other
  // is under way.
  await context.route('**/api/**', async (route) => {
    const isRenewal = route.request().url().includes('/token/refresh')
    if (!isRenewal && isOver) refused.add(route.request().frame().page())
    if (isRenewal ? isRenewing : isOver) return route.fulfill({ status: 401, json: {} })
    if (!isRenewal) return route.fallback()
    isRenewing = true
    // The first renewal is held until both windows have been refused, so both have a reason to
    // renew. If the second asked during this time, it would get a 401 and its directory would
    // never appear.
    await expect.poll(() => refused.size).toBe(2)
    await wait(1000) // by now, the other window would have asked, too
    // Both flags fall before the answer goes out, since the window repeats its requests as soon as
    // it has it. A renewal that the other window sends afterwards is accepted as well.
    isOver = isRenewing = false
    await route.fulfill({ json: {} })
  })
  await Promise.all(links.map((link) => link.click()))
  for (const each of [page, second]) await expect(each.getByText('Agathe Adam').first()).toBeVisible()
})

test('what a closed page could not send is told to its writer, once, and not what another window has sent since', async ({
  open,
  server,
}) => {
  const first = await open('employee', '/posts')
  const context = first.context()
  const words = 'Avant le tunnel'
  const editor = (page: Page) => page.getByRole('textbox', { name: 'Écrire un commentaire' })
  const sheet = (page: Page) => page.getByRole('dialog').filter({ hasText: 'Pas encore parti' })
  await first.getByRole('button', { name: 'Écrire un commentaire' }).first().click()
  await editor(first).fill(words)
  const second = await context.newPage()
  await second.goto('/posts')
  await expect(editor(second)).toHaveText(words)
  await settle(first)

  await context.setOffline(true)
  await expect(first.getByText('Pas de réseau')).toBeVisible()
  await first.getByRole('button', { name: 'Envoyer' }).click()
  const liked = first.getByRole('article').nth(1)
  const name = (await liked.getAttribute('aria-label'))!
  await liked.getByRole('button', { name: "J'aime", exact: true }).first().click()
  // The window is about to close, so the like must be in storage first. getItem gives null until
  // then, hence the `?.`.
  await first.waitForFunction(() => localStorage.getItem('quorvel.pressed')?.includes("J'aime"))
  await expect(first.getByText('si cette page reste ouverte')).toBeVisible()
  const isAsked = first.waitForEvent('dialog')
  // Not awaited, because the page stays open until its question is answered. Without
  // runBeforeUnload, Playwright would close it without asking.
  void first.close({ runBeforeUnload: true })
  const question = await isAsked
  expect(question.type()).toBe('beforeunload')
  await Promise.all([first.waitForEvent('close'), question.accept()])
  await context.setOffline(false)
  // The other window has the same draft and sends it. The comment is thereby settled, and only the
  // like remains to be told.
  await second.getByRole('button', { name: 'Envoyer' }).click()
  await expect(second.getByRole('listitem').filter({ hasText: words })).toBeVisible()
  await second.close() // one window tells, whichever it is

  // The storage is the same but the person is another, and they must not be shown what the
  // employee left behind.
  await signIn(context, server, 'manager')
  const third = await context.newPage()
  await third.goto('/posts')
  await settle(third)
  await expect(sheet(third)).toHaveCount(0)
  await signIn(context, server, 'employee')
  await third.goto('/blog')
  // A list of one text demands exactly one entry, so this also shows that the comment, sent by the
  // second window, isn't told.
  await expect(sheet(third).getByRole('listitem')).toContainText([`J'aime ${name}`])
  await sheet(third).getByRole('listitem').getByRole('button').click()
  await expect(third.getByRole('article', { name })).toBeVisible()
  await third.reload()
  await settle(third)
  await expect(sheet(third)).toHaveCount(0)
})

test('whoever stops assisting a colleague is told that what waits for the line will not be sent', async ({ open }) => {
  const page = await open('admin', '/admin/users')
  const askedForThem: string[] = []
  // Notes only requests made in the colleague's name, which are known by this header.
  page.on('request', (request) => request.headers()['x-switch-user'] && askedForThem.push(request.url()))
  await assistEmployee(page)
  const like = page.getByRole('article').first().locator('button[aria-pressed]').filter({ hasText: "J'aime" })
  await like.first().waitFor()
  await settle(page)
  // The list of accounts isn't theirs to read.
  expect(askedForThem.filter((url) => url.includes('fromAdmin'))).toEqual([])
  await page.context().setOffline(true)
  await like.first().click()
  const promise = page.getByText('votre envoi partira')
  await expect(promise).toBeVisible()
  // The order counts: staying must leave the promise in place, so it comes first. Leaving ends the
  // assistance and takes the promise away.
  for (const choice of ['Rester', 'Quitter']) {
    await page.getByRole('button', { name: 'Quitter le mode assistance' }).click()
    await page.getByRole('dialog').getByRole('button', { name: choice, exact: true }).click()
    await expect(promise).toHaveCount(choice === 'Rester' ? 1 : 0)
  }
})
