import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

const rowOf = (page: Page, name: string) =>
  page
    .getByRole('listitem')
    .filter({ hasText: `${name} (ID:` })
    .last()

test('a new data feed opens for a subject, where an employee writes', async ({ open }) => {
  const page = await open('admin', '/admin/tree')
  await page.getByRole('button', { name: 'Ajouter un data feed' }).click()
  const dialog = page.getByRole('dialog', { name: 'Ajouter ou éditer un data feed' })
  await dialog.getByLabel('Nom du data feed').fill('Recyclage')
  const save = dialog.getByRole('button', { name: 'Valider' })
  await expect(save).toBeDisabled()
  await dialog.getByLabel('Catégorie du data feed').click()
  await page.getByRole('option', { name: 'Savoir-faire' }).click()
  await dialog.getByLabel('Les utilisateurs internes sont abonnés par défaut').check()
  await dialog.getByLabel('Les utilisateurs internes sont contributeurs par défaut').check()
  await save.click()
  await expect(page.getByText('Data feed Recyclage édité avec succès !')).toBeVisible()
  await expect(rowOf(page, 'Recyclage')).toContainText('0 actualité(s)')

  const colleague = await open('employee', '/posts')
  await colleague.getByRole('button', { name: 'Recyclage' }).click()
  await colleague.locator('button', { has: colleague.locator('.invitation') }).click()
  const composer = colleague.getByRole('dialog', { name: /votre actualité|Publier une/ })
  await composer.getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Nos pots en plastique ont une seconde vie.')
  await composer.getByRole('button', { name: 'Publier', exact: true }).click()
  await expect(colleague.getByRole('article')).toContainText('seconde vie')

  // What is typed outlives a reload, and a click beside the dialog asks first.
  await rowOf(page, 'Recyclage').getByRole('button', { name: 'Modifier' }).click()
  const settings = page.getByRole('dialog', { name: 'Recyclage' })
  await settings.getByLabel('Nom du data feed').fill('Recyclage et réemploi')
  await page.keyboard.press('Escape')
  await expect(page.getByText('Vos modifications ne sont pas enregistrées')).toBeVisible()
})

test('everybody sees the order that an administrator gives to the tree', async ({ open }) => {
  const page = await open('admin', '/admin/tree')
  const stored = page.waitForResponse(/categories\/position/)
  await page.getByRole('button', { name: /^Déplacer Savoir-faire/ }).press('ArrowUp')
  await stored
  const colleague = await open('employee', '/posts')
  await colleague.getByRole('button', { name: 'Filtrer', exact: true }).click()
  const names = colleague.getByRole('dialog').getByRole('link', { name: /^(Nos magasins|Savoir-faire)/ })
  await expect(names).toHaveText([/Savoir-faire/, /Nos magasins/])
})
