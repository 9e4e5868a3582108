/*
 * Walks through the search in a browser as a person would: the box that Ctrl+F opens, the result
 * pages at /alt/search, /meili/search and /search/posts, and the search fields of the directory
 * and the channels. A test gets its page from `open`, by role and address, finds elements by role
 * and French label, and checks both what is shown and where the address leads. Steps inside a test
 * build on each other, and texts read early, such as a count, are compared again later. Where a
 * server flag matters, it is set before the page opens, so that the page starts with it.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, goWithin, holdBack, phone, test } from './fixtures'

/**
 * A locator is looked up anew on each use, so this one can be made while the box is closed, and
 * toBeHidden also passes when there is no such dialog at all.
 */
const getBox = (page: Page) => page.getByRole('dialog', { name: 'Rechercher' })
const field = (page: Page) => getBox(page).getByRole('combobox')

/** Types once the box is there, as a person does. */
async function openAndType(page: Page, text: string) {
  // A key press is not retried, so something of the app has to be on screen before Ctrl+F is sent.
  // Either landmark will do; first() is needed because two matches at once would be an error.
  await expect(page.getByRole('banner').or(page.getByRole('navigation')).first()).toBeVisible()
  await page.keyboard.press('Control+f')
  // The keyboard types into whatever has the focus. Without this wait the first letters could go
  // to the page instead of the box.
  await expect(field(page)).toBeFocused()
  await page.keyboard.type(text)
}

test('by keyboard alone one finds a place, goes there, comes back and writes there', async ({ open }) => {
  const page = await open('employee', '/posts')
  await openAndType(page, 'a ')
  // This positive check comes first on purpose: the next one, for a missing text, would pass at
  // once in a box that is still empty.
  await expect(getBox(page)).toContainText(/Entrée/)
  await expect(getBox(page)).not.toContainText('Aucune personne')
  await field(page).fill('magas')
  const rows = getBox(page).getByRole('row')
  await expect(rows.filter({ hasText: 'Agenda des magasins' })).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await expect(rows.first()).toHaveAttribute('aria-selected', 'true')
  // Found by its state and not by its position, so the same locator follows the selection from row
  // to row.
  const chosen = getBox(page).locator('[aria-selected=true]')
  const name = 'Agenda des magasins'
  // The results that arrived first stay at the top.
  await expect(async () => {
    // toPass runs both lines again until the second holds, so each round moves one row further and
    // gives it 300 ms. If the place is in row 4, the press before the loop selects row 1 and the
    // third round arrives.
    await page.keyboard.press('ArrowDown')
    await expect(chosen).toContainText(name, { timeout: 300 })
  }).toPass()
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/workspace\/\d+/)
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible()
  await expect(getBox(page)).toBeHidden()

  await page.goBack()
  await openAndType(page, 'agenda')
  const write = getBox(page).getByRole('button', { name: 'Publier une actualité' }).first()
  // Enter now has to press this button inside the row, not open the row itself as it did above.
  await write.focus()
  await page.keyboard.press('Enter')
  await expect(getBox(page)).toBeHidden()
  // The search box is known to be gone by now, so the dialog found here is the one for writing.
  await expect(page.getByRole('dialog').getByRole('textbox').first()).toBeVisible()
})

test('the search stays when it was opened while the next page was on its way, and closes with that page', async ({
  open,
}) => {
  const page = await open('employee', '/posts')
  await page.getByRole('link', { name: 'Blog' }).waitFor()
  await page.keyboard.press('Control+f')
  await expect(field(page)).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(getBox(page)).toBeHidden()
  // The pattern matches any address. That is why the box was opened and closed once before:
  // anything it fetches for its first opening is there before requests are held.
  const release = await holdBack(page, /./)
  await page.getByRole('link', { name: 'Blog' }).click()
  await page.keyboard.press('Control+f')
  await expect(field(page)).toBeFocused()
  // Shows that the old page is still in place while the box already has the focus; otherwise the
  // rest would not test a box opened on the way.
  await expect(page).toHaveURL(/posts/)
  release()
  await expect(page).toHaveURL(/blog/)
  await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toBeVisible()
  // The new page has drawn its heading, yet must not have taken the focus from the box.
  await expect(field(page)).toBeFocused()
  await page.goBack()
  await expect(getBox(page)).toBeHidden()
})

test('what is typed fast asks once, more shows on demand, and Ctrl+F once more is the browser’s', async ({ open }) => {
  const page = await open('employee', '/posts')
  const asked: string[] = []
  // The listener is in place before any typing, so it also sees a request for the first letter
  // alone.
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith('/users/autocomplete')) asked.push(searchParams.get('criteria')!)
  })
  await openAndType(page, 'M')
  await page.keyboard.type('á')
  const people = getBox(page).getByRole('rowgroup', { name: /Utilisateurs/ })
  await expect(people.getByRole('row')).toHaveCount(4) // three people and the link to all results
  // toEqual does not wait, so it stands after the rows, which come with the answer. "M" and "á"
  // typed in quick succession make one request for "ma", in lower case and without the accent, and
  // none for "m".
  expect(asked).toEqual(['ma'])

  await people.getByRole('button', { name: 'Voir plus' }).click()
  expect(await people.getByRole('row').count()).toBeGreaterThan(4)
  await expect(people.getByRole('button', { name: 'Voir moins' })).toBeVisible()
  await page.keyboard.press('ArrowUp')
  await expect(field(page)).toBeFocused() // or Enter would press the button again

  // While the box is open the same keys close it, which leaves the way free for the browser's own
  // find. That one is not part of the page, so the closing is what can be checked.
  await page.keyboard.press('Control+f')
  await expect(getBox(page)).toBeHidden()

  await page.keyboard.press('Control+f')
  const tip = getBox(page).getByText('Ctrl+F Ouvrir la recherche')
  await expect(tip).toBeVisible()
  await getBox(page).getByRole('switch', { name: 'Ouvrir la recherche avec les touches Ctrl+F' }).uncheck()
  await expect(tip).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(getBox(page)).toBeHidden()
  // With the switch off these keys must not open the box. Checking toBeHidden right here could
  // pass before a slow box came up, whereas the click below fails if something covers the button.
  await page.keyboard.press('Control+f')
  await page.getByRole('button', { name: 'Rechercher' }).click() // the box would be in its way
  await expect(field(page)).toBeFocused()
})

test('an arrow leads past those whom only fewer letters fit, also before the answer', async ({ open }) => {
  const page = await open('employee', '/posts')
  await openAndType(page, 'marc')
  await expect(getBox(page).getByRole('link', { name: 'Idriss Marchand' })).toBeVisible()
  await page.keyboard.type(' oll')
  // "Idriss Marchand" fits "marc" but not "marc oll". The keys follow without a wait, so they may
  // come before the answer to the longer text, and must still end at Marc Ollivier instead of the
  // row left from before.
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(page.getByRole('heading', { name: 'Marc Ollivier' }).first()).toBeVisible()
})

test('a whole name leads to that person, and a part of it also to the groups they are in', async ({ open }) => {
  const page = await open('employee', '/posts')
  await openAndType(page, 'haddad')
  const group = getBox(page).getByRole('link', { name: 'Équipe jardin Nantes' })
  await expect(group).toBeVisible()
  await field(page).fill('mehdi haddad')
  // The group was visible for "haddad" alone, so its going shows that the results for the whole
  // name have replaced the earlier ones.
  await expect(group).toBeHidden()
  await expect(getBox(page).getByRole('link', { name: 'Mehdi Haddad' })).toBeVisible()
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(page.getByRole('heading', { name: 'Mehdi Haddad' }).first()).toBeVisible()
})

test('a search for words keeps to a place if one likes, and is there again on the way back', async ({ open }) => {
  const page = await open('employee', `/posts/category/1/workspace/${demoWorkspaces.news}`)
  await openAndType(page, 'baromètre')
  // No row was selected with an arrow, so Enter searches for the words themselves, and a question
  // comes first. Confirming it keeps the workspace the page was opened in.
  await page.keyboard.press('Enter')
  const confirm = page.getByRole('button', { name: 'Confirmer' })
  await expect(confirm).toBeFocused()
  await confirm.press('Enter')
  // A string is compared with the whole address, so nothing else may be in the query. The "è"
  // stands there as its two UTF-8 bytes, %C3%A8.
  await expect(page).toHaveURL(`/alt/search?query=barom%C3%A8tre&workspace=${demoWorkspaces.news}`)
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('dans Actualités Orival')
  const newest = page.getByRole('region', { name: /les plus récents/ })
  await expect(newest.getByRole('article').first()).toContainText(/baromètre/i)

  const input = page.getByRole('searchbox')
  await input.fill('serre')
  // Names match by part unless exact is set, and "Rechercher partout" also contains "Rechercher".
  // Looking inside main leaves out a button of that name in the bar.
  await page.getByRole('main').getByRole('button', { name: 'Rechercher', exact: true }).press('Enter')
  await page.getByRole('button', { name: 'Rechercher partout' }).press('Enter')
  await expect(page).toHaveURL('/alt/search?query=serre')
  // The link to the post may be a button or an element with a title, and the two are written with
  // different apostrophes. Each result can have one, hence first().
  await page
    .getByRole('button', { name: 'Lien vers l’actualité' })
    .or(page.getByTitle("Lien vers l'actualité"))
    .first()
    .click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0) // otherwise going back would only close it
  await page.goBack()
  // One step back has to lead from "serre" to "baromètre", with the list and the field both
  // restored.
  await expect(newest.getByRole('article').first()).toContainText(/baromètre/i)
  await expect(input).toHaveValue('baromètre')
})

test('whoever comes back finds each column of results where it was', async ({ open }) => {
  const page = await open('employee', '/alt/search?query=marché')
  // Gives the rounded distance of the fourth article in each column from the top of the window. A
  // column with fewer than four gives NaN.
  const tops = () =>
    page
      .getByRole('region', { name: /pertinence|récents/ })
      .evaluateAll((sections) =>
        sections.map((section) => Math.round(section.querySelectorAll('article')[3]?.getBoundingClientRect().top)),
      )
  // filter(Boolean) drops NaN, so this waits until both columns hold at least four articles.
  await expect.poll(async () => (await tops()).filter(Boolean).length).toBe(2)
  // The wheel acts on what lies under the pointer, so it must be over the results first. The loop
  // then turns it 8 times by 300, 2400 pixels in all.
  await page.mouse.move(640, 400)
  for (let turn = 0; turn < 8; turn++) {
    await page.mouse.wheel(0, 300)
    await page.waitForTimeout(100) // people read what they pass
  }
  const before = await tops()
  await goWithin(page, '/helpdesk')
  await expect(page).toHaveURL(/helpdesk/)
  await page.goBack()
  // Polled because results and positions may take a moment to come back; the rounded numbers must
  // then be equal for both columns.
  await expect.poll(tops).toEqual(before)
})

test('on a phone the glass opens the box, and the results unfold one by one', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  await page
    .getByRole('banner')
    .getByRole('button', { name: /^Rechercher/ })
    .click()
  await field(page).fill('plan')
  await getBox(page)
    .getByRole('button', { name: /Chercher "plan"/ })
    .click()
  const files = page.getByRole('region', { name: /documents/ })
  // The section is there with its button, but its list stays folded until that is pressed.
  await expect(files.getByRole('listitem')).toHaveCount(0)
  await files.getByRole('button').click()
  await expect(files.getByRole('listitem').first()).toBeVisible()
})

test('the search engine narrows by period, author and page, as its address says', async ({ server, open }) => {
  server.settings.setFlag('HAS_MEILI_SEARCH', true)
  const page = await open('employee', '/posts')
  await openAndType(page, 'serre')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/meili/search?query=serre&days=365')
  const tab = (name: RegExp) => page.getByRole('tab', { name })
  // The digit from 1 to 9 asks for a count above zero, so the text read next is that of a finished
  // search with results.
  await expect(tab(/Actus \([1-9]/)).toBeVisible()
  const everybodys = await tab(/Actus/).innerText()

  await page.getByRole('combobox', { name: 'Choisir un utilisateur' }).fill('camille rou')
  await page.getByRole('option', { name: 'Camille Roussel' }).click()
  await expect(page).toHaveURL(/userId=\d+/)
  await expect(tab(/Actus/)).not.toHaveText(everybodys)
  // all() takes the articles that are there at that moment and does not wait. The changed count on
  // the tab has to come first, or posts of the unfiltered search could be checked.
  for (const post of await page.getByRole('article').all()) await expect(post).toContainText('Camille Roussel')

  const chosen = page.getByRole('button', { name: 'Retirer Camille Roussel' })
  // After a reload the author can be known from the address. Reloading adds no step to the
  // history, so one goBack is enough to leave the filter.
  await page.reload()
  await expect(chosen).toBeAttached()
  await page.goBack()
  await expect(tab(/Actus/)).toHaveText(everybodys)
  await expect(chosen).toHaveCount(0)
  await tab(/Documents/).press('Enter')
  await expect(page.getByText('Page 1/2')).toBeVisible()
  await page.getByRole('button', { name: 'Page suivante' }).press('Enter')
  await expect(page.getByText('Page 2/2')).toBeVisible()
  await page.getByRole('searchbox').fill('noël')
  await page.getByRole('searchbox').press('Enter')
  // New words start at the first page again, so no page is left in the address, while the period
  // and the open tab stay.
  await expect(page).toHaveURL('/meili/search?query=no%C3%ABl&days=365&tab=documents')
  await expect(tab(/Documents \([1-9]/)).toHaveAttribute('aria-selected', 'true')

  // A page that there isn't any more, in a search for one post; other words are looked for in all of them.
  const [{ id }] = server.posts.feed(server.people.byName(emailOf('employee'))!, () => true)
  // Page 7 is far beyond a search that has one post, and that post must be shown all the same. The
  // next search drops postId and page but keeps days=10000, and finds at least two articles.
  await page.goto(`/meili/search?query=${id}&postId=${id}&days=10000&page=7`)
  await expect(page.getByRole('article')).toHaveCount(1)
  await page.getByRole('searchbox').fill('serre')
  await page.getByRole('searchbox').press('Enter')
  await expect(page).toHaveURL('/meili/search?query=serre&days=10000')
  await expect(page.getByRole('article').nth(1)).toBeVisible()

  // What was found before doesn't pass for the answer.
  const refusal = { method: 'GET', path: '/api/meili/search', status: 500, body: {}, times: 1 }
  // With `times: 1` the refusal is used up by the search for "noël", so pressing "Réessayer" gets
  // a real answer.
  await page.request.post(`${server.url}/test/answer`, { data: refusal })
  await page.getByRole('searchbox').fill('noël')
  await page.getByRole('searchbox').press('Enter')
  await page.getByRole('alert').getByRole('button', { name: 'Réessayer' }).click()
  await expect(page.getByRole('alert')).toHaveCount(0)
  await expect(page.getByRole('article').first()).not.toContainText(/serre/i)

  // A place that the box finds opens: only the tree beside the results narrows them.
  await openAndType(page, 'potager')
  await getBox(page)
    .getByRole('link', { name: /^Potager/ })
    .click()
  await expect(page).toHaveURL(/posts\/category\/3\/workspace\/\d+\/folder/)
})

test('a search by criteria keeps them from tab to tab', async ({ server, open }) => {
  // These pages take their words from `q`, where the others above use `query`.
  server.settings.setFlag('HAS_NEW_SEARCH', false)
  const page = await open('employee', '/search/posts?q=serre')
  const total = page.getByRole('heading', { level: 1 })
  await expect(total).toContainText(/^[1-9]\d* résultat/)
  const before = await total.innerText()

  await page.getByRole('button', { name: 'Filtres avancés' }).click()
  const dialog = page.getByRole('dialog', { name: 'Filtres avancés' })
  await dialog.getByRole('radio', { name: 'Date' }).check()
  await dialog.getByRole('button', { name: 'Annuler' }).click()
  // Choosing "Date" and cancelling must leave no trace: the address is the same as before, and the
  // dialog opened again shows "Pertinence".
  await expect(page).toHaveURL('/search/posts?q=serre')

  await page.getByRole('button', { name: 'Filtres avancés' }).click()
  await expect(dialog.getByRole('radio', { name: 'Pertinence' })).toBeChecked()
  await dialog.getByRole('combobox', { name: 'Saisissez votre recherche' }).fill('camille rou')
  await page.getByRole('option', { name: 'Camille Roussel' }).click()
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(page).toHaveURL(/user=\d/)
  await page.getByRole('button', { name: 'Filtres avancés' }).click()
  // One criterion is taken away and another added before a single "Valider", so both changes have
  // to arrive together.
  await dialog.getByRole('button', { name: 'Retirer Camille Roussel' }).click()
  await dialog.getByLabel('Filtrer par data feed').selectOption('Jardin et plantes')
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(total).toContainText('dans Jardin et plantes')
  await expect(total).not.toContainText(before)
  await expect(page).not.toHaveURL(/user=/)
  await page.getByRole('link', { name: 'Documents' }).click()
  // The link to the other tab must carry the words and the workspace along; the pattern expects
  // them in that order.
  await expect(page).toHaveURL(/\/search\/documents\?q=serre.*&workspace=\d+/)
  await expect(page.getByRole('main').getByRole('button', { name: 'Télécharger le fichier' }).first()).toBeVisible()
})

test('whoever presses the magnifier of an empty field, or empties one, writes in it next', async ({ open }) => {
  const page = await open('external', '/directory')
  const name = page.getByRole('searchbox')
  await page.getByRole('main').getByRole('button', { name: 'Rechercher' }).click()
  // Typed without clicking the field: the letters arrive there only if the magnifier has moved the
  // focus into it.
  await page.keyboard.type('zzz')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: /zzz/ }).click()
  // The end of the pattern makes sure that no query is left behind once the field is emptied.
  await expect(page).toHaveURL(/directory$/)
  await expect(name).toBeFocused()
  await expect(name).toHaveValue('')

  await goWithin(page, '/channels')
  const chat = page.getByRole('textbox', { name: 'Rechercher une discussion' })
  await chat.fill('zzz')
  await page.getByRole('button', { name: /zzz/ }).click()
  await expect(chat).toBeFocused()
})
