/*
 * Walks an administrator through the screens that order the staff: access rules, the staff import,
 * user groups, levels and directories. Most steps go through a dialog found by its French labels,
 * and the outcome is checked on the screen, in another person's page or in the server's store. One
 * test holds back an old list while a rule is deleted, and another changes the store behind a page
 * that has already loaded, to see that late or outdated data undoes nothing. A manager is also
 * shown to be kept out of these screens.
 */
import { readFileSync } from 'node:fs'
import type { Locator, Page, Route } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, phone, settle, test } from './fixtures'
import { leaveLists } from './presses'

/**
 * Options are looked for in the whole page, not only in the dialog. A name matches by part, so
 * `text` has to fit exactly one of the options shown, or the click fails.
 */
const choose = async (page: Page, label: string | RegExp, text: string) => {
  await page.getByRole('combobox', { name: label }).fill(text)
  await page.getByRole('option', { name: text }).click()
}

test('a rule opens a data feed to a whole region', async ({ open }) => {
  const committee = `/posts/category/5/workspace/${demoWorkspaces.committee}`
  const admin = await open('admin', '/admin/levels')
  const dialog = admin.getByRole('dialog')
  await admin.getByRole('button', { name: 'Ajouter une règle' }).click()
  await dialog.getByLabel('Nom de la règle').fill("L'Ouest suit le comité")
  await choose(admin, 'Région', 'Ouest')
  await dialog.getByRole('checkbox', { name: 'Abonné : Comité Orival 2030', exact: true }).check()
  await expect(dialog).toContainText("L'accès vaut aussi pour ce qui a été écrit jusqu'ici.")
  await dialog.getByRole('button', { name: 'Valider' }).click()
  const rule = admin.getByRole('listitem').filter({ hasText: "L'Ouest suit le comité" })
  await admin.getByRole('button', { name: 'Afficher les détails' }).click()
  await expect(rule).toContainText(/Abonnés à\s*Comité Orival 2030/)

  // Opened after the rule was made: the heading shows that the rule really lets somebody in, and
  // is not just listed.
  const employee = await open('employee', committee)
  await expect(employee.getByRole('heading', { name: 'Comité Orival 2030' })).toBeVisible()

  // The people become a user group, and the rule is deleted.
  await rule.getByRole('button', { name: /^Créer un groupe/ }).click()
  await admin.getByRole('button', { name: 'Confirmer' }).click()
  // The wait starts before the click, so a quick answer isn't missed. The employee returns only
  // once the change is stored, and can't be let in by a rule that is about to end.
  const stored = admin.waitForResponse(/enable(\?|$)/)
  await rule.getByRole('switch').click()
  await stored
  await employee.goto(committee)
  await expect(employee.getByRole('heading', { name: 'Comité Orival 2030' })).toHaveCount(0)
  // The group was made from the rule but does not depend on it: it is still there when the access
  // has ended.
  await admin.goto('/admin/organizational-units')
  await expect(admin.getByRole('row', { name: /L'Ouest suit le comité/ })).toBeVisible()
})

test('a staff list with faults is mended and taken in', async ({ open }) => {
  const page = await open('admin', '/admin/import-employees')
  const seasonal = page.getByRole('listitem').filter({ has: page.getByRole('heading', { name: 'Saisonniers' }) })
  await expect(seasonal).toContainText(/A\s*Colonne de synchonisation\s*B\s*Nom.*H\s*Magasin\s*I\s*Métier/)
  // The path is relative to the directory the tests are started from.
  const list = readFileSync('server/demo/imports/saisonniers-avril.csv', 'utf8')
  // The wait for the file chooser begins before the click that opens it, and is awaited only
  // after; awaited first, it would never end. The file is built from a string in memory, so the
  // mended list need not be written to disk.
  const upload = async (button: string, text: string) => {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: new RegExp(`^${button}`) }).click()
    await (await chooser).setFiles({ name: 'avril.csv', mimeType: 'text/csv', buffer: Buffer.from(text) })
    await page.getByRole('button', { name: 'Valider' }).click()
  }
  await upload('Importer des salariés', list)
  const faults = page.getByRole('dialog').getByRole('listitem')
  await expect(faults).toHaveCount(4)
  await expect(faults.first()).toContainText('Ligne 8')

  // `trim` comes first, since a line break at the end would make an empty string the last entry,
  // and `slice` would drop that instead of the last person.
  const lines = list.trim().split('\n').slice(0, -1)
  // One mend for each of the four faults: the last line is already gone, '(at)' becomes '@', 31
  // February becomes the 28th, and the first line that begins with ';' gets a number. `replace`
  // with a string changes only the first match, so the other lines stay as they are.
  const mended = lines.join('\n').replace('(at)', '@').replace('31/02/2001', '28/02/2001').replace('\n;', '\nS26-021;')
  await upload('Choisir le fichier corrigé', mended)
  await expect(page.getByText('Le fichier contient 24 salarié(s) actif(s)')).toBeVisible()
  await expect(page.getByText('Le fichier va désactiver 4 salarié(s)')).toBeVisible()
  await expect(page.getByRole('dialog')).toContainText("L'accès vaut aussi pour ce qui a été écrit jusqu'ici.")
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect(page.getByText(/L'import est terminé\s*24 salarié\(s\) actif\(s\), 4 désactivé\(s\)/)).toBeVisible()

  await page.getByRole('button', { name: 'Voir les salariés importés' }).click()
  await page.getByRole('button', { name: 'Suivant' }).click()
  await expect(page.getByRole('row', { name: /Drouet Noham/ })).toContainText('Orival Marseille')
  await page.setViewportSize(phone) // where each is a card
  await expect(page.getByText('Noham Drouet')).toBeVisible()
})

test('whoever is no administrator is turned away from every screen of the organisation', async ({ open }) => {
  const page = await open('manager')
  const screens = ['levels', 'levels/stats', 'organizational-units', 'groups', 'directory-configs', 'import-employees']
  for (const screen of screens) {
    await page.goto(`/admin/${screen}`)
    // Every round first goes to an address without '/posts', so a match can only come from being
    // turned away.
    await expect(page).toHaveURL(/\/posts/)
  }
})

test('units, groups, levels and directories are made of the staff', async ({ open }) => {
  const page = await open('admin', '/admin/organizational-units')
  const dialog = page.getByRole('dialog')
  const save = () => dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  await page.getByRole('button', { name: /^Ajouter/ }).click()
  await dialog.getByLabel('Nom').fill('Apprentis du jardin')
  await choose(page, /^Levels qui composent/, 'Alternance')
  await page.keyboard.press('Escape')
  // A single level has been chosen, so there is nothing for '- OU -' to stand between.
  await expect(dialog.getByText('- OU -')).toHaveCount(0)
  // The text holds an empty line, a leading space and a capital letter. Opened again after saving,
  // it has to begin with the first two addresses on adjoining lines.
  await dialog.getByLabel(/^Utilisateurs à ajouter/).fill('a@demo.test\n\nb@demo.test\n Employee@demo.test')
  await save()
  await page
    .getByRole('row', { name: /Apprentis/ })
    .getByRole('button', { name: 'Modifier' })
    .click()
  await expect(dialog.getByLabel(/^Utilisateurs à ajouter/)).toHaveValue(/^a@demo.test\nb@demo.test\n/)
  await expect(dialog.getByText('Alternance')).toBeVisible()
  await dialog.getByRole('button', { name: 'Annuler' }).click()

  await page.goto('/admin/groups')
  await page.getByRole('button', { name: 'Détails' }).first().click()
  const group = page.getByRole('listitem').filter({ hasText: 'Orival Nantes' })
  // Gives the left edge in pixels. `boundingBox` is null for something not visible, so the place
  // has to be on the screen by then.
  const findLeft = async (place: Locator) => (await place.boundingBox())!.x
  for (const [heading, text] of [
    ['Nom', 'Orival Nantes'],
    ['Total', '-'],
  ]) {
    const left = await findLeft(page.getByRole('button', { name: heading, exact: true }))
    // With 0 digits the two edges may differ by less than half a pixel: 120.3 against 120 passes,
    // 121 does not.
    expect(await findLeft(group.getByText(text, { exact: true }).first())).toBeCloseTo(left, 0)
  }
  await group.getByRole('button', { name: 'Liste des membres' }).click()
  await expect(dialog.getByText('employee@demo.test')).toBeVisible()

  await page.goto('/admin/levels/stats')
  await page.getByRole('button', { name: /^Ajouter/ }).click()
  await dialog.getByLabel('Nom du level').fill('Stagiaire')
  await dialog.getByLabel('Index du level').fill('4')
  await dialog.getByRole('button', { name: 'Valider' }).click()
  // Part of the name, in small letters, has to find 'Stagiaire'.
  await page.getByRole('searchbox').fill('stagi')
  const level = page.getByRole('row', { name: /Stagiaire/ })
  await level.getByRole('checkbox').check()
  await page.getByRole('button', { name: 'Supprimer les levels sélectionnés' }).last().click()
  await page.getByRole('button', { name: 'Confirmer' }).click()
  // The search still stands, so this says that nothing matches 'stagi' any more, not that all
  // levels are gone.
  await expect(page.getByRole('main').getByText('Aucun level')).toBeVisible()

  await page.goto('/admin/directory-configs')
  await page.getByRole('button', { name: 'Modifier' }).first().click()
  // The handle also works from the keyboard: an arrow key moves the entry, without any dragging.
  await dialog.getByRole('button', { name: /^Déplacer Jardin/ }).press('ArrowUp')
  const sent = page.waitForRequest(/directory-configs\/\d+(\?|$)/)
  await save()
  // This waits until the request is sent, not until it is answered, so the reopened dialog may
  // have to show the new order before the answer is in.
  await sent
  await page.getByRole('button', { name: 'Modifier' }).first().click()
  await expect(dialog.getByRole('button', { name: 'éditer' })).toHaveCount(4)
  await expect(dialog.getByRole('listitem').first()).toContainText('Jardin')
})

test('a deleted rule stays under the hand and in no late list, and levels out of sight are not deleted', async ({
  open,
}) => {
  const page = await open('admin', '/admin/levels')
  const rules = page.getByRole('listitem').filter({ has: page.getByRole('switch') })
  await expect(rules.first()).toBeVisible()
  const total = await rules.count()
  // A function that does nothing until the promise is made. The promise runs its callback at once,
  // so the real one is in place before `late` can be called.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  // Fetches the real answer right away but hands it over only after `release`. The page thus
  // receives a list from before the deletion, with the deleted rule still in it.
  const late = async (route: Route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  }
  // Holds one request only; later ones for the same list get their answer as usual.
  await page.route(/admin\/levels\/rights(\?|$)/, late, { times: 1 })
  await page.getByRole('button', { name: 'Ajouter une configuration de level' }).click() // which asks for what colleagues have added
  await page.getByRole('dialog').waitFor()
  await page.keyboard.press('Escape')
  // The position is taken before the deletion, to see later that nothing has moved under the
  // pointer.
  const next = rules.nth(1).getByRole('switch')
  const place = await next.boundingBox()
  await rules.first().getByRole('button', { name: 'Supprimer' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Supprimer' }).click()
  // The deleted rule stays in the list as `inert` and keeps its room. Index 1 therefore still
  // means the same rule, and its switch is where it was.
  await expect(rules.first()).toHaveAttribute('inert')
  await page.mouse.move(640, 790, { steps: 5 }) // on its way back, the hand comes past the list
  expect(await next.boundingBox()).toEqual(place)
  // Only when the pointer has left the list may the deleted rule give up its place, which makes
  // the count one lower.
  await leaveLists(page)
  await expect(rules).toHaveCount(total - 1)
  // The old list comes in now. Taken as it is, it would bring the deleted rule back and raise the
  // count to `total` again.
  release()
  await settle(page)
  await expect(rules).toHaveCount(total - 1)

  await page.goto('/admin/levels/stats')
  await page.getByRole('row', { name: /Ouest/ }).getByRole('checkbox').check()
  // The search fails once, which leaves the table without rows although 'Ouest' was ticked before.
  // Deleting must then find nothing selected, and not remove a level that nobody can see.
  await page.route(/levels\/stats\?/, (route) => route.fulfill({ status: 500 }), { times: 1 })
  await page.getByRole('searchbox').fill('sud')
  await expect(page.getByRole('row')).toHaveCount(0)
  await page.getByRole('button', { name: 'Supprimer les levels sélectionnés' }).last().click()
  await expect(page.getByText('Sélectionnez au moins un level')).toBeVisible()
})

test('a group keeps a new level that a colleague has added to it meanwhile', async ({ open, server }) => {
  const page = await open('admin', '/admin/organizational-units')
  const row = page.getByRole('row', { name: /Siège/ })
  // The page has to have loaded its list before the store changes, for only then is what it holds
  // out of date.
  await row.waitFor()
  const units = server.store.collection<{ id: number; levels_target: number[] }>('organizational_units')
  // The type given to the collection knows `id` alone; `as never` lets the other fields through.
  const level = server.store.collection<{ id: number }>('levels').insert({ name: 'Annexe', index: 1 } as never)
  // Unit 1 now has level 101 and the new one, which the page did not know when it loaded.
  units.update(1, { levels_target: [101, level.id] })
  await row.getByRole('button', { name: 'Modifier' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Nom').fill('Siège social')
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(page.getByRole('row', { name: /Siège social/ })).toBeVisible()
  // Only the name was changed in the dialog. Both ids have to be there still; a form that saved
  // the list it had loaded earlier would lose the new level.
  expect(units.get(1)).toMatchObject({ name: 'Siège social', levels_target: [101, level.id] })
})
