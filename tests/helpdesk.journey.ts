/*
 * Follows readers from a help category to an article, its picture and its file, and compares what
 * an employee and an external partner find. The second test writes an article into the server's
 * records through Helpdesk, then loads its page to see what becomes of the stored HTML.
 */
import { Helpdesk } from '../server/records/helpdesk'
import { expect, phone, test } from './fixtures'

test('one finds a help page through its categories, and the way back', async ({ open }) => {
  const page = await open('employee', '/helpdesk')
  const main = page.getByRole('main')
  const shop = main.getByRole('listitem').filter({ has: page.getByRole('heading', { name: 'Vie en magasin' }) })
  // Three subcategories are shown; the others are on the next page.
  await expect(shop.getByRole('link', { name: 'Livraisons' })).toHaveCount(0)
  await shop.getByRole('link', { name: /^Voir tout/ }).click()
  await expect(main.getByRole('link', { name: 'Refuser un colis abîmé' })).toBeVisible()
  await main.getByRole('link', { name: 'La caisse est bloquée' }).click()

  await expect(main.getByRole('heading', { level: 1 })).toHaveText('La caisse est bloquée')
  await expect(page).toHaveTitle(/La caisse est bloquée/)
  // The element can be there before its picture. naturalWidth is 0 until the file has loaded, and
  // stays 0 if that fails, so it is polled.
  await expect
    .poll(() => main.getByRole('img', { name: 'La caisse' }).evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
  const file = main.getByRole('link', { name: /télécharger/i })
  // The wait starts before the click, or a quick download could be missed.
  const saved = page.waitForEvent('download')
  await file.click()
  expect((await saved).suggestedFilename()).toMatch(/\.pdf$/)

  await main.getByRole('link', { name: 'Caisse', exact: true }).last().click()
  await expect(main.getByRole('link', { name: 'Caisse', exact: true }).first()).toHaveAttribute('aria-current', 'page')

  // Partners have their own help pages. Opening a page for others leads home.
  const partner = await open('external', '/helpdesk', phone)
  await expect(partner.getByRole('heading', { name: 'Partenaires' })).toBeVisible()
  await partner.getByRole('link', { name: 'Vie en magasin', exact: true }).click()
  // This is awaited first because the count of 0 below would also hold on a page that is still
  // loading.
  await expect(partner.getByRole('link', { name: 'Que faire en cas d’accident' })).toBeVisible()
  await expect(partner.getByRole('link', { name: 'La caisse est bloquée' })).toHaveCount(0)
  await partner.getByRole('button', { name: 'Retour', exact: true }).click()
  await expect(partner).toHaveURL(/\/helpdesk$/)
  await partner.goto(page.url())
  await expect(partner.getByText('Aucun article')).toBeVisible()
})

test('a stored page keeps its form and its video, and runs nothing', async ({ open, server }) => {
  const helpdesk = new Helpdesk(server)
  const article = helpdesk.articles.find(({ is_homescreen }) => !is_homescreen)!
  // Both the onerror and the script would set the title to "0", which the later check for /Essai/
  // would not match.
  const content =
    '<p class="ql-align-center">Au milieu</p><iframe class="ql-video" src="https://www.youtube.com/embed/a"></iframe>' +
    '<img src="x" onerror="document.title = 0"><script>document.title = 0</script>'
  helpdesk.articles.update(article.id, { contents: { fr: { name: 'Essai', content, attachments: [] } } })
  const page = await open('employee', `/helpdesk/article/${article.id}`)
  await expect(page.getByText('Au milieu')).toHaveCSS('text-align', 'center')
  const { width, height } = (await page.locator('article iframe').boundingBox())!
  // One digit allows a difference below 0.05: 640 by 360 gives 1.78 and passes, a frame's default
  // 300 by 150 gives 2 and fails.
  expect(width / height).toBeCloseTo(16 / 9, 1)
  await expect(page).toHaveTitle(/Essai/)

  // The French version exists but holds just a line break. That counts as no text, even with an
  // English version beside it.
  helpdesk.articles.update(article.id, {
    contents: {
      fr: { name: '', content: '<p><br></p>', attachments: [] },
      en: { name: 'Trial', content, attachments: [] },
    },
  })
  await page.reload()
  await expect(page.getByText("Cet article n'existe pas dans votre langue.")).toBeVisible()
})
