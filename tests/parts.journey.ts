/*
 * Checks in a browser what people see when the client's script files stop arriving, because the
 * line is cut or a new release has replaced them, and how the missing screen or dialog gets there
 * after all. The journeys that cut something off let the page settle first, and then install
 * Playwright routes that abort requests or answer 404. A route stays until it is removed, also
 * over a reload, so a journey restores the line with `unrouteAll` or with a flag that its handler
 * reads.
 */
import type { Page } from '@playwright/test'
import { expect, phone, settle, test } from './fixtures'

test.use({ startsCold: true })

const failure = (page: Page) => page.getByText("Le contenu n'a pas pu être chargé.")
/** On a slow line, more than one part may still have been on its way, also behind the dialog. */
const retry = (page: Page) =>
  page.getByRole('button', { name: 'Réessayer' }).and(page.locator(':not([inert] *)')).first().click()
/**
 * Aborts scripts only, so data from the API still arrives and just the parts loaded on demand go
 * missing.
 */
const cut = (page: Page) => page.route('**/assets/*.js', (route) => route.abort())
const bell = (page: Page) => page.getByRole('navigation').getByRole('button', { name: /Notifications/ })
const photo = (page: Page) => page.getByRole('article').first().locator('.photo-grid button').first()

test('a screen that cannot be loaded says so at its own address, and comes with the connection', async ({
  open,
  server,
}) => {
  // Emptied before the page opens, so that the loaded screen can be told by its text for an empty
  // list.
  server.notices.all.removeWhere(() => true)
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page) // the addresses of the other areas are known by then
  await cut(page)
  await bell(page).click()
  await expect(failure(page)).toBeVisible()
  await expect(page).toHaveURL(/notifications/)
  // This first try is made while the line is still cut: it has to fail and leave the button ready
  // for another. Only then is the line restored.
  await retry(page)
  await expect(page.getByRole('button', { name: 'Réessayer' })).toBeEnabled()
  await page.unrouteAll()
  await retry(page)
  await expect(page.getByText('Aucune notification')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('screens and dialogs that a cut line has kept away come by themselves', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  // Each pair holds the press that opens a part and what shows that it has come. The notifications
  // come last, since they leave the posts that the other two need.
  const openings = [
    [() => photo(page).click(), page.getByRole('dialog', { name: /^Image 1/ })],
    [
      () => page.getByRole('button', { name: 'Écrire un commentaire' }).first().click(),
      page.locator('.comment-editor [contenteditable=true]'),
    ],
    [() => bell(page).click(), page.getByRole('heading', { name: 'Notifications' })],
  ] as const
  for (const [act, content] of openings) {
    // Every request fails here, not just scripts, and nobody presses the retry button: once the
    // routes are gone, the part has to appear without help.
    await page.route('**/*', (route) => route.abort('internetdisconnected'))
    await act()
    await expect(failure(page)).toBeVisible()
    await page.unrouteAll()
    await expect(content).toBeVisible()
    await page.keyboard.press('Escape')
  }
})

test('so do the comment editor and a picture', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  const post = page.getByRole('article').first()
  await expect(post).toBeVisible()
  await settle(page)
  const parts = [
    [photo(page), page.getByRole('dialog', { name: /^Image 1/ })],
    [post.getByRole('button', { name: 'Écrire un commentaire' }), page.getByRole('textbox')],
  ]
  for (const [part, content] of parts) {
    await cut(page)
    await part.click()
    await expect(failure(page)).toBeVisible()
    await page.unrouteAll()
    await retry(page)
    await expect(failure(page)).toBeHidden()
    await expect(content.first()).toBeVisible()
    await page.keyboard.press('Escape')
  }
})

test('a new release comes with a reload', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  // The old release's files no longer exist, until the page itself is reloaded.
  let isOldRelease = true
  await page.route('**/assets/*.js', (route) => (isOldRelease ? route.fulfill({ status: 404 }) : route.continue()))
  await page.route(`${server.url}/`, (route) => route.fulfill({ body: '<script src="/assets/new.js">' }))
  // Only a request for the page's own address ends the old release. A retry that merely asked for
  // the script again would keep getting 404, and the load event awaited below would not come.
  await page.route(`${server.url}/posts`, (route) => {
    isOldRelease = false
    return route.continue()
  })
  await photo(page).click()
  const isLoaded = page.waitForEvent('load')
  await retry(page)
  await isLoaded
  await photo(page).click()
  await expect(page.getByRole('dialog', { name: /^Image 1/ })).toBeVisible()
})

/** A film that never arrives: a draft keeps the words, but perhaps not the whole film. */
async function attachFilm(page: Page) {
  // A handler that neither answers, continues nor aborts leaves the request hanging, so the upload
  // stays unfinished for as long as the route exists.
  await page.route('**/api/attachments*', () => {})
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Joindre des fichiers' }).click()
  await (await chooser).setFiles('server/demo/files/gestes.mp4')
  await expect(page.getByRole('button', { name: 'Retirer gestes.mp4' })).toBeVisible()
}

test('a window hears of a new release when somebody comes back to it, and loads it when they say so', async ({
  open,
  clock,
}) => {
  const page = await open('employee', '/posts')
  const post = page.getByRole('article').first()
  await post.getByRole('button', { name: 'Écrire un commentaire' }).click()
  await post.getByRole('textbox').fill('Bien vu')
  await settle(page)
  // The route outlives the reload, so the version still differs afterwards and the second
  // `comeBack` gets its banner too.
  await page.route('**/version.json*', (route) => route.fulfill({ json: { build_id: 'next' } }))
  const banner = page.getByRole('status').filter({ hasText: 'Une nouvelle version de Quorvel est disponible' })
  const reload = banner.getByRole('button', { name: 'Recharger la page' })
  async function comeBack() {
    // 11 × 60,000 ms puts the clock 11 minutes ahead, before the focus event that stands for the
    // return.
    await clock.forward(11 * 60_000)
    await page.evaluate(() => void dispatchEvent(new Event('focus')))
    await expect(reload).toBeVisible()
    await settle(page)
  }
  await comeBack()
  const isLoaded = page.waitForEvent('load')
  await reload.click()
  await isLoaded
  await expect(post).toBeVisible()
  await expect(banner).toHaveCount(0)
  await expect(post.getByRole('textbox')).toHaveText('Bien vu')

  await comeBack()
  // Attached after the first reload, which thus goes ahead without a question. Now an unfinished
  // upload is at stake, and the press on reload leads to the choice to stay.
  await attachFilm(page)
  await reload.click()
  await page.getByRole('button', { name: 'Rester' }).click()
  await expect(page.getByRole('button', { name: 'Retirer gestes.mp4' })).toBeVisible()
})

test('the question about unsent work never waits behind a menu that the new release has taken away', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/posts')
  const post = page.getByRole('article').first()
  await post.getByRole('button', { name: 'Écrire un commentaire' }).click()
  await post.getByRole('textbox').fill('Bien vu')
  await settle(page)
  await attachFilm(page)
  await page.route('**/assets/*.js', (route) => route.fulfill({ status: 404 }))
  await page.route(`${server.url}/`, (route) => route.fulfill({ body: '<script src="/assets/new.js">' }))
  // The press needs a script that now answers 404, so the retry button comes instead. Trying again
  // runs into the new release, and the pending film raises the question.
  await post.getByRole('button', { name: /lien/i }).click()
  await retry(page)
  const question = page.getByRole('dialog').filter({ hasText: 'Rester' })
  // Playwright clicks only what nothing else covers, so this fails if the question lies behind the
  // menu.
  await question.getByRole('button', { name: 'Rester' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(post.getByRole('textbox')).toHaveText('Bien vu')
})

test('answers that have arrived are thanked for, although the thanks are in a file that is gone', async ({ open }) => {
  const page = await open('employee', '/campaigns/survey/running')
  const card = page.getByRole('article').filter({ hasText: /salle de pause/ })
  await card.getByRole('button', { name: 'Répondre' }).click()
  const form = page.getByRole('dialog')
  await form.getByLabel('En ville').check()
  await form.getByLabel(/Qu’est-ce qui vous ferait rester/).fill('Un bon café')
  await form.getByPlaceholder('Ma réponse').fill('Une bibliothèque')
  await settle(page)
  await page.route('**/assets/*.js', (route) => route.fulfill({ status: 404 }))
  await form.getByRole('button', { name: 'Envoyer mes réponses' }).click()
  await expect(page.getByText('Merci pour votre participation')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(card.getByRole('button', { name: 'Voir et modifier mes réponses' })).toBeVisible()
})

test('a browser that remembers which files a cut line has kept away gets them with a new page', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  const lost = new Set<string>()
  let isCut = true
  await page.route('**/*', (route) => {
    const request = route.request()
    const file = request.url()
    // Plays the browser's memory: a file asked for during the cut is remembered, and a remembered
    // script stays aborted afterwards, until a navigation empties the set. A script lost at the
    // first press thus fails on every retry within the page, and loads after a reload.
    if (isCut) lost.add(file)
    else if (request.isNavigationRequest()) lost.clear()
    return file.endsWith('.js') && lost.has(file) ? route.abort() : isCut ? route.abort() : route.continue()
  })
  await bell(page).click()
  await expect(failure(page)).toBeVisible()
  isCut = false
  // Repeated as a whole, because one press may not be enough; the short timeout lets a round end
  // early and the next one begin.
  await expect(async () => {
    await retry(page).catch(() => {}) // it may have come by itself
    await expect(page.getByRole('heading', { name: 'Notifications' })).toBeVisible({ timeout: 2000 })
  }).toPass()
})

test('all icons are there before a cut line can keep them away, as browsers ask once for a font', async ({ open }) => {
  const page = await open('employee', '/channels/1', phone)
  const isLoaded = () =>
    page.evaluate(() => [...document.fonts].every(({ family, status }) => !/icons/.test(family) || status === 'loaded'))
  await expect.poll(isLoaded).toBe(true)
})
