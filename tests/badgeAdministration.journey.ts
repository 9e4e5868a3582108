/*
 * Takes one badge from its creation to its place in a renamed category, with an administrator in
 * one browser page and the colleague who receives it in another. It is a single test whose steps
 * build on one another: the assignment, the switch and the new position all need the badge saved
 * at the start. The locators are evaluated at every use, so `dialog`, `badge` and `give` stay
 * valid when dialogs close and the page reloads.
 */
import { emailOf, expect, test } from './fixtures'

test('a badge is drawn, given to a colleague, and celebrated there', async ({ open, server }) => {
  const page = await open('admin', '/admin/achievements')
  const category = page.locator('section', { has: page.getByRole('heading', { name: 'Premiers pas' }) })
  await category.getByRole('button', { name: 'Ajouter un badge à cette catégorie' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Nom du badge').fill('Main verte')
  await dialog.getByLabel('Description du badge').fill('Un conseil qui a sauvé une plante')
  await dialog.getByLabel('Forme').selectOption('hexagon')
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  const badge = category.getByRole('listitem').filter({ hasText: 'Main verte' })
  await expect(badge).toContainText('Position 4')

  const colleague = await open('employee', '/posts')
  // The gift should arrive live, so the test first waits until the server counts the colleague as
  // connected.
  await expect.poll(() => server.live.isConnected(server.people.byName(emailOf('employee'))!.id)).toBe(true)
  await badge.getByRole('button', { name: 'Assigner' }).click()
  const give = dialog.getByRole('button', { name: 'Assigner' })
  await expect(give).toBeDisabled()
  // What was missing last time isn't a fault of the next.
  await give.click({ force: true })
  await expect(dialog.getByText('Faites votre choix.')).toBeVisible()
  await dialog.getByRole('button', { name: 'Annuler' }).click()
  await badge.getByRole('button', { name: 'Assigner' }).click()
  await expect(dialog.getByRole('combobox')).not.toHaveAttribute('aria-invalid')
  await dialog.getByRole('combobox').fill('camille rou')
  await page.getByRole('option').first().click()
  await colleague.getByRole('button', { name: 'Écrire un commentaire' }).first().click()
  const comment = colleague.getByRole('textbox', { name: 'Écrire un commentaire' })
  await expect(comment).toBeFocused()
  await colleague.keyboard.type('Les semis ')
  // Taken before the gift, so that a different title later shows that the notification has
  // arrived.
  const title = await colleague.title()
  await give.click()
  await expect(dialog).toHaveCount(0)
  await expect(badge).toContainText(/Assigné à Camille\sRoussel/)

  // Whoever is writing finishes their sentence first.
  await expect(colleague).not.toHaveTitle(title) // it counts the notification
  // This second gives the celebration time to interrupt. If it took the focus, the rest of the
  // sentence would be missing below.
  await colleague.waitForTimeout(1000)
  await colleague.keyboard.type('ont levé')
  await expect(comment).toHaveText('Les semis ont levé')
  await comment.blur()
  await expect(colleague.getByRole('dialog')).toContainText('Main verte')

  // A new badge is off until somebody switches it on.
  const stored = page.waitForResponse(/api\/achievements(\?|$)/)
  // The reload has to wait for the answer, or it could overtake the change.
  await badge.getByRole('switch').click()
  await stored
  await page.reload()
  await expect(badge.getByRole('switch')).toBeChecked()

  // It keeps the place that it is given.
  await badge.getByRole('button', { name: 'Éditer le badge' }).click()
  await dialog.getByLabel('Position').fill('1')
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  const places = category.getByRole('listitem')
  // `nth` counts from zero, so position 1 is the second item.
  await expect(places.nth(1)).toContainText('Main verte')
  await page.reload()
  await expect(places.nth(1)).toContainText('Main verte')

  await category.getByRole('button', { name: /^Éditer la catégorie/ }).click()
  await dialog.getByLabel('Nom').fill('Tout premiers pas')
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  const renamed = page.locator('section', { has: page.getByRole('heading', { name: 'Tout premiers pas' }) })
  await expect(renamed.getByRole('listitem').nth(1)).toContainText('Main verte')
})
