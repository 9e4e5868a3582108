/*
 * These tests drive the application in an emulated phone and check what its surroundings do to it:
 * the system clock, the keyboard, the clipboard, the camera, an outside browser and links tapped
 * elsewhere. openInPhone gives a page whose window.fakePhone records the calls the application
 * makes to the system and can emit events back into it. Checks on layout compare measured
 * positions with clockHeight and keyboardHeight. Checks on survival block the network, leave the
 * page and open it again, so that only what was stored on the device can reappear.
 */
import { readFile } from 'node:fs/promises'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import type { Locator, Page } from '@playwright/test'
import demo from '../config/demo'
import { demoWorkspaces } from '../server/demo/workspaces'
import { Helpdesk } from '../server/records/helpdesk'
import { expect, phone } from './fixtures'
import { clockHeight, keyboardHeight, showKeyboard, test } from './phone'

/** All colours in the strip behind the clock. */
async function getColorsBehindClock(page: Page) {
  const { width } = page.viewportSize()!
  // The clip keeps only the strip from the top edge down to clockHeight. The sizes used below come
  // from the picture itself, because a screenshot can hold more pixels than the viewport has
  // units.
  const picture = await loadImage(await page.screenshot({ clip: { x: 0, y: 0, width, height: clockHeight } }))
  const context = createCanvas(picture.width, picture.height).getContext('2d')
  context.drawImage(picture, 0, 0)
  const { data } = context.getImageData(0, 0, picture.width, picture.height)
  // Each pixel takes four bytes, red, green, blue and opacity, and the last is dropped. Pixel 2 is
  // read from bytes 8 to 10 and becomes a text such as '47,91,215'. The Set leaves one entry for
  // each distinct colour.
  return [
    ...new Set(Array.from({ length: data.length / 4 }, (_, index) => data.slice(index * 4, index * 4 + 3).join())),
  ]
}

/**
 * A list of one entry, because it is compared with the whole result of getColorsBehindClock. A
 * single pixel of text or of a picture behind the clock adds a second entry and fails the test.
 */
const themeColor = ['47,91,215']

test('the phone’s clock stands in white on the platform’s colour, and covers nothing', async ({ openInPhone }) => {
  const page = await openInPhone('ios', 'employee', '/posts')
  const search = page.getByRole('button', { name: /^Rechercher dans/ })
  const getTop = async (part: Locator) => (await part.boundingBox())!.y
  await expect(search).toBeVisible()
  expect(await getColorsBehindClock(page)).toEqual(themeColor)
  // DARK describes the background, so the system draws its text light on it. The filtered list
  // must equal one entry, which means the style is set once and for the status bar alone.
  expect(await page.evaluate(() => window.fakePhone.calls.filter(([name]) => name === 'SystemBars.setStyle'))).toEqual([
    ['SystemBars.setStyle', { bar: 'StatusBar', style: 'DARK' }],
  ])
  // Measured while the line is up, so that the shift caused by the notice can be told from the
  // usual place.
  const usual = await getTop(search)
  expect(usual).toBeGreaterThanOrEqual(clockHeight)

  await page.context().setOffline(true)
  const notice = page.getByText('Pas de réseau')
  await expect(notice).toBeVisible()
  expect(await getTop(search)).toBeLessThan(usual + 40) // one line further down
  await page.context().setOffline(false)
  await expect(notice).toHaveCount(0)

  // Scrolling brings posts to the top of the screen, where they could show through behind the
  // clock. The strip must keep its single colour there too.
  await page.locator('[data-post]').nth(2).scrollIntoViewIfNeeded()
  expect(await getColorsBehindClock(page)).toEqual(themeColor)

  // On a screen of this width the navigation's first link is measured instead of the search
  // button, and it too must start below the clock.
  await page.setViewportSize({ width: 820, height: 1180 })
  const logo = page.getByRole('navigation').getByRole('link').first()
  await expect(logo).toBeVisible()
  expect(await getTop(logo)).toBeGreaterThanOrEqual(clockHeight)
})

/** Where the last line of what is written in a field ends. */
const getEnd = (field: Locator) =>
  field.evaluate((element) => (element.lastElementChild ?? element).getBoundingClientRect().bottom)

/**
 * Each entry holds the words for the test's title, the page to start from, the steps that bring up
 * the field, and the field's accessible name. The const assertion keeps these as tuples, so that
 * the loop below can take them apart with their own types.
 */
const fields = [
  [
    'a message',
    '/channels',
    async (page: Page) => page.getByText('Équipe jardin Nantes').first().tap(),
    'Taper un message',
  ],
  [
    'a comment',
    '/posts',
    async (page: Page) => {
      const button = page.getByRole('button', { name: 'Écrire un commentaire' }).first()
      await button.evaluate((element) => element.scrollIntoView({ block: 'center' })) // there is room for one line
      await button.tap()
    },
    'Écrire un commentaire',
  ],
] as const

for (const system of ['android', 'ios'] as const)
  for (const [what, path, open, name] of fields)
    test(`whoever writes ${what} on ${system} sees it above the keyboard`, async ({ openInPhone }) => {
      const page = await openInPhone(system, 'employee', path)
      await open(page)
      const field = page.getByRole('textbox', { name })
      await field.tap()
      await showKeyboard(page, system)
      // The height at which the keyboard begins, counted from the top of the screen like the
      // bottom that getEnd returns.
      const rest = phone.height - keyboardHeight
      // Eight more lines make the field grow, so that its end would slip under the keyboard if the
      // page didn't follow. Shift+Enter breaks the line without sending.
      for (let line = 0; line < 8; line++) {
        await page.keyboard.press('Shift+Enter')
        await page.keyboard.type('Bonjour')
      }
      // Polled, since the page may still be moving when the last key has been typed.
      await expect.poll(async () => (await getEnd(field)) <= rest).toBe(true)
    })

for (const system of ['android', 'ios'] as const)
  test(`the browser of ${system}, which knows no session, shows the file of a help page`, async ({
    openInPhone,
    request,
    server,
  }) => {
    // Any article with a French attachment will do. The test depends on the demo data holding at
    // least one.
    const { id } = new Helpdesk(server).articles.find(({ contents }) => contents.fr.attachments.length > 0)!
    const page = await openInPhone(system, 'employee', `/helpdesk/article/${id}`, { 'Browser.open': null })
    await page.getByRole('link', { name: 'Télécharger' }).first().tap()
    // Gives the argument of the first Browser.open call, or undefined as long as there is none.
    // That is why it is polled before its url is read.
    const getOpened = () => page.evaluate(() => window.fakePhone.calls.find(([name]) => name === 'Browser.open')?.[1])
    await expect.poll(getOpened).toBeDefined()
    const { url } = (await getOpened()) as { url: string }
    // The request fixture has its own cookies, not those of the page, so it stands for a browser
    // without a session. Only the origin is swapped for the running server's; the path and the
    // query that the application handed over stay as they are.
    const file = await request.get(url.replace(new URL(url).origin, server.url))
    // The type is checked beside the status, because an answer in JSON would not be the file even
    // with status 200.
    expect([file.status(), file.headers()['content-type']]).toEqual([200, expect.not.stringContaining('json')])
  })

const comment = 'Écrire un commentaire'

test('iPhones copy links, and keep a photo that waits for the line when the application ends', async ({
  openInPhone,
}) => {
  const page = await openInPhone('ios', 'employee', '/posts')
  const post = page.locator('[data-post]').first()
  await post.getByRole('button', { name: /^Choisir une action/ }).tap()
  await page.getByRole('button', { name: "Copier le lien de l'actualité" }).tap()
  await expect(page.getByText('Le lien a bien été copié')).toBeVisible()
  await post.getByRole('button', { name: comment }).tap()
  // Pasting is how the test reads the clipboard: the link must really be there, whatever the
  // message said.
  await page.keyboard.press('ControlOrMeta+V')
  await expect(post.getByRole('textbox', { name: comment })).toContainText('/post/')

  // Only calls to the API fail, so the page itself stays usable. The route must be in place before
  // the photo is chosen, or the upload could succeed and nothing would be left waiting.
  const isCall = (url: URL) => url.pathname.startsWith('/api/')
  await page.route(isCall, (route) => route.abort())
  // The wait starts before the tap, since an event that fires earlier would be missed. The camera
  // below is handled the same way.
  const chooser = page.waitForEvent('filechooser')
  await post.getByRole('button', { name: 'Joindre des fichiers' }).tap()
  const buffer = await readFile('public/images/icon-192.png')
  await (await chooser).setFiles({ name: 'image.png', mimeType: 'image/png', buffer }) // as iPhones call their photos
  const photo = post.getByRole('button', { name: 'Retirer image.png' })
  await expect(photo).toBeVisible()
  // Leaving before the database exists could cut the storing short, so the test waits for it
  // first.
  await expect.poll(() => page.evaluate(async () => (await indexedDB.databases()).length)).toBe(1)
  // Going to a blank page throws away all that the application held in memory. No tap opens the
  // comment field after the return, so the draft has to come back with its photo by itself.
  await page.goto('about:blank')
  await page.unroute(isCall)
  await page.goto('/posts')
  await expect(photo).toBeVisible()
})

test('Android takes a photo for a mission, and keeps it when the application ends before it has left', async ({
  openInPhone,
  server,
}) => {
  const { id } = server.missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const path = `/open-mission?missionid=${id}`
  const page = await openInPhone('android', 'employee', path)
  const isFile = (url: URL) => url.pathname === '/api/attachments'
  // Unlike an aborted call, this one gets neither an answer nor an error, so the upload is still
  // under way when the page is left.
  await page.route(isFile, () => {}) // it never arrives
  await page.getByRole('button', { name: 'Reprendre la mission' }).tap()
  await page.getByRole('button', { name: 'Ajouter une pièce-jointe' }).tap()
  const documents = page.getByRole('dialog', { name: 'Quels documents voulez-vous ajouter ?' })
  const camera = page.waitForEvent('filechooser')
  await documents.getByRole('button', { name: 'Prendre une photo' }).tap()
  await (await camera).setFiles('server/demo/files/vitrine-1.webp')
  await expect(documents).toHaveCount(0)
  const photo = page.getByRole('dialog').getByText('vitrine-1.webp')
  await expect(photo).toBeVisible()
  await expect.poll(() => page.evaluate(async () => (await indexedDB.databases()).length)).toBe(1)
  await page.goto('about:blank')
  await page.unroute(isFile)
  await page.goto(path)
  await page.getByRole('button', { name: 'Reprendre la mission' }).tap()
  await expect(photo).toBeVisible()
})

test('a link that somebody taps elsewhere shows its page, whatever was open, and loses nothing', async ({
  openInPhone,
}) => {
  const page = await openInPhone('android', 'employee', '/posts')
  // Emits the event by which the system hands a tapped link to the application, with a full
  // address as it would come from outside.
  const follow = (path: string) =>
    page.evaluate((url) => window.fakePhone.emit('App.appUrlOpen', { url }), `${demo.serverUrl}${path}`)
  await page.getByRole('button', { name: 'Raccourcis' }).tap()
  await follow('/notifications')
  await expect(page).toHaveURL('/notifications')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const feed = `/posts/category/3/workspace/${demoWorkspaces.garden}`
  const words = 'Les tulipes sont arrivées'
  await follow(feed)
  await page.getByRole('button', { name: 'Exprimez-vous !' }).tap()
  await page.getByRole('textbox', { name: 'Exprimez-vous !' }).fill(words)
  // The post is left half written. No question is asked here, because the words are kept and
  // offered again as a draft under the same feed.
  await follow('/notifications')
  await expect(page).toHaveURL('/notifications')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await follow(feed)
  await page.getByRole('button', { name: 'Exprimez-vous !' }).tap()
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).tap()
  await expect(page.getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText(words)

  await follow('/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).tap()
  await page.getByRole('dialog').getByRole('combobox').fill('Chloé')
  await page.getByRole('option', { name: 'Chloé Barbier' }).tap()
  // A discussion that was begun is not given up silently: the link has to wait for an answer.
  // Cancelling must leave the dialog, the chosen person and the address as they were.
  await follow('/notifications')
  const question = page.getByRole('dialog').filter({ hasText: "Vous n'avez pas terminé" })
  await question.getByRole('button', { name: 'Annuler' }).tap()
  await expect(question).toHaveCount(0)
  await expect(page.getByRole('dialog')).toContainText('Chloé Barbier')
  await expect(page).toHaveURL('/channels')
})
