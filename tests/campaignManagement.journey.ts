/*
 * Drives the campaign form and the campaign lists in a browser, from a first title to launching,
 * changing, closing and deleting. The table `kinds` holds what differs between the five types, and
 * two tests loop over it; the others follow one risk each, such as a lost answer, two windows, two
 * managers or a slow upload. A typical test fills the form step by step, sends it, then compares
 * the cards on the page with the server's records. Failures are arranged before the press that
 * meets them, and held answers are released after the page has moved on.
 */
import { readFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import type { CampaignType } from '../src/services/campaigns/records'
import { demoWorkspaces } from '../server/demo/workspaces'
import { fillIn } from './fillIn'
import { desktop, expect, goWithin, holdBack, loseAnswer, phone, pressUnlessGone, settle, test } from './fixtures'
import { leaveLists } from './presses'

/**
 * Takes a page or any locator, so the same call can be confined to a card or a dialog. A string
 * matches part of a name, whatever its case, and the click fails if several buttons fit.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
const next = (page: Page) => press(page, 'Étape suivante')
/**
 * The locator is looked up anew at each use, so one card can be followed across reloads and from
 * one list to another.
 */
const cardOf = (page: Page, title: string | RegExp) => page.getByRole('article').filter({ hasText: title })
/**
 * Clicks to place the cursor, then types key by key into whatever has the focus, where `fill`
 * would set the value in one go.
 */
const write = async (page: Page, field: RegExp, text: string) => {
  await page.getByRole('textbox', { name: field }).click()
  await page.keyboard.type(text)
}

/**
 * What a type of campaign must supply to be tested: its own content, written after the general
 * step, and a way of taking part, played by an employee once the campaign is running.
 */
interface Kind {
  type: CampaignType
  write: (page: Page) => Promise<unknown>
  /** How an employee takes part in it. */
  join: (page: Page, card: Locator) => Promise<unknown>
}

/**
 * The draft test also loops over this table and expects one stored campaign per entry, so a new
 * entry extends both tests.
 */
const kinds: Kind[] = [
  {
    type: 'product',
    async write(page) {
      await page.getByLabel('Question n°1 *').fill('Que vend-on ici ?')
      await page.getByPlaceholder('Réponse n°1').fill('Des voitures')
      await press(page, 'Ajouter un champ réponse')
      await page.getByPlaceholder('Réponse n°2').fill('Des plantes')
      // The options are valued by their position from 0, so 'Réponse n°2' is 1 here. Once the
      // first answer is removed, 'Des plantes' moves to position 0 and the choice has to follow
      // it; a choice left at 1 would point past the end.
      await page.getByLabel('La bonne réponse').selectOption('Réponse n°2')
      // The right answer is still the same after an earlier answer was removed.
      await press(page, 'Retirer Réponse n°1')
      await expect(page.getByLabel('La bonne réponse')).toHaveValue('0')
      await page.getByLabel('Nombre de points').fill('40')
    },
    async join(page, card) {
      await press(card, 'Répondre')
      await page.getByRole('dialog').getByLabel('Des plantes').check()
      await press(page, 'Connaitre le résultat')
      await expect(page.getByText('Vous avez gagné 40 points')).toBeVisible()
    },
  },
  {
    type: 'social',
    async write(page) {
      await press(page, 'Partager un lien')
      await page.getByRole('dialog').getByRole('textbox').fill('https://www.orival.test/demo/couleurs')
      await page.keyboard.press('Enter')
      // The title comes from the link, not from typing. Waiting for it makes sure that the link
      // has been read before the form goes on.
      await expect(page.getByLabel('Titre', { exact: true })).toHaveValue(/trois couleurs/)
      await page.getByLabel('LinkedIn').check()
      await page.getByLabel('Nombre de points').fill('15')
    },
    async join(page, card) {
      // Set on the context and not on the page, so that a window opened by sharing is covered too.
      // The empty body keeps the test from depending on the outside network.
      await page.context().route(/linkedin/, (route) => route.fulfill({ body: '' }))
      await press(card, 'Partager')
      await press(page, 'LinkedIn')
      await expect(page.getByText('15 points en attente')).toBeVisible()
    },
  },
  {
    type: 'recruiting',
    async write(page) {
      // This calls the helper at the top of the module, not the method around it: a method's name
      // isn't a variable inside its own body.
      await write(page, /Pourquoi recrutez-vous/, 'La serre double de surface.')
      await press(page, 'Localisation')
      await page.getByLabel('Nom de la ville ou pays').fill('Lille')
      await page.getByLabel('Récompense pour la participation').fill('80')
    },
    async join(page, card) {
      await press(card, 'Proposer une candidature')
      const form = page.getByRole('dialog')
      await form.getByLabel('Prénom').fill('Lise')
      // Without an exact match, 'Nom' also fits 'Prénom', which contains it when case is ignored.
      // That one comes first at index 0, so index 1 is the family name.
      await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
      await form.getByLabel('Adresse email').fill('lise.roy@exemple.test')
      await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
      await form.getByLabel(/J'ai obtenu le consentement/).check()
      await press(form, 'Étape suivante')
      await form.getByLabel('Travail').check()
      await press(form, 'Étape suivante')
      await expect(page.getByText('Vous avez gagné 80 points')).toBeVisible()
    },
  },
  {
    type: 'survey',
    async write(page) {
      await page.getByLabel('Question n°1 *').fill('Quel jour ?')
      await page.getByLabel('Type', { exact: true }).selectOption('Un seul choix possible')
      await page.getByPlaceholder('Réponse n°1').fill('Lundi')
      await press(page, 'Ajouter "Autre"')
      await press(page, 'Ajouter une question')
      await page.getByLabel('Question n°2 *').fill('Pourquoi lundi ?')
      // There is one 'Type' field per question, counted from 0 in page order, so index 1 belongs
      // to the second question.
      await page.getByLabel('Type', { exact: true }).nth(1).selectOption('Texte simple')
      await page.getByLabel('Rendre la question conditionnelle').check()
      await page.getByLabel('Question *', { exact: true }).selectOption('Quel jour ?')
      await page.getByLabel('Réponse *', { exact: true }).selectOption('Lundi')
      // The condition still depends on the same question after others were added before it.
      await press(page, 'Ajouter une question')
      await page.getByLabel('Question n°3 *').fill('Une idée ?')
      await page.getByLabel('Type', { exact: true }).nth(2).selectOption('Texte simple')
      // The order starts as jour, pourquoi, idée. Moving the third up gives jour, idée, pourquoi;
      // moving the second up gives idée, jour, pourquoi. The question that the condition depends
      // on has gone from first to second place, so a condition kept by position would now point at
      // 'Une idée ?'.
      await press(page, 'Monter : Question n°3')
      await press(page, 'Monter : Question n°2')
      await page.getByLabel('Nombre de points').fill('5')
    },
    async join(page, card) {
      await press(card, 'Répondre')
      const form = page.getByRole('dialog')
      // Checked before 'Lundi' is ticked, as the condition is what makes the second question
      // appear.
      await expect(form.getByLabel(/Pourquoi lundi/)).toBeHidden()
      await form.getByLabel('Lundi').check()
      await form.getByLabel(/Pourquoi lundi/).fill('Pour bien commencer')
      await press(form, 'Envoyer mes réponses')
      await expect(page.getByText('Vous avez gagné 5 points')).toBeVisible()
    },
  },
  {
    type: 'mission',
    async write(page) {
      await page.getByLabel("Intitulé de l'étape n°1").fill('Compter les chaises')
      // Stores are chosen in the settings, so this type takes the last step forward itself, and
      // the loop that runs the table leaves it out.
      await next(page)
      await page.getByRole('combobox', { name: /^Magasin/ }).fill('Lille')
      await page.getByRole('option', { name: /Orival Lille/ }).click()
      await page.keyboard.press('Escape')
      // Stores that are typed by name take their place, once there is one for each line.
      await page.getByLabel(/en ajoutant les levels à la main/).check()
      const names = page.getByLabel("Mettre le nom d'un level par ligne")
      // The first line is misspelt on purpose. The second has lower case, a trailing space and an
      // empty line after it, and the message must name the first line alone.
      await names.fill('Orival Lile\norival nantes \n')
      await page.getByLabel('Choisir une date de début, une date de fin et').uncheck()
      await expect(page.getByLabel("Validation automatique des réalisations après date d'expiration")).not.toBeChecked()
      // A launch that has to fail: confirming it must lead back to the list of names, with the
      // focus and an explanation on the field.
      await press(page, /^Lancer la/)
      await page.getByRole('dialog').getByRole('button').last().click()
      await expect(names).toBeFocused()
      await expect(names).toHaveAccessibleDescription('Aucun magasin ne porte ce nom : Orival Lile')
      // Leaves one valid name, again in lower case; the second launch is pressed by the test that
      // called this method.
      await names.fill('orival nantes \n')
    },
    // No card is needed, as the employee opens the mission by its own address and finds it in a
    // dialog.
    async join(page) {
      const form = page.getByRole('dialog')
      await press(form, 'Commencer la mission')
      await expect(form.getByText('Compter les chaises').first()).toBeVisible()
      await form.getByLabel('Fait', { exact: true }).check()
      await press(form, "Valider l'étape")
      await press(form, 'Envoyer la réalisation')
      await expect(page.getByText('Votre réalisation a bien été envoyée')).toBeVisible()
    },
  },
]

// The method is renamed to `writeContent` here because the plain name would hide the helper that
// the test uses for the motivation text.
for (const { type, write: writeContent, join } of kinds)
  test(`a ${type} campaign goes from the empty form to somebody who takes part`, async ({ open, server }) => {
    // The survey is written on a phone screen and the others on a desktop, so both layouts of the
    // form are used without doubling the tests.
    const manager = await open(
      'manager',
      `/dashboard/campaigns/create?type=${type}`,
      type === 'survey' ? phone : desktop,
    )
    await manager.getByLabel('Titre de la campagne').fill('Grand inventaire')
    await write(manager, /Texte de motivation/, 'À vous de jouer.')
    await next(manager)
    await writeContent(manager)
    if (type !== 'mission') await next(manager)
    await press(manager, /^Lancer la/)
    await expect(manager).toHaveURL(new RegExp(`/dashboard/campaigns/${type}/running`))
    await expect(cardOf(manager, 'Grand inventaire')).toBeVisible()

    // The id is given by the server at launch, so it is found through the title that the test has
    // just typed.
    const { id } = server.campaigns.all.find(({ title }) => title === 'Grand inventaire')!
    const path = type === 'mission' ? `/open-mission?missionid=${id}` : `/campaigns/${type}/running`
    const employee = await open('employee', path)
    await join(employee, cardOf(employee, 'Grand inventaire'))
  })

test('a draft takes all that the form offers, photos in its texts included, and says which is too long', async ({
  open,
  server,
}) => {
  const page = await open('manager')
  const form = page.getByRole('main').locator('form')
  // Saving a draft takes two presses: the first asks, the second confirms.
  const save = async () => {
    await press(page, 'Enregistrer en brouillon')
    await press(page, 'Mettre en brouillon')
  }
  for (const { type } of kinds) {
    await page.goto(`/dashboard/campaigns/create?type=${type}`)
    await fillIn(form)
    await next(page)
    if (type === 'social') {
      // The wait is started before the press and awaited after it. Awaited first, it would hang,
      // because nothing has opened the chooser yet; started later, it could miss the event.
      const chooser = page.waitForEvent('filechooser')
      await press(page, 'Partager des fichiers')
      await (await chooser).setFiles('server/demo/files/rapport.pdf')
    }
    await fillIn(form)
    await next(page)
    await fillIn(form)
    if (type === 'social') {
      const path = '/api/dashboard/socials'
      // The body is HTML where the form may expect JSON, so the status has to be enough to explain
      // the refusal. One save uses up this answer, since the one after it must succeed.
      await page.request.post('/test/answer', { data: { method: 'POST', path, status: 413, body: '<html>' } })
      await save()
      const text = page.getByRole('textbox', { name: /Texte de motivation/ })
      await expect(text).toBeFocused()
      await expect(text).toHaveAccessibleDescription(/Trop long/)
      // The refusal has moved the form back to the step with the text, so it returns to the
      // settings before saving again.
      await press(page, 'Paramétrage')
    }
    if (type === 'mission') await page.getByLabel("Mettre le nom d'un level par ligne").fill('Orival Nantes')
    await save()
    await expect(page).toHaveURL(/draft/)
  }
  // Five types must give five campaigns with a picture inside their text. A refused social draft
  // that was stored all the same would make it six, and a type whose pictures are dropped would
  // make it four.
  expect(server.campaigns.all.filter(({ text }) => /data:image/.test(text ?? ''))).toHaveLength(kinds.length)
})

test('a refused or cut sending loses nothing and creates nothing twice', async ({ open, server }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  await press(page, 'Paramétrage')
  await press(page, 'Lancer la campagne')
  // Either role is accepted, as the list of problems is what matters here.
  const problems = page.getByRole('alertdialog').or(page.getByRole('dialog'))
  // Given an array, the check asks for exactly these four items in this order, so an additional
  // complaint fails it as well.
  await expect(problems.getByRole('listitem')).toHaveText([
    /un titre/,
    /texte de motivation/,
    /questionnaire/,
    /récompense/,
  ])
  await press(page, 'Corriger')
  // The message leads to the first missing field.
  await expect(page.getByLabel('Titre de la campagne')).toBeFocused()
  await page.keyboard.type('Le café')
  await write(page, /Texte de motivation/, 'Une tasse ?')
  await next(page)
  await page.getByLabel('Question n°1 *').fill('Avec du lait ?')
  await page.getByPlaceholder('Réponse n°1').fill('Un nuage')
  await page.getByLabel('Pas de récompense').check()
  // After choosing another kind and coming back, everything is still there.
  await press(page, 'Contenu général')
  await press(page, 'Quorvel Spark')
  await press(page, 'Quorvel Voice')
  await page.waitForTimeout(600) // drafts are saved after a short pause
  // Playwright dismisses dialogs that nobody listens to, so a question about leaving the page
  // would stop the reload.
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await expect(page.getByLabel('Titre de la campagne')).toHaveValue('Le café')

  await press(page, 'Paramétrage')
  const path = '/api/dashboard/surveys/campaigns'
  // Three sendings follow: one refused with a 500, one stored whose answer is lost, and one
  // repeated. `times: 1` keeps the refusal away from the second.
  await page.request.post('/test/answer', { data: { method: 'POST', path, status: 500, body: {}, times: 1 } })
  await press(page, 'Lancer la campagne')
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  const line = await loseAnswer(page, 'POST', /\/surveys\/campaigns$/)
  await press(page, 'Lancer la campagne')
  // The line comes back after the server has stored the campaign. Restored earlier, the page might
  // get its answer, and the repeated sending would prove nothing about duplicates.
  await line.isStored()
  await line.restore()
  // The button may have gone if the form has finished by itself in the meantime, and both endings
  // are fine.
  await pressUnlessGone(page.getByRole('button', { name: 'Lancer la campagne' }))
  await expect(cardOf(page, 'Le café')).toHaveCount(1)
  expect(server.campaigns.all.filter(({ title }) => title === 'Le café')).toHaveLength(1)
})

test('two windows with a new campaign keep a draft each', async ({ open }) => {
  const address = '/dashboard/campaigns/create?type=social'
  const first = await open('manager', address)
  // A second page in the same context shares cookies and local storage with the first, as two
  // windows of one browser do. Drafts therefore have to be told apart by something else.
  const second = await first.context().newPage()
  await second.goto(address)
  const titleIn = (page: Page) => page.getByLabel('Titre de la campagne')
  await titleIn(first).fill('Nos serres')
  // Checked before the second title is typed: the window must start empty although the first one
  // already has a draft.
  await expect(titleIn(second)).toHaveValue('')
  await titleIn(second).fill('Nos vélos')
  for (const page of [first, second]) {
    page.on('dialog', (dialog) => dialog.accept())
    await page.reload()
  }
  await expect(titleIn(first)).toHaveValue('Nos serres')
  await expect(titleIn(second)).toHaveValue('Nos vélos')

  // What a closed window has left isn't lost.
  await second.close()
  const third = await first.context().newPage()
  await third.goto(address)
  // Two drafts exist by now. The new window must take the one whose window is closed, not 'Nos
  // serres', which still belongs to an open one.
  await expect(titleIn(third)).toHaveValue('Nos vélos')
  await third.close()
})

test('the whole form works by keyboard on a narrow screen, and asks before one leaves it', async ({ open }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey', phone)
  await page.getByLabel('Titre de la campagne').focus()
  // Presses Tab until the focused element has a label or text that starts with `name`. It moves
  // forward and gives up after 60 presses, so a control that the keyboard can't reach fails the
  // test under its own name.
  const goTo = async (name: string) => {
    const isThere = () =>
      page.evaluate((wanted) => {
        const { activeElement: element } = document
        // `aria-label` comes first, then the first linked label. An element without labels, such
        // as a button, gives undefined here and is recognised by its text on the next line.
        const label = element?.getAttribute('aria-label') || (element as HTMLInputElement)?.labels?.[0]?.textContent
        return [label, element?.textContent].some((text) => text?.trim().startsWith(wanted))
      }, name)
    // The focus is looked at before each press, so an element that already has it costs no Tab and
    // isn't skipped.
    for (let presses = 0; presses < 60 && !(await isThere()); presses++) await page.keyboard.press('Tab')
    expect(await isThere(), name).toBe(true)
  }
  await page.keyboard.type('Au clavier')
  await page.keyboard.press('Tab')
  await page.keyboard.type('Sans souris.')
  await goTo('Étape suivante')
  await page.keyboard.press('Enter')
  // The focus has to move to the heading of the new step; left on a button that is gone, the next
  // Tab could start from anywhere.
  await expect(page.getByRole('heading', { name: 'Contenu spécifique' })).toBeFocused()
  await goTo('Question n°1')
  await page.keyboard.type('Ça marche ?')
  await goTo('Réponse n°1')
  await page.keyboard.type('Oui')
  await goTo('Ajouter un champ réponse')
  await page.keyboard.press('Enter')
  await page.keyboard.type('Non') // the new answer has the focus
  await goTo('Pas de récompense')
  await page.keyboard.press('Space')

  await goTo('Annuler')
  await page.keyboard.press('Enter')
  await expect(page.getByText(/modifications/).last()).toBeVisible()
  // Escape turns down the offer to leave. The launch that follows shows that the form and its
  // content are still there.
  await page.keyboard.press('Escape')
  await goTo('Étape suivante')
  await page.keyboard.press('Enter')
  await goTo('Lancer la campagne')
  await page.keyboard.press('Enter')
  await expect(cardOf(page, 'Au clavier')).toBeVisible()
})

test('two managers change one campaign, and both changes stay', async ({ open, server }) => {
  const { id } = server.campaigns.all.find(({ title }) => title.startsWith('Connaissez-vous'))!
  const address = `/dashboard/campaigns/create?type=product&id=${id}`
  // Both forms are loaded before either is saved, so each starts from the same stored campaign and
  // knows nothing of the other's change.
  const [one, other] = [await open('manager', address), await open('admin', address)]
  await one.getByLabel('Titre de la campagne').fill('Jardin serein')
  await press(other, 'Paramétrage')
  await other.getByLabel('Mettre en avant').check()
  await press(other, 'Sauvegarder les modifications')
  await expect(other).toHaveURL(/running/)
  await press(one, 'Paramétrage')
  // This form still holds the old value of 'Mettre en avant'. Sending its whole content would undo
  // what the other manager has just saved.
  await press(one, 'Sauvegarder les modifications')
  await expect(cardOf(one, 'Jardin serein')).toBeVisible()
  const stored = server.campaigns.all.get(id)!
  // The title comes from one manager and `pushed` from the other. The reward, the document and the
  // three questions were touched by neither and must come through both savings.
  expect(stored).toMatchObject({ title: 'Jardin serein', pushed: true, reward: 30 })
  expect([stored.documentIds?.length, stored.questions?.length]).toEqual([1, 3])
})

test('a campaign keeps the data feed and the group that whoever corrects it couldn’t choose', async ({
  open,
  server,
}) => {
  const { id } = server.campaigns.all.find(({ title }) => title.startsWith('Connaissez-vous'))!
  // A group that isn't targetable stands for an audience that the form doesn't offer as a choice.
  const hidden = server.organisation.units.find(({ targetable }) => !targetable)!
  const secret = { target: 3, workspaces_target: [demoWorkspaces.committee] }
  const group = { target: 5, user_organizational_units_target: [hidden.id] }
  // The last column is the name that the person should read. For the committee's feed the manager
  // gets a number and a note, the admin its real name; the group is named even to the manager. `as
  // const` keeps the people as literal types for `open`.
  const cases = [
    ['manager', secret, `Data feed n° ${demoWorkspaces.committee} (non visible pour vous)`],
    ['admin', secret, server.workspaces.all.get(demoWorkspaces.committee)!.name],
    ['manager', group, hidden.name],
  ] as const
  for (const [index, [person, audience, name]] of cases.entries()) {
    server.campaigns.all.update(id, audience as object)
    const page = await open(person, `/dashboard/campaigns/create?type=product&id=${id}`)
    // The index gives each round a title of its own, so the card found after saving can't be that
    // of an earlier round.
    await page.getByLabel('Titre de la campagne').fill(`Jardin ${index}`)
    await press(page, 'Paramétrage')
    await expect(page.getByText(name, { exact: true })).toBeVisible()
    await press(page, 'Sauvegarder les modifications')
    await expect(cardOf(page, `Jardin ${index}`)).toContainText(`(${name})`)
    // Only the title was changed in the form, so the audience set on the server at the start of
    // the round must have come back unchanged.
    expect(server.campaigns.all.get(id)).toMatchObject(audience)
    await page.close()
  }
})

test('a mission loses stores that have sent something only after a question', async ({ open, server }) => {
  const page = await open('manager', '/dashboard/campaigns/mission/running')
  await press(cardOf(page, 'Vitrine de saison'), 'Modifier la mission')
  await press(page, 'Paramétrage')
  for (const store of ['Orival Toulouse', 'Orival Bordeaux']) await press(page, `Retirer ${store}`)
  await press(page, 'Sauvegarder les modifications')
  // Toulouse hasn't begun.
  await expect(page.getByRole('dialog')).toContainText('Retirer Orival Bordeaux de la mission ?')
  // Read again from the records at each call: 7 stores are still there while the question is open,
  // and 5 once it is confirmed, as both removals wait for the answer.
  const getStores = () => server.missions.all.find(({ title }) => title === 'Vitrine de saison')!.levels_target
  expect(getStores()).toHaveLength(7)
  await press(page, 'Confirmer')
  await expect(cardOf(page, 'Vitrine de saison')).not.toContainText('Bordeaux')
  expect(getStores()).toHaveLength(5)
})

test('a campaign is closed, copied and deleted from its card', async ({ open }) => {
  const page = await open('manager', '/posts')
  await press(page, /^Plus/)
  // The entry may be a link or a button, and either will do.
  await page
    .getByRole('link', { name: 'Gestion des campagnes' })
    .or(page.getByRole('button', { name: 'Gestion des campagnes' }))
    .click()
  await page.getByRole('link', { name: /Quorvel Market/ }).click()
  // The copy keeps this title, so the same locator serves for the running campaign, the closed one
  // and the draft.
  const card = cardOf(page, /Jardin serein/)
  await press(card, /points distribués/)
  await press(card.getByRole('row').nth(1), /^Modifier/)
  await page.getByPlaceholder('Nombre de points').fill('45')
  await press(page.getByRole('dialog').or(page.getByRole('alertdialog')), 'Modifier')
  // The total on the card has to follow the corrected line without a reload.
  await expect(card.getByText('285 points distribués')).toBeVisible()

  await press(card, 'Clôturer la campagne')
  // Without `exact`, 'Clôturer' would also match 'Clôturer la campagne' on the card.
  await page.getByRole('button', { name: 'Clôturer', exact: true }).click()
  await leaveLists(page)
  await expect(card).toBeHidden()
  await page.getByRole('link', { name: 'Clôturées' }).click()
  await press(card, 'Dupliquer')
  await expect(page.getByLabel('Titre de la campagne')).toHaveValue(/Jardin serein/)
  // Nothing is saved by hand here: the copy is left through 'Retour' and still has to be found
  // among the drafts.
  await press(page, 'Retour')
  await page.getByRole('link', { name: /Quorvel Market/ }).click()
  await page.getByRole('link', { name: 'Brouillons' }).click()
  await press(card, 'Supprimer la campagne')
  await page.getByRole('button', { name: 'Supprimer', exact: true }).click()
  await expect(page.getByText('La campagne a bien été supprimée.')).toBeVisible()
  await leaveLists(page)
  await expect(card).toBeHidden()
  // Goes back to the previous page.
  await press(page, 'Retour')
  await expect(page).toHaveURL(/campaigns\/home/)
  await press(page, 'Retour')
  await expect(page).toHaveURL(/\/posts/)

  // What stores have sent can be corrected for some days more.
  await page.goto('/dashboard/campaigns/mission/closed')
  await expect(cardOf(page, /Rangement de l’atelier/)).toContainText('Expiration le')
})

test('a film and pictures go with a survey, and stay when it is changed', async ({ open, server }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  // The name and type that the page sees are given apart from the file that is read, so one demo
  // file can stand in under another name.
  const send = async (button: string | RegExp, name: string, mimeType: string, file: string) => {
    const chooser = page.waitForEvent('filechooser')
    await press(page, button)
    await (await chooser).setFiles({ name, mimeType, buffer: readFileSync(`server/demo/files/${file}`) })
  }
  // Sends a file and waits for its name, `file[1]`, to appear. `send` alone is for the file whose
  // upload is held back.
  const choose = async (...file: Parameters<typeof send>) => {
    await send(...file)
    await expect(page.getByText(file[1], { exact: true })).toBeVisible()
  }
  await page.getByLabel('Titre de la campagne').fill('Quel vélo ?')
  await write(page, /Texte de motivation/, 'Regardez bien.')
  await choose('Sélectionner des fichiers', 'gestes.mp4', 'video/mp4', 'gestes.mp4')
  // A large file may arrive while one goes on writing.
  const letArrive = await holdBack(page, /\/api\/attachments(\?|$)/)
  await send('Sélectionner des fichiers', 'notice.pdf', 'application/pdf', 'rapport.pdf')
  await next(page)
  // The wait is set up before the answer is released, and the upload ends while the form shows
  // another step. Coming back must show the file, though its step wasn't on the screen when it
  // arrived.
  const arrived = page.waitForResponse(/\/api\/attachments(\?|$)/)
  letArrive()
  await arrived
  await press(page, 'Contenu général')
  await expect(page.getByText('notice.pdf', { exact: true })).toBeVisible()
  await press(page, 'Générer la miniature')
  // The first press opens a dialog and this one confirms the moment of the film. The shorter name
  // used above would also match this button, so it has to be pressed before the dialog is there.
  await press(page, 'Générer la miniature à partir de cet instant')
  await expect(page.getByRole('dialog')).toBeHidden()
  await next(page)
  await page.getByLabel('Question n°1 *').fill('Lequel ?')
  await choose(/^Mettre une image/, 'velo.png', 'image/png', 'velo-1.webp')
  await page.getByLabel('Pas de récompense').check()
  await next(page)
  await press(page, 'Lancer la campagne')

  const card = cardOf(page, 'Quel vélo ?')
  await press(card, 'Modifier la campagne')
  await press(page, 'Retirer notice.pdf')
  await press(page, 'Paramétrage')
  await press(page, 'Sauvegarder les modifications')
  await expect(card).toBeVisible()
  const { documentIds } = server.campaigns.all.find(({ title }) => title === 'Quel vélo ?')!
  // An array must match in length too: the film alone is left, and its poster has survived a
  // change that didn't concern it.
  expect(server.files.records(documentIds)).toMatchObject([{ name: 'gestes.mp4', poster: expect.any(String) }])

  const employee = await open('employee', '/campaigns/survey/running')
  await press(cardOf(employee, 'Quel vélo ?'), 'Répondre')
  const picture = employee.getByRole('dialog').locator('img')
  // `naturalWidth` stays 0 until a picture has loaded, and for a broken one, so a visible but
  // empty image doesn't pass.
  const isDrawn = (image: Locator) =>
    expect.poll(() => image.evaluate((element: HTMLImageElement) => element.naturalWidth)).toBeGreaterThan(0)
  await isDrawn(picture)
  await picture.click()
  await press(employee, 'Envoyer mes réponses')
  await expect(employee.getByText('Merci pour votre participation')).toBeVisible()
  // The manager's page dates from before the answer, so it is loaded again to get the count.
  await page.reload()
  await press(card, '1 réponse')
  await press(page, 'Résultats')
  const result = page.getByRole('dialog', { name: 'Résultats' }).getByRole('button', { name: /velo\.png.*100%/ })
  await isDrawn(result.locator('img'))
})

test('a super manager sees the figures of all campaigns, or only of their own', async ({ open }) => {
  const page = await open('admin', '/dashboard/campaigns/home')
  const tile = page.getByRole('link', { name: /Quorvel Market/ })
  const choice = page.getByRole('button', { name: /^Affichage/ })
  // The pattern asks for a number that doesn't start with 0: '0 campagne' fails and '12 campagnes'
  // passes. The change to zero further down means something only if there were campaigns at first.
  await expect(tile).toContainText(/\b[1-9]\d* campagne/)
  await expect(choice).toHaveText(/Toutes les campagnes/)
  // A choice that fails leaves the page as it was.
  await page.route(/count\/running/, (route) => route.abort(), { times: 1 })
  await choice.click()
  await press(page, 'Mes campagnes uniquement')
  await expect(page.getByText(/connexion/i).first()).toBeVisible()
  await expect(choice).toHaveText(/Toutes les campagnes/)
  await choice.click()
  await press(page, 'Mes campagnes uniquement')
  await expect(tile).toContainText('0 campagne')
  await page.reload()
  await expect(tile).toContainText('0 campagne')

  // The choice made for the figures must also hold for the activities, where it leaves an empty
  // list until it is changed back.
  await press(page, 'Choisir une action')
  await press(page, 'Activités')
  await expect(page.getByText('Aucune activité pour le moment')).toBeVisible()
  await choice.click()
  await press(page, 'Toutes les campagnes')
  await expect(page.getByRole('button', { name: /opportunité/ }).first()).toBeVisible()
})

test('a survey says what it still lacks, and shows its manager what was answered', async ({ open }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  await page.getByLabel('Titre de la campagne').fill('Le jour de la fête')
  await write(page, /Texte de motivation/, 'Donnez votre avis.')
  await next(page)
  // Goes past the content step with nothing in it, so that the last step has a missing
  // questionnaire to report.
  await next(page)
  // Each problem is a button that leads to the field to be filled in. The keyboard typing that
  // follows depends on the focus having arrived there.
  await press(page, "La campagne n'a pas de questionnaire.")
  await expect(page.getByLabel('Question n°1 *')).toBeFocused()
  await page.keyboard.type('Quel jour ?')
  await press(page, 'Ajouter une question')
  await page.getByLabel('Question n°2 *').fill('Quelle envie ?')
  await page.getByLabel('Type', { exact: true }).nth(1).selectOption('Intervalle')
  // Max is given without Min, so the interval is incomplete and gets reported later, after the
  // empty answers of the first question.
  await page.getByLabel('Max *').fill('20')
  await next(page)
  await press(page, /chacune avec un texte/)
  await expect(page.getByPlaceholder('Réponse n°1')).toBeFocused()
  await page.keyboard.type('Vendredi')
  await page.keyboard.press('Enter')
  await expect(page.getByPlaceholder('Réponse n°2')).toBeFocused()
  await page.keyboard.type('Samedi')
  await press(page, 'Paramétrage')
  await press(page, /Un intervalle doit avoir/)
  await expect(page.getByLabel('Min *')).toBeFocused()
  await page.keyboard.type('10')
  await page.getByLabel('Rendre la question conditionnelle').check()
  // The question is chosen but not the answer that it depends on, which is the next gap to be
  // reported.
  await page.getByLabel('Question *', { exact: true }).selectOption('Quel jour ?')
  await press(page, 'Paramétrage')
  await press(page, /dont dépend chaque question conditionnelle/)
  await expect(page.getByLabel('Réponse *', { exact: true })).toBeFocused()
  await page.getByLabel('Réponse *', { exact: true }).selectOption('Vendredi')
  await next(page)
  await press(page, 'La campagne doit avoir une récompense.')
  await expect(page.getByLabel('Nombre de points')).toBeFocused()
  await page.getByLabel('Pas de récompense pour cette campagne').check()
  // The last problem led back to the step with the reward, so the form has to go forward once more
  // before the launch.
  await next(page)
  await press(page, 'Lancer la campagne')
  await expect(cardOf(page, 'Le jour de la fête')).toContainText('0 réponse')

  const employee = await open('employee', '/campaigns/survey/running')
  await press(cardOf(employee, 'Le jour de la fête'), 'Répondre')
  await employee.getByRole('dialog').getByLabel('Vendredi').check()
  await press(employee, 'Envoyer mes réponses')
  await expect(employee.getByText('Merci pour votre participation')).toBeVisible()

  await page.reload()
  await press(cardOf(page, 'Le jour de la fête'), '1 réponse')
  await press(page, 'Résultats')
  await expect(page.getByRole('dialog', { name: 'Résultats' })).toContainText('100%')
})

test('a campaign goes on when its form is left while it is launched: its end is told elsewhere, and it is in the list', async ({
  open,
  server,
}) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  // Fills in a short survey, launches it and returns while the sending is still held back. The
  // caller decides when to release it with the returned function.
  const launch = async (title: string) => {
    await page.getByLabel('Titre de la campagne').fill(title)
    await write(page, /Texte de motivation/, 'Donnez votre avis.')
    await next(page)
    await page.getByLabel('Question n°1 *').fill('Quel jour ?')
    await page.getByPlaceholder('Réponse n°1').fill('Vendredi')
    await page.getByLabel('Pas de récompense').check()
    await next(page)
    const letArrive = await holdBack(page, /\/api\/dashboard\/surveys\/campaigns(\?|$)/)
    await press(page, 'Lancer la campagne')
    // The form is inert while it is being sent, which proves that the launch is under way before
    // the test leaves the page.
    await expect(page.locator('form[inert]')).toBeVisible()
    return letArrive
  }
  const letArrive = await launch('Le jour du pique-nique')
  // Moves inside the running application. Loading the address anew would end the script that is
  // waiting for the answer.
  await goWithin(page, '/dashboard/campaigns/survey/running')
  await expect(page.getByText('L’enregistrement continue')).toBeVisible()
  // Waits until the list has been drawn; before that, a count of 0 for the new campaign would hold
  // for an empty page as well.
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(cardOf(page, 'Le jour du pique-nique')).toHaveCount(0)
  letArrive()
  await expect(page.getByText('C’est bien enregistré')).toBeVisible()
  await expect(cardOf(page, 'Le jour du pique-nique')).toBeVisible()

  await page.goto('/dashboard/campaigns/create?type=survey')
  const letRefuse = await launch('Le jour du départ')
  // The refusal is arranged while the sending is held, so it has to be in place before `letRefuse`
  // lets it go on.
  await page.request.post('/test/answer', {
    data: { method: 'POST', path: '/dashboard/surveys/campaigns', status: 422 },
  })
  await goWithin(page, '/posts')
  await expect(page.getByText('L’enregistrement continue')).toBeVisible()
  letRefuse()
  await expect(page.locator('.toast', { hasText: /Le jour du départ.*a échoué/ })).toBeVisible()
  expect(server.campaigns.all.find(({ title }) => title === 'Le jour du départ')).toBeUndefined()
  // After a refusal the form must offer the typed text again, as the server has kept nothing of
  // it.
  await goWithin(page, '/dashboard/campaigns/create?type=survey')
  await expect(page.getByLabel('Titre de la campagne')).toHaveValue('Le jour du départ')
})

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  test('a launched campaign and a new form whose answers were lost are no drafts after a reload', async ({ open }) => {
    const page = await open('admin', '/dashboard/campaigns/create?type=survey')
    page.on('dialog', (dialog) => dialog.accept())
    const title = page.getByLabel('Titre de la campagne')
    await title.fill('Le thé')
    await write(page, /Texte de motivation/, 'Une tasse ?')
    await next(page)
    await page.getByLabel('Question n°1 *').fill('Avec du lait ?')
    await page.getByPlaceholder('Réponse n°1').fill('Un nuage')
    await page.getByLabel('Pas de récompense').check()
    await next(page)
    const launch = await loseAnswer(page, 'POST', /\/surveys\/campaigns$/)
    await press(page, 'Lancer la campagne')
    await launch.isStored()
    // The server has stored the campaign, but the page goes away without an answer, so the browser
    // still holds the text as if it had not been sent.
    await page.goto('about:blank') // it is closed before anybody knows
    await launch.restore()
    await page.goto('/dashboard/campaigns/create?type=survey')
    await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
    // The form must come back empty: offering the text again would invite a second launch of the
    // same campaign.
    await expect(title).toHaveValue('')

    await page.goto('/admin/forms/add')
    const name = page.getByLabel('Nom du formulaire')
    await name.fill('Le goûter')
    await page.getByLabel('Type du champ').selectOption('text')
    await page.getByRole('button', { name: 'Ajouter', exact: true }).click()
    const save = await loseAnswer(page, 'POST', /\/workspaces\/forms$/)
    await press(page, 'Sauvegarder les champs')
    await save.isStored()
    await page.goto('about:blank')
    await save.restore()
    await page.goto('/admin/forms/add')
    await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
    // Back to the name of a new form, so the stored one isn't taken for an unfinished draft.
    await expect(name).toHaveValue('Nouveau formulaire')
  })
})

test('a brand names the campaigns that lose it before it is deleted', async ({ open, server }) => {
  const { id } = server.store
    .collection<{ id: number; name: string }>('brands')
    .find(({ name }) => name === 'Orival Jardin')!
  const campaign = server.campaigns.all.find((one) => one.type === 'social' && server.campaigns.isRunning(one))!
  // Links a running campaign to the brand, so that the test knows which title the question must
  // contain.
  server.campaigns.all.update(campaign.id, { brand: { id } })
  const page = await open('admin', '/admin/brands')
  // The brand without the campaign comes first and must not name it, which shows that the list is
  // made for the brand in question.
  for (const [name, isNamed] of [
    ['Orival Maison', false],
    ['Orival Jardin', true],
  ] as const) {
    await page
      .getByRole('row', { name })
      .getByRole('button', { name: /^Supprimer/ })
      .click()
    const question = page.getByRole('dialog')
    await expect(question).toContainText(name)
    // `innerText` is read once without retrying, so the wait for the brand's name on the line
    // before makes sure that the question is there.
    expect((await question.innerText()).includes(campaign.title!)).toBe(isNamed)
    await question.getByRole('button', { name: 'Fermer' }).click()
    await expect(question).toHaveCount(0)
  }

  const answer = await holdBack(page, /api\/dashboard\/socials/)
  // Listens before the click, so that the page is left with the request for the campaigns truly on
  // its way.
  const isAsked = page.waitForRequest(/api\/dashboard\/socials/)
  await page
    .getByRole('row', { name: 'Orival Jardin' })
    .getByRole('button', { name: /^Supprimer/ })
    .click()
  await isAsked
  await goWithin(page, '/admin/organizational-units')
  await expect(page.getByRole('heading', { name: "Groupes d'utilisateurs" })).toBeVisible()
  answer()
  // Gives the late answer time to have an effect; checked at once, the absence of a dialog would
  // prove nothing.
  await settle(page)
  await expect(page.getByRole('dialog')).toHaveCount(0) // it would be about a page that they have left
})
