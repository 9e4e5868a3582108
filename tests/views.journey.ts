/*
 * Plays through the folder, calendar, table and tile views in a browser, against a server whose
 * records the tests can reach directly. Each test asks `open` for a page in a role such as 'admin'
 * or 'employee', finds things by their French labels and roles, and waits for what the page or the
 * address shows. Several tests write to `server` themselves, either before the page loads or in
 * the part of a colleague who changes something meanwhile. Records prepared for a view have to be
 * stored before `open`, and a live event has to follow the change it tells of. Dates are counted
 * from `clock`, which a test can move on.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { allAnswers, storeAnswers } from '../server/records/postAnswers'
import type { Clock } from './clock'
import { emailOf, expect, holdBack, phone, settle, stirUntil, test } from './fixtures'

/** The posts, without the columns beside them. */
const main = (page: Page) => page.getByRole('main').locator('.view')

// One story from start to end: the folder made here is 'Serres', is refused as 'Tunnels', becomes
// 'Serres & tunnels' and moves into Potager. Each step needs the name that the step before has
// left.
test('folders are made, renamed, moved and walked through, and a refused name is put back', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/folders')
  await main(page).getByRole('link', { name: 'Jardin et plantes' }).click()
  await page.getByRole('button', { name: 'Créer un nouveau dossier' }).click()
  await page.getByPlaceholder('Nom du dossier').fill('Serres')
  await page.getByRole('button', { name: 'Valider' }).click()
  // Names match by substring unless `exact` is set, so without it 'Serres' would also find 'Serres
  // & tunnels'.
  const folder = (name: string) => main(page).getByRole('link', { name, exact: true })
  await expect(folder('Serres')).toBeVisible()

  const menu = (name: string) => page.getByRole('button', { name: `Choisir une action : ${name}` })
  // Stops right after the form is sent and waits for no outcome, so that the caller can expect a
  // refusal as well as a success.
  const rename = async (from: string, to: string) => {
    await menu(from).click()
    await page.getByRole('button', { name: 'Renommer le dossier' }).click()
    await page.getByPlaceholder('Nom du dossier').fill(to)
    await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  }
  // The browser's request is answered here with a 500 and doesn't reach the server, whose folder
  // thus keeps its old name. The route has to stand before the form is sent.
  await page.route('**/api/folders/*', (route) => route.fulfill({ status: 500, json: {} }))
  await rename('Serres', 'Tunnels')
  // The question that is asked anew says why, whatever else is being told.
  await expect(page.getByRole('dialog')).toHaveAccessibleDescription(/Une erreur s'est produite pendant la mise à jour/)
  await expect(folder('Serres')).toBeVisible()
  // From here on the server itself answers, so the second attempt, made in the dialog that is
  // still open, can succeed.
  await page.unroute('**/api/folders/*')
  await expect(page.getByPlaceholder('Nom du dossier')).toHaveValue('Tunnels') // what was typed is still there
  await page.getByPlaceholder('Nom du dossier').fill('Serres & tunnels')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByText('Votre dossier a bien été mis à jour')).toBeVisible()

  await menu('Serres & tunnels').click()
  await page.getByRole('button', { name: 'Déplacer le dossier' }).click()
  const dialog = page.getByRole('dialog', { name: 'Choisissez un nouveau répertoire' })
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(menu('Serres & tunnels')).toBeFocused() // the entry that has opened it is gone
  // Enter goes to whatever has the focus, so the menu opens again only if closing the dialog has
  // really put the focus back on its button.
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Déplacer le dossier' }).click()
  await expect(dialog.getByText('Serres & tunnels')).toHaveCount(0) // a folder can't be moved into itself
  await dialog.getByRole('treeitem', { name: 'Potager' }).click()
  await dialog.getByRole('button', { name: 'Déplacer dans Potager' }).click()
  await expect(folder('Serres & tunnels')).toBeHidden()
  await main(page)
    .getByRole('link', { name: /^Potager \d/ })
    .click()
  await expect(folder('Serres & tunnels')).toBeVisible()
  await folder('Serres & tunnels').click()
  const way = page.getByRole('navigation', { name: 'Emplacement' })
  // An array checks the number and the order of the links too: a missing, additional or swapped
  // step of the path fails.
  await expect(way.getByRole('link')).toHaveText([
    '',
    'Savoir-faire',
    'Jardin et plantes',
    'Potager',
    'Serres & tunnels',
  ])
  await page.getByRole('button', { name: 'Retour' }).click()
  // The closing `$` matters: nothing may follow the workspace's id, so the way back leads out of
  // the folders to the workspace itself.
  await expect(page).toHaveURL(/\/folders\/category\/3\/workspace\/11$/)
  // Looks at the server's records instead of the page: exactly one folder of that name means that
  // it was moved and not copied.
  expect(server.workspaces.folders.filter(({ name }) => name === 'Serres & tunnels')).toHaveLength(1)

  // A list begins with five, but whoever makes the sixth sees it.
  await page.goto(`/folders/category/3/workspace/${demoWorkspaces.sheets}`)
  await page.getByRole('button', { name: 'Créer un nouveau dossier' }).click()
  await page.getByPlaceholder('Nom du dossier').fill('Zones de stockage')
  await page.getByRole('button', { name: 'Valider' }).click()
  await expect(folder('Zones de stockage')).toBeVisible()
})

test('documents are put in order, renamed and opened, on a phone too', async ({ open, server }) => {
  const page = await open('admin', `/folders/category/3/workspace/${demoWorkspaces.garden}`, phone)
  const rows = main(page).getByRole('row')
  await expect(rows.first()).toBeVisible()
  await page.getByLabel('Ordre').selectOption({ label: 'Trier par ordre alphabétique Z-A' })
  await expect(page).toHaveURL(/orderDirection=desc/)
  // Loading the page anew shows that the order is read from the address and not just remembered by
  // the open page.
  await page.reload()
  await expect(page.getByLabel('Ordre')).toHaveValue('FOLDERS_ORDER_FILENAME_DESC')
  // A reload adds no step to the history, so one step back reaches the address as it was opened.
  // It names no order, and the list then shows its ascending one.
  await page.goBack()
  await expect(page.getByLabel('Ordre')).toHaveValue('FOLDERS_ORDER_FILENAME_ASC')
  // A locator is looked up anew at each use. The text it filters by therefore has to stay in the
  // row when the file gets another name, and the row has to remain the first with that text.
  const file = rows.filter({ hasText: 'Pièce jointe' }).first()
  await file.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('button', { name: 'Renommer le fichier' }).click()
  await page.getByPlaceholder('my_file.png').fill('Zinnias.png')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByText('Le document a bien été renommé')).toBeVisible()

  // A colleague has renamed it as well: neither name wins unseen.
  const { attachments } = server.files
  // Finding the record by its new name also shows that the server has stored it; without a match,
  // taking `id` from undefined would throw.
  const { id } = attachments.find(({ name }) => name === 'Zinnias.png')!
  // Changes the record without any event to the page. The user has last seen 'Zinnias.png', the
  // server now holds 'Dahlias.png' and the user asks for 'Tulipes.png', so the dialog must bring
  // up the name in between.
  attachments.update(id, { name: 'Dahlias.png', custom_name: 'Dahlias.png' })
  await file.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('button', { name: 'Renommer le fichier' }).click()
  await page.getByPlaceholder('my_file.png').fill('Tulipes.png')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByRole('dialog').getByText('Dahlias.png')).toBeVisible()
  await page.getByRole('button', { name: 'Garder ma version' }).click()
  const names = { name: 'Tulipes.png', custom_name: 'Tulipes.png' } // a correction of its post would send back the other
  // The write ends some time after the click, hence the polling. Both fields are compared, since a
  // rename has to change them together.
  await expect.poll(() => attachments.get(id)).toMatchObject(names)
  await file.getByRole('button', { name: /^Voir l'actualité/ }).click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
})

// Turns one post into an event that begins today and follows it through the month: hidden with its
// calendar, opened, corrected from outside, kept when other calendars fail, and still there a
// month later.
test('a month shows what happens, day by day, for the calendars that one chooses', async ({ open, server, clock }) => {
  const works = server.workspaces.all.get(demoWorkspaces.works)!
  const post = server.posts.all.filter(({ workspaceId }) => workspaceId === works.id)[0]
  // The Swedish locale writes dates as year-month-day, the form that is stored. With the clock at
  // 10 May 2024, an offset of 40 gives '2024-06-19 00:00:00'.
  const day = (offset: number) => `${new Date(clock.now() + offset * 86_400_000).toLocaleDateString('sv')} 00:00:00`
  const date = (inputId: number, offset: number) => ({ id: 9000 + inputId, order: inputId, inputId, date: day(offset) })
  // The former answers to inputs 11, 15 and 16 are taken out before the new ones are added, so
  // that no input is answered twice.
  post.answers = storeAnswers([
    ...allAnswers(post).filter(({ inputId }) => inputId !== 15 && inputId !== 16 && inputId !== 11),
    { id: 9001, order: 1, inputId: 11, text: 'Chaudière à changer' },
    date(15, 0),
    date(16, 40),
  ])
  // Called without a patch, because the answers have already been set on the record itself.
  server.posts.all.update(post.id)

  const page = await open('employee', '/calendar')
  const panel = page.locator('.view').getByRole('complementary')
  // The space after the word lets the pattern fit both 'Chaudière à changer' and 'Chaudière
  // changée', so the same locator still finds the event after the correction.
  const event = panel.getByRole('listitem').filter({ hasText: /Chaudière / })
  await expect(event.first()).toContainText(/du .*\/\d\d au .*\/\d\d/)
  await panel.getByRole('checkbox', { name: 'Travaux et incidents' }).uncheck()
  await expect(event).toHaveCount(0)
  await panel.getByRole('checkbox', { name: 'Travaux et incidents' }).check()
  await page.locator('.fc-event', { hasText: 'Chaudière' }).first().click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
  await page.keyboard.press('Escape')

  // A colleague corrects it while the month is open.
  const words = allAnswers(post).map((answer) =>
    answer.inputId === 11 ? { ...answer, text: 'Chaudière changée' } : answer,
  )
  // Stored before anybody is told: a client that loads the post again on the event would otherwise
  // still get the old words.
  server.posts.all.update(post.id, { answers: storeAnswers(words) })
  const told = { workspace_id: works.id, post_id: post.id, params: {} }
  server.live.notify(server.posts.readers(post), 'update_post_notification', told)
  // The expectation gives up after 1000 ms instead of the default time, so that `stirUntil` gets
  // control back soon.
  await stirUntil(page, () => expect(panel.getByText('Chaudière changée').first()).toBeVisible({ timeout: 1000 }))

  // If one calendar can't be loaded, the others are still shown.
  await page.route('**/api/workspaces/*/posts/calendar*', (route) =>
    route.request().url().includes(`/${works.id}/`) ? route.continue() : route.fulfill({ status: 500, json: {} }),
  )
  // On this load only the calendar of `works` reaches the server and the others get a 500. The
  // event and the button for another try therefore have to stand side by side.
  await page.reload()
  await expect(panel.getByRole('button', { name: 'Réessayer' })).toBeVisible()
  await expect(event.first()).toBeVisible()
  // Has to come before the press on 'Réessayer', or the new attempt would run into the same 500.
  await page.unroute('**/api/workspaces/*/posts/calendar*')
  await panel.getByRole('button', { name: 'Réessayer' }).click()
  await expect(panel.getByRole('button', { name: 'Réessayer' })).toBeHidden()

  await page.getByRole('button', { name: 'Suivant' }).click()
  // Another month has no today to begin with, so its first day is selected. The heading in the
  // panel and the marked cell must agree on that.
  await expect(panel.getByRole('heading', { level: 2 }).last()).toHaveText(/ 01 /)
  await expect(page.locator('td[data-selected]')).toHaveAttribute('data-date', /-01$/)
  await expect(page.locator('.fc-event', { hasText: 'Chaudière' }).first()).toBeVisible()
  await page.getByRole('button', { name: 'Précédent' }).click()
  // Back in the current month, today is selected again and not its first day.
  await expect(panel.getByRole('heading', { name: "Aujourd'hui" })).toBeVisible()

  await clock.forward(86_400_000)
  // The page has been in sight all along, so the browser has no reason to send this event. It is
  // sent by hand to make the client look at the date again after the clock has moved.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  const tomorrow = `${new Date(clock.now()).getDate()}`
  // Asks for three things of one cell: it counts as today, is announced as the current date and is
  // pressed. The selection thus has to move on with the day, not just the mark.
  await expect(page.locator('[data-today] [aria-current=date][aria-pressed=true]')).toHaveText(tomorrow)
  await expect(panel.getByRole('heading', { name: "Aujourd'hui" })).toBeVisible()
})

test('a table answers filters for any text, sorts, sums, and keeps all that over a reload', async ({
  open,
  server,
}) => {
  const works = server.workspaces.all.get(demoWorkspaces.works)!
  const form = server.workspaces.forms.get(works.formId!)!
  // Characters that mean something else in an address unless they are escaped: `&` parts
  // parameters, `#` begins the fragment, `+` can be read as a space and `%` opens an escape. A
  // slip in writing or reading the filter would lose the match.
  const name = 'Été & hiver #1 + 50 %'
  form.workspace_form_inputs.find(({ id }) => id === 13)!.values.push(name)
  server.workspaces.forms.update(form.id)
  const posts = server.posts.all.filter(({ workspaceId }) => workspaceId === works.id).slice(0, 2)
  for (const post of posts) {
    // Writes to the answer that `allAnswers` hands out and calls `update` without a patch, which
    // relies on that answer being the stored object. The name is new to the form, so just these
    // two posts can give the '2 résultats' below.
    allAnswers(post).find(({ inputId }) => inputId === 13)!.text = name
    server.posts.all.update(post.id)
  }

  const page = await open('manager', `/posts/category/2/workspace/${works.id}`)
  await page.getByRole('link', { name: 'Vue tableau' }).click()
  await expect(page.getByText('Merci de sélectionner au moins un filtre')).toBeVisible()
  await page.getByLabel('Nature').selectOption(name)
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  await expect(page.getByText('2 résultats')).toBeVisible()
  const selection = page.getByRole('heading', { name: 'Ma sélection' })
  // The focus moves to the heading, and the heading's description carries the count, so the
  // outcome is also announced to somebody who doesn't see the table.
  await expect(selection).toBeFocused()
  await expect(selection).toHaveAccessibleDescription('2 résultats')
  await page.reload()
  await expect(page.getByText('2 résultats')).toBeVisible()
  // After a reload the filters are folded away although they apply, so the form must be opened
  // before its fields can be checked.
  const unfold = () => main(page).getByRole('button', { name: 'Filtrer', exact: true }).click()
  await unfold()
  await expect(page.getByLabel('Nature')).toHaveValue(name)
  // Listens before the click, or a quick response would be missed, and on the context instead of
  // the page, so that a response to another page of it counts too.
  const download = page.context().waitForEvent('response', (response) => response.url().includes('/table/export/'))
  await page.getByRole('button', { name: 'Télécharger' }).click()
  expect((await download).status()).toBe(200)

  await page.getByRole('button', { name: 'Réinitialiser' }).click()
  await expect(page.getByText('Merci de sélectionner au moins un filtre')).toBeVisible()
  await page.getByLabel('Créé le').selectOption('Depuis 1 an')
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  // Nobody has chosen an order yet: the newest rows come first by default.
  await expect(page.getByRole('columnheader', { name: 'Créé le' })).toHaveAttribute('aria-sort', 'descending')
  await page.getByRole('columnheader', { name: 'Coût' }).getByRole('button').click()
  const costs = page.locator('tbody tr td:nth-child(7)')
  const first = Number(await costs.first().innerText())
  // The first press sorts upwards and this second one downwards, so the first cost has to grow. It
  // is polled because the rows change some time after the press.
  await page.getByRole('columnheader', { name: 'Coût' }).getByRole('button').click()
  await expect.poll(async () => Number(await costs.first().innerText())).toBeGreaterThan(first)
  await expect(page.getByText('Somme "Coût estimé (€)"')).toBeVisible()
  // Paper shows all rows. Some browsers take the page as it is right after the event.
  const [printed, all] = await page.getByRole('table').evaluate((table) => {
    dispatchEvent(new Event('beforeprint'))
    // `dispatchEvent` returns once its listeners have run, and the count follows within the same
    // script. Rows that are drawn only a moment later would be missing here, as they would be on
    // paper.
    const count = table.querySelectorAll('tbody tr').length
    dispatchEvent(new Event('afterprint'))
    // `aria-rowcount` includes the row of headings: 41 there means 40 rows in the body.
    return [count, Number(table.getAttribute('aria-rowcount')) - 1]
  })
  expect(printed).toBe(all)

  // Each new status shows in its row, though the filter asks for another.
  await unfold()
  await page.getByLabel('Statut', { exact: true }).selectOption('Signalé')
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  // Row 0 holds the headings. The locator goes by position, so the post has to stay in its place
  // when its status no longer fits the filter.
  const row = page.getByRole('row').nth(1)
  await expect(row).toContainText('Signalé')
  await row.getByRole('button', { name: 'Modifier le statut' }).click()
  // Set up before the press that causes the response. It is awaited further down, so that this
  // first change is over before requests are recorded.
  const stored = page.waitForResponse(/\/status\b/)
  await page.getByRole('button', { name: 'Prendre en charge' }).click()
  await expect(row).toContainText('En cours')
  await stored
  // The status that a post has already isn't sent.
  const changes: string[] = []
  // Notes the method of each request about a status from here on. Two choices follow, first the
  // status that the post has and then another, and a single 'PUT' is expected for both.
  page.on('request', (request) => /\/status\b/.test(request.url()) && changes.push(request.method()))
  await row.getByRole('button', { name: 'Modifier le statut' }).click()
  await page.getByRole('button', { name: 'Prendre en charge' }).click()
  await row.getByRole('button', { name: "Voir l'actualité" }).click()
  const post = page.getByRole('dialog').getByRole('article')
  await post.getByRole('button', { name: 'Modifier le statut' }).click()
  await page.getByRole('button', { name: 'Remettre à « Signalé »' }).click()
  // The change was made in the dialog, yet the row behind it has to follow.
  await expect(row).toContainText('Signalé')
  await expect.poll(() => changes).toEqual(['PUT'])

  // The last word takes the final status along.
  await page.keyboard.press('Escape')
  await row.getByRole('button', { name: 'Modifier le statut' }).click()
  // The order counts: the final status is chosen first, and only then does the dialog offer to
  // write a reply along with it.
  for (const name of ['Marquer comme résolu', 'Publier une réponse'])
    await page.getByRole('dialog').getByRole('button', { name }).click()
  await expect(post.getByRole('textbox')).toBeFocused()
  // Typed without a click into the field, which works only because the focus is already there.
  await page.keyboard.type('Le joint est changé')
  await expect(post.locator('.comment-editor .chip')).toHaveText('Résolu')
  await post.getByRole('button', { name: 'Envoyer' }).click()
  await expect(post.getByRole('link', { name: 'Résolu' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(row).toContainText('Résolu')
  // The final status ends the matter: the row no longer offers any change.
  await expect(row.getByRole('button', { name: 'Modifier le statut' })).toHaveCount(0)
})

test('a kept address narrows a table by nothing that people cannot see and take back', async ({ open, server }) => {
  const { id, table_configs } = server.workspaces.all.get(demoWorkspaces.works)!
  const columns = table_configs as { type: string }[]
  // `%3D` is an escaped equals sign and a semicolon parts the filters, so the address asks for
  // `input:13=Plomberie` and `created_at=all`.
  const page = await open('manager', `/tables/category/2/workspace/${id}?filters=input:13%3DPlomberie;created_at%3Dall`)
  // Takes the number out of the text, for example 12 from '12 résultats'. The pattern spans the
  // whole text, so longer sentences with the same words don't count.
  const count = async () => Number((await page.getByText(/^\d+ résultats$/).innerText()).split(' ')[0])
  const narrowed = await count()
  // Takes away both columns that the address filters by. The one for input 13 then has no field
  // left to show it, so it must go from the address, while the date still has its field and stays.
  const left = columns.filter(({ type }) => type !== 'input:13' && type !== 'created_at')
  server.workspaces.all.update(id, { table_configs: left })
  await page.reload()
  await expect(page).toHaveURL(/filters=created_at%3Dall$/)
  await expect.poll(count).toBeGreaterThan(narrowed)
  await main(page).getByRole('button', { name: 'Filtrer', exact: true }).click()
  await expect(page.getByLabel('Date de création').getByRole('option', { selected: true })).toHaveText(
    'Depuis le début',
  )
  // 'Tous' is not the same as 'Depuis le début': the latter is a filter that lets any date
  // through, the former is no filter. Without one, the table asks for a choice again.
  await page.getByLabel('Date de création').selectOption('Tous')
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  await expect(page.getByText('Merci de sélectionner au moins un filtre')).toBeVisible()

  await page.goto(`/tables/category/2/workspace/${id}?filters=status%3D999`)
  await main(page).getByRole('button', { name: 'Filtrer', exact: true }).click()
  const status = page.getByLabel('Statut', { exact: true })
  // A status that doesn't exist is kept as a selected option with words of its own, so that people
  // see what narrows the table and can undo it.
  await expect(status.getByRole('option', { selected: true })).toHaveText('Statut supprimé')
  await status.selectOption('Tous')
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  await expect(page.getByText('Merci de sélectionner au moins un filtre')).toBeVisible()
})

test('every view says that a workspace may not be read', async ({ open }) => {
  const page = await open('employee')
  // The same refusal is expected in each of these views, inside the view itself and not merely
  // somewhere on the page.
  for (const view of ['folders', 'calendar', 'tables', 'tile']) {
    await page.goto(`/${view}/category/5/workspace/${demoWorkspaces.committee}`)
    await expect(main(page).getByText("Vous n'avez pas accès à ce contenu.")).toBeVisible()
  }
})

test('what tells of a workspace comes before its posts, or with them, and so pushes nothing away', async ({ open }) => {
  // Opens a picture first, so that the requests can be held back before the first view is loaded.
  const page = await open('employee', '/favicon.svg', phone)
  const { works } = demoWorkspaces
  for (const view of ['posts', 'folders', 'calendar', 'tables', 'tile']) {
    const release = await holdBack(page, new RegExp(`/workspaces/${works}/(infos|folders)`))
    await page.goto(`/${view}/category/2/workspace/${works}`)
    await expect(main(page).getByRole('status').first()).toBeVisible()
    // While the answer is held back there is a status but nothing to press. Whatever could be
    // pressed now might move away when the workspace's heading comes in above it.
    await expect(main(page).locator('a, button').filter({ visible: true })).toHaveCount(0)
    release()
    await expect(main(page).getByRole('heading', { name: 'Travaux et incidents', level: 1 })).toBeVisible()
    await expect(main(page).getByRole('link', { name: 'Vue tuile' })).toBeVisible()
    // Clears the routes of this round, so that the next view begins with just its own.
    await page.unrouteAll()
  }
})

test('tiles are narrowed by status, period and option, in an order, on a phone', async ({ open }) => {
  const page = await open('employee', `/tile/category/2/workspace/${demoWorkspaces.works}`, phone)
  // Other lists may stand in the same area, so a tile is told by its 'voir'.
  const tiles = main(page).getByRole('listitem').filter({ hasText: 'voir' })
  await page.getByLabel(/Choisir une période/).selectOption('start')
  await expect(page).toHaveURL(/since=start/)
  await page.getByRole('checkbox', { name: 'Haute' }).check()
  await expect(page).toHaveURL(/query=14/)
  await expect(page.getByRole('checkbox', { name: 'Haute' })).toBeFocused() // one goes on from there
  // A list stays open until all is ticked.
  await page.getByRole('combobox', { name: /Nature/ }).click()
  for (const name of ['Électricité', 'Plomberie']) await page.getByRole('option', { name }).click()
  await page.keyboard.press('Escape')
  // Each ticked option adds a `query` of its own that begins with the id of its input. Two options
  // of input 13 therefore give two of them, beside the one for 'Haute', which begins with 14.
  await expect(page).toHaveURL(/query=13.*query=13/)
  for (const name of ['Électricité', 'Plomberie']) await page.getByRole('button', { name: `Retirer ${name}` }).click()
  // Only the options of input 13 are taken back. 'Haute' has to remain, and the reload then shows
  // that it is read from the address.
  await expect(page).not.toHaveURL(/query=13/)
  await page.reload()
  await expect(page.getByRole('checkbox', { name: 'Haute' })).toBeChecked()
  const all = await tiles.count()
  expect(all).toBeGreaterThan(0)
  await page.getByRole('link', { name: 'En cours' }).click()
  await expect(page).toHaveURL(/status=/)
  await expect(tiles.first()).toContainText('En cours')
  await page.getByLabel('Plus commentées').check()
  await expect(page).toHaveURL(/order=comment/)
  // The button's name begins with the words of the post, so three are enough to find it: 'Le joint
  // du robinet fuit' gives 'voir Le joint du'.
  const words = (await tiles.first().locator('.text').first().innerText()).split(/\s+/, 3).join(' ')
  await tiles
    .first()
    .getByRole('button', { name: `voir ${words}` })
    .click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
  await page.keyboard.press('Escape')
  await page.getByRole('main').evaluate((area) => area.scrollTo(0, 0)) // so that the top bar appears again
  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(page).not.toHaveURL(/order=comment/)

  await page.goto(`/tile/category/2/workspace/${demoWorkspaces.windows}`)
  const current = page.getByRole('navigation', { name: 'Pages' }).locator('[aria-current]')
  await page.getByRole('button', { name: 'Suivant' }).click()
  await expect(current).toHaveText('2')
  // Turning a page adds a step to the history, so going back leads from page 2 to page 1.
  await page.goBack()
  await expect(current).toHaveText('1')
})

test('each of several choices counts, though the tiles of the first are still on their way', async ({
  open,
  server,
}) => {
  const page = await open('employee', `/tile/category/2/workspace/${demoWorkspaces.works}`)
  const choices = ['Haute', 'Basse'].map((name) => page.getByRole('checkbox', { name }))
  await expect(choices[0]).toBeVisible()
  // Lets the page finish its own loading first, so that the route below catches just the request
  // that the live event causes.
  await settle(page)
  let answer = () => {}
  // A promise runs its executor at once, so `answer` is already the function that lets the request
  // go when the route begins to wait.
  const isAnswered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/user/information', async (route) => {
    await isAnswered
    await route.continue()
  })
  // After a live event, the client loads the signed-in person again before the next screen opens.
  server.live.notify([server.people.byName(emailOf('employee'))!.id], 'new_like', { id: 1 })
  // Gives the event time to reach the client before the link is pressed. Otherwise the press might
  // not meet the request that is held back.
  await page.waitForTimeout(300)
  await page.getByRole('link', { name: 'En cours', exact: true }).click()
  // Both are ticked while the next screen is still waiting. The second choice has to build on the
  // first and not on the address shown at that moment, or one `query` would be lost.
  for (const choice of choices) await choice.check()
  answer()
  await expect(page).toHaveURL(/status=\d+&query=.*query=/)
  for (const choice of choices) await expect(choice).toBeChecked()
})

/** A calendar with seven events today. */
function fillToday(server: RunningServer, clock: Clock) {
  // Both dates get this same value, so each event begins and ends today. This must run before a
  // page is opened, since nobody is told of the changes.
  const day = `${new Date(clock.now()).toLocaleDateString('sv')} 00:00:00`
  const posts = server.posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.works).slice(0, 7)
  for (const post of posts) {
    const others = allAnswers(post).filter(({ inputId }) => inputId !== 15 && inputId !== 16)
    // The ids stay apart because the input ids are below 100: post 12 gets 1215 and 1216, post 13
    // gets 1315 and 1316.
    const dates = [15, 16].map((inputId) => ({ id: post.id * 100 + inputId, order: inputId, inputId, date: day }))
    server.posts.all.update(post.id, { answers: storeAnswers([...others, ...dates]) })
  }
  return `/calendar/category/2/workspace/${demoWorkspaces.works}`
}

test('whoever presses a day on a phone sees its events, and what loads later scrolls nothing', async ({
  open,
  server,
  clock,
}) => {
  const small = { ...phone, height: 664 } // a browser's own bars take the rest
  const page = await open('employee', fillToday(server, clock), small)
  const events = page.locator('aside > section:last-child')
  const event = events.getByRole('listitem').first()
  const getPlace = () => page.getByRole('main').evaluate(({ scrollTop }) => scrollTop)
  await settle(page)
  await expect(event).not.toBeInViewport()
  const day = page.locator('td[data-selected]')
  // Presses near the corner of the cell, since an event may lie across its middle and would be
  // opened instead.
  await day.click({ position: { x: 10, y: 10 } })
  await expect(event).toBeInViewport()
  // The events must come into view without pushing the pressed day even partly out of it.
  await expect(day).toBeInViewport({ ratio: 1 })

  const release = await holdBack(page, /posts.calendar/)
  await page.reload()
  // Pressed while the events are still held back. The page scrolls to their empty section now, and
  // the place noted next must stay the same once they arrive.
  await day.locator('[aria-pressed]').press('Enter')
  await expect(events).toBeInViewport({ ratio: 1 })
  const place = await getPlace()
  release()
  await expect(event).toBeInViewport()
  await settle(page)
  expect(await getPlace()).toBe(place)
})

test('on a phone, a pressed day leaves its month in sight, and calendars stay where somebody ticks them', async ({
  open,
  server,
  clock,
}) => {
  fillToday(server, clock)
  const page = await open('employee', '/calendar', phone)
  await settle(page)
  const today = page.locator('td[data-today]')
  const press = (day: Locator) => day.click({ position: { x: 10, y: 10 } })
  await press(today)
  await expect(page.locator('aside').getByRole('listitem').first()).toBeInViewport()
  await expect(today).toBeInViewport()

  const works = page.getByRole('checkbox', { name: 'Travaux et incidents' })
  const cards = page.locator('aside').getByRole('article')
  /** The browser lays the card above them out a moment after it has come into view. */
  const findPlace = async () => {
    await settle(page)
    // Content that `content-visibility: auto` skips counts as not visible here. It is the card's
    // contents that are skipped and not the card, so its first child is asked. Without cards there
    // is nothing to wait for, hence `true`.
    const isLastDrawn = (all: Element[]) =>
      all.at(-1)?.firstElementChild!.checkVisibility({ contentVisibilityAuto: true }) ?? true
    await expect.poll(() => cards.evaluateAll(isLastDrawn)).toBe(true)
    return Math.round((await works.boundingBox())!.y)
  }
  await works.scrollIntoViewIfNeeded()
  const place = await findPlace()
  await works.uncheck()
  await expect(page.getByText('Aucun événement ce jour là')).toBeVisible()
  // The tick takes the events away above the checkbox, yet it may not move under the finger. Both
  // places are rounded, so a difference of one pixel is let through.
  expect(Math.abs((await findPlace()) - place)).toBeLessThan(2)
  // Another day begins with its own height, and has more to show after the tick.
  await press(page.locator('td[data-date$="-30"]'))
  await press(today)
  await works.scrollIntoViewIfNeeded()
  const next = await findPlace()
  // The opposite case: the events come back, and the room they need may not push the checkbox away
  // either.
  await works.check()
  await expect(page.getByText('Aucun événement ce jour là')).toBeHidden()
  expect(Math.abs((await findPlace()) - next)).toBeLessThan(2)
})

test('a month opens at today, and what opens from the list of a full day closes it', async ({
  open,
  server,
  clock,
}) => {
  const address = fillToday(server, clock)
  const mobile = await open('employee', address, phone)
  const today = mobile.locator('td[data-today]')
  // Nothing has been scrolled or pressed yet, so the month itself has to open with today in full
  // view.
  await expect(today.locator('.fc-event').first()).toBeInViewport({ ratio: 1 })
  await settle(mobile)
  await expect(today.locator('.fc-daygrid-more-link')).toBeInViewport({ ratio: 1 })
  const boxes = mobile.locator('.month :is(.fc-event, .fc-daygrid-more-link)')
  const heights = await boxes.evaluateAll((all) => all.map((box) => box.getBoundingClientRect().height))
  // A set holds each height once, so one box of another height fails, and so does a month without
  // any box.
  expect(new Set(heights)).toEqual(new Set([24]))
  await today.locator('.fc-event').first().click()
  await expect(mobile.getByRole('dialog').getByRole('article')).toBeVisible()

  const page = await open('employee', address)
  const more = page.locator('td[data-today] .fc-daygrid-more-link')
  const list = page.locator('.fc-popover')
  const post = page.getByRole('dialog').getByRole('article')
  // The same way is gone by mouse and by keyboard. The list closes when the post opens, so the
  // focus can't return to the entry in it and has to go to the link that opened the list.
  for (const press of [() => more.click(), () => more.press('Enter')]) {
    await press()
    await expect(list).toBeFocused()
    await page.keyboard.press('Tab')
    await page.keyboard.press('Enter')
    await expect(post).toBeVisible()
    await expect(list).toHaveCount(0)
    await page.keyboard.press('Escape')
    await expect(post).toHaveCount(0)
    await expect(more).toBeFocused()
  }
  await more.click()
  // Here the entry itself is pressed with the mouse, where the rounds above chose it by keyboard.
  await list.locator('.fc-event').last().click()
  await expect(post).toBeVisible()
  await expect(list).toHaveCount(0)
})
