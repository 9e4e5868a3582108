import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, phone, test } from './fixtures'

const main = (page: Page) => page.getByRole('main')

test('folders are made, renamed, moved and walked through, and a refused name is put back', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/folders')
  await main(page).getByRole('link', { name: 'Jardin et plantes' }).click()
  await page.getByRole('button', { name: 'Créer un nouveau dossier' }).click()
  await page.getByPlaceholder('Nom du dossier').fill('Serres')
  await page.getByRole('button', { name: 'Valider' }).click()
  const folder = (name: string) => main(page).getByRole('link', { name, exact: true })
  await expect(folder('Serres')).toBeVisible()

  const menu = (name: string) => page.getByRole('button', { name: `Choisir une action : ${name}` })
  const rename = async (from: string, to: string) => {
    await menu(from).click()
    await page.getByRole('button', { name: 'Renommer le dossier' }).click()
    await page.getByPlaceholder('Nom du dossier').fill(to)
    await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  }
  await page.route('**/api/folders/*', (route) => route.fulfill({ status: 500, json: {} }))
  await rename('Serres', 'Tunnels')
  await expect(page.getByText("Une erreur s'est produite pendant la mise à jour")).toBeVisible()
  await expect(folder('Serres')).toBeVisible()
  await page.unroute('**/api/folders/*')
  await rename('Serres', 'Serres & tunnels')
  await expect(page.getByText('Votre dossier a bien été mis à jour')).toBeVisible()

  await menu('Serres & tunnels').click()
  await page.getByRole('button', { name: 'Déplacer le dossier' }).click()
  const dialog = page.getByRole('dialog', { name: 'Choisissez un nouveau répertoire' })
  await expect(dialog.getByText('Serres & tunnels')).toHaveCount(0) // never into itself
  await dialog.getByRole('treeitem', { name: 'Potager' }).click()
  await dialog.getByRole('button', { name: 'Déplacer dans Potager' }).click()
  await expect(folder('Serres & tunnels')).toBeHidden()
  await main(page)
    .getByRole('link', { name: /^Potager/ })
    .click()
  await expect(folder('Serres & tunnels')).toBeVisible()
  await folder('Serres & tunnels').click()
  const way = page.getByRole('navigation', { name: 'Emplacement' })
  await expect(way.getByRole('link')).toHaveText([
    '',
    'Savoir-faire',
    'Jardin et plantes',
    'Potager',
    'Serres & tunnels',
  ])
  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(page).toHaveURL(/\/folders\/category\/3\/workspace\/11$/)
  expect(server.workspaces.folders.filter(({ name }) => name === 'Serres & tunnels')).toHaveLength(1)
})

test('documents are put in order, renamed and opened, on a phone too', async ({ open }) => {
  const page = await open('admin', `/folders/category/3/workspace/${demoWorkspaces.garden}`, phone)
  const rows = main(page).getByRole('row')
  await expect(rows.first()).toBeVisible()
  await page.getByLabel('Ordre').selectOption({ label: 'Trier par ordre alphabétique Z-A' })
  await expect(page).toHaveURL(/orderDirection=desc/)
  await page.reload()
  await expect(page.getByLabel('Ordre')).toHaveValue('FOLDERS_ORDER_FILENAME_DESC')
  const file = rows.filter({ hasText: 'Pièce jointe' }).first()
  await file.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('button', { name: 'Renommer le fichier' }).click()
  await page.getByPlaceholder('my_file.png').fill('Zinnias.png')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByText('Le document a bien été renommé')).toBeVisible()
  await file.getByRole('button', { name: /^Voir l'actualité/ }).click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
})
