/*
 * Drives the admin's form editor in a real browser and checks the outcome on the page and, where a
 * test needs it, in the records of the running server. The first test is one long chain: a data
 * feed, its form, the table view in its settings, an employee's post and the table that lists it,
 * so each part needs what was saved before. The others start from forms that the server already
 * holds or from an exported one, and look at renamed and deleted values, a press that ends a list
 * and saves, import, and an address without a form.
 */
import { triggersOf } from '../server/records/triggers'
import { emailOf, expect, settle, test } from './fixtures'

test('a new data feed gets a form of its own, in which an employee then writes a post', async ({ open, server }) => {
  const page = await open('admin', '/admin/tree')
  await page.getByRole('button', { name: 'Ajouter un data feed' }).click()
  // A locator is looked up again at each use, so the same constant also serves much later in this
  // test, when the dialog opens a second time from the row of the feed.
  const settings = page.getByRole('dialog')
  await settings.getByLabel('Nom du data feed').fill('Covoiturage')
  await settings.getByLabel('Catégorie du data feed').click()
  await page.getByRole('option', { name: 'Savoir-faire' }).click()
  // The label is put together from the name of the right, so both boxes, subscriber and
  // contributor, get ticked. An employee reads and writes in this feed at the end of the test.
  for (const right of ['abonnés', 'contributeurs'])
    await settings.getByLabel(`Les utilisateurs internes sont ${right} par défaut`).check()
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(settings).toBeHidden()

  // The form's editor shows a preview.
  await page.getByRole('link', { name: 'Créer un formulaire' }).click()
  const preview = page.getByRole('region', { name: 'Aperçu' })
  // The exact name is needed because other buttons here begin with "Ajouter" too. The label is
  // then filled on the whole page, not within one field, so the new field must be the one whose
  // settings are open.
  const add = async (type: string, label: string) => {
    await page.getByLabel('Type du champ').selectOption(type)
    await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
    await page.getByLabel('Libellé du champ (à la soumission)').fill(label)
    await expect(page.getByLabel("Libellé du champ (à l'affichage)")).toHaveValue(label) // until somebody edits it
  }
  await page.getByLabel('Nom du formulaire').fill('Trajet')
  await expect(page.locator('form').getByText('Covoiturage')).toBeVisible()

  await add('Bouton radio', 'Vous êtes')
  await page.getByRole('button', { name: 'Ajouter plusieurs valeurs' }).click()
  // The keys go to whatever has the focus, so pressing the button must have put it into the text
  // area. The line break separates two values, "Conducteur" and "Passager".
  await page.keyboard.type('Conducteur\nPassager')
  // The same button that opened the list also ends it: the text area goes, and each line becomes a
  // choice in the preview.
  await page.getByRole('button', { name: 'Ajouter plusieurs valeurs' }).click()
  await expect(page.getByLabel('Valeurs (une par ligne)')).toBeHidden()
  await expect(preview.getByLabel('Conducteur')).toBeVisible()
  await page.getByRole('button', { name: 'Ajouter une valeur' }).click()
  await page.keyboard.type('Indécis')
  // Enter has to open the next value and move the focus there, since "Absent" is typed without
  // another click. The radio button now has four values: Conducteur, Passager, Indécis, Absent.
  await page.keyboard.press('Enter')
  await page.keyboard.type('Absent')
  for (const value of ['Indécis', 'Absent']) await expect(preview.getByLabel(value)).toBeVisible()

  // A reload keeps unsaved fields.
  await add('Numérique', 'Places libres')
  await expect(preview.getByLabel('Places libres')).toBeVisible()
  // Stays in force for the rest of the test, so whatever the browser asks when a page with unsaved
  // changes is reloaded gets a yes.
  page.on('dialog', (dialog) => dialog.accept())
  await page.waitForTimeout(600) // longer than the pause before drafts are saved
  await page.reload()
  await expect(preview.getByLabel('Places libres')).toBeVisible()
  // A second tab shares cookies and local storage with the first. It must still start with the
  // default name: the draft of one tab doesn't turn up in another that begins a new form.
  const second = await page.context().newPage()
  await second.goto('/admin/forms/add')
  await expect(second.getByLabel('Nom du formulaire')).toHaveValue('Nouveau formulaire')
  await second.close()

  const save = page.getByRole('button', { name: 'Sauvegarder les champs' })
  await save.click()
  await expect(page.getByText('Le formulaire "Trajet" a été sauvegardé !')).toBeVisible()

  // The form has an address of its own, and unsaved fields keep their places there.
  await expect(page).toHaveURL(/forms\/edit\/\d+$/)
  // The next field goes in front of the others, which is why "Départ" leads the list below
  // although it was added last. It isn't saved yet, so the reload has to merge it with the stored
  // fields at the same place.
  await page.getByLabel('Ajouter en haut de la liste').check()
  await add('Texte', 'Départ')
  await page.reload()
  const names = page.getByRole('listitem').locator('strong')
  // Given a list, this checks the number of fields and their order as well as their names.
  await expect(names).toHaveText(['Départ', 'Vous êtes', 'Places libres'])

  // Other fields can only depend on saved ones.
  await page.getByRole('button', { name: 'Modifier Places libres' }).click()
  // A field that comes out of hiding shows its answers, whoever they were hidden from.
  const isHidden = page.getByRole('checkbox', { name: /^Masquer le champ une fois/ })
  // The second box is ticked while the first one is on, then the first is cleared again. The post
  // and the table at the end must show "Places libres" all the same.
  await isHidden.check()
  await page.getByLabel('Masquer aussi le champ pour les administrateurs et les modérateurs').check()
  await isHidden.uncheck()
  await page.getByLabel('Ajouter une condition').check()
  await page.getByLabel('Champ de la condition').selectOption('Vous êtes')
  // A condition that names a field but no value is refused with a message, so this press saves
  // nothing yet. The next one that counts comes after the value has been chosen.
  await save.click()
  await expect(page.getByText('Choisissez au moins une valeur pour la condition.')).toBeVisible()
  await page.getByRole('combobox', { name: 'Valeur de la condition' }).click()
  await page.getByRole('option', { name: 'Conducteur' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByText('Visible si "Vous êtes" est égal à "Conducteur"')).toBeVisible()
  // The preview applies the condition itself: with nothing chosen the field is away, and it comes
  // back as soon as "Conducteur" is ticked.
  await expect(preview.getByLabel('Places libres')).toBeHidden()
  await preview.getByLabel('Conducteur').check()
  await expect(preview.getByLabel('Places libres')).toBeVisible()

  // Conditions follow the values that they name.
  await page.getByRole('button', { name: 'Modifier Vous êtes' }).click()
  // The condition refers to this value, and its text changes along with the input, before anything
  // is saved.
  await page.getByLabel('Valeur 1').fill('Au volant')
  await expect(page.getByText('Visible si "Vous êtes" est égal à "Au volant"')).toBeVisible()
  await page.getByRole('button', { name: 'Supprimer la valeur : Au volant' }).click()
  await expect(page.getByText('Choisissez au moins une valeur pour la condition.')).toBeVisible()
  // With the first value gone, "Valeur 1" is the former "Passager". Once it bears the name "Au
  // volant", the condition counts as filled again: it holds on to the name, not to the position in
  // the list.
  await page.getByLabel('Valeur 1').fill('Au volant')
  await expect(page.getByText('Visible si "Vous êtes" est égal à "Au volant"')).toBeVisible()
  await save.click()
  // The message of the first save may still be on the page with the same words, and a locator that
  // matches two elements would fail the check, hence the last one.
  await expect(page.getByText('Le formulaire "Trajet" a été sauvegardé !').last()).toBeVisible()

  // The settings of the data feed now show the new fields.
  await page.getByRole('link', { name: 'Catégories et flux' }).click()
  await page.getByRole('button', { name: /^Savoir-faire/ }).click()
  // A list item that encloses others contains their text as well and would match too. The last
  // match in document order is the innermost one.
  const row = page.getByRole('listitem').filter({ hasText: 'Covoiturage (ID:' }).last()
  await row.getByRole('button', { name: 'Modifier' }).click()
  await settings.getByLabel('Activer la vue tableau').check()
  await settings.getByRole('combobox', { name: 'Colonnes' }).click()
  for (const name of ['Auteur', 'Places libres']) await page.getByRole('option', { name }).click()
  await page.keyboard.press('Escape')
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(settings).toBeHidden()

  const employee = await open('employee', '/posts')
  await employee.getByRole('button', { name: 'Covoiturage' }).click()
  await expect(employee.getByRole('heading', { name: 'Covoiturage' })).toBeVisible()
  await employee.locator('button', { has: employee.locator('.invitation') }).click()
  const composer = employee.getByRole('dialog')
  // This answer has to come first: "Places libres" depends on it and can't be filled while it is
  // hidden.
  await composer.getByLabel('Au volant').check()
  await composer.getByLabel('Places libres').fill('3')
  await composer.getByRole('button', { name: 'Publier', exact: true }).click()
  await expect(employee.locator('article', { hasText: 'Au volant' })).toContainText('Places libres')
  const author = server.people.byName(emailOf('employee'))!
  // The table has the address of the posts with another first part, so
  // "/posts/category/3/workspace/7?a=b" would give "/tables/category/3/workspace/7". Whatever
  // follows the question mark is dropped, as a filter of its own is added next.
  const table = employee.url().replace('/posts/', '/tables/').split('?')[0]
  // The encoded equals sign belongs to the value of the parameter: the page receives filters with
  // the value "author=" and the id.
  await employee.goto(`${table}?filters=author%3D${author.id}`)
  await expect(employee.getByRole('columnheader', { name: 'Places libres' })).toBeVisible()
})

test.describe('where the server learns which value was renamed', () => {
  test.use({ habit: 'ids' })

  test('what waits for a value goes with its new name, and never to another value', async ({ open, server }) => {
    const { forms } = server.workspaces
    const form = forms.find(({ workspace_form_inputs: fields }) => fields.some(({ label }) => label === 'Nature'))!
    // Reads the stored form anew at each call, whereas the constant above keeps the form as it was
    // before the first save. Later checks compare the two.
    const find = (label: string) => forms.get(form.id)!.workspace_form_inputs.find((field) => field.label === label)!
    const getWaiting = () => triggersOf(server).all()[0].answers[0].value
    expect(getWaiting()).toBe('Électricité')
    const page = await open('admin', `/admin/forms/edit/${form.id}`)
    // Waits until the message of an earlier save has gone. Otherwise that one could pass for the
    // answer to this press, and the records would be read too early.
    const save = async () => {
      const toast = page.getByText(/^Le formulaire ".*" a été sauvegardé/)
      await expect(toast).toBeHidden()
      await page.getByRole('button', { name: 'Sauvegarder les champs' }).click()
      await expect(toast).toBeVisible()
    }
    await page.getByRole('button', { name: 'Modifier Début des travaux' }).click()
    await page.getByLabel('Ajouter une condition').check()
    await page.getByLabel('Champ de la condition').selectOption('Nature')
    await page.getByRole('combobox', { name: 'Valeur de la condition' }).click()
    // Looked up within the list box, because the select elements on the page have options of their
    // own.
    for (const name of ['Électricité', 'Toiture']) await page.getByRole('listbox').getByRole('option', { name }).click()
    await page.keyboard.press('Escape')
    await page.getByRole('button', { name: 'Modifier Nature' }).click()
    await page.getByLabel('Valeur 1').fill('Courant')
    await save()
    // Several values of a condition are stored as one string with a bar between them.
    // "Électricité|Toiture" becomes "Courant|Toiture", and the waiting trigger gets the new name
    // in the same save.
    expect([getWaiting(), find('Début des travaux').value_condition]).toEqual(['Courant', 'Courant|Toiture'])

    // One value goes and another comes in a single save, so the number of values is unchanged.
    // That must not be taken for a renaming: trigger and condition both keep "Courant", though the
    // field no longer offers it.
    await page.getByRole('button', { name: 'Supprimer la valeur : Courant' }).click()
    await page.getByRole('button', { name: 'Ajouter une valeur' }).click()
    await page.keyboard.type('Tout nouveau')
    await save()
    // The expected list is the original one without its first entry, the value renamed to
    // "Courant" and then deleted, followed by the new one at the end.
    expect(find('Nature').values).toEqual([
      ...form.workspace_form_inputs.find(({ label }) => label === 'Nature')!.values.slice(1),
      'Tout nouveau',
    ])
    expect([getWaiting(), find('Début des travaux').value_condition]).toEqual(['Courant', 'Courant|Toiture'])

    // Any file will do once their kinds are no longer limited.
    await page.getByRole('button', { name: 'Modifier Photo' }).click()
    await page.getByLabel('.gif').check()
    await save()
    expect(find('Photo').extensions).toContain('.gif')
    await page.getByLabel('Limiter les types de fichiers acceptés').uncheck()
    // One that is new has no list of them before the first tick.
    await page.getByLabel('Type du champ').selectOption('Fichier (simple)')
    await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
    await page.getByLabel('Libellé du champ (à la soumission)').fill('Devis')
    await page.getByLabel('Limiter les types de fichiers acceptés').check()
    await page.getByLabel('.pdf').check()
    await save()
    // Clearing the limit empties the stored list, even of the kind that was added a moment ago. An
    // empty list therefore means that any kind is accepted.
    expect([find('Photo').extensions, find('Devis').extensions]).toEqual([[], ['.pdf']])

    // A colleague renames the value while a condition on it is being written.
    await page.getByLabel('Nom du formulaire').fill('Chantiers')
    await page.getByRole('button', { name: 'Modifier Fin des travaux' }).click()
    await page.getByLabel('Ajouter une condition').check()
    await page.getByLabel('Champ de la condition').selectOption('Nature')
    await page.getByRole('combobox', { name: 'Valeur de la condition' }).click()
    await page.getByRole('listbox').getByRole('option', { name: 'Toiture' }).click()
    await page.keyboard.press('Escape')
    // Written straight into the store, so the open page knows nothing of it and still offers
    // "Toiture". Field and stored condition change together, from "Courant|Toiture" to
    // "Courant|Toit".
    forms.update(form.id, {
      workspace_form_inputs: forms.get(form.id)!.workspace_form_inputs.map((field) => ({
        ...field,
        values: field.values.map((value) => (value === 'Toiture' ? 'Toit' : value)),
        value_condition: String(field.value_condition).replace('Toiture', 'Toit'),
      })),
    })
    // Pressed directly, because the helper above waits for the message of success, which must not
    // come this time.
    await page.getByRole('button', { name: 'Sauvegarder les champs' }).click()
    await expect(page.getByText("Un collègue a renommé ou supprimé l'une des valeurs choisies")).toBeVisible()
    await expect(page.getByText('Choisissez au moins une valeur pour la condition.')).toBeVisible()
    // A refused save costs no work: the new name stays in the input, while the server still has
    // the old one.
    await expect(page.getByLabel('Nom du formulaire')).toHaveValue('Chantiers')
    expect(forms.get(form.id)!.name).toBe(form.name)
  })
})

test('one press ends a list of values and saves it with the fields', async ({ open, server }) => {
  const { forms } = server.workspaces
  const form = forms.find(({ name }) => name === 'Compte rendu de visite')!
  const page = await open('admin', `/admin/forms/edit/${form.id}`)
  const asked: string[] = []
  // Collects the address of each request from here on. The check below makes sure that none was
  // built from a missing value, such as an id that didn't exist yet.
  page.on('request', (request) => asked.push(request.url()))
  await page.getByLabel('Type du champ').selectOption('Bouton radio')
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  await page.getByRole('button', { name: 'Ajouter plusieurs valeurs' }).click()
  await page.keyboard.type('Matin\nMidi')
  // The click is taken apart because the mouse button going down already takes the focus from the
  // text area and ends the list. If the page shifted then, the release would land elsewhere and
  // there would be no click.
  await page.getByRole('button', { name: 'Sauvegarder les champs' }).hover()
  await page.mouse.down()
  await page.waitForTimeout(100) // as a hand does: the button may not move away meanwhile
  await page.mouse.up()
  await expect(page.getByText(/^Le formulaire ".*" a été sauvegardé/)).toBeVisible()
  expect(forms.get(form.id)!.workspace_form_inputs.at(-1)!.values).toEqual(['Matin', 'Midi'])
  await settle(page)
  expect(asked.filter((address) => address.includes('undefined'))).toEqual([])

  const name = page.getByLabel('Nom du formulaire')
  // An inert form can't hold the focus. After Enter the attribute must be gone and the cursor back
  // in the input, so that one can go on typing.
  await name.press('Enter')
  await expect(page.locator('form')).not.toHaveAttribute('inert')
  await expect(name).toBeFocused()
})

test('what a form exports makes another one, and a form that is gone says so', async ({ open }) => {
  const page = await open('admin', '/admin/forms')
  // Without these permissions the browser would refuse the script that reads the clipboard below.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page
    .getByRole('row', { name: /Compte rendu/ })
    .getByRole('button', { name: 'Exporter' })
    .click()
  await expect(page.getByText('Copié dans le presse-papier !')).toBeVisible()
  const text = await page.evaluate(() => navigator.clipboard.readText())

  await page.getByRole('button', { name: 'Nouveau formulaire' }).click()
  // The broken text comes first: after the error the button must still be there for a second try.
  // Only a successful import takes it away, as the last check on it shows.
  for (const [pasted, answer] of [
    ['{', 'Une erreur est survenue'],
    [text, 'Formulaire importé avec succès !'],
  ]) {
    await page.getByRole('button', { name: 'Importer un nouveau formulaire' }).click()
    await page.getByLabel(/^Coller le résultat/).fill(pasted)
    await page.getByRole('button', { name: 'Importer', exact: true }).click()
    await expect(page.getByText(answer)).toBeVisible()
  }
  await expect(page.getByLabel('Nom du formulaire')).toHaveValue('Compte rendu de visite')
  await expect(page.getByText('Visible si "Impression générale" est égal à "À revoir"')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Importer un nouveau formulaire' })).toHaveCount(0)

  // An address that leads nowhere yet doesn't keep the preview from showing the picture.
  await page.getByRole('button', { name: /^Modifier Image/ }).click()
  const address = page.getByLabel("Entrez le lien de l'image")
  const stored = await address.inputValue()
  const picture = page.getByRole('region', { name: 'Aperçu' }).locator('img')
  await address.fill('/nulle-part.png')
  await expect(picture).toHaveCount(0)
  // One that does something in the reader's name is never asked for.
  const loaded: string[] = []
  // Listens before the address is typed, and keeps only what the browser asks for as an image.
  page.on('request', (request) => request.resourceType() === 'image' && loaded.push(request.url()))
  await address.fill('/api/user/token')
  await expect(picture).toHaveCount(0)
  // Waiting for the stored picture to come back gives a request for the address before it time to
  // show up in the list.
  await address.fill(stored)
  await expect(picture.last()).toBeVisible()
  expect(loaded.join()).not.toContain('/user/token')

  await page.goto('/admin/forms/edit/999')
  await expect(page.getByText('Ce formulaire n’existe pas')).toBeVisible()
})
