/*
 * Administrators arrange categories and data feeds, change their settings and rights, and import
 * or move posts, while employees and managers in sessions of their own show the effect. Nearly all
 * steps go through the visible page. `server` gives the same run direct access to the records, to
 * prepare a state, to look up ids and to check what was really stored. Where a page has no visible
 * sign that the server is done, the records are polled; after a visible sign they are read once.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { allAnswers } from '../server/records/postAnswers'
import { emailOf, expect, holdBack, listen, phone, test } from './fixtures'

/**
 * The text '(ID:' right after the name keeps 'Travaux' from matching 'Travaux et incidents'. An
 * outer list item contains the text of the items inside it and comes earlier in the document, so
 * last() picks the innermost match.
 */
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
  const whoLater = /personnes précises une fois le data feed créé/
  await expect(dialog.getByText(whoLater)).toBeVisible()

  // What is missing leads to the options only when it is there.
  const points = dialog.getByLabel('Nombre de points par actualité')
  // The button is disabled here, and a click would wait for it in vain. A key press gets through
  // and makes the form show what is missing, while the closed options stay closed because their
  // content is not at fault.
  await save.press('Enter')
  await expect(dialog.getByText('Ce champ est à remplir.')).toBeVisible()
  await expect(points).toBeHidden()
  await dialog.getByText('Options avancées').click()
  await points.fill('-5')
  await dialog.getByText('Options avancées').click()
  await save.press('Enter')
  await expect(points).toHaveAccessibleDescription(/0/)
  // Filling waits for a visible field, so this also needs the press above to have opened the
  // options again around the faulty -5. Emptying the field takes that fault away before the real
  // save.
  await points.fill('')

  await dialog.getByLabel('Catégorie du data feed').click()
  await page.getByRole('option', { name: 'Savoir-faire' }).click()
  await dialog.getByLabel('Les utilisateurs internes sont abonnés par défaut').check()
  await dialog.getByLabel('Les utilisateurs internes sont contributeurs par défaut').check()
  // Recording starts just before the save, so the check below covers the requests that the save
  // sets off and none from loading the page or filling the form.
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await save.click()
  await expect(page.getByText('Data feed Recyclage édité avec succès !')).toBeVisible()
  expect(asked.filter((path) => /organizational/.test(path))).toEqual([]) // nobody chooses any more
  await expect(rowOf(page, 'Recyclage')).toContainText('0 actualité(s)')

  const colleague = await open('employee', '/posts')
  await colleague.getByRole('button', { name: 'Recyclage' }).click()
  await expect(colleague.getByRole('heading', { name: 'Recyclage' })).toBeVisible()
  await colleague.locator('button', { has: colleague.locator('.invitation') }).click()
  const composer = colleague.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ })
  await composer.getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Nos pots en plastique ont une seconde vie.')
  await composer.getByRole('button', { name: 'Publier', exact: true }).click()
  await expect(colleague.getByRole('article')).toContainText('seconde vie')

  // A reload keeps what was typed, and a click beside the dialog asks first.
  await rowOf(page, 'Recyclage').getByRole('button', { name: 'Modifier' }).click()
  const settings = page.getByRole('dialog', { name: 'Recyclage' })
  await settings.getByLabel('Nom du data feed').fill('Recyclage et réemploi')
  // The hint about choosing people later belongs to creation, so an existing data feed must not
  // show it.
  await expect(settings.getByText(whoLater)).toHaveCount(0)
  await page.keyboard.press('Escape')
  await expect(page.getByText('Vos modifications ne sont pas enregistrées')).toBeVisible()
})

test('on a phone, each figure of a data feed stays beside its word', async ({ open }) => {
  const page = await open('admin', '/admin/tree?cId=2', phone)
  const figures = page.getByText(/commentaire\(s\)/)
  await expect(figures.first()).toBeVisible()
  // The pattern picks each number with the word after it, such as '12 commentaire(s)', and a range
  // is laid over exactly those characters. A range that stays on one line has one rectangle; a
  // line break between number and word gives two, and the pair is then listed as parted. The text
  // node is taken from `firstChild`, so the figures must be the element's first content.
  const parted = await figures.evaluateAll((all) =>
    all.flatMap(({ firstChild }) =>
      Array.from((firstChild as Text).data.matchAll(/\b\d+\s\S+/g)).filter(({ 0: { length }, index }) => {
        const range = new Range()
        range.setStart(firstChild!, index)
        range.setEnd(firstChild!, index + length)
        return range.getClientRects().length > 1
      }),
    ),
  )
  expect(parted).toEqual([])
})

test.describe('where the server tells of a new order', () => {
  // This setting holds for the tests inside this block only; those outside it keep their own.
  test.use({ habit: 'local' })

  test('everybody sees the order that an administrator gives to the tree', async ({ open }) => {
    const page = await open('admin', '/admin/tree')
    // The wait is set up before the key press and awaited after it, so the colleague opens the
    // page once the new order is stored. Without it the page could still load the old order.
    const stored = page.waitForResponse(/categories\/position/)
    await page.getByRole('button', { name: /^Déplacer Savoir-faire/ }).press('ArrowUp')
    await stored
    const colleague = await open('employee', '/posts')
    await colleague.getByRole('button', { name: 'Filtrer', exact: true }).click()
    const names = colleague.getByRole('dialog').getByRole('link', { name: /^(Nos magasins|Savoir-faire)/ })
    const box = colleague.locator('.item', { has: colleague.getByText('Savoir-faire', { exact: true }) })
    await expect(box).toBeVisible()
    // A list of patterns checks number and order together: one ArrowUp has put 'Savoir-faire'
    // above 'Nos magasins'.
    await expect(names).toHaveText([/Savoir-faire/, /Nos magasins/])

    // An archived category leaves the menu, and its data feeds the places to write in.
    const row = page.locator('.category', { hasText: 'Savoir-faire' })
    await row.getByRole('button', { name: 'Archiver la catégorie' }).click()
    await expect(page.getByRole('dialog')).toContainText('Cette action sera irréversible.')
    await page.getByRole('button', { name: 'Oui' }).click()
    await expect(row).toContainText('(Archivé)')
    // The colleague's page is still the one opened before the archiving. It is not reloaded, so
    // the category has to disappear by news from the server.
    await expect(names).toHaveText([/Nos magasins/])
    await expect(box).toBeHidden()
    // The menu only hides the places to write in. This request goes past the page to show that the
    // server refuses such a post itself, with status 403.
    const written = { workspace: { id: demoWorkspaces.garden }, content: '<p>Bonjour</p>' }
    expect((await colleague.request.post('/api/posts', { data: written })).status()).toBe(403)
  })
})

test('the tree stays open where one works, and tells what a deletion takes along', async ({ open, server }) => {
  const page = await open('admin', '/admin/tree')
  for (const name of ['Vie de l’entreprise', 'Projets', 'Savoir-faire'])
    await page.getByRole('button', { name: new RegExp(`^${name}`) }).click()
  const edit = rowOf(page, 'Comité Orival 2030').getByRole('button', { name: 'Modifier' })
  // The dialog is opened from the keyboard, and after the save the focus has to be back on the
  // button it was opened from. `edit` still looks for the old name, so the renamed row is searched
  // for anew below.
  await edit.press('Enter')
  const settings = page.getByRole('dialog', { name: /^Comité/ })
  await settings.getByLabel('Nom du data feed').fill('Comité Orival 2031')
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(rowOf(page, 'Comité Orival 2031')).toBeVisible()
  await expect(rowOf(page, 'Comité Orival 2031').getByRole('button', { name: 'Modifier' })).toBeFocused()
  await expect(rowOf(page, 'Jardin et plantes')).toBeVisible()
  await page.reload()
  await expect(rowOf(page, 'Comité Orival 2031')).toBeVisible()
  await page.getByRole('button', { name: /^Savoir-faire/ }).click()

  // A category can't be dropped into another one: nothing is put in order.
  const { workspaces } = server
  // The ids and positions are copied into new pairs. Comparing the records themselves would prove
  // nothing if they were changed in place, since before and after would then be the same objects.
  const getOrder = () => workspaces.categories.all().map(({ id, position }) => [id, position])
  const before = getOrder()
  await page.getByRole('button', { name: /^Vie de l’entreprise/ }).click() // all in sight
  // The handles drag once their library has come.
  await expect(async () => {
    await page.getByRole('button', { name: /^Déplacer Nos magasins/ }).hover()
    await page.mouse.down()
    const target = (await rowOf(page, 'Jardin et plantes').boundingBox())!
    await page.mouse.move(target.x + 40, target.y + 20, { steps: 8 })
    await page.mouse.up()
    await expect(page.getByText(/Nos magasins.*n'a pas bougé/)).toBeVisible({ timeout: 2000 })
  }).toPass()
  await expect(page.locator('.category strong')).toHaveText([
    'Vie de l’entreprise',
    'Nos magasins',
    'Savoir-faire',
    'Ressources humaines',
  ])
  // The page showing the old order is not enough: the stored positions must be unchanged too.
  expect(getOrder()).toEqual(before)

  // The number of folders comes from the records, so the text of the question is compared with the
  // real content of the data feed. The number of posts is only checked to be a number. The
  // deletion itself is not confirmed.
  const folders = workspaces.folders.filter(({ workspaceId }) => workspaceId === demoWorkspaces.garden).length
  await rowOf(page, 'Jardin et plantes').getByRole('button', { name: 'Supprimer' }).click()
  await expect(page.getByRole('dialog')).toContainText(
    new RegExp(`Cela supprime aussi ${folders} dossier\\(s\\), \\d+ actualité\\(s\\)\\.`),
  )
})

test('a new status, which a manager gives to a post, above settings that stay as they are', async ({ open }) => {
  const page = await open('admin', '/admin/tree?cId=2')
  await rowOf(page, 'Travaux et incidents').getByRole('button', { name: 'Modifier' }).click()
  const settings = page.getByRole('dialog', { name: /^Travaux/ })
  // The new name is typed but not saved before the statuses are opened in a second dialog. Further
  // down it must still be in the field, as managing statuses may not reset the form below.
  await settings.getByLabel('Nom du data feed').fill('Travaux')
  await settings.getByRole('button', { name: 'Gérer les statuts' }).click()
  const statuses = page.getByRole('dialog', { name: 'Gestion des statuts des actualités' })
  const save = statuses.getByRole('button', { name: 'Valider' })
  await statuses.getByLabel('Label utilisé pour le filtre').fill('Devis reçu')
  await statuses.getByRole('button', { name: '#6979F8' }).click()
  await expect(save).toBeDisabled()
  await statuses.getByLabel("Label utilisé pour l'action").fill('Noter le devis')
  await save.click()
  // After saving, the form is empty again and ready for another status. This also shows that the
  // save is through before the order is changed.
  await expect(statuses.getByLabel('Label utilisé pour le filtre')).toHaveValue('')
  const up = statuses.getByRole('button', { name: 'Monter Devis reçu' })
  // One step up puts the new status just above 'Résolu', in third place of four. The focus has to
  // stay on the same button, so that somebody using the keyboard can go on pressing.
  await up.press('Enter')
  await expect(up).toBeFocused()
  await expect(page.getByText('Ordre des statuts mis à jour')).toBeVisible()
  await expect(statuses.getByRole('listitem')).toHaveText(['Signalé', 'En cours', 'Devis reçu', 'Résolu'])
  await statuses.getByRole('button', { name: 'Fermer' }).last().click()

  await expect(settings.getByLabel('Nom du data feed')).toHaveValue('Travaux')
  await settings.getByLabel('Choisir une vue de statut par default').selectOption('Devis reçu')
  await settings.getByLabel('Supprimer automatiquement les actualités').check()
  const days = settings.getByLabel('Nombre de jours avant la suppression automatique')
  await days.fill('-5')
  await settings.getByRole('button', { name: 'Valider' }).press('Enter') // grey, and leads there
  await expect(settings.getByText('Au moins 1')).toBeVisible()
  await days.fill('900')
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(rowOf(page, 'Travaux')).toBeVisible()

  const manager = await open('manager', '/posts/category/2/workspace/7')
  const post = manager.getByRole('article').first()
  // Listening starts before the status is changed, so that the announcement can't be missed. The
  // handle is read afresh at each poll below, until the text has arrived.
  const said = await listen(manager)
  await post.getByRole('button', { name: 'Choisir une action' }).click()
  // The second button appears in the dialog only through the first one, so the order of the names
  // matters. Its name is the action label typed by the administrator, while the post then shows
  // the filter label.
  for (const name of ['Modifier le statut', 'Noter le devis'])
    await manager.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  await expect(post).toContainText('Devis reçu')
  await expect.poll(() => said.jsonValue()).toContain('Statut : Devis reçu')
})

test('a field of the form that is chosen again has the match that it had', async ({ open }) => {
  const page = await open('admin', '/admin/tree?cId=2')
  await rowOf(page, 'Travaux et incidents').getByRole('button', { name: 'Modifier' }).click()
  const settings = page.getByRole('dialog', { name: /^Travaux/ })
  await settings.getByLabel(/utilisé dans les campagnes/).check()
  const fields = settings.getByRole('combobox', { name: 'Liste de champs du formulaire' })
  const choose = async () => {
    await fields.click()
    await page.getByRole('option').first().click()
    await page.keyboard.press('Escape')
  }
  // The field list has other list items as well; the chosen field is told apart by the select for
  // its match.
  const entry = settings.getByRole('listitem').filter({ has: page.locator('select') })
  const match = entry.locator('select')
  await choose()
  await match.selectOption('Ville')
  await entry.getByRole('button', { name: /^Retirer/ }).click()
  // The old select has to be gone first. Otherwise the last check could pass on the entry that was
  // just removed.
  await expect(match).toHaveCount(0)
  await choose()
  // The match was chosen by its label 'Ville' and is read back by its value 'city'. Nobody selects
  // it the second time, so the form must have remembered it.
  await expect(match).toHaveValue('city')
})

test('people follow posts by a rule, and copied rights open a data feed to them', async ({ open, server }) => {
  const page = await open('admin', '/admin/tree?cId=2')
  const works = rowOf(page, 'Travaux et incidents')
  await works.getByRole('button', { name: 'Modifier' }).click()
  await page.getByRole('button', { name: 'Gérer les suivis' }).click()
  await page.getByRole('button', { name: 'Créer une nouvelle règle de suivi' }).click()
  const rule = page.getByRole('dialog', { name: 'Gérer les suivis' })
  await rule.getByRole('button', { name: 'Ajouter une condition' }).click()
  await rule.getByLabel('Champ', { exact: true }).click()
  await page.getByRole('listbox').getByRole('option', { name: 'Nature' }).click()
  await rule.getByLabel('Valeur').selectOption('Toiture')
  await rule.getByLabel('Utilisateurs').fill('employee@demo.test')
  // Condition and user are given but no type of notification, so the form has to refuse the rule
  // and say so.
  await rule.getByRole('button', { name: 'Valider' }).press('Enter')
  await expect(rule).toContainText('Il faut sélectionner un type de notification')
  await rule.getByLabel('Notification mobile', { exact: true }).check()
  await rule.getByRole('button', { name: 'Valider' }).click()
  const list = page.getByRole('dialog', { name: 'Liste des suivis' })
  await expect(list).toContainText('Champ formulaire : Nature : Toiture')
  await list.getByRole('button', { name: 'Créer une nouvelle règle de suivi' }).click()
  await rule.getByLabel('Utilisateurs').fill('manager@demo.test')
  await rule.getByLabel('Email', { exact: true }).check()
  await rule.getByRole('button', { name: 'Valider' }).click()
  // The second rule has no condition, so its text begins directly with the users.
  await expect(list.getByRole('listitem')).toHaveText([/Toiture/, /^Utilisateurs\s: manager@demo.test/])

  // While the list comes anew, it doesn't offer the rule as it was.
  let release = () => {}
  // The new list is fetched first, and requests for single rules are held back before that list
  // reaches the page. In the other order the page could ask for a rule and get it before the hold
  // is in place. `release` is assigned inside the handler, so it does nothing until the list has
  // been asked for again.
  await page.route(/queries\/subscriptions\.json/, async (route) => {
    const response = await route.fetch()
    release = await holdBack(page, /queries\/subscription\.json/)
    await route.fulfill({ response })
  })
  await list.getByRole('button', { name: /^Modifier.*manager@demo/ }).click()
  await rule.getByLabel('Utilisateurs').fill('admin@demo.test')
  await rule.getByRole('button', { name: 'Valider' }).click()
  await expect(rule).toHaveCount(0)
  // While the single rules are held back, the list must be empty and not show the manager's
  // address, which has just been replaced.
  await expect(list.getByRole('listitem')).toHaveCount(0)
  release()
  await expect(list.getByRole('listitem')).toHaveText([/Toiture/, /admin@demo.test/])
  await list.getByRole('button', { name: 'Fermer' }).last().click()
  await expect(list).toHaveCount(0)
  await page.keyboard.press('Escape')

  const { workspaces, people } = server
  const visits = workspaces.all.find(({ name }) => name === 'Visites de magasin')!
  const employee = people.byName('employee@demo.test')!
  // This fixes the starting point: without it, the check after the copy could pass although the
  // copy changed nothing.
  expect(workspaces.ruleOf(visits, employee).is_writable).toBe(false)
  await rowOf(page, 'Visites de magasin').getByRole('button', { name: 'Copier les droits' }).click()
  const copy = page.getByRole('dialog', { name: "Copier les droits d'un autre data feed" })
  await expect(copy).toContainText('Les participants de « Visites de magasin » et leurs droits seront remplacés')
  await copy.getByRole('combobox').click()
  await page.getByRole('option', { name: 'Travaux et incidents' }).click()
  await copy.getByRole('button', { name: 'Valider' }).click()
  // The closed dialog is the sign that the copy is done. The check of the records that follows
  // does not repeat itself, so it must not come earlier.
  await expect(copy).toBeHidden()
  expect(workspaces.ruleOf(visits, employee).is_writable).toBe(true)

  await rowOf(page, 'Visites de magasin').getByRole('button', { name: 'Gérer les participants' }).click()
  const participants = page.getByRole('dialog', { name: 'Gérer les participants - Visites de magasin' })
  const writers = participants.getByLabel('Contributeurs', { exact: true })
  // As a mail program copies it.
  await writers.fill('')
  // A paste event made by a script inserts nothing on its own, so the resulting value comes from
  // the page's own handling. The comma inside the display name must not split the entry: one
  // address per line remains, without name or angle brackets.
  await writers.evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Roussel, Camille <employee@demo.test>; personne@demo.test')
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await expect(writers).toHaveValue('employee@demo.test\npersonne@demo.test')
  await participants.getByLabel('Gestionnaires du data feed', { exact: true }).fill('absent@demo.test')
  await participants.getByRole('button', { name: 'Valider' }).click()
  // A new manager can read what exists already, so a question comes before the save, even for an
  // address that turns out to be unknown.
  const opening = page.getByRole('dialog', { name: "Ouvrir à d'autres ce qui existe déjà ?" })
  await expect(opening).toContainText(/absent@demo\.test.*Visites de magasin/)
  await opening.getByRole('button', { name: 'Confirmer' }).click()
  // Unknown addresses are reported by role and don't stop the others from being saved, which the
  // reopened dialog confirms below.
  await expect(participants.getByText('1 contributeur non existant : personne@demo.test')).toBeVisible()
  await expect(participants.getByText('1 gestionnaire non existant : absent@demo.test')).toBeVisible()
  // All others have their rights by now: nothing is lost.
  await participants.getByRole('button', { name: 'Fermer' }).last().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await rowOf(page, 'Visites de magasin').getByRole('button', { name: 'Gérer les participants' }).click()
  await expect(writers).toHaveValue(/^employee@demo\.test$/m)
  // Whoever doesn't know an address finds it by the name.
  await participants.getByLabel('Ajouter par nom : Contributeurs').fill('Karim Benali')
  await page.getByRole('option', { name: 'Karim Benali' }).click()
  await expect(writers).toHaveValue(/benali.*@/i)
  // Somebody who is there already, far down, comes into sight.
  const many = Array.from({ length: 30 }, (_, index) => `a${index}@demo.test`)
  await writers.fill([...many, 'karim.benali@orival.test'].join('\n'))
  await writers.evaluate((field) => (field.scrollTop = field.scrollHeight))
  await participants.getByLabel('Ajouter par nom : Contributeurs').fill('Karim Benali')
  await page.getByRole('option', { name: 'Karim Benali' }).click()
  await expect(writers).toHaveValue(['karim.benali@orival.test', ...many].join('\n'))
  expect(await writers.evaluate((field) => field.scrollTop)).toBe(0)
})

test('an import is corrected and run, and posts move from one form to another', async ({ open, server }) => {
  // The server fills the placeholder or hands it on for the page to fill: with two imported posts
  // the message reads 'Voici 2 nouvelles actualités'. The wording is stored before the page opens,
  // so that the page loads with it.
  const wording = { IMPORT_DATA_POST_CONFIRM: 'Voici {{ total_updated_posts }} nouvelles actualités' }
  server.settings.setText('CUSTOM_TRANSLATIONS', { fr: wording })
  const page = await open('admin', '/admin/tree?cId=2')
  await rowOf(page, 'Travaux et incidents').getByRole('button', { name: 'Modifier' }).click()
  await page.getByRole('button', { name: 'Importer des données' }).click()
  const form = page.getByRole('dialog', { name: 'Importer des données' })
  // The chooser is awaited only after the click, but its wait begins before, since the event comes
  // with the click. A file is given either by its path or as a name, type and content held in
  // memory.
  const choose = async (name: string, file: string | { name: string; mimeType: string; buffer: Buffer }) => {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name }).click()
    await (await chooser).setFiles(file)
  }
  await choose('Fichiers (Excel ou CSV)', 'server/demo/files/incidents.xlsx')
  // Each click adds one more row for a match, so the index of the round is also the position of
  // its row: 'Objet' with column A is row 0, 'Nature' with column C is row 2.
  for (const [index, [field, column]] of [
    ['Objet (Texte)', 'A'],
    ['Magasin (Liste déroulante)', 'B'],
    ['Nature (Liste déroulante)', 'C'],
  ].entries()) {
    await form.getByRole('button', { name: 'Ajouter une correspondance' }).click()
    await form.getByLabel('Champ').nth(index).selectOption(field)
    await form.getByLabel('Colonne').nth(index).selectOption(column)
  }
  await form.getByRole('button', { name: 'Valider' }).click()
  const faults = page.getByRole('dialog', { name: 'Ce fichier a été refusé' }).last()
  await expect(faults).toContainText("La valeur Peinture n'est pas autorisé pour le champ Nature")
  await expect(faults).toContainText("La valeur Orival Brest n'est pas autorisé pour le champ Magasin")
  // Perhaps a match was wrong, and not the file.
  await faults.getByRole('button', { name: 'Fermer' }).last().click()
  await expect(form).toContainText('incidents.xlsx')
  await form.getByRole('button', { name: 'Valider' }).click()

  // A file with headings alone has the right columns but nothing to import, and has to be refused
  // for that reason.
  const headings = Buffer.from('Objet;Magasin;Nature\n')
  await choose('Choisir le fichier corrigé', { name: 'a.csv', mimeType: 'text/csv', buffer: headings })
  await expect(form).toContainText('a.csv')
  await form.getByRole('button', { name: 'Valider' }).click()
  await expect(faults).toContainText('Aucune ligne à importer')

  // Below the headings are two lines, whose values are allowed for both lists. The confirmation
  // therefore counts 2 posts, and the newest record is the second line.
  const text =
    'Objet;Magasin;Nature\nFaçade à repeindre;Orival Bordeaux;Matériel\nPorte du quai;Orival Nantes;Portes et serrures\n'
  await choose('Choisir le fichier corrigé', { name: 'b.csv', mimeType: 'text/csv', buffer: Buffer.from(text) })
  await expect(form).toContainText('b.csv')
  await form.getByRole('button', { name: 'Valider' }).click()
  await expect(page.getByText('Cette opération va importer 2 actualité(s)')).toBeVisible()
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect(page.getByText('Voici 2 nouvelles actualités')).toBeVisible()
  await expect(form).toBeHidden()
  const { posts, workspaces } = server
  const imported = posts.all.all().at(-1)!
  expect(allAnswers(imported).map((answer) => answer.text)).toEqual([
    'Porte du quai',
    'Orival Nantes',
    'Portes et serrures',
  ])

  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Déplacer des actualités' }).click()
  const move = page.getByRole('dialog', { name: 'Déplacer des actualités' })
  const start = move.getByRole('button', { name: 'Déplacer les actualités' })
  await expect(start).toBeDisabled()
  for (const [label, name] of [
    ['Data feed source', 'Travaux et incidents'],
    ['Data feed de destination', 'Vitrines et mises en scène'],
  ]) {
    await move.getByLabel(label).click()
    await page.getByRole('listbox').getByRole('option', { name }).click()
  }
  // Only this one field of the destination gets a match. After the move the post therefore has a
  // single answer there, 'Porte du quai' in field 1; shop and nature have no place in the new
  // form.
  await move.getByLabel('Titre de la vitrine').selectOption({ label: 'Objet / text (ID: 11)' })
  const ids = move.getByLabel('Liste des IDs à déplacer')
  await ids.fill('n° 12')
  await start.click()
  await expect(move).toContainText("Ce n'est pas un ID : n° 12")
  // A well-formed ID without a post is no fault of input: the move runs and reports 0, unlike 'n°
  // 12', which is turned down as not being an ID.
  await ids.fill('999999')
  await start.click()
  await expect(move.getByRole('status').filter({ hasText: 'post(s)' })).toHaveText('0 post(s) déplacé(s)')
  await ids.fill(`${imported.id}`)
  await start.click()
  await expect(move.getByRole('status').filter({ hasText: 'post(s)' })).toHaveText(
    `1 post(s) déplacé(s) : ${imported.id}`,
  )
  // `imported` was read before the move, yet its `workspaceId` is the new one, since the record is
  // changed in place.
  expect(workspaces.all.get(imported.workspaceId)!.name).toBe('Vitrines et mises en scène')
  expect(posts.answersHere(imported).map((answer) => [answer.inputId, answer.text])).toEqual([[1, 'Porte du quai']])

  // A post moves whole, or not at all.
  const plain = workspaces.all.find(({ formId, name }) => !formId && name === 'Vie des équipes')!
  const picture = '<img src="/api/download/workspace/icon/boutique-1.webp">'
  const contents = [`<p>Tom &amp; Léa <strong>en gras</strong></p><p>${picture}</p>`, '<p>Toiture</p>']
  // The two posts are made to fit different fields. 'Toiture' is one of the choices of 'Nature',
  // so the second post can become that answer; the first holds an entity, bold text and a picture,
  // which no choice can hold.
  const written = contents.map((content) => posts.add({ workspaceId: plain.id, userId: imported.userId, content }))
  for (const [label, name] of [
    ['Data feed source', plain.name],
    ['Data feed de destination', 'Travaux et incidents'],
  ]) {
    await move.getByLabel(label).click()
    await page.getByRole('listbox').getByRole('option', { name }).click()
  }
  await ids.fill(written.map(({ id }) => id).join('\n'))
  const result = move.getByRole('status').filter({ hasText: 'post(s)' })
  // Both IDs stay in the list, yet each round moves exactly one post. With 'Nature' matched only
  // 'Toiture' goes, and with 'Description' the formatted post follows. The match is taken back at
  // the end of a round, so that the next one has a single field filled.
  for (const [field, { id }] of [
    ['Nature', written[1]],
    ['Description', written[0]],
  ] as const) {
    await move.getByLabel(field).selectOption("Contenu de l'actualité")
    await start.click()
    await expect(result).toHaveText(`1 post(s) déplacé(s) : ${id}`)
    await expect(result).toBeInViewport()
    await expect(move).toContainText(`Actualités qui restent dans « ${plain.name} » :`)
    await move.getByLabel(field).selectOption('Choisir une correspondance')
  }
  await move.getByRole('button', { name: 'Annuler' }).click()
  await page.getByRole('button', { name: 'Quitter' }).click() // the next move was begun
  // The address is built after the move, from the record's present `workspaceId`, so it leads to
  // the destination. There the bold text and the picture must have survived the change into an
  // answer.
  await page.goto(`/posts/category/2/workspace/${written[0].workspaceId}/post/${written[0].id}`)
  const card = page.getByRole('article').first()
  await expect(card.locator('strong')).toHaveText('en gras')
  await expect(card.locator('.stored-html img')).toBeVisible()
})

test('what was written to some people opens to others only after a question', async ({ open, server }) => {
  const { workspaces, posts, people } = server
  const workspaceId = demoWorkspaces.direct
  // The order of the two roles decides who is who: the employee is the one reader the post is
  // addressed to, and the manager writes it.
  const [friend, author] = (['employee', 'manager'] as const).map((who) => people.byName(emailOf(who))!.id)
  const post = posts.add({ workspaceId, userId: author, targetIds: [friend], content: '<p>Entre nous</p>' })
  const page = await open('admin', '/admin/tree?cId=1')
  const question = page.getByRole('dialog', { name: "Ouvrir à d'autres ce qui existe déjà ?" })

  await page.getByRole('button', { name: 'Déplacer des actualités' }).click()
  const move = page.getByRole('dialog', { name: 'Déplacer des actualités' })
  for (const [label, name] of [
    ['Data feed source', 'Messages ciblés'],
    ['Data feed de destination', 'Vie des équipes'],
  ]) {
    await move.getByLabel(label).click()
    await page.getByRole('listbox').getByRole('option', { name }).click()
  }
  await move.getByLabel('Liste des IDs à déplacer').fill(`${post.id}`)
  await move.getByRole('button', { name: 'Déplacer les actualités' }).click()
  await expect(question).toContainText(/Nouveaux lecteurs\s: .+Data feeds\s: Messages ciblés/)
  // Closing the question counts as a no. The post must still be in its old data feed, which is
  // checked once the dialog is gone.
  await question.getByRole('button', { name: 'Fermer' }).last().click()
  await expect(question).toHaveCount(0)
  expect(post.workspaceId).toBe(workspaceId)

  await page.goto('/admin/tree?cId=1')
  await rowOf(page, 'Messages ciblés').getByRole('button', { name: 'Modifier' }).click()
  const settings = page.getByRole('dialog', { name: 'Messages ciblés' })
  await settings.getByLabel('Sans abonnement').uncheck()
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(question).toBeVisible()
  // The question is open but unanswered, so the record must still hold the old setting. It changes
  // only after the confirmation, which is why the same value is polled afterwards.
  expect(workspaces.all.get(workspaceId)!.subscription_less).toBe(true)
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(() => workspaces.all.get(workspaceId)!.subscription_less).toBe(false)

  // Likewise before others can come to read what a data feed has held until now.
  await page.goto('/admin/tree?cId=2')
  await rowOf(page, 'Visites de magasin').getByRole('button', { name: 'Modifier' }).click()
  const visits = page.getByRole('dialog', { name: 'Visites de magasin' })
  await visits.getByLabel('Les utilisateurs externes sont abonnés par défaut').check()
  await visits.getByRole('button', { name: 'Valider' }).click()
  await expect(question).toContainText(/Nouveaux lecteurs\s: Utilisateurs externes\s*Data feeds\s: Visites de magasin/)
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(() => workspaces.all.get(demoWorkspaces.visits)!.readable_by_default_for_externals).toBe(true)
})

test('a data feed that becomes secret says who goes on reading it, and lets them go', async ({ open, server }) => {
  const { workspaces } = server
  // The record is fetched once and read again later: `is_secret` is seen to change on this same
  // object.
  const life = workspaces.all.get(demoWorkspaces.life)!
  // A function and not a list, because the readers have to be worked out anew after each change.
  // `count` keeps their number from before the first one.
  const readers = () => workspaces.peopleWith(life, 'is_readable')
  const count = readers().length
  const page = await open('admin', '/admin/tree?cId=1')
  const question = page.getByRole('dialog', { name: 'Garder les abonnés de ce data feed ?' })
  const makeSecret = async () => {
    await rowOf(page, life.name).getByRole('button', { name: 'Modifier' }).click()
    const settings = page.getByRole('dialog', { name: life.name })
    await settings.getByLabel(/^Data feed secret/).check()
    await settings.getByRole('button', { name: 'Valider' }).click()
  }
  await makeSecret()
  await expect(question).toContainText(`(${count})`)
  await question.getByRole('button', { name: 'Les garder' }).click()
  await expect.poll(() => life.is_secret).toBe(true)
  // Keeping the subscribers means that the number of readers is the same as before, although the
  // data feed is now secret.
  expect(readers()).toHaveLength(count)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // The record is set back directly, and the page is reloaded so that its form starts from a data
  // feed that is not secret. Only then can the same steps raise the question a second time.
  workspaces.all.update(life.id, { is_secret: false })
  await page.reload()
  await makeSecret()
  await question.getByRole('button', { name: 'Les retirer' }).click()
  const managers = workspaces.managersOf(life).map(({ id }) => id)
  // Managers go on reading even when the subscribers are removed, so they are left out of the
  // comparison and nobody else may remain. That at least one manager exists is checked last, since
  // an empty list of managers would let this check pass with no reader left at all.
  await expect.poll(() => readers().filter(({ id }) => !managers.includes(id))).toEqual([])
  expect([life.is_secret, managers.length > 0]).toEqual([true, true])
})
