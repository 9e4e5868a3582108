/*
 * Follows a recommendation from the advisor's form through the relative's answer to the colleague
 * who takes the lead over and the status that closes it; shorter tests cover folders, refusals,
 * figures and the wording of the mail. People act in separate pages on one server, and its records
 * and stored mails connect them: the link in a mail opens the next person's page, and
 * `Sponsorship` reads or changes the leads directly. The long test depends on its order, as each
 * part works on the lead that the part before has left. Between the steps, requests are broken
 * off, held or refused to see what survives.
 */
import type { RunningServer } from '../server/app'
import { Sponsorship, expired } from '../server/records/sponsorship'
import { emailOf, expect, phone, test } from './fixtures'

/**
 * Looks in the newest mail, so it has to be called before another one is sent. It throws if there
 * is no mail or no link with exactly this label.
 */
const findLink = ({ mails }: RunningServer, label: string) =>
  mails.all
    .all()
    .at(-1)!
    .links.find((link) => link.label === label)!.address

test('a recommendation is accepted on a phone, changes hands and ends with a contract', async ({
  open,
  request,
  server,
}) => {
  const advisor = await open('employee', '/palvoren')
  const dialog = advisor.getByRole('dialog')
  const done = advisor.getByRole('definition').first()
  // `textContent` reads once, and an element that is still empty would count as 0. Hence the wait
  // for a digit.
  await expect(done).toHaveText(/\d/)
  const before = Number(await done.textContent())
  await advisor.getByRole('button', { name: 'Ouvrir un formulaire Palvoren' }).click()
  // The client's region is known by its name, the relative's by being the last one.
  const [client, relative] = [
    dialog.getByRole('region', { name: 'Mon client', exact: true }),
    dialog.getByRole('region').last(),
  ]
  // Without `exact`, "Nom" would also find "Prénom".
  await client.getByPlaceholder('Nom', { exact: true }).fill('Roy')
  await client.getByLabel('Prénom').fill('Anne')
  await relative.getByLabel('Mme').check()
  await relative.getByPlaceholder('Nom', { exact: true }).fill('Noël')
  await relative.getByLabel('Prénom').fill('Jeanne')
  const contact = relative.getByLabel('Téléphone ou email')
  // A remark behind the number is refused, while the slash and dots of the number below are
  // accepted.
  await contact.fill('06 12 34 56 78 (soir)')
  await relative.getByLabel('Sa situation').selectOption('J’aménage mon jardin')
  // `force` skips Playwright's checks of whether the button can be clicked, and the click is made
  // whatever state it is in.
  await dialog.getByRole('button', { name: 'Valider' }).click({ force: true })
  await expect(relative).toContainText('Écrivez un numéro de téléphone seul')
  await contact.fill('0475/12.34.56')
  await expect(relative).not.toContainText('Écrivez un numéro de téléphone seul')
  // In the end the relative has an email address, and the server's mails are where the proposal is
  // looked for below.
  await contact.fill('jeanne.noel@exemple.test')

  // Closing the dialog and a lost connection keep the form.
  const send = async (answer: string) => {
    await dialog.getByRole('button', { name: 'Valider' }).click()
    const choice = advisor.getByRole('button', { name: answer, exact: true })
    await choice.click()
    await expect(choice).toHaveCount(0) // the next question looks the same
  }
  // Answering no sends nothing and leaves the form filled for the next attempt.
  await send('Non')
  await advisor.context().setOffline(true)
  await send('Oui') // the question comes first: what waits for the line needs nobody any more
  await expect(advisor.getByText('votre envoi partira dès son retour').last()).toBeVisible()
  await expect(relative.getByLabel('Prénom')).toHaveValue('Jeanne')
  // Nobody presses again: the waiting form has to leave by itself once the line is back.
  await advisor.context().setOffline(false)
  await expect(dialog).toHaveCount(0)
  // Exactly one more than before, so the declined attempt and the wait without a line haven't
  // added leads of their own.
  await expect(done).toHaveText(`${before + 1}`)

  const page = await open(null, findLink(server, 'Voir la proposition'), phone)
  const accept = page.getByRole('button', { name: 'Accepter et télécharger le guide' })
  // The guide stands in a list that fails at first.
  await page.route('**/public/client/programs', (route) => route.abort(), { times: 1 })
  // The route came after the first load, so the list has to be requested again to meet its one
  // failure.
  await page.reload()
  await page.getByLabel('Prénom').fill('Jeanne-Marie')
  // The relative corrects the first name, and the text follows while they type.
  await expect(page.getByText('Jeanne-Marie, Anne Roy nous a parlé')).toBeVisible()
  await accept.click()
  await expect(page.getByText('Vous devez accepter les conditions')).toBeVisible()
  await page.getByRole('checkbox').check()
  // Breaks off the acceptance itself. The page has to stay usable, so that the same button works
  // once the route is gone.
  await page.route('**/public/lead/**', (route) => route.abort())
  await accept.click()
  await expect(page.getByText("Une erreur s'est produite")).toBeVisible()
  await page.unroute('**/public/lead/**')
  const download = page.waitForEvent('download')
  await accept.click()
  expect((await download).suggestedFilename()).toBe('Guide Orival.docx')
  // After a reload the answer can't come from the page's memory, so the server must have stored
  // the acceptance.
  await page.reload()
  await expect(page.getByRole('heading')).toHaveText("Vous avez déjà accepté d'être recontacté·e.")

  // The lead made above is the newest, hence the last of the list.
  const { id } = new Sponsorship(server).leads.all().at(-1)!
  const colleague = await open('manager', `/palvoren/lead?id=${id}&preempt=1`)
  await colleague.getByRole('button', { name: 'Confirmer' }).click()
  const note = colleague.getByLabel('Envoyer un note')
  await note.fill('Préfère être appelée le soir')
  // The note hasn't been sent yet, so the reload shows that the draft is kept. Sending it then has
  // to empty the field.
  await colleague.reload()
  await expect(note).toHaveValue('Préfère être appelée le soir')
  await colleague.getByRole('button', { name: 'Envoyer', exact: true }).click()
  await expect(note).toHaveValue('')
  // Whoever comes back to the window before the line does goes on with the lead.
  await colleague.route(`**/sponsorship/lead/${id}`, (route) => route.abort(), { times: 1 })
  const lost = colleague.waitForEvent('requestfailed')
  // Imitates the return to the window, which makes the page ask for the lead again. `void` keeps
  // the event's result from being handed back to the test.
  await colleague.evaluate(() => void dispatchEvent(new Event('focus')))
  // Going on earlier would test nothing, as the failure might come after the transfer.
  await lost
  await colleague.getByRole('button', { name: 'Transférer le lead' }).click()
  await colleague.getByRole('combobox').fill('Camille Rou')
  await colleague.getByRole('option', { name: /Camille Roussel/ }).click()
  const hand = colleague.getByRole('dialog').getByRole('button', { name: 'Valider' })
  // The server is told to refuse the next transfer with this message. The refusal is used up by
  // the first click, and the second goes through with the colleague still chosen.
  const refusal = { status: 400, body: { message: 'Camille est en congé' } }
  await request.post(`${server.url}/test/answer`, {
    data: { method: 'put', path: `/sponsorship/lead/owner/${id}`, ...refusal },
  })
  await hand.click()
  await expect(colleague.getByText('Camille est en congé')).toBeVisible()
  await hand.click()
  // Whoever has given the lead away can still see who manages it, but no longer write notes.
  await expect(note).toHaveCount(0)
  await expect(colleague.getByText('Reco gérée par : Camille Roussel')).toBeVisible()

  await advisor.goto('/palvoren')
  await advisor.getByRole('link', { name: /Jeanne-Marie Noël/ }).click()
  await expect(advisor.getByText('Préfère être appelée le soir')).toBeVisible()
  await advisor.getByRole('button', { name: 'Changer le statut' }).click()
  // Whoever comes back to a status before it is stored is asked for its date once.
  let goOn = () => {}
  // Holds the first change of status until `goOn` is called. `times: 1` in the route lets the
  // later ones pass.
  const isHeld = new Promise<void>((resolve) => (goOn = resolve))
  await advisor.route(`**/lead/status/${id}`, (route) => isHeld.then(() => route.fallback()), { times: 1 })
  // The third press returns to the first status while that one is still under way. The date must
  // then be asked for once, not for both presses.
  for (const status of ['Prendre des nouvelles', 'Perdu', 'Prendre des nouvelles'])
    await advisor.getByRole('button', { name: status }).click()
  goOn()
  // This date lies before the earliest one allowed, so the dialog stays open and names the limit.
  await advisor.getByRole('dialog').getByRole('combobox').fill('15/01/2026')
  await advisor.getByRole('button', { name: 'Valider' }).click()
  await expect(advisor.getByRole('dialog')).toContainText('Choisissez une date à partir du')
  // Cancelling leaves the lead free for another status.
  await advisor.getByRole('button', { name: 'Annuler' }).click()
  await advisor.getByRole('button', { name: 'Gagné' }).click()
  await expect(advisor.getByRole('button', { name: 'En cours' })).toBeVisible()
  // The page may show the new status before the record has it, so the record is polled.
  await expect.poll(() => new Sponsorship(server).leads.get(id)?.status).toBe(5)
})

test('folders for recommendations that lie in others show as well, and the way to all of them', async ({
  open,
  server,
}) => {
  const { categories } = server.sharedDocuments
  // Marks the folders that lie in others and leaves those at the top unmarked. A search that
  // started from marked top folders would find none of the five.
  for (const { id, parentId } of categories.all()) categories.update(id, { is_for_palvoren: parentId !== null })
  const page = await open('manager', '/palvoren')
  const folders = page.getByRole('region', { name: 'Espace ressources' })
  await expect(folders.getByRole('listitem')).toHaveCount(5)
  await folders.getByRole('link', { name: 'Voir toutes les ressources' }).click()
  await expect(page).toHaveURL(/\/shared\/documents$/)
})

test('a link to take over a lead says when a colleague works on it', async ({ open, server }) => {
  const sponsorship = new Sponsorship(server)
  const manager = server.people.byName(emailOf('manager'))!
  // Picks a lead that the manager may not read, which stands here for one that a colleague works
  // on.
  const { id } = sponsorship.leads.find((lead) => !sponsorship.mayRead(lead, manager))!
  const page = await open('manager', `/palvoren/lead?id=${id}&preempt=1`)
  await expect(page.getByText('Vous ne pouvez pas récupérer ce lead')).toBeVisible()
  await expect(page).toHaveURL(/\/palvoren$/)
})

test('whoever is recommended may refuse, and reads it when it is too late', async ({ open, server }) => {
  const sponsorship = new Sponsorship(server)
  const client = sponsorship.clients.find(({ status }) => status === 2)!
  const page = await open(null, `/public/refuse/sponsor?id=${client.id}`, phone)
  // Declining to refuse shows the personal data instead. Going back returns to the question, which
  // can then be answered the other way.
  await page.getByRole('button', { name: 'Non', exact: true }).click()
  await expect(page.getByText('Voici vos données personnelles')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Oui', exact: true }).click()
  await expect(page.getByRole('heading')).toHaveText("Vous avez refusé d'être recontacté.")

  const late = sponsorship.clients.find(({ status }) => status === expired)!
  await page.goto(`/public/landing?id=${late.id}`)
  await expect(page.getByRole('heading')).toHaveText('La demande de parrainage a expiré')
  // Accepts the expired request directly in the records. The refusal below has to be possible even
  // after an acceptance.
  sponsorship.accept(late, true)
  await page.goto(`/public/refuse/sponsor?id=${late.id}`)
  await page.getByRole('button', { name: 'Oui', exact: true }).click()
  await expect(page.getByRole('heading')).toHaveText("Vous avez refusé d'être recontacté.")
  await page.goto('/public/landing?id=1')
  await expect(page.getByRole('heading')).toHaveText("Cette demande de parrainage n'existe pas ou plus.")
  // Some servers still send its status.
  const answer = { ...sponsorship.toPublic(client), error: true, status: 2 }
  await page.route('**/sponsorship/public/client/*', (route) => route.fulfill({ json: answer }))
  await page.reload()
  await expect(page.getByRole('heading')).toHaveText("Cette demande de parrainage n'existe pas ou plus.")
})

test('figures lead from a sector to its advisors and back', async ({ open }) => {
  // The period spans a hundred years, so the figures don't depend on the day on which the test
  // runs.
  const page = await open('manager', '/palvoren/metrics?period=custom&startDate=2000-01-01&endDate=2100-01-01')
  const rows = page.getByRole('row')
  await page.getByRole('button', { name: 'Ouest' }).click()
  await expect(page.getByRole('heading', { name: 'Secteur : Ouest' })).toBeVisible()
  await page.getByRole('button', { name: 'Orival Nantes' }).click()
  await expect(rows.filter({ hasText: 'Camille Roussel' })).toBeVisible()
  // One step back leads from the advisors in Nantes to the list of places, where Rennes stands as
  // well.
  await page.goBack()
  await expect(rows.filter({ hasText: 'Orival Rennes' })).toBeVisible()
  await page.getByLabel('Période').selectOption('Le mois dernier')
  // Another period must not lose the chosen sector: its id stays in the address.
  await expect(page).toHaveURL(/levels\?period=last_month&levelId=/)

  // The figures are closed to an employee, who is led to the posts.
  const employee = await open('employee', '/palvoren/metrics/users')
  await expect(employee).toHaveURL(/\/posts$/)
})

test('an administrator words the mail with its links', async ({ open, server }) => {
  const page = await open('admin', '/admin/sponsorship-client')
  const dialog = page.getByRole('dialog').first()
  const row = page.getByRole('row').filter({ hasText: 'Jardin clé en main' })
  // One step down makes this row the last, which the next line confirms.
  await row.getByRole('button', { name: /Descendre/ }).click()
  await expect(page.getByRole('row').last()).toContainText('Jardin clé en main')
  await row.getByRole('button', { name: /diter|Modifier/ }).click()
  await dialog.getByRole('button', { name: 'Lien de refus' }).click()
  // The angle brackets test that the label is escaped on its way into the mail's HTML.
  await page.getByPlaceholder('Libellé du lien').fill('Pas <maintenant>')
  await page.getByRole('button', { name: 'Valider' }).click()
  await dialog.getByRole('tab', { name: 'Template' }).click()
  await dialog.getByLabel('Header landing').fill('Un jardin pour la vie')
  // Has to listen before the click, or the file chooser could open unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await dialog.locator('button', { hasText: 'Ajouter une pièce jointe' }).first().click()
  // The content is just the word "logo" and no real image, as the test looks at nothing but the
  // file's name.
  await (await chooser).setFiles({ name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from('logo') })
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  // The closed dialog is the sign that saving is done, and the record can be read.
  await expect(dialog).toHaveCount(0)
  const { email_content, template } = new Sponsorship(server).programs.get(1)!
  // The link to the form has to be kept, with the refusal link after it. The `s` flag lets the
  // dots run across line breaks, and `<maintenant>` must appear as `&lt;maintenant&gt;`.
  expect(email_content).toMatch(/href="\[lien formulaire\]".*href="\[lien refus\]"[^>]*>Pas &lt;maintenant&gt;<\/a>/s)
  expect(template).toMatchObject({ header_landing: 'Un jardin pour la vie', logo: { custom_name: 'logo.png' } })
})
