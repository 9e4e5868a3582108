/*
 * These journeys drive a real page through dialogs, menus and pictures and check what the
 * keyboard, the browser's Back button, slow history steps and double clicks do to them. Each test
 * gets its page from `open`, with a role, a path and sometimes a phone's screen, and moves on
 * inside the client by links or `goWithin`. An open layer has a history entry of its own, which
 * `history.state.mark.isUpper` tells. That flag can change later than what is on screen, so
 * several tests wait for it before the next step through the history.
 */
import type { Page } from '@playwright/test'
import { expect, goWithin, phone, test } from './fixtures'

test('keeps the keyboard in the dialog on top, and Escape gives it back', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  const menu = page.getByRole('button', { name: 'Ouvrir mon menu' })
  const dialog = page.getByRole('dialog')
  await menu.press('Enter')
  await expect(dialog).toBeFocused()
  // Two presses more than there are buttons: with five buttons it is seven, which goes past the
  // last one. The dialog itself has the focus at first, and `:focus` is looked for inside it, so
  // every press has to land on something within.
  const count = await dialog.getByRole('button').count()
  for (let step = 0; step < count + 2; step++) {
    await page.keyboard.press('Tab')
    await expect(dialog.locator(':focus')).toHaveCount(1)
  }
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(menu).toBeFocused()

  // An entry that opens a question: it appears after the menu has closed.
  await menu.press('Enter')
  await dialog.getByRole('button', { name: 'Déconnexion' }).press('Enter')
  await expect(dialog).toHaveAccessibleDescription(/Voulez-vous vraiment/)
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(menu).toBeFocused()

  // One without a field: what has the focus says which dialog it is.
  await page
    .getByRole('button', { name: /^Taguer/ })
    .first()
    .press('Enter')
  await expect(dialog.getByRole('group', { name: "Taguer l'actualité" })).toBeFocused()
})

test("the browser's back button closes a picture before it leaves the page", async ({ open }) => {
  const page = await open('employee', '/notifications', phone)
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page).toHaveURL(/\/posts/)
  // Taken before the picture opens: the first Back may close the viewer but must leave this
  // address as it is, and only the second one leads to the notifications.
  const address = page.url()
  await page.locator('article .photo-grid button').first().click()
  const viewer = page.getByRole('dialog', { name: /^Image 1/ })
  await expect(viewer).toBeVisible()
  // A tap hides everything but the photo, and another one shows it again.
  const photo = viewer.getByRole('img')
  for (const isThere of [false, true]) {
    await photo.click({ position: { x: 150, y: 20 } })
    await expect(viewer.getByRole('button', { name: 'Fermer' })).toBeVisible({ visible: isThere })
  }
  await page.goBack()
  await expect(viewer).toBeHidden()
  expect(page.url()).toBe(address)
  await page.goBack()
  await expect(page).toHaveURL(/\/notifications/)
})

test('on the first page of a window, Back closes one thing after the other before it leaves', async ({ open }) => {
  const page = await open('admin', '/admin/tags')
  const dialog = page.getByRole('dialog', { name: 'Ajouter un tag partagé' })
  const question = page.getByRole('dialog').filter({ hasText: 'Rester' })
  const name = dialog.getByRole('textbox', { name: 'Nom' })
  const list = page.getByRole('listbox')
  const add = page.getByRole('button', { name: 'Ajouter un tag partagé' })
  await add.click()
  await name.fill('Toits')
  await dialog.getByRole('combobox', { name: "Groupes d'utilisateurs dont les membres" }).click()
  await expect(list).toBeVisible()
  // Four presses on Back follow. The first closes only the list, the second meets the unsaved name
  // and brings up the question, the third takes the question away and keeps the name, and the
  // fourth asks again so that it can be answered.
  await page.goBack()
  await expect(list).toHaveCount(0)
  await expect(name).toHaveValue('Toits')
  await page.goBack()
  await expect(question).toBeVisible()
  await page.goBack()
  await expect(question).toHaveCount(0)
  await expect(name).toHaveValue('Toits')
  await page.goBack()
  await question.getByRole('button', { name: 'Quitter' }).click()
  await expect(dialog).toHaveCount(0)

  // Forward still leads to where one was, also after something was open here.
  await goWithin(page, '/admin/brands')
  await expect(page).toHaveURL(/brands/)
  /** One press on Back would leave now. */
  const isAtRest = () => page.waitForFunction(() => !history.state.mark.isUpper)
  const returnToTags = async () => {
    await page.goBack()
    await isAtRest()
  }
  // Each round starts and ends on the brands page. The second one reloads first: history entries
  // outlive a reload while the script's variables don't, so Back and Forward have to work from
  // what the entries hold.
  for (const isReloaded of [false, true]) {
    if (isReloaded) await page.reload({ waitUntil: 'networkidle' })
    await returnToTags()
    await add.click()
    await expect(dialog).toBeVisible()
    // The dialog can be visible before its entry is in place, and a Back pressed too early would
    // leave the page instead of closing the dialog.
    await page.waitForFunction(() => history.state.mark.isUpper)
    await page.goBack()
    await expect(dialog).toHaveCount(0)
    await isAtRest()
    // A pushed entry drops whatever lay ahead of it. Had opening the dialog just pushed one on top
    // of the tags page, Forward would no longer reach the brands.
    await page.goForward()
    await expect(page).toHaveURL(/brands/)
  }
  await returnToTags()
  await expect(add).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

/** Closes a dialog in a browser that is slow to take the client back from its entry. Returns the steps that it asks for. */
async function closeSlowly(page: Page, delay: number) {
  await page.getByRole('article').first().waitFor()
  await page.keyboard.press('Control+f')
  await page.waitForFunction(() => history.state.mark.isUpper)
  // The handle refers to the live array in the page, so steps asked for after this function has
  // returned show up in it too.
  const steps = await page.evaluateHandle((pause) => {
    const go = history.go.bind(history)
    const asked: number[] = []
    // `push` returns the new length, so only the first step is held back: with a delay of 2500 it
    // runs after 2500 ms, and any later one after 0 ms. What was asked for is noted at once,
    // before the browser moves.
    history.go = (by = 0) => void setTimeout(go, asked.push(by) === 1 ? pause : 0, by)
    return asked
  }, delay)
  await page.keyboard.press('Escape')
  return steps
}

test('whoever closes a dialog stays in the client, however slow the browser is', async ({ open }) => {
  const page = await open('employee', '/posts')
  const steps = await closeSlowly(page, 2500)
  await page.waitForFunction(() => !history.state.mark.isUpper)
  // Exactly one step back: a second one, asked for while the first was still pending, would have
  // led out of the client.
  expect(await steps.jsonValue()).toEqual([-1])
})

test('a dialog stays open when a slow browser takes the client from entry to entry', async ({ open }) => {
  const page = await open('employee', '/posts')
  const box = page.getByRole('dialog', { name: 'Rechercher' })
  const steps = await closeSlowly(page, 1500)
  // Escape has asked for its step, which is still held back for up to 1500 ms. The dialog opened
  // now is therefore there when that late step arrives.
  await page.waitForFunction(({ length }) => length === 1, steps)
  await page.keyboard.press('Control+f')
  await expect(box).toBeVisible()
  // The late step has moved the browser by now, and the client has answered with a second one.
  // Once the flag is set again, Back has an entry to close the box with and the address stays at
  // the posts.
  await page.waitForFunction(({ length }) => length === 2 && history.state.mark.isUpper, steps)
  await expect(box).toBeVisible()
  await page.goBack()
  await expect(box).toBeHidden()
  await expect(page).toHaveURL(/\/posts$/)
})

test('page and address fit whatever one presses at the question about unsaved work', async ({ open }) => {
  const page = await open('admin', '/admin/tags')
  await expect(page.getByRole('button', { name: 'Ajouter un tag partagé' })).toBeVisible()
  await goWithin(page, '/admin/brands')
  await expect(page).toHaveURL(/brands/)
  // Matches `/admin/configs` and `/text/configs?a=1` but not `/admin/configs/3`. It is set before
  // the settings open, so that their requests fail and the button for another try stands beside
  // the unsaved field.
  await page.route(/(admin|text)\/configs(\?|$)/, (route) => route.fulfill({ status: 500 }))
  await goWithin(page, '/admin/settings')
  const field = page.getByLabel(/^Nombre maximum de jours/)
  await field.fill('12')
  await expect(page.getByRole('button', { name: 'Réessayer' })).toBeVisible()
  const question = page.getByRole('dialog').filter({ hasText: 'Rester' })
  // In each round the first Back brings the question, the second takes it away like a refusal to
  // leave, and the third brings it back for a click. Staying leaves the page and the `12` as the
  // next round needs them; leaving ends on the brands.
  for (const leaves of [false, true]) {
    await page.goBack()
    await expect(question).toBeVisible()
    await expect(page).toHaveURL(/settings/)
    await page.goBack()
    await expect(question).toHaveCount(0)
    await expect(page).toHaveURL(/settings/)
    await expect(field).toHaveValue('12')
    await page.goBack()
    await question.getByRole('button', { name: leaves ? 'Quitter' : 'Rester' }).click()
    await expect(question).toHaveCount(0)
    await expect(page).toHaveURL(leaves ? /brands/ : /settings/)
  }
  await expect(field).toHaveCount(0)
  // A single Back has to reach the tags: the questions before must not have left entries of their
  // own behind.
  await page.goBack()
  await expect(page).toHaveURL(/tags/)
})

test('Back closes a menu before it leads back in a frame of the page', async ({ open }) => {
  const page = await open('employee', '/notifications', phone)
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page.getByRole('article').first()).toBeVisible()
  const frame = await page.evaluateHandle(() => {
    const element = Object.assign(document.createElement('iframe'), { src: '/demo/charte' })
    return new Promise<HTMLIFrameElement>((resolve) => {
      element.addEventListener('load', () => resolve(element))
      document.body.append(element)
    })
  })
  const getPath = () => frame.evaluate((element) => element.contentWindow!.location.hash)
  // A new hash in the frame adds an entry to the history that page and frame share. It is set
  // after the frame has loaded, because a change during loading could replace the entry instead of
  // adding one.
  await frame.evaluate((element) => void (element.contentWindow!.location.hash = 'suite'))
  const dialog = page.getByRole('dialog')
  // The second round shows that closing the menu once has used up nothing but the menu's entry:
  // the frame still has its hash, and Back first closes the menu again.
  for (let time = 0; time < 2; time++) {
    await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
    await expect(dialog).toBeVisible()
    await page.waitForFunction(() => history.state.mark.isUpper)
    await page.evaluate(() => history.back())
    await expect(dialog).toHaveCount(0)
    expect(await getPath()).toBe('#suite')
    await page.waitForFunction(() => !history.state.mark.isUpper)
  }
  await page.evaluate(() => history.back())
  // `history.back()` returns before the browser has moved, so the hash is polled until the frame
  // is back at its first address.
  await expect.poll(getPath).toBe('')
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL(/notifications/)
})

test('a double click opens what one click opens, and leaves it open', async ({ open }) => {
  const page = await open('admin', '/admin/brands')
  const dialog = page.getByRole('dialog')
  const rows = page.getByRole('main').getByRole('row')
  await expect(rows.nth(1)).toBeVisible()
  // Compared at the end: the second click on the delete button must not have confirmed the
  // question that the first one opened.
  const count = await rows.count()
  for (const name of [/^Modifier/, /^Supprimer/]) {
    await rows.nth(1).getByRole('button', { name }).dblclick()
    await expect(dialog).toBeVisible()
    await page.waitForTimeout(400) // a dialog that closes would be gone by then
    await expect(dialog).toBeVisible()
    await page.mouse.click(5, 5)
    await expect(dialog).toHaveCount(0)
  }
  await expect(rows).toHaveCount(count)
})

test('a second click never counts on what the first has brought under the pointer', async ({ open, server }) => {
  const { blog } = server
  const statuses = () => blog.articles.all().map((article) => blog.statusOf(article))
  const drafts = () => statuses().filter((status) => status === 'draft').length
  // Several drafts are needed, so that another button to publish can move to where the first one
  // was.
  for (const { id } of blog.articles.all().slice(0, 3))
    blog.articles.update(id, { status: 'draft', published_at: null })
  const page = await open('admin', '/blog/admin')
  const before = drafts()
  // Measured once and clicked by coordinates, because a locator would look for the button anew and
  // follow it to another place.
  const box = (await page
    .getByRole('button', { name: /^Publier/ })
    .first()
    .boundingBox())!
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2)
  await expect.poll(drafts).toBe(before - 1)
  await expect(page.getByRole('button', { name: /^Publier/ })).toHaveCount(before - 1)
  const after = statuses()
  // The pointer hasn't moved, and a count of 2 makes this the second half of a double click on
  // whatever lies there now.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  await page.waitForTimeout(400) // a change would be stored by then
  // All statuses are compared and not just the number of drafts, which would stay the same if one
  // article were published and another withdrawn.
  expect(statuses()).toEqual(after)

  // What stays under the pointer is pressed twice.
  const [article] = blog.articles.all()
  // Without an id each copy is stored as a new article. The list then has enough pages for both
  // clicks to count, from page 1 to page 3.
  for (let number = 0; number < 200; number++) blog.articles.insert({ ...article, id: undefined })
  await page.reload()
  const pages = page.getByRole('navigation', { name: 'Pages' })
  await pages.getByRole('button', { name: 'Suivant' }).dblclick()
  await expect(pages.locator('[aria-current=page]')).toHaveText('3')
})

test('whoever selects a text with the mouse may let go of it beside the question', async ({ open }) => {
  const page = await open('admin', '/folders/category/3/workspace/11')
  await page.getByRole('button', { name: 'Créer un nouveau dossier' }).click()
  const name = page.getByPlaceholder('Nom du dossier')
  await name.fill('Serres')
  const { x, y, height } = (await name.boundingBox())!
  await page.mouse.move(x + 100, y + height / 2)
  await page.mouse.down()
  // Pressed inside the field and let go 200 pixels left of it. The browser reports such a click on
  // an element around both points, which must not pass for a click beside the dialog. The drag
  // selects the text back to its start, so typing replaces `Serres` entirely.
  await page.mouse.move(x - 200, y + height / 2, { steps: 4 })
  await page.mouse.up()
  await page.keyboard.type('Tunnels')
  await expect(name).toHaveValue('Tunnels')
  // Here press and release both lie outside, and this does close it.
  await page.mouse.click(5, 5)
  await expect(name).toHaveCount(0)
})
