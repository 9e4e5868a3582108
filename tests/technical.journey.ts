/*
 * Checks what administration pages do when a request is refused or fails. One journey runs SQL
 * with a wrong key, the right key and a statement that writes, then opens the page in another
 * role. The other breaks one request per page and lets it through on the retry.
 */
import { demoPassword, expect, test } from './fixtures'

test('a super-administrator asks the database, and nothing there changes', async ({ open }) => {
  const page = await open('admin', '/admin/queries')
  const run = page.getByRole('button', { name: 'Exécuter' })
  await page.getByLabel('Clé de sécurité').fill('inconnue')
  await page.getByLabel('Requête SQL').fill('SELECT id FROM people LIMIT 3')
  await run.click()
  await expect(page.getByRole('alert')).toContainText('clé de sécurité')

  // Only the key is filled in again: the statement from the refused attempt is the one that runs.
  await page.getByLabel('Clé de sécurité').fill(demoPassword)
  await page.getByRole('button', { name: 'Relancer' }).click()
  await expect(page.getByRole('heading', { name: 'Résultat' })).toBeVisible()

  await page.getByLabel('Requête SQL').fill('DELETE FROM people')
  await run.click()
  // The deletion is confirmed in a dialog whose button has the same name, hence the search inside
  // it.
  await page.getByRole('dialog').getByRole('button', { name: 'Exécuter' }).click()
  await expect(page.getByRole('heading', { name: 'Erreur' })).toBeVisible()

  const colleague = await open('manager', '/admin/queries')
  await expect(colleague).toHaveURL(/\/posts/)
})

test('a list that could not be loaded says so, and comes after all', async ({ open }) => {
  const page = await open('admin', '/admin/users')
  const cases: [path: string, request: RegExp, found: RegExp, button?: string][] = [
    ['/admin/logs?tab=user_actions', /actions\/logs/, /s’est connecté/],
    ['/admin/variables', /server\/health/, /DateTime DB/],
    ['/admin/achievements', /all\/routes/, /Hook sur les routes/, 'Ajouter un badge à cette catégorie'],
  ]
  for (const [path, request, found, button] of cases) {
    // Set before the page opens, otherwise the first load would succeed and offer no retry.
    await page.route(request, (route) => route.fulfill({ status: 500 }))
    await page.goto(path)
    if (button) await page.getByRole('button', { name: button }).first().click()
    const retry = page.getByRole('button', { name: 'Réessayer' })
    await expect(retry).toBeVisible()
    // A failed load must not pass for an empty list.
    await expect(page.getByText('Pas encore de logs')).toHaveCount(0)
    // Lifted before the click, or the retry would get the 500 again.
    await page.unroute(request)
    await retry.click()
    await expect(retry).toHaveCount(0)
    await expect(page.getByText(found).first()).toBeVisible()
  }
})
