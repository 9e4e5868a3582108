/*
 * Plays through the editing of shared folders, binders and their resources, by a manager in the
 * document space and by an administrator in the back office. The tests look records up in the
 * server's collections, often change them to get a known start, act in the page, and then read the
 * collections again. Failures are arranged through a test address that sets the answer for a path,
 * and slow answers by holding requests back until a test releases them. Much of it is about what
 * must survive: text after a refusal, groups after a renaming, and the changes of two people.
 */
import type { Page } from '@playwright/test'
import { strToU8, zipSync } from 'fflate'
import { expect, holdBack, phone, test } from './fixtures'
import { leaveLists } from './presses'

const dialog = (page: Page) => page.getByRole('dialog')
/**
 * Presses the button of whichever dialog is open. It doesn't wait for the outcome, so callers
 * check afterwards that the dialog has closed or what it says.
 */
const save = (page: Page) => dialog(page).getByRole('button', { name: 'Sauvegarder' }).click()
/**
 * Every element around the heading matches the filter, from the outermost to the innermost. In
 * document order the innermost comes last, so last() gives the closest block and not the whole
 * page.
 */
const add = (page: Page, section: string) =>
  page
    .locator('section, div')
    .filter({ has: page.getByRole('heading', { name: section }) })
    .last()

test('whoever looks after a folder files a binder in it; a reload and a refusal keep what is written', async ({
  open,
  server,
}) => {
  const folder = server.sharedDocuments.categories.find(({ name }) => name === 'Marque et communication')!
  const page = await open('manager', `/shared/documents/${folder.id}`)
  await add(page, 'Classeurs').getByRole('button').first().click()
  await dialog(page).getByLabel('Nom').fill('Nos affiches de Noël')
  // What is written has to be kept before the page goes away, and the pause leaves time for that.
  // With an immediate reload the text might not come back.
  await page.waitForTimeout(600)
  // Has to be registered before the reload, as the browser may ask during it whether to leave the
  // page.
  page.once('dialog', (question) => question.accept())
  await page.reload()
  await add(page, 'Classeurs').getByRole('button').first().click()
  await expect(dialog(page).getByLabel('Nom')).toHaveValue('Nos affiches de Noël')

  const path = '/shared/documents/articles'
  // The refusal is used up by one request: the first save below gets the 500, and the second goes
  // through.
  await page.request.post('/test/answer', { data: { method: 'POST', path, status: 500 } })
  await dialog(page).getByRole('button', { name: 'Afficher les options avancées' }).click()
  // A new entry goes on top, so the order ends as Notre affiche, En trop, Notre site. Removing
  // place 1 takes En trop, then place 0 takes Notre affiche, and Notre site is left. Going from 1
  // to 0 keeps the second index valid after the first removal.
  for (const name of ['Notre site', 'En trop', 'Notre affiche']) {
    await dialog(page).getByRole('button', { name: 'Ajouter une ressource' }).click()
    await page.keyboard.type(name) // the new entry has the focus
  }
  // The last entry is shown first.
  for (const place of [1, 0])
    await dialog(page).getByRole('button', { name: 'Supprimer la ressource' }).nth(place).click()
  await dialog(page).getByLabel('Type de la ressource').selectOption('Lien')
  await dialog(page).getByRole('textbox', { name: 'Lien' }).fill('www.orival.test/noel')
  // Waiting starts before the press, so the answer can't slip by. The end of the path is compared
  // because the address called has something before it.
  const refusal = page.waitForResponse((answer) => new URL(answer.url()).pathname.endsWith(path))
  await save(page)
  expect((await refusal).status()).toBe(500)
  await expect(dialog(page).getByLabel('Libellé')).toHaveValue('Notre site')
  await save(page)
  await expect(dialog(page)).toHaveCount(0)
  await page.getByRole('link', { name: 'Nos affiches de Noël' }).click()
  await expect(page.getByText('Notre site')).toBeVisible()
  expect(server.sharedDocuments.resources.all().at(-1)!.link).toBe('https://www.orival.test/noel')
})

test('a renamed resource stays with its own groups; the binder’s come when somebody changes them', async ({
  open,
  server,
}) => {
  const { articles, resources } = server.sharedDocuments
  const binder = articles.find(({ title }) => title === 'Prendre la parole en ligne')!
  const resource = server.sharedDocuments.resourcesOf(binder)[0]
  // Two groups that the binder doesn't have. That way a group found on the resource later can be
  // traced to the resource itself, to the choice made in the dialog or to the binder.
  const [own, other] = server.organisation.units.filter(({ id }) => !binder.unitIds.includes(id))
  resources.update(resource.id, { unitIds: [own.id] })
  const page = await open('manager', `/shared/documents/${binder.categoryId}/article/${binder.id}`)
  const edit = (label: string) => page.getByRole('button', { name: new RegExp(`^Modifier.*${label}`) }).click()
  await edit(resource.label)
  await dialog(page).getByLabel('Libellé').fill('Les bons réflexes')
  await save(page)
  await expect(dialog(page)).toHaveCount(0)
  // Saving just a new label must not mix the binder's groups into those of the resource.
  expect(resources.get(resource.id)).toMatchObject({ label: 'Les bons réflexes', unitIds: [own.id] })

  await edit('Les bons réflexes')
  await dialog(page)
    .getByLabel(/^Groupes d.utilisateurs cibles/)
    .fill(other.name)
  await page.getByRole('option', { name: other.name }).click()
  await save(page)
  await expect(dialog(page)).toHaveCount(0)
  // Once the groups are touched, the binder's are added: own A, chosen B and a binder with C give
  // A, B, C. Both sides are sorted because the order doesn't matter.
  expect(resources.get(resource.id)!.unitIds.toSorted()).toEqual([own.id, other.id, ...binder.unitIds].toSorted())
})

test('files come into a binder, also after a refusal, and a ZIP says which ones stayed out', async ({
  open,
  server,
}) => {
  const binder = server.sharedDocuments.articles.find(({ title }) => title === 'Prendre la parole en ligne')!
  const page = await open('manager', `/shared/documents/${binder.categoryId}/article/${binder.id}`)
  // Hides the helper of the same name: within this test, add is the button itself.
  const add = page.getByRole('button', { name: 'Ajout direct de ressources' })
  await add.click()
  // The chooser opens as a result of the next press, so the wait for it has to be set up first.
  const files = page.waitForEvent('filechooser')
  await page.getByText('Uploader un ou plusieurs fichiers').click()
  const notes = { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Bonjour') }
  await (await files).setFiles(notes)
  const path = `/shared/documents/multiple/resources/${binder.id}`
  await page.request.post('/test/answer', { data: { method: 'POST', path, status: 500 } })
  await page.getByRole('button', { name: 'Valider', exact: true }).click()
  await expect(page.getByText('Vos fichiers sont prêts : notes.txt')).toBeVisible()
  // Sends the same file again without choosing it a second time, which works because the refusal
  // has left it in place.
  await page.getByRole('button', { name: 'Réessayer' }).click()
  await expect(page.getByRole('button', { name: 'notes.txt', exact: true })).toBeVisible()

  async function chooseZip() {
    await add.click()
    await page.getByText('Import de masse via un fichier .zip').click()
    const chooser = page.waitForEvent('filechooser')
    await dialog(page).getByRole('button', { name: 'Sélectionner un fichier ZIP' }).click()
    // The archive is built in memory with two entries: the first is to be added, the second is to
    // stay out and be named with a reason.
    const buffer = Buffer.from(zipSync({ 'fnAffiche.txt': strToU8('Bonjour'), 'Sans règle.txt': strToU8('Bonsoir') }))
    await (await chooser).setFiles({ name: 'lot.zip', mimeType: 'application/zip', buffer })
    await page.getByRole('button', { name: 'Valider', exact: true }).click()
    // The ZIP is chosen by now but not sent. The two callers go on from here in different ways,
    // one through the save button and one through this one.
    await expect(dialog(page).getByRole('button', { name: 'Envoyer le ZIP' })).toBeVisible()
  }
  await chooseZip()
  await save(page) // imports what was chosen
  await expect(dialog(page).getByText(/Affiche\.txt a bien été ajouté/)).toBeVisible()
  // The \s also matches the non-breaking space that French typography puts before a colon.
  await expect(dialog(page).getByText(/Sans règle\.txt\s: /)).toBeVisible()
  await save(page)
  await expect(page.getByText('Affiche.txt')).toBeVisible()

  await chooseZip()
  // Has to be in place before the ZIP is sent. It keeps the request waiting until letArrive is
  // called, so that the dialog is surely closed before the outcome is known.
  const letArrive = await holdBack(page, /\/api\/shared\/documents\/resources\/\d+/)
  await dialog(page).getByRole('button', { name: 'Envoyer le ZIP' }).click()
  await page.keyboard.press('Escape')
  await expect(dialog(page)).toHaveCount(0)
  letArrive()
  // Nobody has opened the dialog again: it comes back by itself to tell which file stayed out.
  await expect(dialog(page)).toContainText(/Sans règle\.txt\s: /)
})

test('what two people change in a binder at once stays, and where it is the same they choose', async ({
  open,
  server,
}) => {
  const { articles } = server.sharedDocuments
  const binder = articles.find(({ title }) => title === 'Prendre la parole en ligne')!
  const path = `/shared/documents/${binder.categoryId}/article/${binder.id}`
  const [page, other] = [await open('manager', path, phone), await open('admin', path)]
  // Both open the form before either saves, so both start from the same state of the binder.
  // Opening the second one after the first save would leave nothing to bring together.
  for (const each of [page, other]) await each.getByRole('button', { name: 'Modifier le classeur' }).click()
  await dialog(page).getByLabel('Nom').fill('Parler en ligne')
  await dialog(other).getByRole('textbox', { name: 'Contenu' }).fill('Trois conseils')
  await save(other)
  await expect(dialog(other)).toHaveCount(0)
  // The manager's form still has the old content. Saving it must change the name and leave the
  // administrator's new content alone.
  await save(page)
  await expect(dialog(page)).toHaveCount(0)
  // Looks the binder up again at each call, so that it gives what is stored at that moment.
  const getTexts = () => [articles.get(binder.id)!.title, articles.get(binder.id)!.content]
  expect(getTexts()).toEqual(['Parler en ligne', '<p>Trois conseils</p>'])

  // Both begin again from the joined result, so the name is the one thing they disagree about in
  // the next round.
  for (const each of [page, other]) {
    await each.reload()
    await each.getByRole('button', { name: 'Modifier le classeur' }).click()
  }
  await dialog(other).getByLabel('Nom').fill('Écrire en ligne')
  await save(other)
  await expect(dialog(other)).toHaveCount(0)
  // Found by its name, because the form it belongs to is a dialog as well.
  const question = page.getByRole('dialog', { name: /^Quelqu’un d’autre/ })
  await dialog(page).getByLabel('Nom').fill('Bien écrire')
  await save(page)
  await expect(question).toContainText('Écrire en ligne')
  // Cancelling decides nothing: the form keeps Bien écrire, and the server keeps Écrire en ligne.
  await question.getByRole('button', { name: 'Annuler' }).click()
  await expect(dialog(page).getByLabel('Nom')).toHaveValue('Bien écrire')
  expect(getTexts()[0]).toBe('Écrire en ligne')
  // The disagreement is still there, so saving asks the same question again. This time the answer
  // replaces the other person's name.
  await save(page)
  await question.getByRole('button', { name: 'Garder ma version' }).click()
  await expect(dialog(page)).toHaveCount(0)
  expect(getTexts()[0]).toBe('Bien écrire')
})

test('the back office opens the whole binder, and a file arrives though its fields are folded', async ({
  open,
  server,
}) => {
  const { articles } = server.sharedDocuments
  const binder = articles.find(({ title }) => title === 'Prendre la parole en ligne')!
  // Gives the binder a known content, so that the form can be checked for it. The list it is
  // opened from needn't hold the whole text.
  articles.update(binder.id, { content: '<p>Trois conseils</p>' })
  const page = await open('admin', '/admin/shared-documents/articles')
  const row = page.getByRole('row').filter({ hasText: binder.title })
  await row.getByRole('button', { name: /^(Éditer|Editer|Modifier)/ }).click()
  await expect(dialog(page).getByRole('textbox', { name: 'Contenu' })).toHaveText('Trois conseils')

  const press = (name: string) => dialog(page).getByRole('button', { name }).click()
  await press('Ajouter une ressource')
  await dialog(page).getByLabel('Type de la ressource').selectOption('Fichier')
  await dialog(page).getByLabel('Libellé').fill('Conseils')
  // The resource has no file yet, so saving is refused, and the focus goes to the button that can
  // mend it.
  await dialog(page).getByRole('button', { name: 'Sauvegarder' }).press('Enter')
  await expect(dialog(page).getByRole('button', { name: 'Uploader un fichier' })).toBeFocused()
  await expect(dialog(page).getByText('Ajoutez un fichier.')).toBeVisible()
  // Keeps the upload waiting until the fields are folded. Without this a small file could arrive
  // before that, and the case would not be tested.
  const release = await holdBack(page, /\/api\/attachments/)
  const chooser = page.waitForEvent('filechooser')
  await press('Uploader un fichier')
  await (await chooser).setFiles({ name: 'conseils.txt', mimeType: 'text/plain', buffer: Buffer.from('Bonjour') })
  await press('Cacher les options avancées')
  release()
  await expect(dialog(page).getByRole('button', { name: 'Sauvegarder' })).toBeEnabled()
  // Unfolds the fields again to see that the file found its entry while they were hidden.
  await press('Afficher les options avancées')
  await expect(dialog(page).getByRole('button', { name: 'conseils.txt', exact: true })).toBeVisible()
})

test('from a binder that is gone, the arrow leads back to its folder', async ({ open, server }) => {
  const folder = server.sharedDocuments.categories.find(({ name }) => name === 'Jardin et extérieur')!
  // No binder has this id, but the address still names the folder, and that is where the arrow has
  // to lead.
  const page = await open('employee', `/shared/documents/${folder.id}/article/99999`)
  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(page.getByRole('heading', { level: 1, name: folder.name })).toBeVisible()
})

test('a folder moves in its list, and whoever deletes it learns what goes along', async ({ open, server }) => {
  const { categories, articles } = server.sharedDocuments
  const folder = categories.find(({ name }) => name === 'Marque et communication')!
  // Collects the ids of the folders below this one at every depth, without the folder itself. If 1
  // holds 2 and 2 holds 3, getInner(1) gives 2 and 3; a folder with nothing in it gives an empty
  // list.
  const getInner = (id: number): number[] =>
    categories.filter(({ parentId }) => parentId === id).flatMap((inner) => [inner.id, ...getInner(inner.id)])
  // Worked out before anything is deleted, as the folders can't be found through their parents
  // afterwards.
  const inner = getInner(folder.id)
  const binders = articles.filter(({ categoryId }) => [folder.id, ...inner].includes(categoryId))

  // Also where only administrators get the list of all binders.
  const visuals = categories.find(({ name }) => name === 'Collection de visuels')!
  // Includes the folder itself, since binders directly in it count too. The dialog names just the
  // folders inside, hence the minus one further down: three ids here read as 2 dossier(s).
  const within = [visuals.id, ...getInner(visuals.id)]
  const count = articles.filter(({ categoryId }) => within.includes(categoryId)).length
  const manager = await open('manager', `/shared/documents/${folder.id}`)
  // The second round has the list of all binders refused with 403. The numbers in the dialog must
  // be the same as in the first.
  for (const isListed of [true, false]) {
    const data = { path: '/all/shared/documents/articles', status: 403 }
    if (!isListed) await manager.request.post('/test/answer', { data })
    await manager.getByRole('button', { name: `Supprimer : ${visuals.name}` }).click()
    await expect(dialog(manager)).toContainText(`${within.length - 1} dossier(s), ${count} classeur(s)`)
    await dialog(manager).getByRole('button', { name: 'Fermer' }).click()
  }

  const page = await open('admin', '/admin/shared-documents/categories')
  const row = page.locator('.row', { hasText: folder.name })
  await row.getByRole('button', { name: `Placer ${folder.name} plus loin` }).click()
  const names = page.getByRole('main').locator('ul.card > li > .row > .name')
  // Places count from zero, so after one step the folder has to be second.
  await expect(names.nth(1)).toHaveText(folder.name)
  await row.getByRole('button', { name: 'Supprimer' }).click()
  await expect(dialog(page)).toContainText(`${inner.length} dossier(s), ${binders.length} classeur(s)`)
  await dialog(page).getByRole('button', { name: 'Supprimer' }).click()
  await leaveLists(page)
  await expect(row).toHaveCount(0)
  expect(categories.filter(({ id }) => [folder.id, ...inner].includes(id))).toEqual([])
})

test('a folder that is taken from a group says what stays open to it there, and closes that too', async ({
  open,
  server,
}) => {
  const { categories, articles, resources } = server.sharedDocuments
  const folder = categories.find(({ name }) => name === 'Charte graphique')!
  const [kept, lost] = server.organisation.units.all()
  const binder = articles.find(({ categoryId }) => categoryId === folder.id)!
  const resource = server.sharedDocuments.resourcesOf(binder)[0]
  // Sets the start: the parent has no groups, folder and binder are open to both, and the resource
  // is open just to the group about to be taken away.
  categories.update(folder.parentId!, { unitIds: [] })
  categories.update(folder.id, { unitIds: [kept.id, lost.id] })
  articles.update(binder.id, { unitIds: [kept.id, lost.id] })
  resources.update(resource.id, { unitIds: [lost.id] })
  const page = await open('manager', `/shared/documents/${folder.id}`)
  const takeAway = async () => {
    await page.getByRole('button', { name: 'Editer le dossier' }).click()
    await dialog(page).getByRole('button', { name: 'Afficher les options avancées' }).click()
    await dialog(page)
      .getByRole('button', { name: `Retirer ${lost.name}` })
      .click()
    await save(page)
  }
  const question = page.getByRole('dialog', { name: "Fermer aussi ce qui s'y trouve ?" })
  await takeAway()
  await expect(question).toContainText(`${lost.name}. Par la recherche ou par un lien`)
  await expect(question).toContainText(binder.title)
  await question.getByRole('button', { name: 'Fermer aussi' }).click()
  await expect(dialog(page)).toHaveCount(0)
  const unitsNow = () => [categories.get(folder.id)!, articles.get(binder.id)!, resources.get(resource.id)!]
  // The lost group is gone at all three levels. The resource had no other group, and ends with the
  // folder's remaining one instead of an empty list.
  expect(unitsNow().map(({ unitIds }) => unitIds)).toEqual([[kept.id], [kept.id], [kept.id]])
})
