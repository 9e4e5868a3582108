/*
 * Has an administrator write help content in dialogs, then asks for it as its readers to see who
 * gets it and when. Each test waits for the saved row in the table before it goes on, since the
 * readers' pages need the stored record. The home screen's dates are counted from the test clock,
 * which is then moved past them.
 */
import { Helpdesk } from '../server/records/helpdesk'
import { emailOf, expect, test, type Who } from './fixtures'

test('a help page is written in two languages for one audience, and found there', async ({ open, server }) => {
  const page = await open('admin', '/admin/helpdesk/articles')
  await page.getByRole('button', { name: 'Créer un article' }).click()
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: 'Sauvegarder' })
  // The empty form is sent on purpose: the dialog must stay open with its message, as the same one
  // is filled in next.
  await save.press('Enter')
  await expect(dialog).toContainText('Renseignez un nom et un contenu')
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Changer de magasin')
  await dialog.getByRole('textbox', { name: /^Contenu/ }).click()
  await page.keyboard.type('Demandez-le à votre responsable.')
  // Locators are looked up anew at each use, so the same names now find the English fields.
  await dialog.getByRole('tab', { name: 'en' }).click()
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Moving to another shop')
  await dialog.getByRole('textbox', { name: /^Contenu/ }).click()
  await page.keyboard.type('Ask your manager.')
  await dialog.getByRole('combobox', { name: /^Catégorie/ }).selectOption({ index: 1 })
  await save.click()
  await expect(page.getByRole('row', { name: /Changer de magasin/ })).toBeVisible()

  const { id } = new Helpdesk(server).articles.find(({ contents }) => contents.fr?.name === 'Changer de magasin')!
  const colleague = await open('employee', `/helpdesk/article/${id}`)
  await expect(colleague.getByRole('heading', { name: 'Changer de magasin' })).toBeVisible()
  // The language is set before the manager's page opens, so that its first load already asks for
  // English.
  Object.assign(server.people.byName(emailOf('manager'))!, { lang: 'en' })
  const reader = await open('manager', `/helpdesk/article/${id}`)
  await expect(reader.getByRole('heading', { name: 'Moving to another shop' })).toBeVisible()
  // Requests made through a page carry its cookies, so this asks the server itself as the partner,
  // whatever the interface would show.
  const answer = await (await open('external', '/helpdesk')).request.get(`/api/helpdesk/article/${id}`)
  expect(answer.status()).toBeGreaterThanOrEqual(400)
})

test('a home screen shows between its two dates, and neither before nor after', async ({ open, clock }) => {
  const day = 24 * 60 * 60 * 1000
  const page = await open('admin', '/admin/helpdesk/homescreens')
  await page.getByRole('button', { name: "Ajouter un écran d'accueil" }).click()
  const dialog = page.getByRole('dialog', { name: /écran d'accueil/ })
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Inventaire')
  await dialog.getByRole('textbox', { name: /^Contenu/ }).click()
  await page.keyboard.type('Les magasins ferment à midi.')
  async function pick(name: string, days: number) {
    const date = new Date(clock.now() + days * day)
    // Gives the cells' names in French, with the year in each: "mars 2025" for the month, then
    // "mercredi 12 mars 2025" for the day.
    const say = (options: Intl.DateTimeFormatOptions) => date.toLocaleDateString('fr', { year: 'numeric', ...options })
    await dialog.getByRole('combobox', { name }).click()
    const calendar = page.getByRole('dialog', { name })
    // Near New Year the date may fall in the next year: 30 December and 4 days is 3 January. One
    // step is enough for offsets this small.
    if (date.getFullYear() > new Date(clock.now()).getFullYear())
      await calendar.getByRole('button', { name: 'Suivant' }).click()
    await calendar.getByRole('gridcell', { name: say({ month: 'long' }) }).click()
    await calendar.getByRole('gridcell', { name: say({ weekday: 'long', month: 'long', day: 'numeric' }) }).click()
    await page.keyboard.press('Escape')
  }
  await pick('Choisissez une date de début', 2)
  await pick('Choisissez une date de fin', 4)
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
  await expect(page.getByRole('row', { name: /Inventaire/ })).toBeVisible()

  const getScreens = async (who: Who) => {
    const answer = await (await open(who)).request.get('/api/homescreen/user')
    return JSON.stringify(await answer.json())
  }
  expect(await getScreens('employee')).not.toContain('Inventaire')
  // The screen runs from day 2 to day 4. It is absent on day 0, this leads to day 3, within the
  // dates, and the next step to day 5, after them.
  await clock.forward(3 * day)
  const employee = await open('employee', '/posts')
  await expect(employee.getByRole('dialog').getByRole('heading', { name: /Inventaire/ })).toBeVisible()
  expect(await getScreens('manager')).toContain('Inventaire')
  await clock.forward(2 * day)
  expect(await getScreens('manager')).not.toContain('Inventaire')
})
