/*
 * Drives pages in a browser and checks where the focus lands after an entry is deleted, published,
 * edited or refused, and in some tests which texts are said aloud. A test opens a path in a given
 * role with `open`, acts mostly with key presses, then waits for the change to show before it asks
 * for the focus. Where a page needs other data or a change from outside, the test alters the
 * stores of `server` directly. Texts said aloud are gathered from the moment `listen` is called,
 * so it has to come before the step under test.
 */
import type { Locator, Page } from '@playwright/test'
import { emailOf, expect, goWithin, listen, settle, test } from './fixtures'

/** By keyboard, with its question. */
async function remove(page: Page, button: Locator) {
  await button.press('Enter')
  // The folder test passes a button that itself sits in a dialog, "Supprimer le dossier". Names
  // match by substring unless exact, so without it that button could be taken for the one that
  // agrees.
  const agree = page.getByRole('dialog').getByRole('button', { name: 'Supprimer', exact: true })
  await agree.press('Enter')
  await expect(agree).toHaveCount(0) // while it closes, the next question would have its twin
}

test('whoever deletes entries by keyboard goes on with the next, and at last at the heading of their list', async ({
  open,
}) => {
  const page = await open('admin', '/admin/brands')
  const rows = page.getByRole('row').filter({ has: page.getByRole('button', { name: /^Supprimer/ }) })
  // `count()` does not wait. Without this line the loop could start at 0 rows and the test would
  // pass having deleted nothing.
  await expect(rows).not.toHaveCount(0)
  for (let left = await rows.count(); left > 0; left--) {
    // With three rows the second one is next in line; with one row left, index 0 only keeps the
    // lookup valid, since its name is not used.
    const next = rows.nth(left > 1 ? 1 : 0)
    // Read before the deletion, because `next` is looked up anew at each use and would then mean
    // another row.
    const name = await next.getByRole('cell').first().textContent()
    await remove(page, rows.first().getByRole('button', { name: /^Supprimer/ }))
    await expect(rows).toHaveCount(left - 1)
    if (left > 1)
      await expect(rows.filter({ hasText: name! }).getByRole('button', { name: /^Supprimer/ })).toBeFocused()
    else await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  }
})

test('whoever publishes what waits by keyboard goes on with the next post', async ({ open }) => {
  const page = await open('manager', '/posts/review')
  const publish = page.getByRole('main').getByRole('button', { name: /^Publier/ })
  await expect(publish).not.toHaveCount(0)
  // `left` is the number that remains after each round: three posts give 2, then 1. The last post
  // stays unpublished, as no other could take the focus.
  for (let left = (await publish.count()) - 1; left > 0; left--) {
    await publish.first().press('Enter')
    await page.getByRole('dialog').getByRole('button', { name: 'Publier', exact: true }).press('Enter')
    await expect(publish).toHaveCount(left)
    await expect(publish.first()).toBeFocused()
  }
})

test('where the page loads again, the last entry of a list leaves its place to the one before', async ({ open }) => {
  const page = await open('admin', '/folders/category/3/workspace/11')
  const menuOf = (folder: string) => page.getByRole('button', { name: `Choisir une action : ${folder}` })
  await menuOf('Potager').press('Enter')
  await remove(page, page.getByRole('dialog').getByRole('button', { name: 'Supprimer le dossier' }))
  await expect(page.getByText('Le dossier a bien été supprimé')).toBeVisible()
  await expect(menuOf('Potager')).toHaveCount(0)
  await expect(menuOf('Plantes d’intérieur')).toBeFocused()
})

test.describe('where the server tells of changes in the tree', () => {
  test.use({ habit: 'local' })

  test('a last entry that a colleague deletes does so, too', async ({ open, server }) => {
    const page = await open('admin', '/folders/category/3/workspace/11')
    const menuOf = (folder: string) => page.getByRole('button', { name: `Choisir une action : ${folder}` })
    await menuOf('Potager').focus()
    // The page must be connected before the data change, or it could miss the news and keep
    // showing the folder.
    await expect.poll(() => server.live.isConnected(server.people.byName(emailOf('admin'))!.id)).toBe(true)
    const { all, folders } = server.workspaces
    // Removed ahead of the update to workspace 11, so the folder is already gone from the data
    // when that update happens.
    folders.removeWhere(({ name }) => name === 'Potager')
    all.update(11, { icon_color: '#246b3c' })
    await expect(menuOf('Potager')).toHaveCount(0)
    await expect(menuOf('Plantes d’intérieur')).toBeFocused()
  })
})

test('whoever changes an entry far down in a long list goes on there', async ({ open, server }) => {
  const { sharedDocuments, blog } = server
  const page = await open('admin', '/admin/users')
  // An element can hold the focus while scrolled out of sight, so both are checked.
  const goesOnAt = async (button: Locator) => {
    await expect(button).toBeFocused()
    await expect(button).toBeInViewport()
  }

  const camera = page.getByRole('button', { name: /^Changer la photo/ }).last()
  const picture = page.getByRole('row').last().locator('img')
  const before = await picture.getAttribute('src')
  // Waiting starts before the key press and is awaited after it; the event could otherwise fire
  // unheard.
  const chooser = page.waitForEvent('filechooser')
  await camera.press('Enter')
  await (await chooser).setFiles('public/images/icon-192.png')
  await expect(picture).not.toHaveAttribute('src', before!)
  await goesOnAt(camera)

  const [resource] = sharedDocuments.resources.all()
  for (let number = 1; number <= 100; number++)
    sharedDocuments.resources.insert({ ...resource, id: undefined, label: `Notice ${number}` })
  const { id, categoryId } = sharedDocuments.articles.get(resource.articleId)!
  await page.goto(`/shared/documents/${categoryId}/article/${id}`)
  const edit = (label: string) => page.getByRole('button', { name: `Modifier : ${label}`, exact: true })
  // `hasText` matches substrings: among the copies 1 to 100 "Notice 40" fits just one, whereas
  // "Notice 4" would also fit 40 to 49.
  await page.getByRole('listitem').filter({ hasText: 'Notice 40' }).scrollIntoViewIfNeeded()
  await edit('Notice 90').press('Enter')
  const form = page.getByRole('dialog')
  await form.getByRole('textbox').first().fill('Notice de pose')
  await form.getByRole('button', { name: 'Sauvegarder' }).press('Enter')
  await goesOnAt(edit('Notice de pose'))

  const article = blog.articles.find((each) => blog.statusOf(each) === 'publish')!
  for (let number = 1; number <= 30; number++) {
    // Each content of the article gets the same title, so the button names below hold whichever
    // content is shown.
    const contents = article.contents.map((content) => ({ ...content, title: `Semis ${number}` }))
    blog.articles.insert({ ...article, id: undefined, contents })
  }
  await page.goto('/blog/admin')
  await page.getByRole('button', { name: 'Page 2', exact: true }).click()
  const changed = page.getByRole('button', { name: 'Supprimer : Semis 5', exact: true })
  const next = page.getByRole('button', { name: 'Supprimer : Semis 4', exact: true })
  await remove(page, changed)
  await expect(changed).toHaveCount(0)
  await goesOnAt(next)
})

test('whoever chooses a filter by keyboard goes on there', async ({ open }) => {
  const page = await open('manager', '/missions/dashboard/inbox')
  const filter = page.getByRole('main').getByRole('combobox').first()
  await filter.focus()
  // The second key press goes to whatever has the focus, so it changes the address again only if
  // the filter kept it.
  for (let count = 0; count < 2; count++) {
    const before = page.url()
    await page.keyboard.press('ArrowDown')
    await expect(page).not.toHaveURL(before)
    await settle(page)
    await expect(filter).toBeFocused()
  }
})

test('whoever sends a form by keyboard goes on there when it is refused', async ({ open }) => {
  const page = await open('admin', '/admin/brands')
  await page
    .getByRole('button', { name: /^Modifier/ })
    .first()
    .press('Enter')
  const form = page.getByRole('dialog')
  const name = form.getByLabel('Nom')
  await name.fill('Serre et jardin')
  // Enter in the field and Enter on the button are two ways to send the form; each is refused
  // once.
  for (const control of [name, form.getByRole('button', { name: 'Sauvegarder' })]) {
    await page.request.post('/test/answer', { data: { method: 'POST', path: '/brands', status: 500 } })
    const refusal = page.waitForResponse((answer) => answer.status() === 500)
    await control.press('Enter')
    await refusal
    await expect(control).toBeFocused()
  }
  // The focus is still on the save button and the name still filled in, so this sends the same
  // form again, now without an ordered refusal.
  await page.keyboard.press('Enter')
  await expect(page.getByRole('row', { name: 'Serre et jardin' })).toBeVisible()
})

test('a text stays on the way of the Tab key after something was chosen for it', async ({ open }) => {
  const page = await open('employee', '/posts')
  await page.getByRole('button', { name: 'Commenter' }).first().press('Enter')
  await page.keyboard.type('Bravo')
  const text = page.getByRole('textbox').filter({ hasText: 'Bravo' })
  await expect(text).toBeFocused()
  await page.getByRole('button', { name: 'Emoji' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(text).toBeFocused()
  // One step away and one back returns to the text only if it is itself a stop in the Tab order.
  for (const key of ['Tab', 'Shift+Tab']) await page.keyboard.press(key)
  await expect(text).toBeFocused()
})

test('what one has left behind is said aloud, and a button that has to wait leads there', async ({ open }) => {
  const page = await open('employee', '/campaigns/recruiting/running')
  await page.getByRole('button', { name: 'Proposer une candidature' }).first().press('Enter')
  const form = page.getByRole('dialog')
  const email = form.getByLabel('Adresse email')
  await form.getByLabel('Prénom').fill('Lise')
  // "Nom" is also found inside "Prénom", which comes first; index 1 is the last name.
  await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
  // Begun after the names are filled in, because the check below accepts exactly one message.
  const said = await listen(page)
  await email.fill('lise.roy')
  await email.press('Tab')
  await expect.poll(() => said.jsonValue()).toEqual([expect.stringMatching(/^Adresse email : /)])
  const next = form.getByRole('button', { name: 'Étape suivante' })
  await next.press('Enter')
  await expect(email).toBeFocused()
  await email.fill('lise.roy@exemple.test')
  await next.press('Enter')
  await expect(form.getByLabel('Téléphone')).toBeFocused()
})

test('a search without a result is said aloud', async ({ open }) => {
  const page = await open('employee', '/channels')
  const said = await listen(page)
  await page.getByRole('complementary').getByRole('textbox').fill('zzz')
  await expect.poll(() => said.jsonValue()).toContain('Aucun résultat')
})

test('what happens on a day is said aloud to those who choose it, not to whoever opens the page', async ({ open }) => {
  const page = await open('employee', '/notifications')
  await expect(page.getByRole('heading', { name: 'Notifications' })).toBeVisible()
  const said = await listen(page)
  // Each entry holds a path, the part that shows the chosen day, and another day to click that is
  // not the current one.
  for (const [path, part, other] of [
    ['/posts', '.calendar-widget .day', '.calendar-widget .is-marked:not([aria-current])'],
    ['/calendar', '.view aside > section:last-child', '.fc-day:not(.fc-day-today):has(.fc-event) .fc-daygrid-day-top'],
  ]) {
    // `said` is a handle into the running document, and a full page load would invalidate it.
    await goWithin(page, path)
    const day = page.locator(part)
    // The check for silence reads only once, so the day's content must be there first; an empty
    // part would match no message.
    await expect(day.locator('li, p, button').first()).toBeVisible()
    const hasSaid = async () => {
      const text = (await day.innerText()).replace(/\s+/g, ' ')
      return (await said.jsonValue()).some((each) => text.includes(each))
    }
    expect(await hasSaid()).toBe(false)
    await page.locator(other).first().click()
    await expect.poll(hasSaid).toBe(true)
  }
})

test('in a wide table, what has the focus never lies below the columns that stay in view', async ({ open }) => {
  const page = await open('admin', '/admin/shared-documents/articles', { width: 640, height: 400 })
  await expect(page.getByRole('row').nth(5)).toBeVisible()
  await page.locator('.scroller').focus()
  const covered: string[] = []
  for (let count = 0; count < 15; count++) {
    await page.keyboard.press('Tab')
    const fault = await page.evaluate(() => {
      const control = document.activeElement!
      const { left, top, width, height } = control.getBoundingClientRect()
      const isSeen = (part: number) => {
        const found = document.elementFromPoint(left + width * part, top + height / 2)
        // An icon inside the control counts as seen, and so does an element around it. A cell of
        // another column is neither, and a point outside the window finds null, which counts as
        // covered.
        return control.contains(found) || found?.contains(control)
      }
      // Probes three points at mid-height: a control 40 wide starting at 100 is tested at 104, 120
      // and 136, so partial cover at either end shows up.
      return [0.1, 0.5, 0.9].every(isSeen) ? '' : control.outerHTML
    })
    // Collected rather than asserted at once, so a failure lists the markup of each covered
    // control.
    if (fault) covered.push(fault)
  }
  expect(covered).toEqual([])
})
