/*
 * Plays through the administration of widgets, menus and forms in a browser, and looks at some
 * results as an employee too. A test opens an editor as 'admin', changes an entry in its form and
 * watches the preview, the messages or the page after a reload. Edits stay in the editor until
 * they are saved, so a save has to come before an employee's page is opened. The labels are the
 * client's own French words, and a changed wording makes a step fail to find its element.
 */
import type { Locator } from '@playwright/test'
import { expect, phone, settle, test } from './fixtures'
import { pressTwice } from './presses'

test('a widget is written, moved and seen by an employee', async ({ open }) => {
  const page = await open('admin', '/admin/widgets/1')
  const preview = page.getByRole('complementary', { name: 'Prévisualisation' })
  await expect(preview.getByText('Actualités Orival')).toBeVisible()
  await page.getByRole('link', { name: 'Gérer les widgets' }).click()
  await page
    .getByRole('row', { name: /Ancre mobile/ })
    .getByRole('link', { name: 'Gérer les widgets' })
    .click()
  await page.getByRole('combobox', { name: /Choisir un type/ }).selectOption('Bloc de titre')
  // At the top, the new widget has the first place, so one step down has to make it the second.
  await page.getByRole('checkbox', { name: 'Ajouter en haut de la liste' }).check()
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  await page.getByRole('textbox', { name: /Titre du bloc/ }).fill('La rentrée des serres')
  await expect(preview.getByText('La rentrée des serres')).toBeVisible()
  // Reloading with unsaved changes can make the browser ask first. Once a listener is set, the
  // dialog waits for its answer, so it has to accept, and it must be there before the reload.
  page.on('dialog', (question) => question.accept())
  await page.reload() // unsaved changes are kept
  await expect(preview.getByText('La rentrée des serres')).toBeVisible()
  await page.getByRole('button', { name: 'Sauvegarder', exact: true }).click()
  await expect(page.getByText('Le widget a bien été sauvegardé')).toBeVisible()

  // Moving by key is saved at once, without the button for saving that the form needs.
  await page.getByRole('button', { name: /Déplacer La rentrée/ }).press('ArrowDown')
  await expect(page.getByText("L'ordre des widgets a été sauvegardé !")).toBeVisible()
  await page.reload()
  // Positions count from 0, so 1 is the second place, and after the reload the order comes from
  // what was saved.
  await expect(page.getByRole('article').nth(1)).toContainText('La rentrée des serres')

  const employee = await open('employee', '/posts', phone)
  await employee.getByRole('button', { name: 'Raccourcis' }).click()
  await expect(employee.getByText('La rentrée des serres')).toBeVisible()
})

test('a widget is copied on a phone, from the menu of its row', async ({ open }) => {
  const page = await open('admin', '/admin/widgets/3', phone)
  // The copy bears the same name, so this locator finds one row at first and both of them at the
  // end.
  const alerts = page.getByRole('article', { name: 'Alertes' })
  await alerts.getByRole('button', { name: 'Choisir une action' }).click()
  // Three presses in a row: the action, the place for the copy and the confirmation. The first and
  // the last have the same name, so the order can't be changed.
  for (const name of ['Dupliquer', /actuelle/, 'Dupliquer'])
    await page.getByRole('dialog').getByRole('button', { name }).click()
  await expect(alerts).toHaveCount(2)
})

test('the look of a whole column is saved', async ({ open }) => {
  const page = await open('admin', '/admin/widgets/1?tab=options')
  const gap = page.getByRole('slider', { name: 'Marge entre les blocs' })
  // The End key takes a slider to its maximum, which is why 30 is expected after the reload.
  await gap.press('End')
  await page.getByRole('button', { name: 'Sauvegarder les options' }).click()
  await expect(page.getByText('Le style global a bien été sauvegardé')).toBeVisible()
  await page.reload()
  await expect(gap).toHaveValue('30')
})

test('what is new has a title in words, also the first row of a list', async ({ open }) => {
  const page = await open('admin', '/admin/widgets/3')
  await page.getByRole('combobox', { name: /Choisir un type/ }).selectOption('Bloc de liste de raccourcis')
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  await expect(page.getByLabel('Titre du raccourci')).toHaveValue('Titre du raccourci')
  await page.goto('/admin/navbar-widgets/2')
  await page.getByLabel("Choisir un type d'éléments").selectOption('Menu déroulant')
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  // The new menu stands last on the page, and its first row must already have words for a title
  // instead of an empty field.
  await expect(page.getByLabel('Titre du lien').last()).toHaveValue('Lien interne')
})

test('a new widget of a category lets its administrator choose one', async ({ open }) => {
  const page = await open('admin', '/admin/widgets/1')
  await page.getByRole('combobox', { name: /Choisir un type/ }).selectOption('Bloc de catégorie')
  await page.getByRole('checkbox', { name: 'Ajouter en haut de la liste' }).check()
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  const preview = page.getByRole('complementary', { name: 'Prévisualisation' })
  await expect(preview.getByText('Bloc de catégorie')).toBeVisible()
  // This field opens a list of its own and is pressed like one, unlike the choice of a type above,
  // which is a native select that `selectOption` can set.
  await page.getByRole('combobox', { name: 'Choisir la catégorie' }).click()
  await page.getByRole('option', { name: 'Savoir-faire' }).click()
  await expect(preview.getByText('Jardin et plantes')).toHaveCount(2)
})

test('a menu is exported and pasted into another', async ({ open }) => {
  const page = await open('admin', '/admin/navbar-widgets/1')
  // The test reads the clipboard itself further down, and the browser refuses that without the
  // permission.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('combobox', { name: /Choisir un type/ }).selectOption('Lien externe')
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  const title = page.getByRole('textbox', { name: /Titre du lien/ })
  await expect(title).toBeFocused()
  await title.fill('La boutique')
  // The new entry hasn't been saved, so the export has to take what stands in the editor and not
  // what the server knows.
  await page.getByRole('button', { name: 'Exporter les éléments' }).click()
  await expect(page.getByText('Copié dans le presse-papier !')).toBeVisible()
  const text = await page.evaluate(() => navigator.clipboard.readText())

  // Leaving with unsaved changes asks first.
  await page.getByRole('link', { name: 'Gérer les menus' }).click()
  await page.getByRole('button', { name: 'Quitter' }).click()
  await page
    .getByRole('row', { name: /utilisateurs connectés/ })
    .getByRole('link', { name: 'Gérer le menu' })
    .click()
  await page.getByRole('button', { name: 'Importer' }).click()
  const dialog = page.getByRole('dialog')
  // An empty list is well-formed but holds nothing to import. The dialog must say so and stay
  // open, for the next step pastes the real text into it.
  await dialog.getByRole('textbox').fill('[]')
  await dialog.getByRole('button', { name: 'Importer' }).click()
  await expect(dialog).toContainText('Une erreur est survenue. Merci de ré-essayer !')
  await dialog.getByRole('textbox').fill(text)
  await dialog.getByRole('button', { name: 'Importer' }).click()
  await expect(title).toHaveValue('La boutique')
  await expect(title).toBeFocused()
  await expect(title).toBeInViewport()
  await page.getByRole('button', { name: 'Sauvegarder les éléments' }).click()
  await expect(page.getByText('Les widgets ont bien été sauvegardés')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('article', { name: 'La boutique' })).toBeVisible()
  await page.getByRole('tab', { name: 'Prévisualisation' }).click()
  await expect(page.getByRole('tabpanel').getByText('La boutique').first()).toBeVisible()
})

test('a menu that nobody sees yet leads to its switch, which leaves administrators their way back', async ({
  open,
}) => {
  const page = await open('admin', '/admin/navbar-widgets/2')
  await expect(page.getByText(/^N'y figurent pas.*Annuaire/)).toBeVisible()
  await page.getByRole('link', { name: 'Activer la barre de navigation personnalisable' }).click()
  const toggle = page.getByRole('switch', { name: 'Activer la barre de navigation personnalisable' })
  // Makes sure that the link has led to this one switch, before a setting that affects everybody's
  // menu is changed.
  await expect(page.getByRole('switch')).toHaveCount(1)
  await toggle.click()
  await expect(page.getByText('La configuration a bien été mise à jour')).toBeVisible()
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  // The bar at the top must change right after the switch, without a reload.
  await expect(bar.getByRole('button', { name: 'Au quotidien' })).toBeVisible()
  await page.getByRole('link', { name: 'Gérer les menus' }).click()
  await expect(page.getByText('Ce menu remplace la barre habituelle')).toBeVisible()
  await expect(page.getByText("ne s'affiche pas encore")).toBeHidden()

  await bar.getByRole('link', { name: 'Blog' }).click()
  // The menu now replaces the usual bar, so this link has to be in it, or administrators could no
  // longer get back to where the menu is switched off.
  await bar.getByRole('link', { name: 'Administration' }).click()
  await expect(page.getByRole('heading', { name: /utilisateurs/, level: 1 })).toBeVisible()
})

test('a menu entry says that it leads nowhere, until a data feed is chosen by its name', async ({ open, server }) => {
  // Set before the page is opened, so that it loads with the choice of a data feed.
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  const page = await open('admin', '/admin/navbar-widgets/2')
  await page.getByLabel("Choisir un type d'éléments").selectOption('Lien externe')
  await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
  await page.getByLabel('Titre du lien').fill('Nos visites')
  const entry = page.getByRole('article', { name: 'Nos visites' })
  // An entry without a target may be saved, but its field then has to say so in its description.
  await entry.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(entry.getByLabel('Cible du lien')).toHaveAccessibleDescription('Ne mène nulle part')
  await entry.getByLabel('Ou un data feed').fill('visites')
  await page.getByRole('option', { name: 'Visites de magasin' }).click()
  // The field shows the feed's name, though only a part of it was typed.
  await expect(entry.getByRole('combobox', { name: 'Ou un data feed' })).toHaveValue('Visites de magasin')
  await entry.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(entry.getByText('Ne mène nulle part')).toBeHidden()

  const employee = await open('employee', '/posts')
  const bar = employee.getByRole('navigation', { name: 'Navigation principale' })
  await bar.getByText('Nos visites').click()
  await expect(employee).toHaveURL(/workspace\/8/)
})

test('the preview shows the widget that is edited, and what is new to the administrator stays new', async ({
  open,
}) => {
  const page = await open('admin', '/admin/widgets/3')
  const bell = page.getByRole('navigation').getByRole('button', { name: /Notifications/ })
  await expect(bell).toContainText('1')
  const sent: string[] = []
  // Listens only once the page has been opened, so requests made while loading don't count. From
  // here on, anything but a GET to the API is noted.
  page.on('request', (request) => {
    if (request.method() !== 'GET' && request.url().includes('/api/')) sent.push(request.url())
  })
  const preview = page.getByRole('complementary', { name: 'Prévisualisation' })
  await page.getByRole('article', { name: 'Ce que j’ai manqué' }).getByRole('button').first().click()
  await expect(preview.getByText('Ce que j’ai manqué')).toBeInViewport()
  await expect(preview.locator('.notifications li').first()).toBeInViewport()
  // It stands where its section is folded.
  await page.getByRole('article', { name: 'Alertes' }).getByRole('button').first().click()
  await expect(preview.getByText('Alertes')).toBeInViewport()
  // That nothing was sent can be told only after the page has come to rest, since a late request
  // would otherwise slip by.
  await settle(page)
  await expect(bell).toContainText('1')
  expect(sent).toEqual([])
})

test('a form opens in sight, and the next press on its row closes it', async ({ open, server }) => {
  // The form's id goes into an address below, so it is looked up by name instead of being written
  // down here.
  const form = server.workspaces.forms.find(({ name }) => name === 'Compte rendu de visite')!
  for (const [path, label] of [
    ['/admin/widgets/3', /^Titre du bloc/],
    ['/admin/navbar-widgets/2', /^Titre du lien/],
    [`/admin/forms/edit/${form.id}`, 'Libellé du champ (à la soumission)'],
  ] as const) {
    const page = await open('admin', path)
    // Finds the edit buttons by their icon, which works alike in all three editors. The steps
    // below need at least five of them.
    const edit = page.locator('li button', { has: page.locator('.icon-pencil-1') })
    const title = page.getByLabel(label).first()
    // The function runs in the browser and can't see the test's variables, so `block` is handed
    // over as an argument.
    const bring = (row: Locator, block: 'center' | 'end') =>
      row.evaluate((button, place) => button.scrollIntoView({ block: place }), block)
    // At the lower edge there is no room for a form beneath the row, so the page itself has to
    // scroll for its title to be in full view.
    await bring(edit.last(), 'end')
    await edit.last().click()
    await expect(title).toBeInViewport({ ratio: 1 })
    // The form above it closes at the same time.
    await edit.nth(3).click()
    await bring(edit.nth(4), 'center')
    // The first press opens this row's form and closes the one of the row above, which can shift
    // the rows. The second must still meet the same button, and then no form is left open.
    await pressTwice(edit.nth(4), 900)
    await expect(title).toHaveCount(0)
  }
})
