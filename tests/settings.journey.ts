/*
 * Checks the administrators' settings from both sides: what the form shows and saves, and what
 * other people then see or are refused. Several tests change the server's people or block requests
 * before the step they are about, so the order of lines matters. A page opened anew or reloaded
 * serves as proof that a change was stored and not just drawn.
 */
import { expect, holdBack, signIn, test } from './fixtures'

test('a feature is switched off for one user group, and on again', async ({ open }) => {
  const admin = await open('admin', '/admin/settings')
  await admin.getByLabel('Bulle :').first().selectOption('Réseau des magasins')
  await expect(admin).toHaveURL(/ou=2/)
  // The languages belong to the whole platform, so they are missing while one group is chosen and
  // are back at the end.
  await expect(admin.getByRole('heading', { name: 'Langues' })).toHaveCount(0)
  const chat = admin.getByRole('switch', { name: 'Activer le chat' })
  await chat.uncheck()
  // Without exact, text matches by part and in any case, and "Non enregistré" would pass for a
  // success.
  await expect(admin.getByText('Enregistré', { exact: true })).toBeVisible()

  for (const [who, count] of [
    ['employee', 0],
    ['manager', 1],
  ] as const) {
    const colleague = await open(who)
    // A page that is still empty has no such button either, so the count of 0 means something only
    // once an article is shown.
    await expect(colleague.getByRole('article').first()).toBeVisible()
    await expect(colleague.getByRole('button', { name: /Discussions$/ })).toHaveCount(count)
  }
  await chat.check()
  await expect(admin.getByText('La configuration a bien été mise à jour')).toBeVisible()
  const employee = await open('employee')
  await expect(employee.getByRole('button', { name: /Discussions$/ })).toBeVisible()

  await admin.getByLabel('Bulle :').first().selectOption('Toute la plateforme')
  await expect(admin.getByRole('heading', { name: 'Langues' })).toBeVisible()
  await expect(chat).toBeChecked()
})

test('an administrator who reads English finds English settings, however late the texts come', async ({
  open,
  server,
}) => {
  // Set before signing in, so that the person's first signed-in page already knows the language.
  server.people.all.update(server.people.byName('admin@demo.test')!.id, { lang: 'en' })
  const page = await open(null, '/login')
  const release = await holdBack(page, /translates-en/)
  await signIn(page.context(), server, 'admin')
  // Waiting starts before the page is asked for, or the answer could have come and gone unnoticed.
  // The texts are let through after it, which forces the order where the settings arrive first.
  const loaded = page.waitForResponse(/languages\/with\/configs/)
  await page.goto('/admin/settings')
  await loaded
  release()
  await page.getByRole('switch', { name: 'Filter inappropriate words from external users' }).check()
  await expect(page.getByLabel('List of inappropriate words (1 per line)')).toHaveValue(/moron/)
})

test('a refused switch goes back, a refused text waits', async ({ open }) => {
  const page = await open('admin', '/admin/settings')
  await page.getByRole('searchbox', { name: 'Rechercher un réglage' }).fill('chat')
  const chat = page.getByRole('switch', { name: 'Activer le chat' })
  await expect(page.getByRole('switch', { name: 'Activer les badges' })).toBeHidden()
  // Matches the two addresses for saving only where "configs" ends the path, with or without a
  // query.
  await page.route(/(admin|text)\/configs(\?|$)/, (route) => route.fulfill({ status: 500 }))
  await chat.uncheck({ force: true })
  await expect(page.getByText('Non enregistré')).toBeVisible()
  // The switch returns to what the server still holds. The number below is treated differently: it
  // stays in the field with a button to try again.
  await expect(chat).toBeChecked()

  await page.getByRole('searchbox', { name: 'Rechercher un réglage' }).fill('vue condensée')
  const days = page.getByLabel(/^Nombre maximum de jours/)
  await days.fill('12')
  const retry = page.getByRole('button', { name: 'Réessayer' })
  await expect(retry).toBeVisible()
  await page.unroute(/(admin|text)\/configs(\?|$)/)
  await retry.click()
  await expect(page.getByText('Enregistré', { exact: true })).toBeVisible()
  // After the reload the value can't come from the field any more, so 12 was stored.
  await page.reload()
  await expect(days).toHaveValue('12')
})

test('only super-administrators come to what shapes the whole platform', async ({ open, server }) => {
  const { id } = server.people.byName('manager@demo.test')!
  // An ordinary administrator: both roles are given before the page opens, and neither is that of
  // a super-administrator.
  server.people.all.update(id, { roles: ['ROLE_INTERNAL', 'ROLE_ADMIN'] })
  const page = await open('manager', '/admin/profile')
  await expect(page.getByRole('link', { name: 'Gérer les champs du profil' })).toBeVisible()
  await expect(page.getByRole('link', { name: "Réglages de l'application" })).toHaveCount(0)
  for (const name of ['translations', 'logs', 'snippets', 'variables', 'queries', 'commands']) {
    await page.goto(`/admin/${name}`)
    await expect(page).toHaveURL(/admin\/users/)
  }
  await page.goto('/admin/settings')
  await expect(page).toHaveURL(/\/posts/)
  // Hiding links is not enough, so the same person's cookies are used to ask the server directly,
  // and each of the four requests must end in 403.
  for (const [path, data] of [
    ['admin/configs', { settings: [] }],
    ['text/configs', { config: { name: 'CUSTOM_TRANSLATIONS', value: '{}' } }],
    ['languages', { languages: [] }],
    ['super-admin/request', {}],
  ] as const)
    expect((await page.request.post(`/api/${path}`, { data })).status()).toBe(403)
})

test('notification windows keep their hours while they are off', async ({ open }) => {
  const page = await open('admin', '/admin/settings')
  const windows = page.getByRole('checkbox', { name: 'Limiter les notifications à des plages horaires' })
  const monday = page.getByRole('checkbox', { name: 'Lundi' })
  const start = page.getByLabel(/^Lundi – Heure de début/)
  const save = async () => {
    await page.getByRole('button', { name: 'Enregistrer les plages horaires' }).click()
    await expect(page.getByText('Configuration sauvegardée')).toBeVisible()
    // Waits for the message to go. Otherwise the next save could take the message of the one
    // before for its own.
    await expect(page.getByText('Configuration sauvegardée')).toBeHidden()
  }
  await windows.check()
  await monday.check()
  await start.fill('08:30')
  await save()
  // Saved while off, then switched on again: the hours must still be in the form, and after
  // another save and a reload still on the server.
  await windows.uncheck()
  await save()
  await windows.check()
  await expect(start).toHaveValue('08:30')
  await save()
  await page.reload()
  await expect(start).toHaveValue('08:30')
})
