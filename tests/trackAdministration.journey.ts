/*
 * An administrator creates a track in one browser session and gives it slots, and an employee
 * books one in a second session. Both work through the visible page, while `server` opens the
 * records behind it, which supply the ids and show what was stored in the end. The steps depend on
 * each other: the track's name finds its list item and its id, and the booking needs the slot
 * configuration saved before it.
 */
import { expect, test } from './fixtures'

test('a track gets its slots for a month, and a colleague books one', async ({ open, server }) => {
  const page = await open('admin', '/admin/tracks')
  await page.getByRole('button', { name: 'Ajouter un track' }).click()
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: 'Sauvegarder' })
  await save.press('Enter')
  await expect(dialog).toContainText('Donnez un nom au track')
  await expect(dialog).toContainText('Choisissez au moins un data feed')
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Portraits du mois')
  await dialog.getByRole('textbox', { name: /Couleur/ }).fill('#30CCD6')
  await dialog.getByRole('spinbutton', { name: /Deadline/ }).fill('0')
  await dialog.getByRole('spinbutton', { name: /Anticipation/ }).fill('4')
  // Escape closes the list of options while the dialog stays open, so the same steps can run again
  // after the data feed is removed.
  const choose = async () => {
    await dialog.getByRole('combobox', { name: /data feeds/ }).fill('vitrines')
    await page.getByRole('option').first().click()
    await page.keyboard.press('Escape')
  }
  const { id: feed } = server.workspaces.all.find(({ name }) => name.startsWith('Vitrines'))!
  // An empty list of administrators is prepared for the chosen data feed before it is chosen,
  // because the dialog asks for it at that moment.
  const nobody = { path: `/workspaces/${feed}/admins`, status: 200, body: { users: [] } }
  await page.request.post('/test/answer', { data: nobody })
  // The wait begins before the choice that sets off the request. Begun afterwards, it could miss a
  // quick answer and run into its timeout.
  const isAnswered = page.waitForResponse(/\/admins$/)
  await choose()
  await isAnswered
  await expect(save).toBeDisabled()
  // A click would wait until the button is enabled, so the disabled button is reached with a key
  // press instead. The press has to name what is missing.
  await save.press('Enter')
  await expect(dialog).toContainText('Choisissez au moins un administrateur')
  // Meanwhile somebody runs it.
  await dialog.getByRole('button', { name: /^Retirer/ }).click()
  await choose()
  await save.click()
  await expect(dialog).toHaveCount(0)

  const track = page.getByRole('listitem').filter({ hasText: 'Portraits du mois' })
  await track.getByRole('button', { name: 'Portraits du mois' }).first().click()
  await track.getByRole('button', { name: 'Ajouter une configuration' }).click()
  // Both ends share one loop: 'Début du créneau' starts with D and gets hour 0, 'Fin du créneau'
  // gets 11. With minute 30 for both, the slot runs on Tuesday from 0:30 to 11:30.
  for (const side of ['Début du créneau', 'Fin du créneau']) {
    const moment = dialog.getByRole('region', { name: side })
    await moment.getByRole('combobox', { name: /Jour/ }).selectOption('Mardi')
    await moment.getByRole('combobox', { name: /Heure/ }).selectOption(side.startsWith('D') ? '0' : '11')
    await moment.getByRole('combobox', { name: /Minute/ }).selectOption('30')
  }
  await dialog.getByRole('spinbutton').fill('2')
  await save.click()
  await expect(track.getByRole('row', { name: /Mardi/ })).toHaveCount(2)

  const { id } = server.slots.tracks.find(({ name }) => name === 'Portraits du mois')!
  const colleague = await open('employee', `/slots?track=${id}`)
  // At the end of a week, the empty list offers it as well.
  await colleague.getByRole('button', { name: 'Semaine suivante' }).first().click()
  await colleague.getByRole('button', { name: 'Réserver le créneau' }).first().click()
  await colleague.getByRole('dialog').getByLabel('Titre').fill('Une fleuriste à Brest')
  await colleague.getByRole('dialog').getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(colleague.getByText('Votre demande a bien été prise en compte')).toBeVisible()

  // Whoever writes in another data feed of the track reads what is planned there, as the form says.
  await track
    .getByRole('button', { name: /^Modifier/ })
    .first()
    .click()
  const feeds = dialog.getByRole('combobox', { name: /data feeds/ })
  await expect(feeds).toHaveAccessibleDescription(/L'accès vaut aussi pour ce qui a été écrit/)
  await feeds.fill('Visites')
  await page.getByRole('option').first().click()
  await page.keyboard.press('Escape')
  await save.click()
  // The click returns before the server has stored anything, so the record is polled. One data
  // feed was chosen at creation, and the added one makes two.
  await expect.poll(() => server.slots.tracks.get(id)!.workspaceIds).toHaveLength(2)
})
