import { expect, test } from './fixtures'

test('a cut line is told once, and what it has kept away comes by itself when it is back', async ({ open }) => {
  const page = await open('employee', '/posts')
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(page.getByRole('link', { name: 'Annuaire' })).toBeVisible()
  const notice = page.getByText('Pas de réseau')
  // The screen's code has loaded, but not its data.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'))
  await page.getByRole('link', { name: 'Blog' }).click()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.").first()).toBeVisible()
  await expect(notice).toHaveCount(1)
  await expect(notice).toBeVisible()
  await expect(page.locator('.toasts')).toHaveText('')

  await page.unroute('**/api/**')
  await expect(page.getByRole('main').getByRole('article').first()).toBeVisible()
  await expect(page.getByText("Le contenu n'a pas pu être chargé.")).toHaveCount(0)
  await expect(notice).toHaveCount(0)
})
