/*
 * Plays whole journeys through the campaign pages in a browser, from surveys, quizzes and
 * referrals to shares, badges and the ranking. A test opens a page for each person with `open`,
 * works through the labels and roles shown there, and may turn to `server` to prepare data or to
 * compare what was stored. Some keep several pages open side by side, and then the order of steps
 * across these pages is what is being tested. Waits for a request, a response or a popup are set
 * up before the step that causes them. Locators are looked up anew at each use, so one `form`
 * stands for whichever dialog is open.
 */
import type { Page } from '@playwright/test'
import { demoPassword, emailOf, expect, goWithin, holdBack, listen, phone, stirUntil, test } from './fixtures'

const cardOf = (page: Page, title: RegExp) => page.getByRole('article').filter({ hasText: title })
/**
 * A name given as a string matches any button whose name contains it, whatever the case. The click
 * fails when several buttons match, so callers narrow `place` to a card or dialog, or give a
 * longer name.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
/** Replaces the next answer of the server. */
const refuseOnce = (page: Page, method: string, path: string) =>
  page.request.post('/test/answer', { data: { method, path: `/api${path}`, status: 500, body: {}, times: 1 } })

test('a survey keeps its answers when the server refuses them, and thanks once', async ({ open, server }) => {
  const page = await open('employee', '/campaigns/survey/running')
  const card = cardOf(page, /salle de pause/)
  await press(card, 'Répondre')
  const form = page.getByRole('dialog')
  // Kept as a locator, so it also finds the button of the dialog that is opened again after the
  // reload.
  const send = form.getByRole('button', { name: 'Envoyer mes réponses' })
  await form.getByLabel('En ville').check()
  await form.getByLabel(/Qu’est-ce qui vous ferait rester/).fill('Un bon café')
  await expect(send).toBeDisabled()
  // Typing an own answer also ticks it.
  await form.getByPlaceholder('Ma réponse').fill('Une bibliothèque')
  await expect(form.getByLabel('Autre chose')).toBeChecked()

  // A reload and a failed request keep the answers.
  await page.reload()
  await press(card, 'Répondre')
  await expect(form.getByLabel(/Qu’est-ce qui vous ferait rester/)).toHaveValue('Un bon café')
  // Only one answer is replaced, so the first click below fails and the second reaches the real
  // handler with the same answers.
  await refuseOnce(page, 'POST', '/dashboard/surveys/campaigns/submits')
  await send.click()
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  await expect(form.getByPlaceholder('Ma réponse')).toHaveValue('Une bibliothèque')
  // Listening starts after the error was seen, so this catches the second request and not the
  // refused one. Started after the click, it could miss the request.
  const sent = page.waitForRequest(/surveys\/campaigns\/submits/)
  await send.click()
  // Sliders that weren't moved count as 0.
  const { obfuscated_data: body } = (await sent).postDataJSON()
  // The answers travel as base64 around percent-encoded JSON, so they are unpacked in that order,
  // `atob` first. The text is compared as a fragment because the body holds the other answers too.
  expect(decodeURIComponent(atob(body))).toContain('"answer":{"0":0,"1":0,"2":0}')
  await expect(page.getByText('Vous avez gagné 15 points')).toBeVisible()
  await page.keyboard.press('Escape')

  const { submits } = server.campaigns
  const { campaignId } = submits.all().at(-1)!
  // The first three submits (index 0 to 2) become anonymous, the others bear a name, and all of
  // them are marked as not shown. The results must still count 25 participants, whatever the mix.
  for (const [index, { id }] of server.campaigns.submitsOf(campaignId).entries())
    submits.update(id, { isAnonymous: index < 3, isShown: false })
  await press(card, 'Résultats')
  await expect(page.getByRole('dialog').getByText('25 participants')).toBeVisible()
  await page.keyboard.press('Escape')
  await press(card, 'Voir et modifier mes réponses')
  await expect(form.getByPlaceholder('Ma réponse')).toHaveValue('Une bibliothèque')
  await expect(form.getByLabel('Autre chose')).toBeChecked()
  // This choice takes the question about staying away, so which questions are asked depends on the
  // answers given so far.
  await form.getByLabel('Dehors').check()
  await expect(form.getByLabel(/Qu’est-ce qui vous ferait rester/)).toBeHidden()
  await send.click()
  await expect(form).toBeHidden()
  // The number is still 25 after the second sending: changed answers replace the earlier submit
  // instead of adding a 26th.
  await expect(card.getByText('25 réponses')).toBeVisible()
})

test.describe('where questions have ids', () => {
  // The option holds for the whole group, which is why the tests that need it stand in a
  // `describe` of their own.
  test.use({ habit: 'local' })

  test('a survey changes and ends while people fill it in, and nothing goes astray', async ({ open, server }) => {
    // Builds a question whose answers get ids made from the question's id and their own title:
    // 'where' and 'Dehors' give 'whereDehors'. These ids stay the same when a title or a position
    // changes, and the steps below rely on that.
    const ask = (id: string, type: 'text' | 'radio', title: string, ...answers: string[]) => ({
      id,
      title,
      type: { type, label: '' },
      answers: answers.map((each) => ({ id: id + each, title: each })),
    })
    const questions = [
      ask('who', 'text', 'Qui mange avec vous ?'),
      ask('where', 'radio', 'Où mangez-vous ?', 'Dedans', 'Dehors'),
      ask('what', 'text', 'Qu’est-ce qui manque ?'),
    ]
    // The owner is borrowed from a survey that is already there, so the new one belongs to
    // somebody who exists.
    const { ownerId } = server.campaigns.all.find(({ type }) => type === 'survey')!
    const { id } = server.campaigns.all.insert({
      type: 'survey',
      title: 'Nos pauses',
      text: '<p>Dites-nous.</p>',
      status: 2,
      target: 1,
      reward: 5,
      ownerId,
      created_at: server.now(),
      questions,
    })
    const form = `/dashboard/campaigns/create?type=survey&id=${id}`
    // Both forms are loaded before anything is changed. The colleague's copy therefore still has
    // three questions when the manager has already removed one, which is what the later save has
    // to cope with.
    const [manager, colleague] = [await open('manager', form), await open('admin', form)]
    const page = await open('employee', `/campaigns/campaign/survey/${id}`, phone)
    await press(cardOf(page, /Nos pauses/), 'Répondre')
    const answers = page.getByRole('dialog')
    await answers.getByLabel(/Qui mange/).fill('Les collègues du jardin')
    await answers.getByLabel('Dehors').check()
    await answers.getByLabel(/Qu’est-ce qui/).fill('Un parasol')

    // The form is closed while the questions change, and taken up again.
    await page.keyboard.press('Escape')
    const save = async (one: Page) => {
      await press(one, 'Paramétrage')
      await press(one, 'Sauvegarder les modifications')
    }
    await press(manager, 'Contenu spécifique')
    await manager
      .getByRole('button', { name: /Retirer la question/ })
      .first()
      .click()
    await save(manager)
    // The new address shows that the save has gone through. Without this wait the employee could
    // open the survey before its questions have changed.
    await expect(manager).toHaveURL(/running/)
    await press(cardOf(page, /Nos pauses/), 'Répondre')
    await expect(answers.getByText(/Les questions ont changé/)).toBeVisible()
    // The removed question's answer stays readable as plain text, so nothing the employee wrote
    // vanishes without notice.
    await expect(answers.getByText('Les collègues du jardin')).toBeVisible()
    // The question about the place has moved from second to first, and its tick has moved along.
    // Answers kept by position would now belong to the wrong question.
    await expect(answers.getByLabel('Dehors')).toBeChecked()
    // The colleague has opened the form before, and changes another question and the title.
    await colleague.getByLabel('Titre de la campagne').fill('Nos pauses d’été')
    await press(colleague, 'Contenu spécifique')
    // In the colleague's outdated form the last question is still the third, though the server
    // holds only two by now.
    await colleague.getByRole('textbox', { name: /Question n°3/ }).fill('Que manque-t-il ?')
    await save(colleague)
    // The employee's dialog stays open all the while and takes over the new wording without a
    // reload. The answer stays because the question was reworded, not replaced.
    await expect(answers.getByLabel(/Que manque-t-il/)).toHaveValue('Un parasol')
    await expect(answers).toContainText('Nos pauses d’été')
    // Both edits survive: the manager's removal isn't undone by the colleague's older copy, and
    // the colleague's new wording is there. The store can be read at once, as the employee's page
    // has just shown the change.
    expect(server.campaigns.all.get(id)!.questions!.map(({ title }) => title)).toEqual([
      'Où mangez-vous ?',
      'Que manque-t-il ?',
    ])

    // The first answer comes while the manager adds a question.
    await manager.goto(form)
    await press(manager, 'Contenu spécifique')
    await press(manager, 'Ajouter une question')
    await manager.getByRole('textbox', { name: /Question n°3/ }).fill('Et après ?')
    // The question about the place has a first answer with the same placeholder. The new question
    // comes after it, hence `last`.
    await manager.getByPlaceholder('Réponse n°1').last().fill('Une sieste')
    // The submit has to land between the manager's edit and the save, so the points are awaited
    // before `save` is called.
    await press(answers, 'Envoyer mes réponses')
    await expect(page.getByText('Vous avez gagné 5 points')).toBeVisible()
    await save(manager)
    // The save doesn't go straight through now that an answer exists. Going back must find the
    // added question still filled in, and the second save then offers to store the rest.
    await press(manager, 'Revenir au formulaire')
    await press(manager, 'Contenu spécifique')
    await expect(manager.getByRole('textbox', { name: /Question n°3/ })).toHaveValue('Et après ?')
    await save(manager)
    await press(manager, 'Enregistrer le reste')
    await expect(manager).toHaveURL(/running/)
    // A choice is stored as its index and a text as it is: 'Dehors' is the second of two answers,
    // hence 1. There are two entries, so neither the removed question nor the one the manager
    // tried to add has left a trace.
    expect(server.campaigns.submitsOf(id)[0].answers!.map(({ answer }) => answer)).toEqual([1, 'Un parasol'])

    await colleague.goto(`/campaigns/campaign/survey/${id}`)
    await press(cardOf(colleague, /Nos pauses/), 'Répondre')
    await colleague
      .getByRole('dialog')
      .getByLabel(/Que manque-t-il/)
      .fill('Du calme')
    // The employee leaves the answers to write a comment, so that the campaign ends while one
    // person has an unsent answer and another an unsent comment.
    await page.keyboard.press('Escape')
    await cardOf(page, /Nos pauses/)
      .getByRole('button', { name: 'Écrire un commentaire' })
      .click()
    await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill('Et du thé')
    await press(cardOf(manager, /Nos pauses/), 'Clôturer la campagne')
    // Without `exact` the name would also match the button 'Clôturer la campagne', which contains
    // it.
    await manager.getByRole('button', { name: 'Clôturer', exact: true }).click()
    await expect(colleague.getByText(/campagne est terminée/)).toBeVisible()
    await expect(colleague.getByLabel(/Que manque-t-il/)).toHaveValue('Du calme')
    // The `s` flag lets the dot run across line breaks. The pattern also fixes the order: the
    // unsent comment first, the notice after it.
    await expect(cardOf(page, /Nos pauses/)).toContainText(/Et du thé.*campagne est terminée/s)
    await colleague.keyboard.press('Escape')
    // The card offers no further answer once the dialog is closed, though the typed text was kept
    // until then.
    await expect(cardOf(colleague, /Nos pauses/).getByRole('button', { name: 'Répondre' })).toBeHidden()
  })
})

test('a quiz is celebrated once its points are claimed, and leads to a friend', async ({ open }) => {
  const page = await open('employee', '/campaigns/product/running')
  const card = cardOf(page, /Jardin serein/)
  await press(card, 'Répondre')
  const form = page.getByRole('dialog')
  // Ticks one choice per question and moves on. The button of the last question bears the other
  // name, so the same loop also asks for the result.
  const answer = async (...choices: string[]) => {
    for (const choice of choices) {
      await form.getByLabel(choice).check()
      await form.getByRole('button', { name: /Question suivante|Connaitre le résultat/ }).click()
    }
  }
  await answer('Deux')
  await page.keyboard.press('Tab') // from the top of the next question
  // One press of Tab reaches the first choice, so the focus was moved to the new question and not
  // left on a button that is gone.
  await expect(form.getByLabel('Elle reste sur place')).toBeFocused()
  await answer('Elle est emportée', 'À tout moment')
  // The first round differs from the second only in its first choice, 'Deux' instead of 'Quatre',
  // and that is enough to miss the reward.
  await press(page, 'Retenter ma chance')
  // Has to be in place before the last choice is confirmed, because that click claims the points.
  await refuseOnce(page, 'POST', '/dashboard/users/rewards/product')
  await answer('Quatre', 'Elle est emportée', 'À tout moment')
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  // This check passes at once when nothing is shown, so it comes after the error: by then the
  // refused claim has been dealt with.
  await expect(page.getByText(/Vous avez gagné/)).toBeHidden()
  // Asking for the result again repeats the claim alone, without going through the questions a
  // second time.
  await press(page, 'Connaitre le résultat')
  await expect(page.getByText('Vous avez gagné 30 points')).toBeVisible()
  await expect(page.getByText(/un bon d’achat de 40 €/)).toBeVisible()

  await page.getByRole('dialog').getByRole('button', { name: 'Faire profiter un proche' }).click()
  const send = form.getByRole('button', { name: 'Faire profiter ce proche' })
  await form.getByLabel('Prénom').fill('Odile')
  // 'Prénom' contains 'nom' too, so a loose match could find both fields.
  await form.getByLabel('Nom *', { exact: true }).fill('Fabre')
  await form.getByLabel('Adresse e-mail').fill('odile.fabre@exemple.test')
  // Eight digits where ten are asked for. All else is filled in, so the number is what keeps the
  // button disabled; with '70' added there are ten.
  await form.getByLabel(/Téléphone/).fill('06 12 34 56')
  await form.getByLabel('Code postal').fill('44000')
  await form.getByLabel('Surface du jardin').selectOption('Plus de 500 m²')
  await form.getByLabel(/J'ai obtenu le consentement/).check()
  await expect(send).toBeDisabled()
  await expect(form.getByLabel(/Téléphone/)).toHaveAccessibleDescription(/Dix chiffres/)
  await form.getByLabel(/Téléphone/).fill('06 12 34 56 70')
  await send.click()
  // The refusal comes from the first address. The message must be in view and the focus on that
  // field, so that it can be corrected at once.
  await expect(form.getByText(/existe déjà/)).toBeInViewport()
  await expect(form.getByLabel('Adresse e-mail')).toBeFocused()
  await form.getByLabel('Adresse e-mail').fill('paule@exemple.test')
  await send.click()
  await expect(page.getByText('Vous avez gagné 50 points')).toBeVisible()
})

test('friends are written to, also those whose address was typed and left', async ({ open, server }) => {
  // The non-null assertion relies on the prepared data holding a campaign with this field set.
  const campaign = server.campaigns.all.find(({ email_opportunity: byMail }) => Boolean(byMail))!
  const page = await open('employee', '/campaigns/product/running')
  await press(page, 'Offrir un arbre')
  const form = page.getByRole('dialog')
  // A coupon is refused with status 200.
  await form.getByLabel(/mail/).first().fill('sans.publicite@exemple.test')
  await press(form, 'Offrir un arbre')
  await expect(page.getByText("Cette personne ne souhaite pas recevoir d'email")).toBeVisible()
  // The refused address stays in the field, where it can be corrected.
  await expect(form.getByLabel(/mail/).first()).toHaveValue('sans.publicite@exemple.test')

  // Without a coupon the form takes several addresses in one combobox. The change is made in the
  // store, so the page is loaded again to get it.
  server.campaigns.all.update(campaign.id, { has_coupon: false, user_emails: ['odile@exemple.test'] })
  await page.reload()
  await press(page, 'Offrir un arbre')
  // Leaving the field with Tab turns what was typed into entries. The second text holds two
  // addresses, split at the semicolon and freed of the name and angle brackets. That makes four
  // entries, 'jo@' included.
  for (const typed of ['lise@exemple.test', 'Odile <odile@exemple.test>; sans.publicite@exemple.test', 'jo@']) {
    await form.getByRole('combobox').fill(typed)
    await page.keyboard.press('Tab')
  }
  // A normal click would wait for the button to become enabled. Forcing it skips that wait and
  // shows that the click still explains what is wrong.
  await form.getByRole('button', { name: 'Offrir un arbre' }).click({ force: true }) // it is grey
  await expect(form.getByText("Ce n'est pas une adresse email : jo@")).toBeVisible()
  await press(form, 'Retirer jo@')
  await press(form, 'Offrir un arbre')
  // Four entries less 'jo@' make 3.
  await expect(page.getByText(/un email à 3 personnes/)).toBeVisible()
  await press(page, 'OK')
  await expect(page.getByText('Vous avez gagné 20 points')).toBeVisible()
  // Two of the three are stored: whoever wants no e-mail is left out here, while the sender was
  // told of three people.
  expect(server.campaigns.submitsOf(campaign.id)[0].emails).toEqual(['lise@exemple.test', 'odile@exemple.test'])
})

test('a candidate is referred in two steps, and leaves with the one who signs out', async ({ open, server }) => {
  const page = await open('employee', '/campaigns/recruiting/running', phone)
  const form = page.getByRole('dialog')
  const next = form.getByRole('button', { name: 'Étape suivante' })
  await press(cardOf(page, /Chef de rayon/), 'Proposer une candidature')
  await form.getByLabel('Prénom').fill('Lise')
  // The loose match finds 'Prénom' first, so the family name is the second field, index 1.
  await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
  await form.getByLabel('Adresse email').fill('sans.publicite@exemple.test')
  await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
  await form.getByLabel(/J'ai obtenu le consentement/).check()
  await next.click()
  // The button is below the faulty field, which must scroll into view.
  await expect(form.getByText(/ne souhaite pas recevoir d'email/)).toBeInViewport()
  await expect(form.getByLabel('Adresse email')).toBeFocused()
  await form.getByLabel('Adresse email').fill('lise.roy@exemple.test')
  await next.click()
  await form.getByLabel('Travail').check()

  await page.reload()
  await press(cardOf(page, /Chef de rayon/), 'Proposer une candidature')
  await expect(form.getByLabel('Prénom')).toHaveValue('Lise')
  // The draft brings back the names and even the choice of the second step, but not the consent,
  // which has to be given again after a reload.
  await expect(next).toBeDisabled()
  await form.getByLabel(/J'ai obtenu le consentement/).check()
  await next.click()
  await expect(form.getByLabel('Travail')).toBeChecked()
  // The same button leads on from the first step and sends the form from the second.
  await next.click()
  await expect(page.getByText('Vous avez gagné 100 points')).toBeVisible()
  await press(page.getByRole('dialog'), 'Proposer une candidature')
  // Sending clears the draft. The name typed next belongs to a new one, which the following steps
  // change and then hand over to another user.
  await expect(form.getByLabel('Prénom')).toHaveValue('')
  await form.getByLabel('Prénom').fill('Paule')

  // The manager asks for something else meanwhile.
  const offer = server.campaigns.all.find(({ title }) => title.startsWith('Chef de rayon'))!
  // Chosen before the questions change, to have a value that could get lost or end up in the wrong
  // field.
  await form.getByLabel('Permis').selectOption('B')
  // The new input goes in front, which shifts the existing ones by one place. If values were kept
  // by position, the new field would take over its neighbour's; it has to be empty while 'Permis'
  // still says 'B'.
  server.campaigns.all.update(offer.id, {
    custom_inputs: [{ label: 'Langues', type: 'text' }, ...offer.custom_inputs!],
  })
  // Writing to the store doesn't announce the change, so the readers of the campaign are notified
  // separately.
  server.live.notify(server.campaigns.readers(offer), 'update_campaign', { type: 'recruiting', campaignId: offer.id })
  await stirUntil(page, () => expect(form.getByLabel('Langues')).toHaveValue('', { timeout: 1000 }))
  await expect(form.getByLabel('Permis')).toHaveValue('B')
  await expect(form.getByLabel('Prénom')).toHaveValue('Paule')

  // Requests made through `page.request` share the cookies of the page. The user therefore changes
  // within the same browser, and what the employee left in it must not show up for the manager.
  await page.request.post('/api/user/logout')
  await page.request.post('/api/login_check', { data: { _username: 'manager@demo.test', _password: demoPassword } })
  await page.goto('/campaigns/recruiting/running')
  await press(cardOf(page, /Chef de rayon/), 'Proposer une candidature')
  await expect(form.getByLabel('Prénom')).toHaveValue('')

  // Colleagues refer people by a post, as far as they may write there.
  const { id: internalWorkspaceId } = server.workspaces.all.find(({ name }) => name === 'Emploi et mobilité')!
  server.campaigns.all.update(offer.id, { internalWorkspaceId })
  // The same link shows the manager the field for a post, and the employee the usual form. `as
  // const` keeps the names as literal types instead of plain strings.
  for (const [who, field] of [
    ['manager', 'Exprimez-vous !'],
    ['employee', 'Prénom'],
  ] as const) {
    const window = await open(who, `/campaigns/campaign/recruiting/${offer.id}`)
    await press(cardOf(window, /Chef de rayon/), 'Proposer une candidature')
    await expect(window.getByRole('dialog').getByLabel(field)).toBeVisible()
  }
})

test('whoever is referred is asked by e-mail, and forgotten without an answer', async ({ open, server, clock }) => {
  const admin = await open('admin', '/admin/rgpd')
  await admin.getByLabel(/Durée de conservation/).fill('5')
  await admin.getByLabel(/formulaire de cooptation/).fill('Prévenez la personne avant tout.')
  await press(admin, 'Enregistrer')
  await expect(admin.getByText('enregistré', { exact: false })).toBeVisible()

  const page = await open('employee', '/campaigns/recruiting/running')
  const form = page.getByRole('dialog')
  async function refer(name: string) {
    await press(cardOf(page, /Chef de rayon/), 'Proposer une candidature')
    await expect(form.getByText('Prévenez la personne avant tout.')).toBeVisible()
    await form.getByLabel('Prénom').fill(name)
    await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
    await form.getByLabel('Adresse email').fill(`${name}.roy@exemple.test`)
    await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
    await form.getByLabel(/J'ai obtenu le consentement/).check()
    await press(form, 'Étape suivante')
    await form.getByLabel('Travail').check()
    await press(form, 'Étape suivante')
    await expect(page.getByText('Vous avez gagné 100 points')).toBeVisible()
    await page.keyboard.press('Escape')
    const mail = server.mails.all.find(({ to }) => to === `${name}.roy@exemple.test`)!
    expect(mail.text).toContain('Vos données ne servent qu’à ce recrutement.')
    return { mail, submit: server.campaigns.submits.all().at(-1)! }
  }
  const lise = await refer('Lise')
  const paule = await refer('Paule')
  expect([lise, paule].map(({ submit }) => submit.isAwaited)).toEqual([true, true])

  // Opened with `null` in place of a user, as the candidate comes by the link in the e-mail alone.
  const candidate = await open(null, lise.mail.links[0].address)
  expect(server.campaigns.submits.get(lise.submit.id)?.isAwaited).toBe(true) // a mail program may have looked
  // Opening the link has left the submit waiting; it takes this click to agree.
  await candidate.getByRole('button').click()
  await expect(candidate.getByText('nous vous contacterons')).toBeVisible()

  // Those who were asked are forgotten all the same.
  await admin.getByLabel('Activé').uncheck()
  await press(admin, 'Enregistrer')
  // Asks the server until the setting is really gone, so that the clock isn't moved before.
  await expect.poll(() => server.campaigns.protectionOf('recruiting')).toBeNull()
  // Six days in milliseconds, one more than the 5 entered above.
  await clock.forward(6 * 86_400_000)
  await candidate.goto(paule.mail.links[0].address)
  await expect(candidate.getByText('vos données ont été effacées')).toBeVisible()
  const keptOf = ({ submit }: typeof lise) => server.campaigns.submits.get(submit.id)?.application?.email
  // Lise agreed and is kept. Paule didn't, so her address is gone, although the setting was
  // switched off before her time ran out.
  expect([keptOf(lise), keptOf(paule)]).toEqual(['Lise.roy@exemple.test', undefined])
})

test('the points for one form wait until the next one is closed', async ({ open }) => {
  const page = await open('employee', '/campaigns/recruiting/running')
  const form = page.getByRole('dialog')
  const points = page.getByText('Vous avez gagné 100 points')
  await press(cardOf(page, /Chef de rayon/), 'Proposer une candidature')
  await form.getByLabel('Prénom').fill('Lise')
  await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
  await form.getByLabel('Adresse email').fill('lise.roy@exemple.test')
  await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
  await form.getByLabel(/J'ai obtenu le consentement/).check()
  await press(form, 'Étape suivante')
  await form.getByLabel('Travail').check()
  // Set up before the form is sent, so that the answer stays out until `letArrive` is called and
  // another form can be opened in between.
  const letArrive = await holdBack(page, /recruitments\/campaigns\/submits/)
  await press(form, 'Étape suivante')
  await page.keyboard.press('Escape')
  await goWithin(page, '/campaigns/survey/running')
  await press(cardOf(page, /salle de pause/), 'Répondre')
  const isStored = page.waitForResponse(/recruitments\/campaigns\/submits/)
  letArrive()
  await isStored
  await form.getByLabel('En ville').check()
  // A count of zero passes at once, so it is checked only after the response has come and one more
  // step was taken in the open form.
  await expect(points).toHaveCount(0)
  await page.keyboard.press('Escape')
  await expect(points).toBeVisible()
})

test('what is shared, liked and commented shows on every card at once', async ({ open }) => {
  const [page, other] = [await open('employee', '/posts'), await open('manager', '/campaigns/social/running')]
  // The campaign is shown among the posts of the feed.
  const card = cardOf(page, /Trois couleurs, et le salon change/)
  await card.scrollIntoViewIfNeeded()
  const theirs = cardOf(other, /Trois couleurs, et le salon change/)
  // Reads the first counter on the manager's card, while the like is given on the employee's page.
  // The manager's page isn't reloaded, so the number can only rise if the change is brought to it.
  const count = async () =>
    Number(
      await theirs
        .locator('.counters')
        .getByText(/^\s*\d+/)
        .first()
        .innerText(),
    )
  const before = await count()
  await card.locator('.actions').getByRole('button', { name: "J'aime" }).click()
  await expect.poll(count).toBe(before + 1)
  await theirs.locator('.actions').getByRole('button', { name: 'Commenter' }).click()
  await theirs.getByRole('textbox').fill('Merci à toutes et tous')
  await press(theirs, 'Envoyer')
  await expect(card.getByText('Merci à toutes et tous')).toBeVisible()

  // Puts a recorder in place of the browser's sharing, which a test couldn't operate.
  // `Object.assign` returns the navigator, which is truthy, so the expression yields the array.
  // The handle refers to that array in the page, and reading it later includes addresses added
  // since.
  const shared = await page.evaluateHandle(() => {
    const addresses: string[] = []
    return Object.assign(navigator, { share: async ({ url }: ShareData) => void addresses.push(url!) }) && addresses
  })
  await press(card, 'Partager')
  await expect(page.getByRole('button', { name: 'Copier le lien' })).toBeVisible()
  await press(page, 'Autre') // the browser's own sheet
  await expect(page.getByText('20 points en attente')).toBeVisible()
  expect((await shared.jsonValue()).join()).toContain('/partage/')
  await page.keyboard.press('Escape')

  await press(card, 'Partager')
  // Set on the context because the popup is a page of its own, which a route on `page` wouldn't
  // cover. The empty answer keeps the test from calling the real site.
  await page.context().route(/linkedin/, (route) => route.fulfill({ body: '' }))
  const popup = page.waitForEvent('popup')
  await press(page, 'LinkedIn')
  // The shared link is a parameter of the popup's address, so its slashes appear as %2F.
  expect((await popup).url()).toContain(encodeURIComponent('/partage/'))
  // Still 20 and not 40: sharing the same campaign a second time adds no more points.
  await expect(page.getByText('20 points en attente')).toBeVisible()
  await press(page.getByRole('dialog'), 'Voir mon classement')
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveCount(3)

  await press(other, 'Accéder à')
  await press(other, 'Les badges')
  await expect(other).toHaveURL(/badges/)
  // Takes a badge that isn't highlighted yet. The count at the end is then exactly one, so a badge
  // highlighted earlier can't have stayed so beside it.
  const badge = other
    .getByRole('button', { name: /^Mettre ce badge en avant|^Mettre en avant/, pressed: false })
    .first()
  await badge.click()
  await press(other.getByRole('dialog'), 'Mettre en avant')
  await expect(other.getByRole('main').getByRole('button', { pressed: true })).toHaveCount(1)
})

test('what a campaign shares is seen, played or read, each in its place', async ({ open, server }) => {
  const { campaigns, files } = server
  const idsOf = (type: RegExp) => files.attachments.filter((file) => type.test(file.type)).map(({ id }) => id)
  // Needs two images, a video and a PDF among the attachments. `map` also passes an index, which
  // `idsOf` ignores.
  const [[picture, other], [film], [document]] = [/^image/, /^video/, /pdf$/].map(idsOf)
  const running = campaigns.all.find(({ type, status }) => type === 'social' && status === 2)!
  // The film and the document are put between the two images. The viewer must still count 'Image
  // 1/2' and '2/2', which shows that it goes through the images alone.
  campaigns.all.update(running.id, { socialMediaIds: [picture, film, document, other], linkId: null })
  const page = await open('employee', '/campaigns/social/running')
  const card = cardOf(page, new RegExp(running.title))
  await expect(card.getByRole('button', { name: /^Lire/ })).toHaveCount(1)
  await expect(card.getByRole('button', { name: /\.pdf$/ }).first()).toBeVisible()
  // Listening has to begin before the viewer opens, so that nothing announced is missed.
  const said = await listen(page)
  await card.locator('button', { hasText: 'Voir le diaporama' }).click()
  const viewer = page.getByRole('dialog', { name: 'Image 1/2' })
  await press(viewer, 'Suivant')
  // The dialog's name changes with the image, so `viewer` no longer matches and a new locator is
  // needed.
  await expect(page.getByRole('dialog', { name: 'Image 2/2' }).getByRole('img')).toBeVisible()
  await expect.poll(async () => (await said.jsonValue()).join()).toContain('Photo 2 sur 2')
})

test('a link to a mission leads those who carry it out to it, and others to what came in', async ({ open, server }) => {
  const { id, title } = server.campaigns.all.find(({ type }) => type === 'mission')!
  const page = await open('employee', `/campaigns/campaign/mission/${id}`)
  await expect(page.getByRole('dialog', { name: title })).toBeVisible()
  await expect(await open('manager', `/campaigns/campaign/mission/${id}`)).toHaveURL(/missions\/dashboard\/inbox/)
})

test.describe('where the server says which campaign has changed', () => {
  test.use({ habit: 'local' })

  test('a campaign that ends while one reads the list takes no other along', async ({ open, server }) => {
    const { all } = server.campaigns
    const survey = all.find(({ type, is_event }) => type === 'survey' && !is_event)!
    // The copied id is overwritten with `undefined`, so the 24 copies don't all carry that of the
    // original.
    for (let number = 1; number <= 24; number++)
      all.insert({ ...survey, id: undefined, title: `Sondage n° ${number}.` })
    const page = await open('employee', '/campaigns/survey/running')
    const titles = page.getByRole('main').getByText(/^Sondage n° /)
    await expect(titles.first()).toBeVisible()
    // The change is announced over the live connection, so the status may only be changed once the
    // server counts the employee as connected.
    await expect.poll(() => server.live.isConnected(server.people.byName(emailOf('employee'))!.id)).toBe(true)
    const { id, title } = all.find((each) => each.title === 'Sondage n° 20.')!
    const renewal = page.waitForResponse(new RegExp(`/surveys/${id}/campaign`))
    // This page is opened for its session alone: the status is changed by a request and not by
    // clicks.
    const admin = await open('admin', '/posts')
    await admin.request.put(`/api/campaign/${id}/status`, { data: { id, status: 3 } })
    await page.keyboard.press('Shift')
    await renewal
    // The wheel acts on what lies under the pointer, so that is placed over the page first.
    await page.mouse.move(640, 400)
    await expect(async () => {
      await page.mouse.wheel(0, 5000)
      // The set counts a title once, even if its card appears twice. Adding the ended campaign's
      // title gives 24 whether its card is still there or not: 23 others and this one. If another
      // card had gone missing, the sum would stay at 23. `toPass` repeats the scrolling until the
      // whole list is loaded.
      expect(new Set(await titles.allTextContents()).add(title!).size).toBe(24)
    }).toPass()
  })
})

test('the ranking shows the period chosen last, whole on a phone', async ({ open, server }) => {
  for (const period of ['ALL', 'CURRENT_YEAR', 'CURRENT_QUARTER', 'CURRENT_MONTH'])
    server.settings.setFlag(`HAS_RANK_${period}`, true)
  const page = await open('employee', '/ranking', phone)
  await press(page, 'Voir le classement général')
  const ranking = page.getByRole('dialog')
  // The ratio of 1 asks for the whole text to be in view, so points cut off at the edge of the
  // phone would fail.
  await expect(ranking.getByText(/^\d+ pts$/).first()).toBeInViewport({ ratio: 1 })

  // The month's answer is held until the year has been chosen. It then arrives last, and must not
  // bring the month back.
  const release = await holdBack(page, /global\/rank\?filter=MONTH/)
  const late = page.waitForResponse(/filter=MONTH/)
  await ranking.getByRole('tab', { name: 'Sur le mois' }).click()
  const year = ranking.getByRole('tab', { name: "Sur l'année" })
  await year.click()
  await expect(year).toHaveAttribute('aria-selected', 'true')
  release()
  await (await late).finished()
  // The tab is already the right one, so the check below would pass before the page has handled
  // the late answer. A frame and 50 ms give it time to go wrong.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 50))))
  await expect(year).toHaveAttribute('aria-selected', 'true')
})

test('answers that were to bear no name get none when a manager switches that off meanwhile', async ({
  open,
  server,
}) => {
  const { campaigns } = server
  const survey = campaigns.all.insert({
    type: 'survey',
    title: 'Nos horaires',
    text: '<p>Dites-nous.</p>',
    status: 2,
    target: 1,
    anonymous: true,
    ownerId: 2,
    created_at: server.now(),
    questions: [{ title: 'Partez-vous trop tard ?', type: { type: 'text', label: '' } }],
  })
  const page = await open('employee', `/campaigns/campaign/survey/${survey.id}`, phone)
  await press(cardOf(page, /Nos horaires/), 'Répondre')
  const form = page.getByRole('dialog')
  await form.getByLabel(/Partez-vous/).fill('Oui, à cause du chef')
  await form.getByLabel(/anonyme/i).check()
  // Changed in the store without notifying anyone, so the open form still sends the answer as
  // anonymous.
  campaigns.all.update(survey.id, { anonymous: false })
  await press(form, 'Envoyer mes réponses')
  await expect(form.getByText("Cette enquête n'est plus anonyme")).toBeVisible()
  await expect(form.getByText('portera votre nom')).toBeVisible()
  // The notice has been seen by now, so an empty list means that the answer was refused and not
  // merely that it is on its way.
  expect(campaigns.submitsOf(survey.id)).toEqual([])
  // Having been told that the name will show, the employee sends again, and only this time
  // something is stored, with `isAnonymous` false.
  await press(form, 'Envoyer mes réponses')
  await expect.poll(() => campaigns.submitsOf(survey.id)).toMatchObject([{ isAnonymous: false }])
})

test('no "?" stands alone on the last line of a title, however wide that is', async ({ open }) => {
  const page = await open('employee', '/campaigns/survey/running')
  const alone = await page
    .getByRole('article')
    .getByRole('heading')
    .first()
    .evaluate((title) => {
      // Setting the text leaves a single text node, which `firstChild` and the offsets below rely
      // on. The heading keeps its own styles.
      title.textContent = 'Quel est votre geste préféré pour le jardin ?'
      const text = title.firstChild as Text
      const getTop = (index: number) => {
        const range = document.createRange()
        range.setStart(text, index)
        range.setEnd(text, index + 1)
        return range.getBoundingClientRect().top
      }
      // The widths run from 160 to 359 pixels, one by one, so each possible line break within them
      // is met.
      const widths = Array.from({ length: 200 }, (_, index) => 160 + index)
      return widths.filter((width) => {
        title.style.width = `${width}px`
        // Compares the '?' with the last letter of 'jardin', two places before it, and skips the
        // space between. If the '?' lies lower, it stands alone, and the width is returned so that
        // a failure names it.
        return getTop(text.length - 1) > getTop(text.length - 3)
      })
    })
  expect(alone).toEqual([])
})
