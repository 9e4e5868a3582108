/*
 * Follows accounts through the administrators' pages and compares what the dialogs show with the
 * server's own data. openAccount opens the one account that the search in path leaves, and the
 * locator it returns stays usable after the dialog has been closed and opened again. Two tests
 * give rights on the same feed, where a second dialog asks before older posts are opened to new
 * readers; the change is saved once that is confirmed.
 */
import type { Locator, Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { demoPassword, emailOf, expect, holdBack, test } from './fixtures'

test('a new account signs in with just the rights that it was given', async ({ open }) => {
  const page = await open('admin', '/admin/users')
  await page.getByRole('button', { name: 'Ajouter un utilisateur' }).click()
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: /Créer l'utilisateur|Enregistrer/ })
  await dialog.getByLabel('Prénom').fill('Nour')
  // The name holds a zero-width space, which nobody can see; it must be gone from the field after
  // the first try to save.
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Bel\u200bkacem')
  await dialog.getByLabel('Adresse email').fill('nour@demo')
  await dialog.getByLabel('Mot de passe').fill('abc')
  await save.press('Enter')
  await expect(dialog.getByLabel('Adresse email')).toBeFocused()
  await expect(dialog.getByRole('textbox', { name: /^Nom/ })).toHaveValue('Belkacem')
  await dialog.getByLabel('Adresse email').fill('nour@demo.test')
  await expect(dialog.getByText('Au moins 8 caractères')).toBeVisible()
  await save.click()
  await expect(dialog.getByText("Ce mot de passe n'est pas assez solide.")).toBeVisible()
  await dialog.getByLabel('Mot de passe').fill(demoPassword)
  await dialog.getByRole('button', { name: 'Afficher : Mot de passe' }).click() // it will be told to somebody
  await expect(dialog.getByLabel('Mot de passe')).toHaveAttribute('type', 'text')
  await save.click()

  // The new account opens again, so that its roles and rights can be set.
  await dialog.getByRole('checkbox', { name: 'Abonné : Vitrines' }).check()
  // The button has the same name as a checkbox: pressing it moves the focus to that checkbox, and
  // the button goes away.
  const isMissing = dialog.getByRole('button', { name: 'Utilisateurs internes' })
  await isMissing.click()
  await expect(dialog.getByRole('checkbox', { name: 'Utilisateurs internes' })).toBeFocused()
  await expect(isMissing).toBeHidden()
  await save.click()
  await expect(dialog).toHaveCount(0)

  const colleague = await open(null, '/login')
  await colleague.getByLabel(/email/i).fill('nour@demo.test')
  await colleague
    .getByLabel(/mot de passe/i)
    .first()
    .fill(demoPassword)
  await colleague.getByRole('button', { name: /connecter/i }).click()
  await expect(colleague).toHaveURL(/posts/)
  // The account was given no right to administer users, so this address must lead back to the
  // posts.
  await colleague.goto('/admin/users')
  await expect(colleague).toHaveURL(/posts/)
})

const path = '/admin/users?search=Mehdi%20Haddad'
const feed = 'Comité Orival 2030'
const opening = { name: "Ouvrir à d'autres ce qui existe déjà ?" }

async function openAccount(page: Page) {
  await page.getByRole('button', { name: "Modifier l'utilisateur" }).click()
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  // The tests change the rights on this feed; waiting for its checkbox makes sure that they are
  // there before anybody goes on in the dialog.
  await expect(dialog.getByRole('checkbox', { name: `Abonné : ${feed}` })).toBeVisible()
  return dialog
}

test('two administrators change one account: both changes stay, and for the same field they choose', async ({
  open,
  server: { people, workspaces },
}) => {
  const { id, roles } = people.byName(emailOf('manager'))!
  // Adds to the roles instead of replacing them, so the manager keeps the earlier ones and becomes
  // the second administrator.
  people.all.update(id, { roles: [...roles, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN'] })
  const mehdi = people.byName('mehdi.haddad@orival.test')!
  people.all.update(mehdi.id, { campaign_restricted_targets: { ROLE_MISSION: '0' } })
  // Both dialogs are opened before either is saved, so both start from the same state of the
  // account; otherwise there would be nothing to merge.
  const [page, other] = [await open('admin', path), await open('manager', path)]
  const [own, theirs] = [await openAccount(page), await openAccount(other)]
  const save = { name: 'Enregistrer' }

  await own.getByLabel('Ville').fill('Rezé')
  await own.getByRole('checkbox', { name: `Abonné : ${feed}` }).check()
  await own.getByRole('checkbox', { name: 'Quorvel Market', exact: true }).first().check()
  await expect(own.getByRole('radio', { name: 'Tout le monde' })).toBeChecked()
  await theirs.getByLabel('Entreprise').fill('Orival Ouest')
  await theirs.getByRole('checkbox', { name: `Contributeur : ${feed}` }).check()
  await theirs.getByRole('checkbox', { name: 'Quorvel Voice', exact: true }).first().check()
  await theirs.getByLabel('Poste').fill('Chef de rayon')
  await theirs.getByRole('button', save).click()
  await expect(theirs).toBeHidden()

  // Poste is the one text field that both change. Ville and Entreprise are each changed on one
  // side and are merged without a question, but here the second to save has to choose.
  await own.getByLabel('Poste').fill('Conseiller déco')
  await own.getByRole('button', save).click()
  const conflict = page.getByRole('dialog', { name: /^Quelqu’un d’autre/ })
  await expect(conflict).toContainText(/Poste.*Conseiller déco.*Chef de rayon/s)
  await conflict.getByRole('button', { name: 'Garder l’autre version' }).click()
  await page.getByRole('dialog', opening).getByRole('button', { name: 'Confirmer' }).click()
  await expect(own).toBeHidden()
  const saved = people.all.get(mehdi.id)!
  expect(saved).toMatchObject({ city: 'Rezé', company: 'Orival Ouest', job: 'Chef de rayon' })
  expect(saved.roles).toEqual(expect.arrayContaining(['ROLE_PRODUCT', 'ROLE_SURVEY']))
  // A function, as the rights are read again after they have been removed.
  const getRights = () => workspaces.ruleOf(workspaces.all.get(demoWorkspaces.committee)!, saved)
  // Reading was ticked in one dialog and writing in the other; nobody made the account a manager
  // of the feed.
  expect(getRights()).toMatchObject({ is_readable: true, is_writable: true, is_admin: false })

  // This removes all rights, including those just ticked. There is no question, as nothing else was changed.
  const again = await openAccount(page)
  await again.getByRole('checkbox', { name: `Gestionnaire : ${feed}` }).check()
  await again.getByRole('button', { name: 'Retirer tous les droits' }).click()
  await page.getByRole('button', { name: 'Valider' }).click()
  await expect(again).toBeHidden()
  expect(getRights()).toMatchObject({ is_readable: false, is_writable: false, is_admin: false })
  await openAccount(page)
  await expect(again.getByRole('checkbox', { name: `Gestionnaire : ${feed}` })).not.toBeChecked()
})

test('says which older posts somebody comes to read with the rights of a colleague', async ({
  open,
  server: { people, workspaces },
}) => {
  const page = await open('admin', path)
  const mehdi = people.byName('mehdi.haddad@orival.test')!
  const mayRead = () => workspaces.mayRead(workspaces.all.get(demoWorkspaces.committee)!, mehdi)
  // Returns right after the button is pressed, without waiting for the outcome: the first call
  // brings up the question, while after the second the dialog must close with none.
  const save = async () => {
    const dialog = await openAccount(page)
    await dialog.getByLabel("Copier les droits d'un autre utilisateur").fill('Vasseur')
    await page.getByRole('option', { name: /Hélène Vasseur/ }).click()
    await expect(dialog.getByRole('checkbox', { name: `Abonné : ${feed}` })).toBeDisabled()
    await dialog.getByRole('button', { name: 'Enregistrer' }).click()
    return dialog
  }
  const question = page.getByRole('dialog', opening)
  const dialog = await save()
  // \s also matches a non-breaking space, which French typography puts before a colon.
  await expect(question).toContainText(/Nouveaux lecteurs\s: Mehdi Haddad\s*Data feeds\s: Comité Orival 2030/)
  // Closing the question saves nothing but leaves the account open with its changes, so the same
  // button can be pressed again.
  await question.getByRole('button', { name: 'Fermer' }).click()
  await expect(question).toHaveCount(0)
  expect(mayRead()).toBe(false)
  await dialog.getByRole('button', { name: 'Enregistrer' }).click()
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect(dialog).toHaveCount(0)
  expect(mayRead()).toBe(true)

  await save() // they read all of it already
  await expect(dialog).toHaveCount(0)
})

test('finds accounts by their letter, and gives up an employee so that another account can have them', async ({
  open,
  server,
}) => {
  const { people, store } = server
  const page = await open('admin', '/admin/users')
  const letter = page.getByRole('button', { name: 'H', exact: true })
  await letter.click()
  const names = page.getByRole('cell').filter({ hasText: /\(ID:\s\d+\)/ })
  await expect(names.filter({ hasText: 'Mehdi Haddad' })).toBeVisible()
  // Looks for an H at the start of the last word before the number, as in ' Haddad (ID'. A cell
  // without such a word would be a wrong result, so none may be left.
  await expect(names.filter({ hasNotText: / H\S* \(ID/ })).toHaveCount(0)
  await page.getByLabel('Filtrer par rôle').selectOption('ROLE_API')
  await expect(page.getByRole('main').getByText('Aucun résultat')).toBeVisible()
  const release = await holdBack(page, /\/users/)
  // A second press takes the letter off again. The new list is held back, and the import must open
  // without waiting for it.
  await letter.click()
  await expect(page).not.toHaveURL(/letter=/)

  await page.getByRole('button', { name: 'Importer des points' }).click()
  const points = page.getByRole('dialog', { name: 'Importer des points' })
  await expect(points).toContainText('La colonne A a pour en-tête "email"')
  release()
  const choose = async (button: Locator, text: string) => {
    const chooser = page.waitForEvent('filechooser')
    await button.click()
    await (await chooser).setFiles({ name: 'points.csv', mimeType: 'text/csv', buffer: Buffer.from(text) })
    await points.getByRole('button', { name: 'Valider' }).click()
  }
  const rewards = store.collection<{ id: number; reward: number }>('rewards')
  // Marks where the new rewards begin: slice(before) later yields just those added since.
  const before = rewards.size
  const text = 'email;points\nmanager@demo.test;20\nemployee@demo.test;1 ou 2\nmehdi.haddad@orival.test;beaucoup'
  await choose(points.getByRole('button', { name: 'Fichiers (Excel ou CSV)' }), text)
  const faults = page
    .getByRole('dialog')
    .getByRole('listitem')
    .filter({ hasText: /^Ligne/ })
  await expect(faults).toHaveText([/Ligne 3.*1 ou 2/, /Ligne 4.*beaucoup/])
  expect(rewards.size).toBe(before)
  await page.getByRole('button', { name: 'Fermer' }).last().click()
  const chosen = points.getByRole('button', { name: 'points.csv' })
  // One d is missing, so the address fits no account; the manager's points aren't stored either,
  // although their line is right.
  await choose(chosen, 'email;points\nmanager@demo.test;20\nmehdi.hadad@orival.test;20')
  await expect(points).toContainText('mehdi.hadad@orival.test')
  // A space between digits and a unit behind them are allowed: '1 000' gives 1000 and '20 pts'
  // gives 20.
  await choose(chosen, text.replace('1 ou 2', '1 000').replace('beaucoup', '20 pts'))
  await expect(points).toBeHidden()
  expect(rewards.all().slice(before)).toMatchObject([{ reward: 20 }, { reward: 1000 }, { reward: 20 }])

  await page.goto(path)
  const { id } = people.byName('mehdi.haddad@orival.test')!
  const dialog = await openAccount(page)
  await dialog.getByRole('button', { name: /^Retirer Mehdi Haddad/ }).click()
  await dialog.getByRole('button', { name: 'Enregistrer' }).click()
  await expect(dialog).toBeHidden()
  expect(people.all.get(id)!.employee).toEqual({ levels: [] })
  // The employees' own records must have let go of the account as well, not just the account of
  // its employee.
  expect(store.collection<{ id: number; user_id?: number }>('employees').find(({ user_id }) => user_id === id)).toBe(
    undefined,
  )

  await openAccount(page)
  const employee = dialog.getByRole('combobox', { name: 'Salarié lié' })
  await employee.click()
  await page.keyboard.type('Mehdi Haddad') // the number behind a name is nobody's to type
  await page.keyboard.press('Tab')
  // Tab chooses the entry that fits and completes the typed name with its number.
  await expect(employee).toHaveValue(/^Mehdi Haddad \(ID: \d+\)$/)
})
