/*
 * Drives the "Raccourcis" panel and the columns beside the posts through a real browser, on a
 * phone, a tablet-sized and a wide screen. Tests prepare the running server in process, through
 * its settings and its widget records, before the page has to show the result. They then open a
 * page as some user, act by role and visible name, and check what appears. Locators are built once
 * and reused across reloads, since they search the page anew at each use. Several tests change
 * settings or records again midway, to see whether a reopened panel or a reload picks that up.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import type { StoredWidget } from '../server/records/widgets'
import { desktop, expect, phone, settle, test } from './fixtures'

const panel = (page: Page) => page.getByRole('region', { name: 'Raccourcis', exact: true })
/**
 * Opens the panel with the default name and closes it with 'Fermer', both from the navigation. It
 * returns the promise of the click, so callers have to await it before they look at the panel.
 */
const toggle = (page: Page, name = 'Raccourcis') => page.getByRole('navigation').getByRole('button', { name }).click()
const widgetsOf = ({ store }: RunningServer) => store.collection<StoredWidget>('widgets')

/** Puts widgets of the demo at the top of the phone's springboard. */
function bringUp(server: RunningServer, ...types: string[]) {
  const widgets = widgetsOf(server)
  types.forEach((type, index) => {
    // A type that the demo lacks makes find return undefined, and the destructuring then throws
    // here, before a page is opened.
    const { id } = widgets.find((widget) => widget.type === type)!
    // The orders are negative and rise with the arguments: for 'rss' and 'iframe' they are 0 - 2 =
    // -2 and 1 - 2 = -1. Both come before a widget of order 0, and keep the sequence in which they
    // were passed.
    widgets.update(id, { position: 3, order: index - types.length })
  })
}

test('the phone’s morning: open, read what a colleague wrote, answer and go on', async ({ open, server }) => {
  server.settings.setFlag('HAS_SPRINGBOARD_AUTO_OPEN', true)
  const page = await open('employee', '/posts', phone)
  await expect(panel(page)).toBeVisible()
  // Escape must leave the panel open: the button looked up next lies inside it and is pressed
  // later.
  await page.keyboard.press('Escape')
  // The optional digit lets one locator find the conversation with its count of unread messages
  // and without it, so it still works once the message has been read.
  const talk = panel(page).getByRole('button', { name: /^Nicolas Ferrand( \d)?$/ })
  await expect(talk).toContainText('1')
  await expect(page.getByRole('main')).toHaveAttribute('inert')
  const cards = panel(page).locator('.posts article')
  // Collects the distinct heights of the cards: 200, 200 and 180 give 2, equal ones give 1.
  // Without cards the result is 0, so polling for 1 also waits until there are some.
  const countHeights = () => cards.evaluateAll((all) => new Set(all.map(({ clientHeight }) => clientHeight)).size)
  await expect.poll(countHeights).toBe(1)

  await talk.click()
  await expect(panel(page)).toBeHidden()
  const box = page.getByRole('textbox', { name: 'Taper un message' })
  await box.fill('Bonjour, j’arrive à neuf heures')
  await box.press('Enter')
  await expect(page.locator('[data-message]').last()).toContainText('j’arrive à neuf heures')

  // After a reload, the conversation is open, not the panel.
  await page.reload()
  await expect(box).toBeEnabled()
  await expect(panel(page)).toBeHidden()
  // A full load of the posts opens the panel by itself again, as the flag is still set. The count
  // must be gone, since the conversation has been read.
  await page.goto('/posts')
  await expect(talk).toBeVisible()
  await expect(talk).not.toContainText('1')

  await toggle(page, 'Fermer')
  await expect(panel(page)).toBeHidden()
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.getByRole('navigation').getByRole('button', { name: 'Notifications' }).click()
  await expect(page).toHaveURL(/notifications/)
  await toggle(page)
  await expect(talk).toBeVisible()
  // Going back takes away the panel alone. The address stays at the notifications, so the open
  // panel counts as a step of its own in the history.
  await page.goBack()
  await expect(panel(page)).toBeHidden()
  await expect(page).toHaveURL(/notifications/)
  await toggle(page)
  await expect(talk).toBeVisible()
  await page.setViewportSize(desktop)
  await expect(panel(page)).toHaveCount(0)
})

test('it covers nothing that somebody opens by its address, and no page of a partner', async ({ open, server }) => {
  server.settings.setFlag('HAS_SPRINGBOARD_AUTO_OPEN', true)
  const page = await open('employee', '/notifications', phone)
  for (const address of ['/notifications', '/campaigns/all/running', '/posts?page=2']) {
    await page.goto(address)
    await expect(page.getByRole('main')).toBeVisible()
    // A panel that is yet to open also counts as hidden. Waiting for the page to settle first
    // gives a late one the time to show up.
    await settle(page)
    // The address is passed as the message, so a failure tells which round of the loop it belongs
    // to.
    await expect(panel(page), address).toBeHidden()
  }
  // The partner opens the very address at which the panel opens by itself for an employee, with
  // the same flag set.
  const partner = await open('external', '/posts', phone)
  await expect(partner.getByRole('article').first()).toBeVisible()
  await settle(partner)
  await expect(partner.getByRole('main')).not.toHaveAttribute('inert')
})

test('sections stay as they were left, each for itself', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  await toggle(page)
  const section = panel(page).getByRole('button', { name: 'Toute la section' })
  const tags = panel(page).getByRole('button', { name: 'Mes tags' })
  await expect(section).toHaveAttribute('aria-expanded', 'false')
  await expect(tags).toHaveAttribute('aria-expanded', 'false')
  await settle(page) // widgets above get their height
  // A press may leave its button at the very end of the screen, with what opens below it.
  await section.evaluate((button) => button.scrollIntoView({ block: 'center' }))
  await section.click()
  const last = panel(page).getByRole('button', { name: 'Alertes' })
  await expect(last).toBeInViewport()

  // No flag is set in this test, so the panel has to be opened by hand after the reload. Only the
  // section that was pressed may come back open.
  await page.reload()
  await toggle(page)
  await expect(section).toHaveAttribute('aria-expanded', 'true')
  await expect(tags).toHaveAttribute('aria-expanded', 'false')
  await section.click()
  await expect(section).toHaveAttribute('aria-expanded', 'false')
  // With the keyboard, the focused widget scrolls into view.
  await last.focus()
  await expect(last).toBeInViewport()
})

test('a widget that fails says so alone, and comes when it is asked again', async ({ open, server }) => {
  bringUp(server, 'rss', 'iframe')
  const { id } = widgetsOf(server).find(({ type }) => type === 'rss')!
  const page = await open('employee', '/posts', phone)
  // The failure has to be arranged before the panel opens, because opening it is what asks for the
  // feed. The path holds the widget's id, so the other widgets get their usual answers.
  await page.request.post('/test/answer', { data: { path: `/rss/parse/${id}`, status: 500 } })
  await toggle(page)
  const retry = panel(page).getByRole('button', { name: 'Réessayer' })
  // Exactly one button to retry means that one widget alone has failed. The conversation checked
  // next shows that its neighbours are drawn.
  await expect(retry).toHaveCount(1)
  await expect(panel(page).getByRole('button', { name: /^Nicolas Ferrand( \d)?$/ })).toBeVisible()
  await expect(page.getByRole('alert')).toHaveCount(1) // no second message appears

  // The embedded page reports its height.
  const frame = panel(page).getByTitle('Notre charte de l’accueil')
  const words = panel(page).frameLocator('iframe').getByText('On dit bonjour à moins de trois mètres.')
  await expect(words).toBeInViewport()
  const { height } = (await frame.boundingBox())!
  // An iframe without a given height is 150 pixels high by default, so more than 400 shows that
  // this one has grown.
  expect(height).toBeGreaterThan(400)

  // Nothing here withdraws the failure before this press, so the test counts on the server
  // answering properly the second time.
  await retry.click()
  await expect(panel(page).getByRole('link', { name: /Terreaux sans tourbe/ })).toBeVisible()
  await expect(retry).toHaveCount(0)
})

test('a springboard that opens again knows where one is by now, and what has changed', async ({
  open,
  server,
  clock,
}) => {
  bringUp(server, 'tree', 'tags')
  const page = await open('employee', '/posts', phone)
  await toggle(page)
  await panel(page).getByRole('button', { name: 'Mes tags' }).click()
  await panel(page).getByRole('button', { name: 'Ajouter un tag' }).click()
  const name = panel(page).getByLabel('Nom')
  // The name is typed but not submitted: the end of the test looks for this draft.
  await name.fill('À relire')
  const clear = panel(page).getByRole('button', { name: 'Supprimer les filtres' })
  // On the page of all posts there is nothing to clear yet. The same locator must find its button
  // once a workspace is open.
  await expect(clear).toHaveCount(0)
  await toggle(page, 'Fermer')

  await page.getByRole('article').first().getByRole('button', { name: 'Actualités Orival' }).first().click()
  await expect(page).toHaveURL(/workspace/)
  const tile = widgetsOf(server).find(({ type, position }) => type === 'action' && position === 3)!
  // Builds a new list in which only the title has another value. The remaining fields are passed
  // on as they are, because the update sets the whole list.
  const fields = tile.fields.map((field) => (field.key === 'title' ? { ...field, value: 'Écrire ici' } : field))
  widgetsOf(server).update(tile.id, { fields })
  // Ten minutes pass on the test's clock while the panel is closed. Reopened, it must show the new
  // title without a reload of the page.
  await clock.forward(600_000)
  await toggle(page)
  await expect(clear).toBeVisible()
  await expect(panel(page).getByRole('button', { name: 'Écrire ici' })).toBeVisible()

  // What was typed comes back with the form, also after a reload.
  await page.reload()
  await toggle(page)
  await panel(page).getByRole('button', { name: 'Ajouter un tag' }).click()
  await expect(name).toHaveValue('À relire')
})

test('where the platform wants it, it opens beside the page of a wide screen', async ({ open, server, clock }) => {
  server.settings.setFlag('HAS_SPRINGBOARD_AUTO_OPEN_DESKTOP', true)
  const page = await open('employee', '/posts')
  await expect(panel(page).getByRole('button', { name: 'Mes missions' })).toBeVisible()
  // On a wide screen the button that closes is looked up in the panel itself, whereas on the phone
  // it is in the navigation.
  await panel(page).getByRole('button', { name: 'Fermer' }).click()
  await expect(panel(page)).toBeHidden()
  // Takes away all widgets at position 3, so the reopened panel has to say that it is empty
  // instead of showing what it had before.
  for (const { id } of widgetsOf(server).filter(({ position }) => position === 3)) widgetsOf(server).remove(id)
  await clock.forward(600_000)
  await toggle(page)
  await expect(panel(page)).toContainText('Il n’y a encore rien ici.')
  await page.getByRole('navigation').getByRole('link', { name: 'Mon activité' }).click()
  await expect(panel(page)).toBeHidden()
})

test('on a wide screen the places that one reads stand beside the posts, with what is new there', async ({
  open,
  server,
}) => {
  server.settings.setFlag('HIDE_NEW_POST_BADGE_TREE', true)
  const page = await open('employee', '/posts')
  const places = page.getByRole('complementary', { name: 'Colonne de gauche' })
  const place = places.getByRole('button', { name: /Décoration et maison/ })
  // With the flag set, the place must show no number. The same place shows 2 after the flag is
  // cleared and the page reloaded, so there was something to hide.
  await expect(place).not.toContainText('2')
  server.settings.setFlag('HIDE_NEW_POST_BADGE_TREE', false)
  await page.reload()
  await expect(place).toContainText('2')
  await settle(page)
  // A handle holds on to this one element, whereas a locator would also accept a new element that
  // looks the same. The check of isConnected at the end needs the former.
  const shown = await place.elementHandle()
  const asked: string[] = []
  // Requests are recorded only from here on, after the page has settled, so those of its first
  // load don't count.
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await place.click()
  await expect(page.getByRole('heading', { level: 1, name: 'Décoration et maison' })).toBeVisible()
  await expect(place).not.toContainText('2')
  await settle(page)
  expect(asked.filter((path) => path.includes('/homepage/'))).toEqual([])
  await page.goBack()
  await expect(page.getByRole('heading', { level: 1, name: 'Toutes les actualités' })).toBeAttached()
  expect(await shown!.evaluate((element) => element.isConnected)).toBe(true) // the same column as before

  await page.setViewportSize({ width: 1920, height: 1000 })
  const column = page.getByRole('complementary', { name: 'Colonne de droite' })
  const { x, width } = (await column.boundingBox())!
  // The right edge must lie within 220 pixels of the edge of the 1920 pixel screen: a column at
  // 1600 that is 300 wide ends at 1900 and passes.
  expect(x + width).toBeGreaterThan(1700)
})

test('where the columns have no room beside the posts, a button brings each over the page', async ({ open }) => {
  const page = await open('employee', '/posts', { width: 768, height: 1000 })
  // The same name stands for a dialog here and for a complementary region on wider screens, so the
  // role tells which of the two layouts is shown.
  const places = page.getByRole('dialog', { name: 'Colonne de gauche' })
  const opener = page.getByRole('button', { name: 'Colonne de gauche' })
  await opener.waitFor()
  // A link bears the same name as the button. Following it by keyboard must put the focus where
  // the next Tab reaches the button.
  await page.getByRole('link', { name: 'Colonne de gauche' }).press('Enter')
  await page.keyboard.press('Tab')
  await expect(opener).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(places.getByRole('button', { name: /Décoration et maison/ })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(places).toBeHidden()
  await expect(opener).toBeFocused()
  await page.getByRole('button', { name: 'Colonne de droite' }).click()
  await expect(page.getByRole('dialog', { name: 'Colonne de droite' })).toContainText('Campagnes en cours')
  await page.keyboard.press('Escape')

  await opener.click()
  await places.getByRole('button', { name: /Décoration et maison/ }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Décoration et maison' })).toBeVisible()
  // Choosing a place closes the dialog too, so it doesn't cover the page that was asked for.
  await expect(places).toHaveCount(0)

  // At 1024 pixels only the left column has room: it stands in the page and its button is gone,
  // while the right one still needs its button.
  await page.setViewportSize({ width: 1024, height: 800 })
  await expect(page.getByRole('complementary', { name: 'Colonne de gauche' })).toContainText('Savoir-faire')
  await expect(opener).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Colonne de droite' })).toBeVisible()
})
