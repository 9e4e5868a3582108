/*
 * Plays through a browser what managers, assistants and referrers do with what campaigns bring in.
 * Pages are opened per person with `open`, driven by their French labels, and compared with the
 * records behind `server` where the page alone can't prove the outcome. Several tests keep two
 * people's pages open at once, so the order of steps decides what a page already knows. Refusals,
 * a lost session and a colleague's decision are brought about on the server or in the cookies,
 * between two presses.
 */
import { idOf, type Submit } from '../server/records/campaigns'
import { closeReminder, demoPassword, emailOf, expect, test } from './fixtures'

test('a manager hires one candidate and refuses another, with words for both sides', async ({ open, server }) => {
  const { campaigns, mails } = server
  // The id is split off so that the copy inserted below doesn't carry the first application's id.
  const [{ id: _id, ...first }] = campaigns.submits.filter(({ kind }) => kind === 'application')
  // The copy is shallow, so the nested object is rebuilt; writing the new name onto it would
  // rename the applicant in `first` too.
  const application = { ...first.application!, first_name: 'Ulysse', email: 'ulysse@exemple.test' }
  const second = campaigns.submits.insert({ ...first, application })
  const page = await open('manager', `/dashboard/activities/home?campaignType=recruiting`)
  // Role names match by substring unless `exact` is set, so a plain 'Oui' would also match a
  // button such as 'Oui fortement'.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await page.getByRole('button', { name: /Candidature de Gwenaël/ }).click()
  await press('Candidat embauché')
  await expect(page.getByLabel('Message pour le coopteur')).toHaveValue(/Gwenaël Tanguy nous rejoint/)
  await press('Envoyer')
  await expect(page.getByText('Cette candidature a été traitée')).toBeVisible()
  await expect(page.getByText(/Gwenaël Tanguy nous rejoint/)).toBeVisible()

  await page.getByRole('button', { name: /Candidature de Ulysse/ }).click()
  await press('Candidat refusé')
  await press('Oui')
  await page.getByLabel('Message pour le candidat').fill('Merci, et bonne chance.')
  // A refusal keeps what was typed.
  const path = `/dashboard/recruitments/${idOf(second)}/campaigns/submits/rejects`
  await page.request.post('/test/answer', { data: { method: 'POST', path, status: 500 } })
  // Waiting starts together with the press, as a quick answer could pass before a later wait.
  // Without waiting at all, the next check would succeed before the failure has reached the page.
  await Promise.all([page.waitForResponse(/rejects(\?|$)/), press('Envoyer')])
  await expect(page.getByLabel('Message pour le candidat')).toHaveValue('Merci, et bonne chance.')
  await press('Envoyer')
  await expect(page.getByText('Cette candidature a été traitée')).toBeVisible()
  expect(campaigns.submits.get(second.id)!.status).toBe(2)
  // One entry shows that the failed attempt sent no mail and that the second press sent a single
  // one.
  expect(mails.all.filter(({ to }) => to === application.email).map(({ text }) => text)).toEqual([
    'Merci, et bonne chance.',
  ])
})

test('whoever is put in charge of a campaign finds what came in, in the menu and on its card', async ({
  open,
  server,
}) => {
  const { campaigns, people } = server
  const { id } = campaigns.all.find(({ title }) => title.startsWith('Connaissez-vous'))!
  const page = await open('employee', '/campaigns/product/running')
  const card = page.getByRole('article').filter({ hasText: 'Jardin serein' })
  await card.waitFor()
  const form = `/dashboard/campaigns/create?type=product&id=${id}`
  const manager = await open('manager', form)
  await manager.getByRole('button', { name: 'Paramétrage' }).click()
  await manager.getByLabel('Choisir des personnes en charge').check()
  await manager.getByRole('combobox', { name: 'Personnes chargées' }).fill('Camille Rous')
  await manager.getByRole('option', { name: 'Camille Roussel' }).click()
  await manager.keyboard.press('Escape')
  await manager.getByRole('button', { name: 'Sauvegarder les modifications' }).click()
  // The press returns before the server has stored the change, hence the poll.
  await expect.poll(() => campaigns.all.get(id)!.assistantIds).toEqual([people.byName(emailOf('employee'))!.id])

  // This page was loaded before the employee was put in charge, so it is loaded again.
  await page.reload()
  await page.getByRole('button', { name: 'Plus...' }).click()
  await page.getByRole('link', { name: 'Gestion des campagnes' }).click()
  await page.getByRole('button', { name: /Nouvelle opportunité par/ }).click()
  await expect(page.getByRole('heading', { name: "Informations sur l'opportunité" })).toBeVisible()

  await page.goto('/campaigns/product/running')
  await card.getByRole('button', { name: 'Voir les statistiques' }).click()
  await expect(page).toHaveURL(new RegExp(`activities/home\\?campaignId=${id}`))
  await expect(page.getByRole('button', { name: /Nouvelle opportunité/ })).toHaveCount(1)
  await page.getByRole('button', { name: 'Retour' }).click()
  await card.waitFor()

  // Taking the choice back has to empty the stored list, not just hide the names in the form.
  await manager.goto(form)
  await manager.getByRole('button', { name: 'Paramétrage' }).click()
  await manager.getByLabel('Choisir des personnes en charge').uncheck()
  await manager.getByRole('button', { name: 'Sauvegarder les modifications' }).click()
  await expect.poll(() => campaigns.all.get(id)!.assistantIds).toEqual([])
})

test('a lost session or another manager leaves no question behind, and no word is lost', async ({ open, server }) => {
  const [{ id }] = server.campaigns.submits.filter(({ kind }) => kind === 'application')
  // The cast lets `idOf` be called with an id alone; should it come to read other fields of a
  // Submit, this line breaks at run time, not in the type check.
  const page = await open('manager', `/dashboard/activities/home/view/${idOf({ id } as Submit)}`)
  const words = page.getByLabel('Message pour le coopteur')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await press('Candidat embauché')
  await words.fill('Merci, <Anaïs> !')
  // The open page isn't told that its session is gone; the next sending is the first to find out.
  await page.context().clearCookies()
  await press('Envoyer')
  await page.getByLabel('Adresse email').fill(emailOf('manager'))
  await expect(words).toBeHidden()
  await page.getByLabel('Mot de passe', { exact: true }).fill(demoPassword)
  await press('Se connecter')
  await closeReminder(page)
  await press('Candidat embauché')
  await expect(words).toHaveValue('Merci, <Anaïs> !')

  // Changes the record while the question is still open on the page, as if a colleague had
  // answered first.
  server.campaigns.submits.update(id, { status: 2, isHired: false })
  await press('Envoyer')
  // The `s` flag lets the dot cross line breaks between the notice and the words that were typed.
  await expect(page.getByRole('dialog')).toContainText(/Déjà refusé par un collègue.*Merci, <Anaïs> !/s)
  await press('Fermer')
  await expect(page.getByText('Cette candidature a été traitée')).toBeVisible()
  await expect(words).toBeHidden()
})

test('whoever has shared a job says what they think of the candidate, and hears from its managers', async ({
  open,
}) => {
  const referrer = await open('admin', '/ranking')
  const entry = referrer.getByRole('article').filter({ hasText: 'Ludivine' })
  await expect(entry.getByRole('link', { name: 'www.linkedin.com/in/ludivine.cartier' })).toHaveAttribute(
    'href',
    'https://www.linkedin.com/in/ludivine.cartier',
  )
  await entry.getByRole('button', { name: 'Oui fortement' }).click()

  const manager = await open('manager', '/posts')
  await manager.getByRole('button', { name: 'Plus...' }).click()
  await manager.getByRole('link', { name: 'Gestion des campagnes' }).click()
  await manager.getByRole('heading', { name: 'Tableau de bord' }).waitFor()
  await manager.getByRole('button', { name: 'Choisir une action' }).click()
  await manager.getByRole('button', { name: 'Activités' }).click()
  await manager.getByRole('button', { name: /Ludivine Cartier/ }).click()
  await expect(manager.getByText('Sophie recommande vivement cette personne')).toBeVisible()
  await manager.getByRole('button', { name: 'Écrire un commentaire' }).click()
  // The text is typed with the bare keyboard, so it would go elsewhere if the field lacked the
  // focus.
  await expect(manager.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  await manager.keyboard.type('Nous la rencontrons jeudi')
  await manager.getByRole('button', { name: 'Envoyer' }).click()

  await referrer.getByRole('button', { name: /Notifications/ }).click()
  await referrer.getByText(/vous a écrit à propos de « Chef de rayon/).click()
  await expect(referrer.getByText('Nous la rencontrons jeudi')).toBeVisible()

  // Candidates who haven't given their consent yet aren't shown.
  await manager.getByRole('button', { name: /Candidature proposée par/ }).click()
  await expect(manager.getByText("Une candidature est en attente d'acceptation")).toBeVisible()
})
