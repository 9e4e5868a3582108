/*
 * Follows the dialog that shows home screens one after another, and checks what accepting, failing
 * or merely closing it leaves behind. The tests first bring the server's records into the state
 * they need, by dropping an employee's connections or rewriting articles, and then load a page
 * that has to reflect it. What the server keeps is checked by a reload or by another person's
 * page.
 */
import { demoWorkspaces } from '../server/demo/workspaces'
import { Helpdesk } from '../server/records/helpdesk'
import { assistEmployee, emailOf, expect, holdBack, phone, settle, test } from './fixtures'

test('a newcomer reads the home screens in turn, accepts them once, and is asked more only then', async ({
  open,
  server,
}) => {
  const { id } = server.people.byName(emailOf('employee'))!
  server.people.all.update(id, { allow_sponsorship: true })
  server.store
    .collection<{ id: number; personId: number }>('connections')
    .removeWhere(({ personId }) => personId === id)
  // This address loads none of the client's scripts, so the hold on the sponsorship file is in
  // place before /posts asks for it.
  const page = await open('employee', '/favicon.svg', phone)
  const ask = await holdBack(page, /assets.sponsorship-/)
  await page.goto('/posts')
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('heading', { name: /\(1\/2\)/ })).toBeVisible()
  // The held file arrives while the first screen is open. The dialog must outlast both that and
  // the step back, as "Suivant" is clicked next.
  ask()
  await settle(page)
  await page.goBack()
  await dialog.getByRole('button', { name: 'Suivant' }).click()
  const accept = dialog.getByRole('button', { name: "J'ai lu et j'accepte" })

  // The prepared failure meets the first click alone: the screen stays at 2/2, and the second
  // click goes through.
  await page.request.post('/test/answer', { data: { path: '/homescreen/user/agree', status: 500 } })
  await accept.click()
  await expect(page.getByText("Une erreur s'est produite")).toBeVisible()
  await expect(dialog.getByRole('heading', { name: /\(2\/2\)/ })).toBeVisible()
  await accept.click()
  await expect(page.getByText('Avez-vous un parrain ?')).toBeVisible()

  const answer = page.waitForResponse('**/api/homescreen/user**')
  await page.reload()
  expect(await (await answer).json()).toEqual([])
})

test('an empty version is no text: another language takes its place, and an empty screen is shown to nobody', async ({
  open,
  server,
}) => {
  const { articles } = new Helpdesk(server)
  const [first, second] = articles.filter(({ is_homescreen }) => is_homescreen)
  const empty = { name: '', content: '<p><br></p>', attachments: [] }
  const isFirstConnectionHomescreen = false
  // The first screen keeps its English text, which the admin gets in place of the empty French
  // one. The second has no other version, so it makes the single row marked "Vide".
  articles.update(first.id, { isFirstConnectionHomescreen, contents: { fr: empty, en: first.contents.en } })
  articles.update(second.id, { isFirstConnectionHomescreen, contents: { fr: empty } })

  const page = await open('admin', '/admin/helpdesk/homescreens')
  const dialog = page.getByRole('dialog', { name: 'Welcome to Orival', exact: true })
  await expect(dialog).toContainText('Follow what happens in our shops')
  await dialog.getByRole('button', { name: "J'ai lu et j'accepte" }).click()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('row').filter({ hasText: 'Vide : personne ne le voit' })).toHaveCount(1)

  const gone = 9999
  // One existing workspace is enough to give the first screen readers. The second is left with a
  // level that is gone, and takes over contents with text, so that its mark can't come from being
  // empty.
  articles.update(first.id, { target: 3, workspaces_target: [gone, demoWorkspaces.visits] })
  articles.update(second.id, { target: 4, levels_target: [gone], contents: first.contents })
  await page.reload()
  await expect(page.getByRole('row').filter({ hasText: 'Sans destinataire : personne ne le voit' })).toHaveCount(1)
})

test('whoever assists a newcomer accepts no home screen for them, and leaves them their news', async ({
  open,
  server,
}) => {
  const { id } = server.people.byName(emailOf('employee'))!
  server.store
    .collection<{ id: number; personId: number }>('connections')
    .removeWhere(({ personId }) => personId === id)
  server.notices.all.removeWhere(({ personId }) => personId === id)
  // All earlier notices are removed first, so the badge at the end must show exactly 1.
  server.notices.give([id], 'new_post_notification', { type: 'information', title: 'Réunion déplacée' })
  const page = await open('admin', '/admin/users')
  await assistEmployee(page)
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Suivant' }).click()
  await dialog.getByText('Fermer', { exact: true }).click()
  await expect(dialog).toBeHidden()
  await page.getByRole('button', { name: 'Notifications' }).click()
  await expect(page.getByText('Réunion déplacée')).toBeVisible()
  // Lets requests from opening the notices finish. If they marked the notice as read for the
  // employee, the badge below would show it.
  await settle(page)

  const own = await open('employee', '/posts')
  await expect(own.getByRole('heading', { name: /\(1\/2\)/ })).toBeVisible()
  await expect(own.locator('nav button', { hasText: 'Notifications' }).locator('.badge')).toHaveText('1')
})
