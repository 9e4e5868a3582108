import { createCanvas, loadImage } from '@napi-rs/canvas'
import type { Locator, Page } from '@playwright/test'
import { Helpdesk } from '../server/records/helpdesk'
import { expect, phone } from './fixtures'
import { clockHeight, keyboardHeight, showKeyboard, test } from './phone'

/** All colours in the strip behind the clock. */
async function getColorsBehindClock(page: Page) {
  const { width } = page.viewportSize()!
  const picture = await loadImage(await page.screenshot({ clip: { x: 0, y: 0, width, height: clockHeight } }))
  const context = createCanvas(picture.width, picture.height).getContext('2d')
  context.drawImage(picture, 0, 0)
  const { data } = context.getImageData(0, 0, picture.width, picture.height)
  return [
    ...new Set(Array.from({ length: data.length / 4 }, (_, index) => data.slice(index * 4, index * 4 + 3).join())),
  ]
}

const themeColor = ['47,91,215']

test('the phone’s clock stands in white on the platform’s colour, and covers nothing', async ({ openInPhone }) => {
  const page = await openInPhone('ios', 'employee', '/posts')
  const search = page.getByRole('button', { name: /^Rechercher dans/ })
  const getTop = async (part: Locator) => (await part.boundingBox())!.y
  await expect(search).toBeVisible()
  expect(await getColorsBehindClock(page)).toEqual(themeColor)
  expect(await page.evaluate(() => window.fakePhone.calls.filter(([name]) => name === 'SystemBars.setStyle'))).toEqual([
    ['SystemBars.setStyle', { bar: 'StatusBar', style: 'DARK' }],
  ])
  const usual = await getTop(search)
  expect(usual).toBeGreaterThanOrEqual(clockHeight)

  await page.context().setOffline(true)
  const notice = page.getByText('Pas de réseau')
  await expect(notice).toBeVisible()
  expect(await getTop(search)).toBeLessThan(usual + 40) // one line further down
  await page.context().setOffline(false)
  await expect(notice).toHaveCount(0)

  await page.locator('[data-post]').nth(2).scrollIntoViewIfNeeded()
  expect(await getColorsBehindClock(page)).toEqual(themeColor)

  await page.setViewportSize({ width: 820, height: 1180 })
  const logo = page.getByRole('navigation').getByRole('link').first()
  await expect(logo).toBeVisible()
  expect(await getTop(logo)).toBeGreaterThanOrEqual(clockHeight)
})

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
    async (page: Page) => page.getByRole('button', { name: 'Écrire un commentaire' }).first().tap(),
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
      await field.pressSequentially('Bonjour')
      const rest = phone.height - keyboardHeight
      await expect
        .poll(async () => {
          const { y, height } = (await field.boundingBox())!
          return y > clockHeight && y + height <= rest
        })
        .toBe(true)
    })

for (const system of ['android', 'ios'] as const)
  test(`the browser of ${system}, which knows no session, shows the file of a help page`, async ({
    openInPhone,
    request,
    server,
  }) => {
    const { id } = new Helpdesk(server).articles.find(({ contents }) => contents.fr.attachments.length > 0)!
    const page = await openInPhone(system, 'employee', `/helpdesk/article/${id}`, { 'Browser.open': null })
    await page.getByRole('link', { name: 'Télécharger' }).first().tap()
    const getOpened = () => page.evaluate(() => window.fakePhone.calls.find(([name]) => name === 'Browser.open')?.[1])
    await expect.poll(getOpened).toBeDefined()
    const { url } = (await getOpened()) as { url: string }
    const file = await request.get(url.replace(new URL(url).origin, server.url))
    expect([file.status(), file.headers()['content-type']]).toEqual([200, expect.not.stringContaining('json')])
  })
