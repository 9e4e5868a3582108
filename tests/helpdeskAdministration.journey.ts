import { Helpdesk } from '../server/records/helpdesk'
import { expect, test } from './fixtures'

test('a help page is written for one audience, in one language, and found there', async ({ open, server }) => {
  const page = await open('admin', '/admin/helpdesk/articles')
  await page.getByRole('button', { name: 'Créer un article' }).click()
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: 'Sauvegarder' })
  await save.click()
  await expect(dialog).toContainText('Renseignez un nom et un contenu')
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Changer de magasin')
  await dialog.getByRole('textbox', { name: /^Contenu/ }).click()
  await page.keyboard.type('Demandez-le à votre responsable.')
  await dialog.getByRole('combobox', { name: /^Catégorie/ }).selectOption({ index: 1 })
  await save.click()
  await expect(page.getByRole('row', { name: /Changer de magasin/ })).toBeVisible()

  const { id } = new Helpdesk(server).articles.find(({ contents }) => contents.fr?.name === 'Changer de magasin')!
  const colleague = await open('employee', `/helpdesk/article/${id}`)
  await expect(colleague.getByRole('heading', { name: 'Changer de magasin' })).toBeVisible()
  const answer = await (await open('external', '/helpdesk')).request.get(`/api/helpdesk/article/${id}`)
  expect(answer.status()).toBeGreaterThanOrEqual(400)
})
