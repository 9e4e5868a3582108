/*
 * Walks an administrator through the life of one profile field, then checks that an employee is
 * sent from the same page to the posts. The first test is a chain: the row it creates is later
 * sorted, edited without saving and deleted, so its steps can't be reordered.
 */
import { expect, test } from './fixtures'
import { leaveLists } from './presses'

test('administrators shape the profile: a field with choices, corrected, found again and taken away', async ({
  open,
}) => {
  const page = await open('admin', '/admin/profile')
  await page.getByRole('button', { name: 'Ajouter' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Enregistrer' }).press('Enter')
  await expect(dialog.getByLabel('Nom du champ')).toBeFocused()
  await expect(dialog).toContainText('Ce champ est à remplir')

  await dialog.getByLabel('Nom du champ').fill('Permis de conduire')
  await dialog.getByLabel('Type du champ').selectOption('Select')
  await dialog.getByRole('textbox', { name: 'Valeurs de la liste 1' }).fill('Oui')
  await dialog.getByRole('textbox', { name: 'Valeurs de la liste 1' }).press('Enter')
  // Typed at the page and not into a field, so it lands wherever Enter has put the focus.
  await page.keyboard.type('Non')
  await dialog.getByRole('button', { name: 'Enregistrer' }).click()
  const row = page.getByRole('row', { name: /Permis de conduire/ })
  await expect(row).toContainText('Select')

  await page.getByRole('button', { name: 'Nom du champ' }).click()
  await expect(page).toHaveURL(/order=name/)
  await page.reload()
  await expect(page.getByRole('columnheader', { name: 'Nom du champ' })).toHaveAttribute('aria-sort', 'ascending')

  // Discarded changes aren't shown anywhere.
  await row.getByRole('button', { name: 'Modifier' }).click()
  await dialog.getByLabel('Nom du champ').fill('Permis B')
  await dialog.getByRole('button', { name: 'Annuler' }).click()
  await page.getByRole('button', { name: 'Quitter' }).click()
  // The row is found by the old name, so a list that showed Permis B would fail here.
  await expect(row).toBeVisible()

  await row.getByRole('button', { name: 'Supprimer' }).click()
  await page.getByRole('button', { name: 'Supprimer le champ' }).click()
  // The list may stay open under the hand after a deletion, so a key is pressed before counting.
  await leaveLists(page)
  await expect(row).toHaveCount(0)
})

test('the back office turns away whoever is no administrator', async ({ open }) => {
  const page = await open('employee', '/admin/profile')
  await expect(page).toHaveURL(/\/posts/)
})
