/*
 * Takes editors through the administration of the blog: writing, scheduling, publishing and
 * withdrawing articles, recovering drafts and managing categories. Small helpers find the editor
 * and its save button, press buttons by name, pick a file and make the server refuse one call. The
 * tests act through the page and mostly compare the result with what `server` has stored. Some
 * change the stored data directly, or open a second page, to play the colleague who gets in
 * between. Drafts outlive reloads, so the order of leaving, reloading and saving matters.
 */
import type { Locator, Page } from '@playwright/test'
import { closeReminder, expect, phone, signIn, test } from './fixtures'
import { leaveLists } from './presses'

/**
 * Asks for nothing but `getByRole`, so that a page, a row or a dialog can all be passed.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
/** On a phone, what one can do with a row is in a menu. */
async function chooseAction(row: Locator, action: string) {
  // The menu opens as a dialog outside the row, which is why the action is looked for on the whole
  // page.
  await press(row, /^Choisir une action/)
  await press(row.page().getByRole('dialog'), action)
}
const editorOf = (page: Page) => page.getByRole('dialog', { name: 'Créer ou éditer un article' })
const save = (page: Page) => editorOf(page).getByRole('button', { name: 'Sauvegarder' })

/** Answers the next call of this address with a failure. */
const refuse = (page: Page, method: string, path: string, status = 500) =>
  page.request.post('/test/answer', { data: { method, path: `/api${path}`, status, body: {}, times: 1 } })

async function choose(page: Page, button: Locator) {
  // The event fires during the click, so the wait begins before it. Awaiting it right here would
  // block, as nothing has been clicked yet.
  const chooser = page.waitForEvent('filechooser')
  await button.click()
  await (await chooser).setFiles('public/images/icon-192.png')
}

test('an article is written, survives a refusal and a reload, is scheduled, then published', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/blog/admin')
  const editor = editorOf(page)
  await press(page, 'Nouvel article')
  await expect(save(page)).toBeDisabled()
  await editor.getByLabel('Nom (FR)').fill('Été : le thé au jardin')
  // The slug follows from the name: accents and capitals go, and the spaced colon becomes a single
  // hyphen.
  await expect(editor.getByLabel('Slug (FR)')).toHaveValue('ete-le-the-au-jardin')
  // A range is allowed, not just a number; the reader sees it in the last line of this test.
  await editor.getByLabel(/temps de lecture \(FR\)/).fill('5 à 6')
  const text = editor.getByRole('textbox', { name: 'Contenu (FR)' })
  await text.fill('Menthe, verveine et basilic.')
  await choose(page, editor.getByRole('button', { name: 'Image' }))
  await expect(text.getByRole('img')).toBeVisible()
  const thumbnail = editor.getByRole('group', { name: /miniature/ })
  await choose(page, thumbnail.getByRole('button', { name: 'Parcourir' }))
  await expect(thumbnail).toContainText('icon-192.png')
  // Pressing the key leaves the focus on the button, so finding it on the category afterwards
  // shows that the editor moved it to what is missing.
  await save(page).press('Enter')
  await expect(page.getByRole('status').getByText('Vous devez choisir une catégorie')).toBeVisible()
  await expect(editor.getByLabel('Catégorie')).toBeFocused()
  await editor.getByLabel('Catégorie').selectOption('Potager')

  // The refusal counts for one call, so the save after it reaches the server again.
  await refuse(page, 'POST', '/blog/articles')
  await save(page).click()
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  await expect(text).toContainText('verveine')

  // A lost session and a reload also keep it.
  await page.context().clearCookies()
  await save(page).click()
  await expect(page).toHaveURL(/login/)
  // Signs in within the same browser context, whose storage is kept, so the draft can still be
  // found.
  await signIn(page.context(), server, 'admin')
  await page.goto('/blog/admin')
  await closeReminder(page)
  await press(page, 'Nouvel article')
  // A digit means that a category's id is chosen again: the draft is back before the reload puts
  // it to the test.
  await expect(editor.getByLabel('Catégorie')).toHaveValue(/\d/)
  // The browser may ask whether to leave unsaved changes; accepting lets the reload go on.
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await press(page, 'Nouvel article')
  await expect(text).toContainText('verveine')
  await expect(editor.getByRole('tab')).toContainText(['fr', 'en'])
  const getWidth = (image: HTMLImageElement) => image.naturalWidth
  // A picture that can't be loaded has a width of 0, whereas the icon chosen above is 192 wide.
  await expect.poll(() => text.getByRole('img').evaluate(getWidth)).toBe(192)

  await editor.getByLabel(/^Programmer/).check()
  // Scheduling without a date isn't accepted, and the focus goes to the field that lacks one.
  await save(page).press('Enter')
  const date = editor.getByRole('combobox', { name: 'Date de publication souhaitée' })
  await expect(date).toBeFocused()
  await date.click()
  // This day can't be picked, so the test moves on a month and takes the fifteenth there.
  await expect(page.getByRole('gridcell', { name: /15 juin/ }).getByRole('button')).toBeDisabled()
  await press(page, 'Suivant')
  await page.getByRole('gridcell', { name: /15/ }).first().click()
  // Closes the calendar but leaves the editor open for the save.
  await page.keyboard.press('Escape')
  await save(page).click()
  await expect(editor).toBeHidden()

  const scheduled = page.getByRole('table', { name: 'Articles planifiés' })
  await press(scheduled.getByRole('row', { name: /thé au jardin/ }), 'Éditer')
  // Without a schedule, the article leaves the table of planned ones and can be published by hand.
  await editor.getByLabel(/^Programmer/).uncheck()
  await save(page).click()
  const row = page.getByRole('row', { name: /thé au jardin/ })
  await press(row, 'Publier')
  await expect(row.getByRole('button', { name: 'Brouillon' })).toBeVisible()
  await expect(row.getByRole('button', { name: /\d\d:\d\d/ })).toBeVisible()
  // The article written above is the latest, so it stands last in the store.
  const article = server.blog.articles.all().at(-1)!
  expect(server.blog.statusOf(article)).toBe('publish')
  await page.goto(`/blog/${article.id}/x`)
  await expect(page.getByText('Environ 5 à 6 min. de lecture')).toBeVisible()
})

test('files go with the save that drops them, not before', async ({ open, server }) => {
  const { articles } = server.blog
  // Needs an article with both a thumbnail and attachments, or one half of the check would be
  // empty.
  const article = articles.find(
    ({ contents }) => contents[0].attachmentIds.length > 0 && Boolean(contents[0].thumbnailId),
  )!
  const [{ title, thumbnailId, attachmentIds }] = article.contents
  // One boolean per file, thumbnail first. `[true, true]` contains no false, so everything is
  // there; `[false, false]` contains no true, so everything is gone. A mixture fails either check.
  const areThere = () => [thumbnailId!, ...attachmentIds].map((id) => Boolean(server.files.attachments.get(id)))
  const page = await open('admin', '/blog/admin')
  const editor = editorOf(page)
  const drop = async () => {
    await press(page.getByRole('row', { name: title }), 'Éditer')
    await press(editor.getByRole('group', { name: /miniature/ }), /^Supprimer/)
    // Writing over the text also drops the pictures in it.
    await editor.getByRole('textbox', { name: 'Contenu (FR)' }).fill('Rien que des mots')
  }

  await drop()
  await press(editor, 'Annuler')
  await press(page.getByRole('dialog', { name: /abandonner/ }), 'Quitter')
  await expect(editor).toBeHidden()
  // Finds the thumbnail to delete once more, which shows that quitting has changed nothing.
  await drop()
  await refuse(page, 'PUT', `/blog/articles/${article.id}`)
  await save(page).click()
  await expect(page.getByText(/erreur/i).first()).toBeVisible()
  // After the refusal the stored article still refers to these files, so they have to be there.
  expect(areThere()).not.toContain(false)
  await save(page).click()
  await expect(editor).toBeHidden()
  expect(areThere()).not.toContain(true)
  expect(articles.get(article.id)!.contents[0].content).toBe('<p>Rien que des mots</p>')
})

test('an editor takes an article back by its date, and puts the categories in order', async ({ open, server }) => {
  const page = await open('admin', '/posts', phone)
  await press(page, 'Menu')
  await press(page, 'Gestion du blog')
  const title = 'Trois couleurs, pas une de plus'
  const row = page.getByRole('row', { name: title })
  await press(row, /\d\d:\d\d/)
  const prompt = page.getByRole('dialog', { name: 'Modification de la date de publication' })
  await prompt.getByRole('combobox').first().click()
  // Two steps lead from June to August, hence the 15/08/2027 expected below.
  await press(page, 'Suivant')
  await press(page, 'Suivant')
  await page.getByRole('gridcell', { name: /15/ }).first().click()
  await page.keyboard.press('Escape')
  await press(prompt, 'Valider')
  await press(page, 'Confirmer')
  await expect(row).toContainText('15/08/2027')
  await expect(page.getByText('Les changements ont bien été enregistrés.')).toBeVisible()
  await leaveLists(page)
  // With a date in the future, a published article counts as planned again.
  await expect(page.getByRole('table', { name: 'Articles planifiés' }).getByText(title)).toBeVisible()

  await page.goto('/blog/admin?tab=categories')
  await press(page, 'Nouvelle catégorie')
  const form = page.getByRole('dialog', { name: 'Créer ou éditer une catégorie' })
  await form.getByRole('button', { name: 'Sauvegarder' }).press('Enter')
  await expect(form.getByLabel('Nom (FR)')).toBeFocused()
  await form.getByLabel('Nom (FR)').fill('Verger')
  await form.getByLabel('Catégorie parente').selectOption('Au jardin')
  await press(form, 'Sauvegarder')
  // The name of a row begins with the category and goes on to its parent, so this also checks that
  // the parent was saved.
  const category = page.getByRole('row', { name: /^Verger .*Au jardin/ })
  await chooseAction(category, 'Supprimer')
  await press(page.getByRole('dialog'), 'Supprimer')
  await leaveLists(page)
  await expect(category).toBeHidden()
  expect(server.blog.categories.find(({ name }) => name.fr === 'Verger')).toBeUndefined()

  // There are two levels.
  await chooseAction(page.getByRole('row', { name: /^Au jardin/ }), 'Editer')
  // This category has others below it. A parent above it would make a third level, so none is
  // offered.
  await expect(form.getByLabel('Catégorie parente').getByRole('option')).toHaveText(['Pas de parent'])
  await press(form, 'Annuler')

  // Subcategories of a deleted category can still be edited.
  await chooseAction(page.getByRole('row', { name: /^Au jardin/ }), 'Supprimer')
  await press(page.getByRole('dialog'), 'Supprimer')
  await leaveLists(page)
  // The dash stands where the name of the deleted parent was.
  const orphan = page.getByRole('row', { name: /^Plantes .*-/ })
  await chooseAction(orphan, 'Editer')
  await form.getByLabel('Nom (FR)').fill('Vivaces')
  await press(form, 'Sauvegarder')
  await expect(page.getByRole('row', { name: /^Vivaces .*-/ })).toBeVisible()

  const reader = await open('employee', '/blog/admin')
  await expect(reader).toHaveURL(/\/blog$/)
})

test('editors leaf through what they look for, and narrow it to a category', async ({ open, server }) => {
  const { articles, categories } = server.blog
  const [first] = articles.all()
  // Thirty copies are enough to fill more than one page of results.
  for (let number = 1; number <= 30; number++) {
    const contents = first.contents.map((content) => ({ ...content, title: `Semis ${number}` }))
    // The `undefined` overrides the id that the spread brings along, so the copies don't pass for
    // the first article.
    articles.insert({ ...first, id: undefined, contents })
  }
  const page = await open('admin', '/blog/admin')
  await page.getByRole('searchbox', { name: 'Rechercher' }).fill('Semis')
  await page.keyboard.press('Enter')
  const rows = page.getByRole('row', { name: /Semis/ })
  const before = await rows.first().textContent()
  await press(page.getByRole('navigation', { name: 'Pages' }), '2')
  await expect(page).toHaveURL(/page=2/)
  await expect(rows.first()).not.toHaveText(before!)
  // Neither the category of the copies nor one directly below it, so the filter must leave no row.
  const other = categories.find(({ id, parentId }) => id !== first.categoryId && parentId !== first.categoryId)!
  await page.getByRole('combobox', { name: /catégorie/i }).selectOption(other.name.fr)
  await expect(rows).toHaveCount(0)
  // Narrowing the list also has to leave the second page, which a shorter result may not have.
  await expect(page).not.toHaveURL(/page=2/)
})

test('an old draft leaves what somebody else has saved since as it is', async ({ open, server }) => {
  const { articles } = server.blog
  const article = articles.all()[0]
  const [{ title }] = article.contents
  // Two pages of the same role: one leaves an old draft, the other saves in the meantime.
  const [page, other] = [await open('admin', '/blog/admin'), await open('admin', '/blog/admin')]
  const edit = (each: Page) => press(each.getByRole('row', { name: title }), 'Éditer')
  const text = (each: Page) => editorOf(each).getByRole('textbox', { name: 'Contenu (FR)' })
  await edit(page)
  await editorOf(page)
    .getByLabel(/temps de lecture \(FR\)/)
    .fill('7')
  // Gives the draft time to be stored before the page is reloaded further down.
  await page.waitForTimeout(600)

  await edit(other)
  await text(other).fill('Tout a changé.')
  await save(other).click()
  await expect(editorOf(other)).toBeHidden()

  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await edit(page)
  // The draft holds a reading time and no change to the text, so the text has to come from the
  // colleague's save.
  await expect(text(page)).toHaveText('Tout a changé.')
  await save(page).click()
  await expect(editorOf(page)).toBeHidden()
  // Both changes end up in one article: the text of the other page and the reading time of the
  // draft, typed as "7" and stored as the number 7.
  expect(articles.get(article.id)!.contents[0]).toMatchObject({ content: '<p>Tout a changé.</p>', timeToRead: 7 })
})

test('whoever writes in a category that a colleague deletes is asked for another one', async ({ open, server }) => {
  const { articles, categories } = server.blog
  const article = articles.all()[0]
  const page = await open('admin', '/blog/admin')
  await press(page.getByRole('row', { name: article.contents[0].title }), 'Éditer')
  await editorOf(page).getByRole('textbox', { name: 'Contenu (FR)' }).fill('Tout a changé.')
  // Removed on the server while the editor is open, so the form still holds the old category when
  // it is saved.
  categories.remove(article.categoryId)
  await save(page).click()
  await expect(page.getByText("Cette catégorie n'existe plus : choisissez-en une autre.")).toBeVisible()
  await editorOf(page).getByLabel('Catégorie').selectOption('Travaux')
  await save(page).click()
  // The save now asks which version should stay, and the writer's own has to win with its text
  // intact.
  await press(page, 'Garder ma version')
  await expect(editorOf(page)).toBeHidden()
  expect(articles.get(article.id)!.contents[0].content).toBe('<p>Tout a changé.</p>')
})

test('an article that is published or withdrawn stays under the hand, and is named', async ({ open, server }) => {
  const page = await open('admin', '/blog/admin')
  const [draft, published] = ['Mettre le jardin au repos', 'Trois couleurs, pas une de plus']
  const buttons = [`Publier : ${draft}`, `Brouillon : ${published}`].map((name) => page.getByRole('button', { name }))
  // `boundingBox` gives null for something invisible, so the list has to be there before it is
  // measured.
  await buttons[0].waitFor()
  // Both places are measured before the first click and used as plain coordinates. A locator would
  // follow a row that moves, whereas the mouse misses it, and that is what this test is to notice.
  const places = await Promise.all(buttons.map((button) => button.boundingBox()))
  for (const [index, notice] of [`« ${draft} » a bien été publié`, `« ${published} » est de nouveau`].entries()) {
    const { x, y, width, height } = places[index]!
    // Aims at the middle: a button at x 100 that is 80 wide is clicked at 140.
    await page.mouse.click(x + width / 2, y + height / 2)
    await expect(page.getByRole('status').getByText(notice)).toBeVisible()
  }
  const statusOf = (title: string) => server.blog.articles.find(({ contents }) => contents[0].title === title)!.status
  expect([draft, published].map(statusOf)).toEqual(['publish', 'draft'])
})
