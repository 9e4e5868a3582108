import { demoPassword, expect, test } from './fixtures'

test('a super-administrator asks the database, and nothing there changes', async ({ open }) => {
  const page = await open('admin', '/admin/queries')
  const run = page.getByRole('button', { name: 'Exécuter' })
  await page.getByLabel('Clé de sécurité').fill('inconnue')
  await page.getByLabel('Requête SQL').fill('SELECT id FROM people LIMIT 3')
  await run.click()
  await expect(page.getByRole('alert')).toContainText('clé de sécurité')

  await page.getByLabel('Clé de sécurité').fill(demoPassword)
  await page.getByRole('button', { name: 'Relancer' }).click()
  await expect(page.getByRole('heading', { name: 'Résultat' })).toBeVisible()

  await page.getByLabel('Requête SQL').fill('DELETE FROM people')
  await run.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Exécuter' }).click()
  await expect(page.getByRole('heading', { name: 'Erreur' })).toBeVisible()

  const colleague = await open('manager', '/admin/queries')
  await expect(colleague).toHaveURL(/\/posts/)
})
