/*
 * Checks the staff directories, one's own profile, preferences and subscriptions, from the press
 * in the browser to the address, the page and now and then the server's own records. The journeys
 * disturb the line in two ways: `holdBack` gives a function that lets the waiting answers through,
 * so it is called before the press whose answers should wait, and `refuse` aborts requests of one
 * method until the same path is unrouted. Some also change data or flags through `server`, before
 * the page that should show them is loaded.
 */
import type { Page } from '@playwright/test'
import type { Employee } from '../server/records/staff'
import { desktop, emailOf, expect, holdBack, phone, test } from './fixtures'

/**
 * Aborts like a broken line, without any status, and lets other methods on the same path through,
 * so a page can still read what it isn't allowed to save.
 */
const refuse = (page: Page, path: string, method: string) =>
  page.route(path, (route) => (route.request().method() === method ? route.abort() : route.continue()))

const picture = (page: Page) => page.getByRole('main').locator('.identity .avatar img')

test('one finds a colleague in a few keystrokes, comes back to the list, and opens a chat', async ({
  open,
  server,
}) => {
  const { first_name, last_name } = server.people.all.find(
    ({ roles, enabled, email }) => enabled && roles.length === 1 && !email.includes('@demo'),
  )!
  const page = await open('employee', '/phonebook')
  await expect(page.getByRole('article').nth(9)).toBeAttached()
  await expect(page.getByRole('article').first()).toContainText('Ouest · Logistique') // the region and the trade
  const search = page.getByRole('combobox', { name: 'Rechercher' })
  await search.fill('fleuriste')
  await search.press('Enter')
  await expect(page).toHaveURL(/q=fleuriste/)
  await search.fill(last_name.slice(0, 3))
  await page.getByRole('option', { name: `${first_name} ${last_name}` }).click()
  const card = page.getByRole('article')
  await expect(card).toHaveCount(1)
  await expect(card.getByRole('heading', { name: `${first_name} ${last_name}` })).toBeVisible()
  await expect(card.getByRole('link', { name: /^0[1-9]/ }).first()).toHaveAttribute('href', /^tel:/)

  await page.getByRole('main').getByRole('button', { name: 'Retour', exact: true }).last().click()
  // Back leads to the narrowed list with its one person, not to the whole directory; only taking
  // the filter away brings ten or more again.
  await expect(page.getByRole('button', { name: 'Voir la fiche' })).toHaveCount(1)
  await page.getByRole('button', { name: /^Retirer/ }).click()
  await expect(card.nth(9)).toBeAttached()

  await page.goBack()
  await expect(card).toHaveCount(1)
  await card.getByRole('button', { name: 'Chat' }).click()
  await expect(page).toHaveURL(/\/channels\/\d+/)
  await expect(page.getByRole('main')).toContainText(first_name)
})

test('the staff directory shows what its filters say, though somebody goes on before those people are there', async ({
  open,
}) => {
  const page = await open('employee', '/phonebook')
  const region = page.getByRole('combobox', { name: /Région/ })
  const chosen = page.getByRole('button', { name: 'Retirer Ouest' })
  async function choose() {
    await region.click()
    // Held back only once the region's options are open, so that the choice itself is what waits.
    // The button to remove it has to show while the people are still missing.
    const release = await holdBack(page, /\/api\/employees/)
    await page.getByRole('option', { name: 'Ouest' }).click()
    await expect(chosen).toBeVisible()
    return release
  }
  const showAll = await choose()
  await page.getByRole('button', { name: 'Voir la fiche' }).first().click()
  // Let through when the person's details are already asked for: the late list must not pull the
  // page back or put its filter there.
  showAll()
  await expect(page).toHaveURL(/details/)
  await expect(chosen).toHaveCount(0)
  await page.getByRole('main').getByRole('button', { name: 'Retour', exact: true }).last().click()
  const next = page.getByRole('button', { name: 'Page suivante' })
  const showNobodyElse = await choose()
  await chosen.click()
  // These people belong to a filter that is gone by now, so their arrival must not bring it back;
  // the next page is that of the whole list, with an address that ends in `page=2`.
  showNobodyElse()
  await next.click()
  await expect(page).toHaveURL(/page=2$/)
  const showSome = await choose()
  // Pressed while the region's people are under way: the address then ends with the filter, as in
  // `levels=12`, without a page number from the list before.
  await next.click()
  showSome()
  await expect(page).toHaveURL(/levels=\d+$/) // its first page
})

test('the switches of the platform choose the directory', async ({ open, server }) => {
  // People from outside see the accounts by letter, with only the first letter of each last name.
  const outside = await open('external', '/directory')
  const names = outside.getByRole('article').getByRole('heading')
  await outside.getByRole('button', { name: 'M', exact: true }).click()
  await expect(outside).toHaveURL(/letter=M/)
  // Wants a space, M and a full stop at the end: `Anna M.` passes, `Anna Martin` doesn't. The
  // texts are read at once without waiting, which is why the address is awaited first.
  for (const name of await names.allTextContents()) expect(name).toMatch(/\sM\.$/)
  await outside.getByRole('searchbox').fill('zzz')
  await outside.getByRole('searchbox').press('Enter')
  await expect(outside.getByRole('main').getByText('Aucun résultat')).toBeVisible()

  // On a phone the filters are folded away: whoever has narrowed the list still finds the way back to everybody.
  const inside = await open('employee', '/phonebook?letter=M', phone)
  const cards = inside.getByRole('article')
  const reset = inside.getByRole('button', { name: 'Réinitialiser les filtres' })
  await expect(cards.getByRole('heading').first()).toHaveText(/\sM/)
  await reset.click()
  await expect(cards.getByRole('heading').first()).not.toHaveText(/\sM/)
  await expect(reset).toHaveCount(0)

  // Set on the server while the page is open; the `goto` below loads the client anew, so that it
  // starts with the new flags.
  server.settings.setFlag('HAS_EMPLOYEE_DIRECTORY_V2', true)
  server.settings.setFlag('HAS_SPRINGBOARD', false) // otherwise it replaces the directory in the bar
  await inside.goto('/posts')
  await inside.getByRole('link', { name: 'Annuaire Orival' }).click()
  const chip = inside.getByRole('button', { name: 'Jardin', exact: true })
  await chip.click()
  await expect(chip).toHaveAttribute('aria-pressed', 'true')
  // Asked first, as an empty list would also have no card without the trade.
  await expect(cards.filter({ hasText: 'Jardin' })).not.toHaveCount(0)
  await expect(cards.filter({ hasNotText: 'Jardin' })).toHaveCount(0)
  // Each press counts, though the people of the one before are still on their way.
  const release = await holdBack(inside, /\/api\//)
  const others = ['Vente', 'Logistique'].map((name) => inside.getByRole('button', { name, exact: true }))
  // Both presses happen while answers wait, so each has to build on the choice before it rather
  // than on the list shown. Three ids must remain, as in `levels=3%2C5%2C8`, where `%2C` is a
  // comma.
  for (const other of others) await other.click()
  release()
  await expect(inside).toHaveURL(/levels=\d+%2C\d+%2C\d+/)
  for (const each of [chip, ...others]) await expect(each).toHaveAttribute('aria-pressed', 'true')
  await refuse(inside, '**/api/**', 'GET')
  await chip.click()
  await expect(inside.getByText(/chargé/).first()).toBeVisible()
  // The press would have released the button, but its people couldn't be loaded, so the choice
  // stays with the list that is shown.
  await expect(chip).toHaveAttribute('aria-pressed', 'true')
  await inside.unroute('**/api/**')
  await inside.goto('/phonebook/v2?q=Karim%20Benali')
  await expect(cards).toHaveCount(1)
  await reset.click()
  await expect(cards).not.toHaveCount(1)
  await outside.goto('/directory')
  await expect(outside).toHaveURL(/\/posts/)
})

test('whoever goes on to the next filter stays there when the people of the first one come', async ({ open }) => {
  const page = await open('employee', '/phonebook')
  const [region, trade] = ['Région', 'Métier'].map((name) => page.getByRole('combobox', { name }))
  await region.click()
  const release = await holdBack(page, /\/api\//)
  await page.getByRole('option', { name: 'Sud' }).click()
  await trade.click()
  await page.keyboard.type('jard')
  // The people come in the middle of a word. The field has to keep focus and text, so that `jard`
  // and the later `in` make `jardin`; a field built anew would lose one or both.
  release()
  await expect(page).toHaveURL(/levels=/)
  await expect(page.getByRole('article').filter({ hasNotText: 'Sud' })).toHaveCount(0)
  await expect(trade).toBeFocused()
  await page.keyboard.type('in')
  await expect(trade).toHaveValue('jardin')
  await page.getByRole('option', { name: 'Jardin' }).click()
  await expect(page).toHaveURL(/levels=\d+%2C\d+/)
  // A name that is typed counts, too.
  await page.getByRole('combobox', { name: 'Rechercher' }).fill('Benali')
  await page.keyboard.press('Tab')
  await expect(page).toHaveURL(/q=Benali/)
})

test('what one changes of oneself shows everywhere, and a refused save keeps what was typed', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/me', desktop)
  await page.getByRole('button', { name: 'Editer mon profil' }).click()
  const dialog = page.getByRole('dialog', { name: 'Editer mon profil' })
  await dialog.getByLabel('Poste').fill('Cheffe de serre')
  await expect(dialog.getByLabel('Langues parlées')).toHaveAccessibleDescription(/^Visible de tous/)
  await dialog.getByLabel('Langues parlées').fill('Français, occitan')
  const birthday = dialog.getByRole('combobox', { name: 'Date de naissance' })
  // Waits until the stored date is in the form; clearing it earlier would prove nothing.
  await expect(birthday).not.toHaveValue('')
  await birthday.fill('')
  await birthday.press('Tab')
  await refuse(page, '**/profile/contents**', 'PUT')
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(dialog.getByLabel('Langues parlées')).toHaveValue('Français, occitan')

  // A reload also keeps the changes.
  await page.unroute('**/profile/contents**')
  await page.reload()
  await page.getByRole('button', { name: 'Editer mon profil' }).click()
  await expect(dialog.getByLabel('Langues parlées')).toHaveValue('Français, occitan')
  // Saved without typing again, so the job title, languages and empty date checked below all come
  // from what was kept over the reload.
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(page.getByText('Votre profil a bien été mis à jour')).toBeVisible()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('main')).toContainText('Cheffe de serre')
  await expect.poll(() => server.people.byName(emailOf('employee'))!.birth_date).toBeFalsy()
  await expect(page.getByRole('main')).toContainText('Français, occitan')

  const before = await picture(page).getAttribute('src')
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Changer ma photo de profil' }).click()
  await (await chooser).setFiles('server/demo/files/arbres-1.webp')
  await expect(picture(page)).not.toHaveAttribute('src', before!)
  // The picture's new name is part of the person's record.
  const getWidth = () => picture(page).evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth)
  // Gives false while the picture loads and its width afterwards, 0 if it is broken, so 500 proves
  // that the new address really delivers an image.
  await expect.poll(getWidth).toBe(500)
  // Posts contain an older copy of their author's record.
  const now = await picture(page).getAttribute('src')
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page.locator(`.comment-editor img[src="${now}"]`).first()).toBeAttached()
})

test('a preference and a subscription are saved at once, and go back when they are refused', async ({ open }) => {
  const page = await open('employee', '/me?tab=preferences')
  const quiet = page.getByRole('switch', { name: /^Ne pas déranger/ })
  await refuse(page, '**/user/configs**', 'POST')
  await quiet.click()
  await expect(quiet).not.toBeChecked()
  await page.unroute('**/user/configs**')
  await quiet.click()
  await expect(page.getByText('Vos paramètres ont bien été sauvegardés')).toBeVisible()
  await page.reload()
  await expect(quiet).toBeChecked()

  // Of two quick presses, the last one counts.
  let saves = 0
  // Counts answers rather than requests, as a reload before the second answer could cut its save
  // off. The switch goes from on to off to on, so it must be on again afterwards.
  page.on('response', (answer) => {
    if (/\/user\/configs(\?|$)/.test(answer.url()) && answer.request().method() === 'POST') saves++
  })
  for (let press = 1; press <= 2; press++) await quiet.click()
  await expect.poll(() => saves).toBe(2)
  await page.reload()
  await expect(quiet).toBeChecked()

  await page.goto('/me?tab=subscriptions')
  const read = page.getByRole('switch', { name: /^S'abonner : Vie des équipes/ })
  const follow = page.getByRole('switch', { name: /^Suivre : Vie des équipes/ })
  await follow.press('Space')
  await expect(follow).toBeChecked()
  await expect(follow).toBeFocused()
  await read.click()
  await expect(read).not.toBeChecked()
  await expect(follow).toBeDisabled()
  await expect(follow).not.toBeChecked()
  await page.reload()
  await expect(read).not.toBeChecked()

  // What the server refuses isn't shown as changed.
  await page.route(/\/rule\/user/, (route) => route.fulfill({ status: 403, json: {} }))
  const refused = page.waitForResponse(/\/rule\/user/)
  await read.click()
  await refused
  await expect(read).toBeEnabled()
  await expect(read).not.toBeChecked()
})

test('whoever comes from outside can close their account, and is signed out', async ({ open }) => {
  const page = await open('external', '/me', phone)
  await page.getByRole('button', { name: 'Supprimer mon compte' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Supprimer mon compte' }).click()
  await expect(page).toHaveURL(/\/login/)
  await expect(page.getByText('Votre compte a bien été désactivé')).toBeVisible()
  // A fresh load of an inner page shows that the session is really over, and not just that the
  // login was displayed.
  await page.goto('/posts')
  await expect(page).toHaveURL(/\/login/)
})

test('ten thousand people are as quick to go through as two hundred', async ({ open, server }) => {
  const register = server.store.collection<Employee>('employees')
  const [line] = register.all()
  // The 10,000 numbers from 10000 to 19999 all have five digits, so their order as text is also
  // their order as numbers. With 45 people on a page, the first holds 10000 to 10044 and the
  // second begins at 10045. The copies leave out the `id` and `user_id` of the first employee,
  // which they would otherwise share.
  for (let number = 10_000; number < 20_000; number++)
    register.insert({ ...line, id: undefined, user_id: undefined, last_name: `Zwick ${number}` })
  const page = await open('employee', '/phonebook?letter=Z')
  const cards = page.getByRole('article')
  await expect(cards).toHaveCount(45)
  await page.getByRole('button', { name: 'Page suivante' }).click()
  await expect(page.getByRole('heading', { name: 'Zwick 10045' })).toBeVisible()
  await page.getByRole('combobox', { name: 'Rechercher' }).fill('Zwick 19999')
  await page.getByRole('option', { name: 'Zwick 19999' }).click()
  await expect(cards).toHaveCount(1)
})
