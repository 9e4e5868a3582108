import { expect, test } from './fixtures'

test('a button is reworded, and says so at once, in an open window too', async ({ open }) => {
  const page = await open('admin', '/admin/translations')
  const other = await page.context().newPage()
  await other.goto('/posts')
  const menu = other.getByRole('link', { name: 'Actualités' }).first()
  await expect(menu).toBeVisible()

  await page.getByRole('searchbox').fill('SEARCH_TAB_ACTUALITY')
  await page.getByRole('button', { name: 'Modifier' }).click()
  await page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' }).fill('Nouvelles')
  await page.reload()
  await expect(page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' })).toHaveValue('Nouvelles')
  await page.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(page.getByText('Les textes ont bien été enregistrés.')).toBeVisible()
  await expect(other.getByRole('link', { name: 'Nouvelles' }).first()).toBeVisible()
})
