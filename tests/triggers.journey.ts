/*
 * Plays one long story in the browser: an administrator creates a shared tag, edits it twice and
 * builds a trigger on it, then an employee's post sets the trigger off. Each stage needs the one
 * before, as the trigger is given the tag's final name and the post the answer that the trigger
 * waits for. The dialog and its save button are looked up anew at each use, so one pair of
 * locators serves the tag and the trigger alike.
 */
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, test } from './fixtures'
import { isFrugal } from './habits'

test('a shared tag and the trigger that gives it to posts with a certain answer', async ({ open, habit }) => {
  const page = await open('admin', '/admin/tags')
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: 'Sauvegarder' })

  await page.getByRole('button', { name: 'Ajouter un tag partagé' }).click()
  // Enter on the empty form must report both faults at once and put the focus on the first field
  // that needs an answer.
  await save.press('Enter')
  await expect(dialog.getByLabel('Nom', { exact: false }).first()).toBeFocused()
  await expect(dialog).toContainText('Donnez un nom au tag')
  await expect(dialog).toContainText('Choisissez une couleur pour le tag')
  await dialog.getByRole('textbox', { name: 'Nom' }).fill('Toits')
  await dialog.getByRole('button', { name: '#4930FF' }).click()
  // Four lines, one of them empty: the blank line counts for nobody, so three managers are
  // expected in the list.
  await dialog
    .getByLabel('Gestionnaires du tag')
    .fill('manager@demo.test\n\nthomas.lemoine@orival.test\nyann.legoff@orival.test')
  await save.click()
  // Matches the old name and the new one, so the same row is still found once Toits has become
  // Toitures.
  const tag = page.getByRole('row', { name: /Toits|Toitures/ })
  await tag.getByRole('button', { name: 'Voir tous les gestionnaires' }).click()
  await expect(tag.getByRole('listitem')).toHaveCount(3)

  // Changing something else keeps the tag's managers.
  await tag.getByRole('button', { name: 'Modifier' }).click()
  await dialog.getByRole('textbox', { name: 'Nom' }).fill('Toitures')
  await save.click()
  await expect(tag).toContainText('Toitures')
  await expect(tag.getByRole('listitem')).toHaveCount(3)

  // The members of a user group manage it as well, apart from the typed addresses.
  await tag.getByRole('button', { name: 'Modifier' }).click()
  const managers = dialog.getByLabel('Gestionnaires du tag')
  // One unknown address is enough to refuse the form: the message names it and the focus returns
  // to this field. The group chosen below must outlive the refusal, as it isn't chosen again
  // before the next save.
  await managers.fill('manager@demo.test\npersonne@demo.test')
  await dialog.getByRole('combobox', { name: "Groupes d'utilisateurs dont les membres" }).click()
  await page.getByRole('option', { name: 'Magasins' }).click()
  await page.keyboard.press('Escape')
  await save.click()
  await expect(dialog).toContainText('Personne n’a cette adresse : personne@demo.test')
  await expect(managers).toBeFocused()
  await managers.fill('manager@demo.test')
  await save.click()
  await expect(dialog).toHaveCount(0)
  // Nobody typed this address, so it comes through the group Magasins.
  await expect(tag).toContainText('employee@demo.test')
  await tag.getByRole('button', { name: 'Modifier' }).click()
  // The field gives back the typed address alone; the members of the group mustn't be written into
  // it as if they had been typed.
  if (!isFrugal(habit)) await expect(managers).toHaveValue('manager@demo.test')
  await dialog.getByRole('button', { name: 'Annuler' }).click()

  await page.getByRole('link', { name: 'Gérer les triggers' }).click()
  await page.getByRole('button', { name: 'Ajouter un trigger' }).click()
  await save.press('Enter')
  await expect(dialog).toContainText('Choisissez au moins un tag')
  await dialog.getByRole('textbox', { name: 'Nom' }).fill('Incidents de toiture')
  await dialog.getByRole('combobox', { name: 'Tags' }).fill('Toitures')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await dialog.getByLabel('Activer le trigger').check()
  await dialog.getByRole('searchbox', { name: 'Rechercher un formulaire' }).fill('inci')
  // Goes down one level with each press: the form, its field, then the answer that makes the
  // condition.
  for (const name of ['Incident', 'Nature', 'Toiture']) await dialog.getByRole('button', { name, exact: true }).click()
  // Pressing it twice must not add it twice.
  await dialog.getByRole('button', { name: 'Toiture', exact: true }).click()
  await dialog.getByRole('button', { name: 'Toiture', exact: true }).click()
  await expect(page.getByText('Cette condition est déjà dans la liste')).toBeVisible()
  await save.click()
  await expect(page.getByRole('row', { name: /Incidents de toiture/ })).toContainText('Valeur "Toiture"')

  const employee = await open('employee', `/posts/category/2/workspace/${demoWorkspaces.works}`)
  await employee.locator('button', { has: employee.locator('.invitation') }).click()
  const composer = employee.getByRole('dialog')
  await composer.getByLabel('Objet').fill('Il pleut dans la réserve')
  await composer.getByLabel('Magasin').selectOption({ index: 1 })
  await composer.getByLabel('Nature').selectOption('Toiture')
  await employee.getByRole('button', { name: 'C’est un autre sujet, continuer' }).click() // a warning of similar posts
  await composer.getByRole('button', { name: 'Publier', exact: true }).click()
  // The employee picked no tag; it comes from the answer Toiture under Nature.
  await expect(employee.locator('article', { hasText: 'Il pleut dans la réserve' })).toContainText('Toitures')
})
