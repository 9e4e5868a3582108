/*
 * Takes missions through both of their sides: a shop answers steps and sends them in, a reviewer
 * approves them or sends them back, and an administrator imports their states from a file. Most
 * starting states are written straight into server.missions before the page opens, and statusOf
 * reads there what the presses have led to. Work that is not yet sent is put at risk by failed
 * requests, closed pages and lost connections, then looked for in a new page. Requests are held or
 * refused before the press that sends them, or they would already be gone.
 */
import type { Locator, Page } from '@playwright/test'
import { countKeptFiles, demoPassword, emailOf, expect, holdBack, phone, settle, test } from './fixtures'

/**
 * Takes a page or a dialog, so a search can be kept to the dialog. A text matches part of a name
 * in any case, and the click fails if several buttons fit. It also waits until the button is
 * enabled.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
const picture = 'server/demo/files/vitrine-1.webp'
const openLink = (id: number) => `/open-mission?missionid=${id}`

/**
 * The chooser opens during the press, so its waiter has to exist before. Nothing here waits for
 * the upload, and callers look for what should follow from it.
 */
async function choosePhoto(page: Page, dialog: Locator) {
  const chooser = page.waitForEvent('filechooser')
  await press(dialog, 'Ajouter une pièce-jointe')
  await (await chooser).setFiles(picture)
}

test('a shop carries a mission out on a phone, and corrects what its reviewer sends back', async ({ open, server }) => {
  const { missions, people } = server
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const employee = people.byName(emailOf('employee'))!
  const [begun] = missions.stepsOf(mission, missions.levelOf(employee)!.id)
  // With a person on its first step the mission counts as begun, so the dialog offers to resume it
  // and not to start it.
  missions.submits.update(begun.id, { personId: employee.id })
  // Nobody is signed in yet. The link has to outlast the login, since the mission's dialog is
  // expected right after it.
  const page = await open(null, openLink(mission.id), phone)
  await page.getByLabel('Adresse email').fill(emailOf('employee'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.getByLabel('Mot de passe').press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText(/à envoyer d'ici le \d/)
  await press(dialog, 'Reprendre la mission')
  // Without a photo the step can't be confirmed. Checked before and after choosing one, so that
  // the photo is what makes the difference.
  await expect(dialog.getByRole('button', { name: "Valider l'étape" })).toBeDisabled()
  await expect(dialog).toContainText('peuvent voir vos fichiers dès que')
  await choosePhoto(page, dialog)
  await expect(dialog.getByRole('button', { name: "Valider l'étape" })).toBeEnabled()

  // A failed request and a reload keep the photo.
  const path = '/api/dashboard/missions/campaigns/submits'
  // Refused once only, so the same press gets through after the reload.
  await page.request.post('/test/answer', { data: { method: 'POST', path, status: 500, body: {}, times: 1 } })
  await press(dialog, "Valider l'étape")
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  await page.goto(openLink(mission.id))
  await press(dialog, 'Reprendre la mission')
  // The page was loaded anew, so the photo can't come from the memory of the old one.
  await expect(dialog.getByText('vitrine-1.webp')).toBeVisible()
  await press(dialog, "Valider l'étape")
  await dialog.getByLabel('Samedi').check()
  await press(dialog, "Valider l'étape")
  await press(dialog, 'Envoyer la réalisation')
  await expect(page.getByText('Votre réalisation a bien été envoyée')).toBeVisible()

  const reviewer = await open('manager', '/missions/dashboard/inbox')
  await reviewer.getByRole('button', { name: /Vitrine de saison.*Nantes/ }).click()
  await press(reviewer, 'Commencer la revue')
  await press(reviewer, "Valider l'étape")
  // Of the three steps just this middle one is sent back. The first and the last are approved, and
  // still the work as a whole goes back to the shop.
  await press(reviewer, 'Étape à améliorer')
  await reviewer.getByLabel('Votre commentaire').fill('Plus près, s’il vous plaît')
  await press(reviewer, 'Ajouter et continuer')
  await press(reviewer, "Valider l'étape")
  await press(reviewer, "Demander l'amélioration de la réalisation")
  await press(reviewer, 'Continuer sans commentaire')
  await expect(reviewer.getByRole('button', { name: /À améliorer.*Vitrine de saison.*Nantes/ })).toBeVisible()

  await page.goto(openLink(mission.id))
  await press(dialog, 'Corriger la mission')
  await expect(dialog.getByText('Plus près, s’il vous plaît').first()).toBeVisible()
  // What is begun beside the step is asked about before its photo has left, and nobody is led away from the next words.
  const release = await holdBack(page, /api\/attachments$/)
  // Opens the field and fills it without saving. The first text is thus unsaved when the step is
  // updated, which brings up the question, and the second is being written when the photo arrives.
  const write = async (text: string) => {
    await press(dialog, 'Ajouter un commentaire')
    await dialog.getByLabel('Ajouter un commentaire').fill(text)
  }
  await choosePhoto(page, dialog)
  await write('La voilà')
  await press(dialog, "Mettre à jour l'étape")
  await press(page, 'Ajouter et continuer')
  await write('Le néon vient demain')
  // Released only now, so that the photo arrives while the second comment is unfinished.
  release()
  await expect(dialog.getByRole('button', { name: /^Voir/ })).toHaveCount(2)
  await settle(page)
  // This press works only if the field is still open, so it proves that the arrival of the photo
  // hasn't led away from the step.
  await press(dialog, 'Enregistrer le commentaire')
  await press(dialog, 'Retour')
  await press(dialog, 'Envoyer la réalisation')
  await reviewer.goto('/missions/dashboard/inbox')
  await reviewer.getByRole('button', { name: /Vitrine de saison.*Nantes/ }).click()
  await press(reviewer, 'Valider toutes les étapes')
  await press(reviewer, 'Tout valider')
  // Asks the server and not the page, and polls because the approval arrives some time after the
  // press.
  await expect
    .poll(() => server.missions.statusOf(mission, server.missions.levels[1].id), { timeout: 10_000 })
    .toBe('VALIDATED')
})

test('whoever approves one store’s work finds the next one where it was, and after the last what has come meanwhile', async ({
  open,
  server,
}) => {
  const page = await open('manager', '/missions/dashboard/inbox')
  // The locator is looked up again at each use, so nth(3) and nth(4) are places in the list and
  // not fixed pieces of work.
  const works = page.getByRole('main').getByRole('listitem').getByRole('button')
  await works.nth(4).scrollIntoViewIfNeeded()
  // The wheel scrolls what lies under the pointer, so the pointer has to be over the list first.
  // Scrolled a little, the list has a place that can be lost.
  await page.mouse.move(400, 400)
  await page.mouse.wheel(0, 260)
  await settle(page)
  const title = await works.nth(3).textContent()
  const next = works.nth(4)
  // Text and height on the screen together: the same work has to be next, and at the same pixel as
  // before.
  const getState = async () => [await next.textContent(), (await next.boundingBox())!.y]
  const before = await getState()
  await works.nth(3).click()
  // What follows the last "par " is the store. "Vitrine par Orival Nantes" gives "Orival Nantes",
  // and a title without that word would be compared whole.
  await expect(page.getByRole('heading', { name: title!.split('par ').at(-1)! })).toBeFocused()
  await press(page, 'Valider toutes les étapes')
  await expect(page.getByRole('dialog')).toContainText(title!.split('par ').at(-1)!) // whose work it is
  await press(page, 'Tout valider')
  // The state stands at the start of the label, and the approved work has kept its place in the
  // list.
  await expect(works.nth(3)).toContainText(/^Validé/)
  await settle(page)
  await expect(works.nth(3)).toBeFocused()
  expect(await getState()).toEqual(before)

  const { missions, people } = server
  const mission = missions.all.find((each) => each.title === 'Vérification des extincteurs')!
  await page.getByLabel('Toutes les missions').selectOption(mission.title)
  await expect(works).toHaveCount(1)
  const shop = people.byName(emailOf('employee'))!
  // Moved after the filtered list has been shown with its one entry, so this is work that comes in
  // while the reviewer is busy with the last one.
  missions.move(mission, missions.levelOf(shop)!.id, 'WAITING_FOR_REVIEW', shop)
  await works.click()
  await press(page, 'Valider toutes les étapes')
  await press(page, 'Tout valider')
  // The list has to hold the newly arrived work after the approval, though the page was not loaded
  // again.
  await expect(works.first()).toContainText(missions.levelOf(shop)!.name)
  await expect(works).toHaveCount(1)
})

test('a step that a closed page could not send is taken up from any other', async ({ open, server }) => {
  const mission = server.missions.all.find(({ title }) => title === 'Vérification des extincteurs')!
  const page = await open('employee', openLink(mission.id), phone)
  const context = page.context()
  await press(page.getByRole('dialog'), 'Commencer la mission')
  await page.getByRole('dialog').getByLabel('Moins d’un an').check()
  // What the choice itself sends has to be through before the connection goes, so that the press
  // below is what stays unsent.
  await settle(page)
  await context.setOffline(true)
  await press(page.getByRole('dialog'), "Valider l'étape")
  // The press is noted in localStorage, which pages of the same origin in one context share.
  // Closed before this, the page would take the press with it.
  await page.waitForFunction(() => localStorage.getItem('quorvel.pressed')?.includes('Valider'))
  const next = await context.newPage()
  await page.close()
  // Back online only after the first page is closed, so it can't send the step itself.
  await context.setOffline(false)
  await next.goto('/blog')
  await next.getByRole('dialog', { name: 'Pas encore parti' }).getByRole('listitem').getByRole('button').click()
  const dialog = next.getByRole('dialog', { name: mission.title })
  await press(dialog, 'Commencer la mission')
  const choice = next.getByRole('dialog').getByLabel('Moins d’un an')
  // The answer was given in the closed page, so finding it ticked here shows that it came along
  // with the kept press.
  await expect(choice).toBeChecked()

  server.missions.expire(mission)
  // The server's state has changed already. The notice lets the open page learn of it without a
  // reload, and the choice made there has to stay visible.
  server.live.notify([server.people.byName(emailOf('employee'))!.id], 'update_campaign', { type: 'mission' })
  await expect(next.getByRole('dialog').getByText('Cette mission ne peut plus être réalisée')).toBeVisible()
  await expect(choice).toBeChecked()
})

test('what the steps show leaves with the mission, and what one of them lacks holds it up', async ({
  open,
  server,
}) => {
  const { missions, people, files } = server
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const employee = people.byName(emailOf('employee'))!
  const { id: levelId } = missions.levelOf(employee)!
  // A function, because the steps are read again after the mission has been sent, when their files
  // and answers have changed.
  const getSteps = () => missions.stepsOf(mission, levelId)
  // Borrows one file that already belongs to some submit, so the step starts with a valid
  // attachment.
  const attachmentIds = missions.submits.find((submit) => submit.attachmentIds.length > 0)!.attachmentIds.slice(0, 1)
  // Every step gets a person and answer 0. Only index 1 gets the file, since spreading false adds
  // nothing for the others.
  for (const [index, { id }] of getSteps().entries())
    missions.submits.update(id, { personId: employee.id, answer: 0, ...(index === 1 && { attachmentIds }) })

  const page = await open('employee', openLink(mission.id), phone)
  const dialog = page.getByRole('dialog')
  await press(dialog, /Monter la vitrine/)
  await press(dialog, 'Supprimer le fichier')
  await press(dialog, 'Étape suivante')
  await dialog.getByLabel('Samedi').check()
  await press(dialog, 'Retour')
  // The day was ticked and left by going back, without confirming the step, and still has to show
  // in the list of steps.
  await expect(dialog.getByRole('button', { name: /soirée d’inauguration/ })).toContainText('Samedi')
  await press(dialog, 'Envoyer la réalisation')
  await expect(page.getByText('Ajoutez un fichier.')).toBeVisible()
  await expect(dialog.getByRole('heading', { name: 'Monter la vitrine' })).toBeFocused()
  // No status means that the refused sending hasn't reached the server even in part.
  expect(missions.statusOf(mission, levelId)).toBeNull()

  // The page is closed while the photo is on its way, and so is one where nobody opens that step.
  const context = page.context()
  // The handler neither continues nor ends the request, so the upload stays under way for good.
  // The route belongs to this page alone, and the next page can upload normally.
  await page.route('**/api/attachments*', () => {})
  await choosePhoto(page, dialog)
  // The file has to be kept in the browser before the page closes, or there would be nothing to
  // take up.
  await expect.poll(() => countKeptFiles(page)).toBe(1)
  const next = await context.newPage()
  await page.close()
  await next.goto(openLink(mission.id))
  // Opens another step than the one the photo belongs to. The kept file has to stay although its
  // own step isn't shown.
  await press(next.getByRole('dialog'), /Recevoir le matériel/)
  await settle(next)
  await expect.poll(() => countKeptFiles(next)).toBe(1)
  await next.goto(openLink(mission.id))
  await press(next.getByRole('dialog'), 'Envoyer la réalisation')
  await expect(next.getByText('Votre réalisation a bien été envoyée')).toBeVisible()
  const [, window, evening] = getSteps()
  expect(files.records(window.attachmentIds).map(({ name }) => name)).toEqual(['vitrine-1.webp'])
  // The answer set to 0 at the start has become 2 by ticking Samedi, and the sending has carried
  // it along.
  expect([evening.answer, missions.statusOf(mission, levelId)]).toEqual([2, 'WAITING_FOR_REVIEW'])
})

test('a reviewer reminds stores, reads their figures and takes photos along', async ({ open, server }) => {
  const page = await open('manager', '/missions/dashboard/tracking')
  const dialog = page.getByRole('dialog')
  const card = page.getByRole('article').filter({ hasText: 'Vérification des extincteurs' })
  await card.getByRole('button', { name: /non reçue/ }).click()
  await expect(dialog.getByText('Orival Nantes')).toBeVisible()
  await press(dialog, 'Relancer les magasins')
  await page.getByLabel('Titre de la notification').fill('Les extincteurs')
  await page.getByLabel('Message de la notification').fill('Il reste quelques jours.')
  await press(page, 'Valider')
  await expect
    .poll(() => server.notices.of(server.people.byName('employee@demo.test')!.id).map(({ title }) => title))
    .toContain('Les extincteurs')

  // Columns would become as wide as their values under somebody who sorts by one.
  const release = await holdBack(page, /levels\/statistics/)
  await page.goto('/missions/dashboard/stores')
  // The waiting sign has to be there first. Otherwise the count of 0 columns would also hold for a
  // page that has shown nothing yet.
  await expect(page.getByRole('main').getByRole('status')).toBeVisible()
  await expect(page.getByRole('columnheader')).toHaveCount(0)
  release()
  await expect(page.getByRole('columnheader', { name: 'Magasin' })).toBeVisible()
  await press(page, 'cette année')
  await expect(page.getByRole('button', { name: 'cette année' })).toHaveAttribute('aria-pressed', 'true')
  await page.getByText('Orival Nantes').click()
  await expect(page.getByText('Orival Nantes - Fiche magasin')).toBeVisible()

  await page.goto('/missions/dashboard/photo-library')
  const shops = page.getByRole('region', { name: 'Filtrer par magasin' })
  await shops.getByRole('searchbox').fill('renn')
  await press(shops, 'Orival Rennes')
  // The pattern asks for something behind the store's name, which keeps it from matching a button
  // that bears the bare name, like the one in the filter.
  await page
    .getByRole('button', { name: /^Orival Rennes ./ })
    .first()
    .click()
  await expect(page.getByText('1 photo(s) sélectionnée(s)')).toBeVisible()
  const archive = page.context().waitForEvent('page')
  await press(page, 'Télécharger la sélection')
  await (await archive).close()
})

test('an import of follow-ups says what is wrong with the file, and takes the corrected one', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/admin/import-missions')
  // The file is built from the text in memory. The button is passed in because it bears another
  // name once a file has been refused.
  async function choose(text: string, button: string | RegExp) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: button }).click()
    await (await chooser).setFiles({ name: 'suivis.csv', mimeType: 'text/csv', buffer: Buffer.from(text) })
    await page.getByRole('button', { name: 'Importer le fichier' }).click()
  }
  await choose('Mission;Boutique\nA;B', /^Choisir un fichier/)
  await expect(page.getByRole('dialog')).toContainText(/Ligne 1.*«\s?magasin\s?»/s)
  const { missions } = server
  // Needs a mission with a store that has no status yet, so that the VALIDATED at the end can come
  // only from the import.
  const mission = missions.all.find((one) => missions.levelsOf(one).some(({ id }) => !missions.statusOf(one, id)))!
  const store = missions.levelsOf(mission).find(({ id }) => !missions.statusOf(mission, id))!
  await choose(`Mission;Magasin;Statut\n\n${mission.title};${store.name};Faite`, 'Choisir le fichier corrigé')
  await expect(page.getByRole('dialog')).toContainText(/Ligne 3.*Validée/s)
  // The state is written in lower case here, while the message above spells it with a capital, and
  // both have to be taken as the same.
  await choose(`Mission;Magasin;Statut\n${mission.title};${store.name};validée`, 'Choisir le fichier corrigé')
  await expect(page.getByText('Les suivis ont été importés')).toBeVisible()
  expect(missions.statusOf(mission, store.id)).toBe('VALIDATED')
})
