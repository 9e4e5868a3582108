/*
 * Plays what owners, managers and readers do with a workspace: rename it, change who takes part,
 * mute, follow and filter it, accept suggested posts, and gain or lose rights. Tests open pages as
 * demo users and act through menus and dialogs, found by their French names. Where the screen
 * can't tell enough, they read or change the records of the running server directly. Tests of live
 * changes first wait until the reader's connection stands, and several tests reload to tell what
 * was stored from what was merely displayed.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, test } from './fixtures'
import { aimAndPress } from './presses'
import { getPlaceMenu } from './screens'

const main = (page: Page) => page.getByRole('main')
/**
 * Opens the menu of the place and presses one entry. The exact name keeps a longer entry that
 * contains the same words from matching. The menu must be closed when this is called, as the first
 * click is meant to open it.
 */
const choose = async (page: Page, option: string) => {
  await getPlaceMenu(page).click()
  await page.getByRole('button', { name: option, exact: true }).click()
}

test('the owner of a workspace renames it, sees who takes part, and changes that', async ({ open, server }) => {
  const page = await open('manager', `/posts/category/1/workspace/${demoWorkspaces.voice}`)
  await choose(page, 'Modifier le data feed')
  const settings = page.getByRole('dialog', { name: 'Gestion du data feed' })
  await settings.getByLabel('Nom du data feed').fill('Boîte à idées')
  await settings.getByLabel('Seuls les contributeurs peuvent commenter').check()
  // Leaving with changed fields raises a question instead of closing the dialog. Staying must keep
  // both changes, since they are submitted afterwards without being entered again.
  await page.keyboard.press('Escape')
  const question = page.getByRole('dialog', { name: /abandonner/ })
  await question.getByRole('button', { name: 'Rester' }).click() // the typed text is kept
  await settings.getByRole('button', { name: 'Valider' }).click()
  await expect(settings).toBeHidden()
  await expect(main(page).getByRole('heading', { name: 'Boîte à idées' })).toBeVisible()
  // The name also stands on the cards of the posts, which have to follow the heading without a
  // reload.
  await expect(main(page).locator('.list article').first()).toContainText('Boîte à idées')
  await page.reload()
  await expect(main(page).getByRole('heading', { name: 'Boîte à idées' })).toBeVisible()

  await choose(page, 'Gérer les participants')
  const people = page.getByRole('dialog', { name: 'Gérer les participants' })
  const managers = people.getByLabel('Gestionnaires du data feed')
  await expect(people.getByLabel('Contributeurs')).toHaveValue(/employee@demo\.test/)
  await expect(managers).toHaveCount(0) // the workspace has neither a form nor statuses
  await expect(people).toContainText(/région.* un administrateur peut donner les droits/)
  // One address per line: the first exists, the second doesn't. The answer must count and name
  // only the unknown one.
  await people.getByLabel('Contributeurs').fill('admin@demo.test\npersonne@demo.test')
  await people.getByRole('button', { name: 'Valider' }).click()
  await expect(people.getByText('1 contributeur non existant : personne@demo.test')).toBeVisible()
  // Filling replaces the whole text, so the list submitted now holds the employee alone. With the
  // owner that makes the 2 contributors counted below; the administrator entered before is no
  // longer among them.
  await people.getByLabel('Contributeurs').fill('employee@demo.test') // who is out by now
  await people.getByRole('button', { name: 'Valider' }).click()
  await expect(people).toBeHidden()
  await main(page).getByRole('button', { name: '2 contributeurs' }).click() // the owner still is one
  await expect(page.getByRole('dialog', { name: /Contributeurs Boîte à idées/ }).getByRole('listitem')).toHaveCount(2)
  // Reads the server's own record to see that the box ticked in the first dialog was stored, and
  // that changing the participants afterwards didn't reset it.
  const voice = server.workspaces.all.get(demoWorkspaces.voice)!
  expect(voice.only_writer_can_comment).toBe(true)
})

test.describe('where the server tells of new rights', () => {
  test.use({ habit: 'local' })

  test('whoever may write from now on, or no longer, or only write, sees it without a reload', async ({
    open,
    server,
  }) => {
    const path = `/posts/category/1/workspace/${demoWorkspaces.voice}`
    // The employee's page is the one watched. The manager's serves to send requests with a
    // manager's session, so nothing is pressed in it.
    const [page, manager] = [await open('employee', path), await open('manager', '/posts')]
    const write = main(page).locator('button.card')
    await expect(write).toBeVisible()
    // A change made before the page is connected could go by unheard, and the wait for the button
    // to vanish would then fail.
    await expect.poll(() => server.live.isConnected(server.people.byName('employee@demo.test')!.id)).toBe(true)
    // Sends the complete list of writers, not an addition to it: an empty list takes the right
    // from the employee, and a list with the address gives it back.
    const allow = (writers: string[]) =>
      manager.request.put(`/api/workspaces/${demoWorkspaces.voice}/rules`, { data: { writers } })
    await allow([])
    await expect(write).toHaveCount(0)
    await allow(['employee@demo.test'])
    await expect(write).toBeVisible()
    await expect(main(page).getByRole('button', { name: '2 contributeurs' })).toBeVisible() // and its owner

    const { workspaces, people } = server
    const note = main(page).getByText('pas lire les actualités des autres')
    // The note must be absent first, so that its appearance can be put down to the rule set next.
    await expect(note).toHaveCount(0)
    const employee = people.byName('employee@demo.test')!
    // Only the right to read is changed. This goes straight to the server's workspaces, without a
    // request from any page.
    workspaces.setRule(workspaces.all.get(demoWorkspaces.voice)!, employee, { is_readable: false })
    await expect(note).toBeVisible()

    // The old roles are spread into the new list because the update sets the whole field; without
    // them the person would be an administrator and nothing else.
    people.all.update(employee.id, { roles: [...employee.roles, 'ROLE_ADMIN'] })
    await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
    await expect(page.getByText('Administration', { exact: true })).toBeVisible()
  })
})

test.describe('where the server tells of lost rights', () => {
  test.use({ habit: 'local' })

  test('posts go from the page of whoever may no longer read them, who gets back what they were writing', async ({
    open,
    server,
  }) => {
    const { posts, people, workspaces } = server
    const [author, reader] = ['manager', 'employee'].map((who) => people.byName(`${who}@demo.test`)!)
    // One post goes into the workspace that will be closed to the reader, the other into one that
    // stays open. The second shows that only the posts concerned disappear.
    for (const workspaceId of [demoWorkspaces.garden, demoWorkspaces.life])
      posts.add({ workspaceId, userId: author.id, content: `<p>Feuille ${workspaceId}</p>` })
    const page = await open('employee', '/posts')
    const post = (workspaceId: number) => page.getByRole('article').filter({ hasText: `Feuille ${workspaceId}` })
    await expect(post(demoWorkspaces.garden)).toBeVisible()
    await expect.poll(() => server.live.isConnected(reader.id)).toBe(true)
    await post(demoWorkspaces.garden).getByRole('button', { name: 'Commenter' }).click()
    // The comment is left unsent on purpose: the dialog that tells of the lost access has to hand
    // this text back.
    await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill('Et les semis ?')
    workspaces.setRule(workspaces.all.get(demoWorkspaces.garden)!, reader, { is_readable: false, is_writable: false })
    const words = page.getByRole('dialog', { name: "Vous n'y avez plus accès" })
    await expect(words).toContainText('Et les semis ?')
    await words.getByRole('button', { name: 'Fermer' }).click()
    await expect(post(demoWorkspaces.garden)).toHaveCount(0)
    await expect(post(demoWorkspaces.life)).toBeVisible()
    // The loss is explained once, by the dialog. A general message of refused access must not come
    // on top of it.
    await expect(page.getByText("Vous n'avez pas accès")).toHaveCount(0)
  })
})

test('a reader silences and follows a workspace', async ({ open }) => {
  const page = await open('employee', `/posts/category/1/workspace/${demoWorkspaces.voice}`)
  await choose(page, 'Mettre en sourdine')
  // Waits for the message before the menu is opened a second time, so the first choice has gone
  // through.
  await expect(page.getByText('Ce data feed est maintenant en sourdine')).toBeVisible()
  await choose(page, 'Être notifié des nouvelles actualités')
  await page.reload()
  await getPlaceMenu(page).click()
  // The menu now offers to undo both choices. As this is after a reload, both were stored, and
  // following didn't lift the muting.
  await expect(page.getByRole('button', { name: 'Désactiver la sourdine' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Ne plus être notifié' })).toBeVisible()
})

test('a manager narrows a feed to what a form says, keeps that over a reload, and takes it along', async ({ open }) => {
  const page = await open('manager', `/posts/category/2/workspace/${demoWorkspaces.works}`)
  // Leaves out articles inside a block of suggestions, which the filters checked below needn't
  // apply to.
  const cards = main(page).locator('.list article:not(.suggested *)')
  await expect(cards.first()).toBeVisible()
  await page.getByRole('button', { name: 'Filtrer les incidents' }).click()
  await page.getByLabel('Filtrer par Nature').click()
  for (const name of ['Électricité', 'Plomberie']) await page.getByRole('option', { name }).click()
  await expect(page).not.toHaveURL(/query=/) // the list would go under the hand
  // Closing the list is what applies the ticks: the address has no query before this key and one
  // after it.
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/query=/)
  await page.reload()
  for (const option of ['Électricité', 'Plomberie'])
    await expect(page.getByRole('button', { name: `Retirer ${option}` })).toBeVisible()
  // Counting doesn't wait, so it comes after the buttons of the chosen values are there. The check
  // above zero matters because the loop over the cards would pass without a single one.
  const count = await cards.count()
  expect(count).toBeGreaterThan(0)
  for (const card of await cards.all()) await expect(card).toContainText(/Électricité|Plomberie/)

  // The press on the options closes the list.
  await page.getByLabel('Filtrer par Nature').click()
  await page.getByRole('option', { name: 'Toiture' }).click()
  await choose(page, 'Télécharger le rapport des actualités')
  const period = page.getByRole('dialog', { name: 'Exporter les actualités' })
  // Listening starts before the press, or the request could be over by then. It is done on the
  // context, so a request from another of its pages counts as well. The pattern wants "13," three
  // times after the first query, once for each value ticked: two from before the reload and
  // Toiture, whose list was closed by opening the menu.
  const download = page
    .context()
    .waitForEvent('request', (request) => /\/workspaces\/7\/download\?.*&query=(13,.+){3}/.test(request.url()))
  await period.getByRole('button', { name: 'Valider' }).click()
  await download
})

test('whoever ticks far down in a long filter stays there for the next value', async ({ open, server }) => {
  const { forms } = server.workspaces
  const form = forms.find(({ workspace_form_inputs: fields }) => fields.some(({ label }) => label === 'Thème'))!
  // The names run from Thème 10 to Thème 29. Names are matched by parts, so with single digits a
  // search for Thème 2 would find Thème 29 too.
  const values = Array.from({ length: 20 }, (_, index) => `Thème ${index + 10}`)
  // Gives the fields of this form the long list of values. It has to be done before the page is
  // opened, as the page is not reloaded later.
  forms.update(form.id, {
    workspace_form_inputs: form.workspace_form_inputs.map((field) => ({ ...field, type: 'collection', values })),
  })
  const page = await open('employee', '/posts/category/2/workspace/6')
  await page.getByRole('button', { name: 'Filtrer les actualités' }).click()
  await page.getByRole('combobox', { name: 'Filtrer par Thème' }).click()
  const [last, next] = ['Thème 29', 'Thème 28'].map((name) => page.getByRole('option', { name }))
  await last.click()
  await expect(last).toHaveAttribute('aria-selected', 'true')
  // The neighbour of the value just ticked must still be on screen. A list that jumped back to its
  // top would show Thème 10 instead.
  await expect(next).toBeInViewport()
  await page.keyboard.press('ArrowUp')
  // The first ArrowUp brings the keyboard to Thème 29. Here the next one moves to 28, Enter ticks
  // it, another moves to 27 and Enter ticks that.
  for (const key of ['ArrowUp', 'Enter', 'ArrowUp', 'Enter']) await page.keyboard.press(key)
  // An array asks for exactly these options in the order of the page, so ticking 29 first makes no
  // difference.
  await expect(page.getByRole('option', { selected: true })).toHaveText(['Thème 27', 'Thème 28', 'Thème 29'])
})

test('whoever goes on to the next filter stays there when the posts of the first one come', async ({ open }) => {
  const page = await open('manager', `/posts/category/2/workspace/${demoWorkspaces.works}`)
  await page.getByRole('button', { name: 'Filtrer les incidents' }).click()
  const [kind, shop] = ['Nature', 'Magasin'].map((name) => page.getByRole('combobox', { name: `Filtrer par ${name}` }))
  await kind.click()
  await page.getByRole('option', { name: 'Plomberie' }).click()
  // Pressing the second filter closes the list of the first and so applies it. Its posts arrive
  // while the second list is in use.
  await shop.click()
  await page
    .getByRole('option', { name: /Nantes/ })
    .first()
    .click()
  // Nothing but a single query may follow the question mark: the first filter is applied, the tick
  // in the second still waits for its list to close.
  await expect(page).toHaveURL(/\?query=[^&]*$/)
  const cards = main(page).locator('.list article:not(.suggested *)')
  // No card without Plomberie may remain. An empty list would satisfy this too, hence the check
  // for a first card right after.
  await expect(cards.filter({ hasNotText: 'Plomberie' })).toHaveCount(0)
  await expect(cards.first()).toBeVisible()
  // The option is visible only while its list is open, so this shows that the arriving posts have
  // neither closed the list nor dropped the tick.
  await expect(page.getByRole('option', { name: /Nantes/, selected: true })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/query=.*query=/)
  for (const card of await cards.all()) await expect(card).toContainText('Nantes')
})

test('the status whose press closes the list of a filter counts, and so does what was ticked there', async ({
  open,
}) => {
  const page = await open('employee')
  for (const view of ['posts', 'tile']) {
    await page.goto(`/${view}/category/2/workspace/${demoWorkspaces.works}`)
    // Only the view of posts keeps its filters behind a button; in the other view they are pressed
    // directly.
    if (view === 'posts') await page.getByRole('button', { name: 'Filtrer les incidents' }).click()
    await page.getByRole('combobox', { name: 'Filtrer par Nature' }).click()
    await page.getByRole('option', { name: 'Plomberie' }).click()
    // The list of options is still open at this press. It has to close the list, apply the tick
    // and follow the link at once, so the address ends up with both a status and a query.
    await aimAndPress(page.getByRole('navigation', { name: 'Statuts' }).getByRole('link', { name: 'En cours' }), 0)
    await expect(page).toHaveURL(/status=.*query=/)
  }
  // A form that is opened so stays, and whoever goes on by keys comes back to the filter.
  await page.goto(`/posts/category/2/workspace/${demoWorkspaces.works}`)
  await page.getByRole('button', { name: 'Filtrer les incidents' }).click()
  const filter = page.getByRole('combobox', { name: 'Filtrer par Nature' })
  await filter.click()
  await page.getByRole('option', { name: 'Plomberie' }).click()
  await page.keyboard.press('Tab')
  await expect(page).toHaveURL(/query=/)
  // Intersects the filters with whatever has the focus. A count of 1 means that the focus is on
  // one of them, not lost while the posts were replaced.
  await expect(page.getByRole('combobox', { name: /^Filtrer par/ }).and(page.locator(':focus'))).toHaveCount(1)
  await filter.click()
  await page.getByRole('option', { name: 'Électricité' }).click()
  await aimAndPress(main(page).getByRole('button', { name: 'Signaler un incident' }), 0)
  // Two values of the same filter make two queries. The press that closed the list also opened the
  // dialog, so neither effect swallows the other.
  await expect(page).toHaveURL(/query=.*query=/)
  await expect(page.getByRole('dialog', { name: 'Rédigez votre actualité' })).toBeVisible()
})

test('the owner accepts a post that somebody suggests', async ({ open }) => {
  const page = await open('manager')
  // This window loads the suggestion before it is accepted and is not reloaded, so it still offers
  // a choice that has been made elsewhere by the end.
  const otherWindow = await open('manager', '/posts')
  const stale = otherWindow.locator('.suggested')
  await expect(stale).toBeVisible()
  const suggested = page.locator('.suggested')
  // Holds back the suggestions by a second, so the posts can arrive first. The route is set before
  // the page is loaded and also applies to its later visits.
  await page.route('**/users/posts/suggested', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await page.goto('/posts')
  await expect(suggested).toContainText('Une cliente de Nantes')

  // The post of the address comes first, before the list.
  const other = page.locator('article:not(.suggested *) a[href*="/post/"]').first()
  await page.goto((await other.getAttribute('href'))!)
  await expect(main(page).getByRole('article')).toHaveCount(1)
  await expect(suggested).toHaveCount(0)
  await page.goto('/posts')
  await suggested.getByRole('button', { name: 'Modifier & Accepter' }).click()
  await page.getByRole('dialog').getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page.getByText('La suggestion a été acceptée')).toBeVisible()
  await expect(suggested).toBeHidden()
  await expect(main(page).getByRole('article').filter({ hasText: 'Une cliente de Nantes' })).toBeVisible()

  // Declining what has already been accepted must simply take the suggestion away in the old
  // window.
  await stale.getByRole('button', { name: 'Décliner' }).click()
  await expect(stale).toBeHidden()
})

test('people choose what they follow, and find it as it was when the server refuses', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  await page.getByRole('button', { name: 'Filtrer', exact: true }).click()
  await page.getByRole('button', { name: 'Gérer mes abonnements' }).click()
  const dialog = page.getByRole('dialog', { name: 'Gérer mes abonnements' })
  await dialog.getByRole('button', { name: 'Savoir-faire' }).click()
  // The name of each button joins the action and the feed, as in "Se désabonner : Jardin et
  // plantes". This tells it from the same action on other feeds in the dialog.
  const garden = (name: string) => dialog.getByRole('button', { name: `${name} : Jardin et plantes` })
  await expect(dialog.getByRole('listitem').filter({ hasText: 'Jardin et plantes' })).toContainText(
    'Vous êtes contributeur', // which the feed's manager alone decides
  )
  await garden('Mettre en sourdine').click()
  await expect(garden('Désactiver sourdine')).toBeVisible()
  // The composer offers only what the tree says.
  const tree = page.waitForResponse('**/api/tree')
  await dialog.getByRole('button', { name: 'Projets' }).click()
  await dialog.getByRole('button', { name: 'Ne pas contribuer : Énergie et climat' }).click()
  await tree
  // From here on changes of rules fail in the browser and don't reach the server. The tree was
  // awaited first, so the change before this one has gone through.
  await page.route('**/rule/user**', (route) => route.abort())
  await garden('Se désabonner').click()
  await expect(page.getByText('La connexion est perdue')).toBeVisible()
  await expect(garden('Se désabonner')).toBeVisible()
  const reader = server.people.byName('employee@demo.test')!
  const rule = server.workspaces.ruleOf(server.workspaces.all.get(demoWorkspaces.garden)!, reader)
  // The button still offers to unsubscribe, and the server's rule must agree with it. Comparing
  // both values at once shows in a failure which one differs.
  expect([rule.is_readable, rule.is_half_readable]).toEqual([true, true])
})

test('new people name who has brought them, and are asked no more', async ({ open, server }) => {
  const person = server.people.byName('employee@demo.test')!
  // The question depends on this field of the person, so it is set before the page is opened.
  server.people.all.update(person.id, { allow_sponsorship: true })
  const page = await open('employee', '/posts')
  const email = page.getByPlaceholder('Email de votre parrain')
  // One's own address is a valid one that must still be refused. The typed text stays in the
  // field, to be corrected.
  await email.fill('employee@demo.test')
  await page.getByRole('button', { name: 'Valider' }).click()
  await expect(page.getByText('Vous ne pouvez pas vous parrainer vous même.')).toBeVisible()
  await expect(email).toBeFocused() // the question appears again while the old one still fades
  await expect(email).toHaveValue('employee@demo.test')
  await email.fill('manager@demo.test')
  await page.getByRole('button', { name: 'Valider' }).click()
  await expect(page.getByText('Parrainage validé')).toBeVisible()
  await page.reload()
  // Waits until the posts are drawn. Before that the question would be missing anyway, and its
  // absence would prove nothing.
  await expect(main(page).getByRole('article').first()).toBeVisible()
  await expect(email).toHaveCount(0)
})
