/*
 * Plays films, linked files and pictures in a browser while their downloads are refused, cut into
 * parts or answered by the test itself. The data comes from the `server` fixture and is read or
 * changed before the page that shows it opens. An answer is arranged through /test/answer or a
 * route before the press that asks for it, and a waiter for a response, popup or download is
 * created before that press too, since it sees only what happens afterwards. What the page shows
 * in the end then tells whether it got over the refusal.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, goWithin, phone, settle, test } from './fixtures'

/**
 * A video counts as not paused from the moment play() is called, even if no data ever comes, so
 * the time has to have moved as well.
 */
const isPlaying = (video: HTMLVideoElement) => !video.paused && video.currentTime > 0

test('plays the film of a post after a press, also once the session has run out, and hands it over', async ({
  open,
  server,
}) => {
  // An id without a record gives undefined here and so counts as no film.
  const isFilm = (id: number) => server.files.attachments.get(id)?.type === 'video/mp4'
  const post = server.posts.all.find(({ attachmentIds }) => attachmentIds.some(isFilm))!
  const { categoryId } = server.workspaces.all.get(post.workspaceId)!
  const page = await open('admin', `/posts/category/${categoryId}/workspace/${post.workspaceId}/post/${post.id}`, phone)
  const card = page.getByRole('article')
  const play = card.getByRole('button', { name: /^Lire la vidéo/ })
  await expect(play).toBeVisible()
  await expect(card.locator('video')).toHaveCount(0)
  const path = `/api/download/attachments/${post.attachmentIds.find(isFilm)}/internal.json`
  await page.request.post('/test/answer', { data: { method: 'GET', path, status: 401 } })
  // The status tells the refused answer from the later one for the same path that brings the film.
  const refused = page.waitForResponse((answer) => answer.url().includes(path) && answer.status() === 401)
  await play.click()
  await refused
  await expect.poll(() => card.locator('video').evaluate(isPlaying)).toBe(true)

  // One in a text, which nobody has started, stays still.
  await page.request.post('/test/answer', { data: { method: 'GET', path, status: 401 } })
  // The address stands on a source child, so a failed load is reported at that child and not at
  // the video itself, which is another case than the film in the card.
  const still = await page.evaluateHandle((src) => {
    const film = document.body.appendChild(document.createElement('video'))
    film.append(Object.assign(document.createElement('source'), { src }))
    return film
  }, path)
  // A film that failed to load is paused too. Metadata must have come before the next check says
  // anything.
  await expect.poll(() => still.evaluate((film) => film.readyState)).toBeGreaterThan(0)
  expect(await still.evaluate((film) => film.paused)).toBe(true)
  await still.evaluate((film) => film.remove())

  const saved = page.waitForEvent('download')
  await card.getByRole('button', { name: 'télécharger' }).click()
  expect((await saved).url()).not.toContain('token=')
})

test('a file that a text links to opens without a key, or says why not', async ({ open, server }) => {
  const post = server.posts.all.find(({ attachmentIds }) => attachmentIds.length > 0)!
  const path = `/api/download/attachments/${post.attachmentIds[0]}/internal.json`
  server.posts.all.update(post.id, { content: `<p><a href="${path}">Le plan</a></p>` })
  const { categoryId } = server.workspaces.all.get(post.workspaceId)!
  const address = `/posts/category/${categoryId}/workspace/${post.workspaceId}/post/${post.id}`
  const page = await open('admin', address)
  const link = page.getByRole('article').getByRole('link', { name: 'Le plan' })
  const opened = page.waitForEvent('popup')
  await link.click()
  // The pattern ends at the file name, so an address with a query behind it would fail.
  expect((await opened).url()).toMatch(/internal\.json$/)

  await page.request.post('/test/answer', { data: { path, status: 404, body: { message: 'Not found' } } })
  await link.click()
  await expect(page.getByText('il a été remplacé ou supprimé')).toBeVisible()
  // The two are the page itself and the popup of the first press, so the refused file has left no
  // empty window behind.
  expect(page.context().pages()).toHaveLength(2)

  // The cookies belong to the whole context. Without them the same press ends at the message about
  // the lost session and no longer at the one about the missing file.
  await page.context().clearCookies()
  await link.click()
  await expect(page.getByText('Vous avez été déconnecté')).toBeVisible()
})

test('goes on with a film whose next part finds the session run out', async ({ open, server }) => {
  const isFilm = (id: number) => server.files.attachments.get(id)?.type === 'video/mp4'
  const post = server.posts.all.find(({ attachmentIds }) => attachmentIds.some(isFilm))!
  const { categoryId } = server.workspaces.all.get(post.workspaceId)!
  const page = await open('admin', `/posts/category/${categoryId}/workspace/${post.workspaceId}/post/${post.id}`)
  const film = readFileSync('server/demo/files/gestes.mp4')
  const video = page.getByRole('article').locator('video')
  let isOut = false
  // While isOut is false the right side isn't looked at and nothing changes. Once it is true, the
  // first request for a token sets it back to false, which stands for the renewed session.
  page.on('request', (request) => (isOut &&= !request.url().includes('/api/user/token')))
  let refusals = 0
  await page.route('**/api/download/attachments/*/internal.json*', async (route) => {
    // The first media request finds refusals 0 and isOut false and gets the first part. The next
    // ones get a 401 until a token is asked for. After that refusals is above 0 and isOut false,
    // so the real server answers the rest.
    if (route.request().resourceType() !== 'media' || (refusals && !isOut)) return route.continue()
    if (isOut) {
      // By then it plays.
      await expect.poll(() => video.evaluate((one: HTMLVideoElement) => one.readyState)).toBeGreaterThan(0)
      refusals++
      return route.fulfill({ status: 401, json: {} })
    }
    isOut = true
    // The range includes its last byte while subarray leaves its end out, so 0-32999 and
    // subarray(0, 33_000) are the same 33,000 bytes. The full length after the slash tells the
    // player that more is to come.
    const headers = { 'accept-ranges': 'bytes', 'content-range': `bytes 0-32999/${film.length}` }
    await route.fulfill({ status: 206, contentType: 'video/mp4', headers, body: film.subarray(0, 33_000) })
  })
  await page.getByRole('button', { name: /^Lire la vidéo/ }).click()
  // Loading a video again sets its rate back to the default one, so both are raised. Otherwise the
  // film could go on at normal speed after the refusal and outlast the poll.
  await video.evaluate((one: HTMLVideoElement) => (one.defaultPlaybackRate = one.playbackRate = 8))
  await expect.poll(() => refusals).toBeGreaterThan(0)
  await expect.poll(() => video.evaluate((one: HTMLVideoElement) => one.ended)).toBe(true)
  await expect(page.getByText('Impossible de charger la vidéo')).toHaveCount(0)
})

test('plays a film from elsewhere above the page when a composed bar leads to it', async ({ open, server }) => {
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const film = 'https://films.test/gestes.mp4'
  const fields = { title: 'Les bons gestes', link: film, linkTarget: '_popup', popupTitle: 'En une minute' }
  server.store.collection('widgets').insert({
    id: 901,
    page: 'navbar',
    position: 2,
    order: 1,
    type: 'externalLink',
    fields: Object.entries(fields).map(([key, value]) => ({ key, value })),
    styling: [],
    organizational_units: [],
    excluded_organizational_units: [],
  } as { id: number })
  const page = await open('employee', '/posts')
  const path = resolve(import.meta.dirname, '../server/demo/files/gestes.mp4')
  // No real host answers under .test, so the route serves the demo film, and for the page it still
  // comes from another origin.
  await page.route(film, (route) => route.fulfill({ path, contentType: 'video/mp4' }))
  await page.getByText('Les bons gestes', { exact: true }).click()
  const popup = page.getByRole('dialog', { name: 'En une minute' })
  await expect.poll(() => popup.locator('video').evaluate(isPlaying)).toBe(true)
  await page.keyboard.press('Escape')
  // The element has to be gone, not just hidden, or the film could play on behind the page.
  await expect(page.locator('video')).toHaveCount(0)
})

test('a picture that finds the session run out comes once that is renewed', async ({ open, server }) => {
  const page = await open('employee')
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  // Nobody of the first page, whose pictures are there.
  const colleague = server.people.all.filter(({ image_profile_name: name }) => Boolean(name)).at(-1)!
  const path = `/api/download/user/avatar/${colleague.image_profile_name}`
  await page.request.post('/test/answer', { data: { method: 'GET', path, status: 401 } })
  const refused = page.waitForResponse((answer) => answer.url().endsWith(path) && answer.status() === 401)
  await goWithin(page, `/user/${colleague.id}`)
  await refused
  const picture = page.getByRole('main').locator(`img[src$="${path}"]`).first()
  // The width stays 0 while an image is loading or broken, so this waits for a picture that has
  // really been decoded.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
})
