/*
 * Walks one dialog through choosing data feeds, writing, sending, following suggestions and
 * creating a target. The steps build on one another: the text typed first must survive a step back
 * and then a reload, and the posts sent from it are checked in the server's store rather than on
 * the page.
 */
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, test } from './fixtures'
import { leaveLists } from './presses'

test('an ambassador suggests one post to several workspaces and follows what becomes of it', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/posts')
  const dialog = page.getByRole('dialog')
  const press = (name: string | RegExp) => dialog.getByRole('button', { name }).click()
  const box = (name: RegExp) => dialog.getByRole('checkbox', { name })
  await page.getByRole('button', { name: 'Suggérer une actualité' }).click()

  await press('Valider')
  await expect(dialog.getByRole('alert')).toHaveText('Choisissez un data feed')
  // The box with the form has to be checked first: checking the second one is what clears it.
  await box(/Vitrines et mises/).check()
  await box(/Jardin et plantes/).check()
  await expect(box(/Vitrines et mises/)).not.toBeChecked() // it has a form, so it can only be chosen alone
  await box(/Fiches et procédures/).check() // it requires a folder
  await press('Valider')
  await expect(dialog.getByText('Le gestionnaire de chaque data feed')).toBeVisible()
  await dialog.getByRole('textbox').first().fill('Le coin lecture est ouvert')

  // Going back to the workspaces and reloading keep the text.
  await press('Retour')
  await expect(box(/Jardin et plantes/)).toBeChecked()
  await press('Valider')
  await expect(dialog.getByRole('textbox').first()).toHaveText('Le coin lecture est ouvert')
  // Registered before the reload, so that a browser question about leaving the page is accepted
  // and the reload can go on.
  page.on('dialog', (question) => question.accept())
  await page.reload()
  await page.getByRole('button', { name: 'Suggérer une actualité' }).click()
  const target = dialog.getByLabel('Choisir une cible')
  // The target is picked before the draft is taken up again; the step back below proves that the
  // draft does not replace it.
  await target.selectOption('Vie des rayons')
  await press('Valider')
  await press('Reprendre le brouillon')
  await press('Retour')
  await expect(target.locator(':checked')).toHaveText('Vie des rayons')
  await press('Valider')
  await press(/^Publier/)
  await expect(dialog.getByText('Votre suggestion a bien été envoyée')).toBeVisible()
  const { garden, decor, life } = demoWorkspaces
  const sent = server.posts.all.filter(({ content }) => content.includes('Le coin lecture'))
  // A post without the suggest mark would put a falsy value in place of its id and fail the
  // comparison. Both sides are sorted because the order of sending does not matter.
  expect(sent.map(({ workspaceId, suggest }) => suggest && workspaceId).sort()).toEqual([life, garden, decor].sort())

  await dialog.getByRole('tab', { name: 'Suivre mes suggestions' }).click()
  const declined = dialog.getByRole('listitem').filter({ hasText: 'Déclinée le' })
  await declined.getByRole('button').click()
  await leaveLists(page)
  await expect(declined).toHaveCount(0)
  await expect(dialog.getByRole('listitem').filter({ hasText: 'En attente depuis le' })).toHaveCount(4)

  await dialog.getByRole('tab', { name: 'Créer des cibles' }).click()
  await press('Valider')
  // The keyboard types into whatever has the focus, so the empty name must have brought it to this
  // field first.
  await expect(dialog.getByLabel('Nom de la cible')).toBeFocused()
  await page.keyboard.type('Le jardin')
  await press('Valider')
  await expect(dialog.getByRole('listitem').filter({ hasText: 'Le jardin' })).toBeVisible()
})
