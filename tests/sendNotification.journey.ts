/*
 * Takes the form for sending a notification through its ways, on a gallery page that shows this
 * component instead of a screen of the app. The first test fills it in step by step, lets the
 * server refuse once, and then looks into the server's own list of notices for what arrived. The
 * second looks at how the field for user groups deals with typed text.
 */
import { emailOf, expect } from './fixtures'
import { test } from './gallery'

test('an administrator writes to the readers of a workspace; a refusal loses nothing', async ({ server, open }) => {
  const page = await open('admin', '/gallery.html#components/notifications/sendNotification/SendNotification')
  await page.getByRole('button', { name: 'Envoyer une notification' }).click()
  const dialog = page.getByRole('dialog')
  const send = dialog.getByRole('button', { name: 'Valider' })
  await dialog.getByLabel('Titre de la notification').fill('Inventaire')
  // A title alone is not enough. With the message filled in the button works, but pressing it
  // first asks for whom the notification is.
  await expect(send).toBeDisabled()
  await dialog.getByLabel('Message de la notification').fill('Samedi dès 7 heures')
  await send.click()
  await expect(page.getByText('Choisissez à qui l’envoyer')).toBeVisible()
  await dialog.getByRole('radio', { name: 'Tout le monde' }).check()
  // Counted from the server's own people, so the expected number follows the demo data. Disabled
  // accounts don't count.
  const everybody = server.people.all.filter(({ enabled }) => enabled).length
  await expect(dialog.getByText(`${everybody} utilisateurs`)).toBeVisible()
  const goal = dialog.getByLabel('Où sera redirigé')
  await goal.selectOption('Route personnalisée')
  await goal.selectOption('–')
  await dialog.getByRole('radio', { name: 'Par data feed' }).check()
  await dialog.getByRole('combobox', { name: /Sélectionner les espaces/ }).fill('Actualités Orival')
  await page.getByRole('option', { name: /Actualités Orival/ }).click()
  // Closes the list of options; the dialog has to survive it, as the next line looks inside it.
  await page.keyboard.press('Escape')
  await expect(dialog.getByText(/1 workspace\(s\) pour un total de [1-9]\d* abonné/)).toBeVisible()

  const refusal = { method: 'POST', path: '/api/users/send/notifications', status: 500, body: {}, times: 1 }
  await page.request.post(`${server.url}/test/answer`, { data: refusal })
  // The first press meets the single refusal and the second sends the same form. Nothing is typed
  // in between, so success shows that title, message and workspace were kept.
  await send.click()
  await expect(page.getByText(/Une erreur s'est produite/)).toBeVisible()
  await send.click()
  await expect(page.getByText('Les notifications ont bien été envoyées')).toBeVisible()
  await expect(dialog).toBeHidden()
  const { id } = server.people.byName(emailOf('employee'))!
  // The message of the form arrives as the subtitle of the notice.
  expect(server.notices.of(id)[0]).toMatchObject({ title: 'Inventaire', subtitle: 'Samedi dès 7 heures' })

  const nobody = { title: 'Inventaire', message: 'Samedi', notificationTarget: '3', workspaces: [] }
  // Goes past the form, with the cookies of the page, to check that the server itself refuses a
  // choice of workspaces that is empty.
  const answer = await page.request.post('/api/users/send/notifications', { data: { notification: nobody } })
  expect(answer.status()).toBe(400)
})

test('typing leads to a user group, and leaves the others in sight', async ({ open }) => {
  const page = await open('admin', '/gallery.html#components/notifications/sendNotification/SendNotification')
  await page.getByRole('button', { name: 'Envoyer une notification' }).click()
  await page.getByRole('radio', { name: "Par groupes d'utilisateurs" }).check()
  const field = page.getByRole('combobox', { name: "Groupes d'utilisateurs" })
  await field.click()
  const groups = page.getByRole('listbox').getByRole('option')
  // allInnerTexts does not wait, so at least two options must be there before the names are read.
  await expect(groups.nth(1)).toBeVisible()
  const names = await groups.allInnerTexts()
  // The second name is used, in lower case: the first could be chosen by Enter without typing
  // having led anywhere. The count after it must stay the same, as typing moves to a match and
  // does not filter.
  await field.fill(names[1].trim().toLowerCase())
  await expect(groups).toHaveCount(names.length)
  await field.press('Enter')
  await expect(groups.nth(1)).toHaveAttribute('aria-selected', 'true')
})
