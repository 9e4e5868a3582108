/*
 * Puts texts written by other programs into the server's records and follows them through display,
 * editing and saving. The common pattern is to insert a record, open the page, work on it in the
 * editor, wait until the form has closed, and then compare the stored text character by character
 * with the expected one. Further tests use markup that is costly or unruly to display, in posts,
 * chat and the clipboard. The sample texts come from a folder, and its contents decide how many
 * tests there are.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import { dateText } from '../server/dates'
import { demoWorkspaces } from '../server/demo/workspaces'
import { Helpdesk } from '../server/records/helpdesk'
import { emailOf, expect, test, type Who } from './fixtures'

/**
 * The slash at the end matters: without it, names resolved against this address would land beside
 * the folder and not in it.
 */
const folder = new URL('texts/', import.meta.url)
/**
 * Read while the tests are being declared, since each file gets a test of its own.
 */
const documents = readdirSync(folder)

const cardOf = (page: Page, words: string | RegExp) => page.getByRole('article').filter({ hasText: words })
/**
 * The action is looked for in the options dialog, not in the card, so the card has to be given by
 * words that fit one post only.
 */
async function choose(page: Page, words: string | RegExp, action: string) {
  await cardOf(page, words).getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: action }).click()
}

const mistyped = 'Merci de votre lecure'
/**
 * Adds the same faulty sentence as the last paragraph, so that each text has a known place to
 * correct whatever else it contains.
 */
const readText = (name: string) => `${readFileSync(new URL(name, folder), 'utf8')}<p>${mistyped}</p>`

/** Adds the letter that is missing in an editor, and saves. */
async function correct(form: Locator, save: string) {
  const { keyboard } = form.page()
  await form.locator('[contenteditable=true]').getByText(mistyped).click()
  // End sets the caret behind the last letter of "lecure". Three steps to the left put it between
  // c and u, where the t makes "lecture".
  for (const key of ['End', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft']) await keyboard.press(key)
  await keyboard.type('t')
  await form.getByRole('button', { name: save }).click()
  // The closed form is the sign that saving is done; callers read the store only after this.
  await expect(form).toBeHidden()
}

test.describe('a text of another program stays as it was, but for the letter that somebody corrects', () => {
  for (const name of documents)
    test(`a post: ${name}`, async ({ open, server, clock }) => {
      const { posts, people } = server
      const now = dateText(new Date(clock.now()))
      const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
      const content = readText(name)
      const userId = people.byName(emailOf('manager'))!.id
      // Copies a demo post to get the remaining fields right. The id is cleared so that the copy
      // does not take that of its model, and the author is the manager, who edits it later.
      const { id } = posts.all.insert({ ...example, id: undefined, userId, content, created_at: now, updated_at: now })

      const page = await open('manager')
      // The pattern allows a missing quotation mark after src=, as other programs may leave it
      // out. Without a match the result is null, hence the 0.
      await expect(cardOf(page, mistyped).locator('.stored-html').getByRole('img')).toHaveCount(
        content.match(/src="?\/images\/icon/g)?.length ?? 0,
      )
      await choose(page, mistyped, "Modifier l'actualité")
      await correct(
        page.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ }),
        "Modifier l'actualité",
      )
      await expect(cardOf(page, 'Merci de votre lecture')).toBeVisible()
      // Equality of the whole string: any tag, attribute or space that the editor tidied up would
      // fail here, not just a wrong word.
      expect(posts.all.get(id)!.content).toBe(content.replace('lecure', 'lecture'))
    })

  test('an article and a help page', async ({ open, server }) => {
    const content = readText('wordProcessor.html')
    const { articles } = server.blog
    const pages = new Helpdesk(server).articles
    const article = articles.find(({ status }) => status === 'publish')!
    const help = pages.find(({ is_homescreen }) => !is_homescreen)!
    const [{ title }] = article.contents
    // The list is replaced by one with a single entry, so the comparison at the end can read index
    // 0.
    articles.update(article.id, { contents: [{ ...article.contents[0], content }] })
    pages.update(help.id, { contents: { fr: { name: 'Les chaises', content, attachments: [] } } })

    const page = await open('admin', '/blog/admin')
    await page.getByRole('row').filter({ hasText: title }).getByRole('button', { name: 'Éditer' }).click()
    await correct(page.getByRole('dialog', { name: 'Créer ou éditer un article' }), 'Sauvegarder')
    await page.goto('/admin/helpdesk/articles')
    // Leaving out the first letter lets the pattern fit both Éditer and Modifier, with a capital
    // or without.
    await page
      .getByRole('row', { name: /Les chaises/ })
      .getByRole('button', { name: /diter|odifier/ })
      .click()
    await correct(page.getByRole('dialog'), 'Sauvegarder')
    const stored = [articles.get(article.id)!.contents[0].content, pages.get(help.id)!.contents.fr!.content]
    // Both stores must hold the same corrected text, so one expected value is doubled for the
    // comparison.
    expect(stored).toEqual(Array(2).fill(content.replace('lecure', 'lecture')))
  })
})

test('a word is made bold among others of another program, which keep their look, and is seen so on a phone', async ({
  open,
  server,
  clock,
}) => {
  const { posts, people } = server
  const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
  const now = dateText(new Date(clock.now()))
  // Mixes things an editor might normalise: an id, a font colour, code, a mark, a line break
  // inside a list item, and a picture that insists on 900 px.
  const content = `<p id="plan"><font color="#ff0000">Le plan</font> <code>B12</code> du <mark>magasin</mark></p>
    <ol><li>Ouvrir<br>la porte</li><li>Fermer</li></ol>
    <p><img src="/images/icon-192.png" alt="Plan" style="width: 900px; max-width: 900px !important"></p>`
  const userId = people.byName(emailOf('manager'))!.id
  const { id } = posts.all.insert({ ...example, id: undefined, userId, content, created_at: now, updated_at: now })

  const page = await open('manager')
  await page.setViewportSize({ width: 390, height: 844 })
  const picture = cardOf(page, 'Le plan').getByRole('img', { name: 'Plan' })
  // Until the picture has a box, 900 stands in and keeps the poll going. Passing means that the
  // stored width of 900 px does not win on a screen of 390 px.
  await expect.poll(async () => (await picture.boundingBox())?.width ?? 900).toBeLessThan(390)
  await choose(page, 'Le plan', "Modifier l'actualité")
  const form = page.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ })
  // Two entries show that the line break in the first one was not turned into an entry of its own.
  await expect(form.locator('.ql-editor li')).toHaveCount(2)
  await expect(form.getByText('Le plan')).toHaveCSS('color', 'rgb(255, 0, 0)')
  for (const word of ['magasin', 'Fermer']) {
    // A double click selects the word under the pointer. The position near the upper left corner
    // hits the word even if its element is much wider than the text.
    await form.getByText(word).dblclick({ position: { x: 9, y: 9 } })
    await form.getByRole('button', { name: 'Gras' }).click()
  }
  await form.getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(form).toBeHidden()
  // '$&' stands for the word found, so magasin becomes strong inside its mark. All the rest,
  // including the line breaks between the blocks, has to be unchanged.
  expect(posts.all.get(id)!.content).toBe(content.replace(/magasin|Fermer/g, '<strong>$&</strong>'))
})

const repeat = (html: string, count: number) => html.repeat(count)
/**
 * Each entry strains the display differently. Unclosed tags nest: nine spans of 300% multiply the
 * letter size by 3 to the ninth, 19,683. In marques, the parser reopens the unclosed font tags in
 * each new paragraph, up to 300 × 2000 = 600,000 elements; their sizes differ because it keeps no
 * more than three identical ones.
 */
const harmful = {
  boutons: repeat('<div class="btn">', 480),
  boîtes: repeat('<div style="display:inline-block">', 450),
  lignes: `<table>${repeat('<tr><td colspan=1000 rowspan=60000>a', 400)}</table>`,
  marques: `<p>${Array.from({ length: 300 }, (_, size) => `<font size="${size}">`).join('')}${repeat('<p>a', 2000)}`,
  hauteur: '<p style="height:3000000px">a</p>',
  lettres: `${repeat('<span style="font-size: 300%">', 9)}a`,
  vide: `${repeat('<p><br></p>', 900)}<p>a</p>`,
  cadre: '<iframe src="/api/download/links/1/user/1"></iframe>',
}

test('no text keeps others from their readers, and its author can delete it', async ({ open, server, clock }) => {
  const { posts, people, chat } = server
  const [manager, employee] = (['manager', 'employee'] as Who[]).map((who) => people.byName(emailOf(who))!)
  const channel = chat.create(manager, [employee.id], 'Textes')
  const now = dateText(new Date(clock.now()))
  const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
  // The order of insertion counts: premier comes before the harmful texts and dernier after them,
  // so seeing both shows that the ones between block neither side.
  for (const [name, text] of Object.entries({ premier: '', ...harmful, dernier: '' })) {
    const content = `<p>Texte ${name}</p>${text}`
    chat.messages.insert({ channelId: channel.id, userId: manager.id, content, created_at: now })
    posts.all.insert({ ...example, id: undefined, userId: manager.id, content, created_at: now, updated_at: now })
  }
  const page = await open('manager', `/channels/${channel.id}`)
  await expect(page.locator('[data-message]').filter({ hasText: 'Texte dernier' })).toBeVisible()

  await page.goto('/')
  // Goes from the newest to the oldest, deleting as it goes, so the card in question is near the
  // top of the feed. The post named premier is left over for the last check.
  for (const name of ['dernier', ...Object.keys(harmful).reverse()]) {
    const card = cardOf(page, `Texte ${name}`)
    await expect(card).toBeVisible()
    const few = 5 * page.viewportSize()!.height
    // Five screens are the limit: at a window height of 800 px that is 4000, whereas one text asks
    // for 3,000,000. A card without a box counts as infinitely high, so the poll goes on.
    await expect.poll(async () => (await card.boundingBox())?.height ?? Infinity).toBeLessThan(few)
    await expect(card.locator('iframe')).toHaveCount(0)
    await choose(page, `Texte ${name}`, "Supprimer l'actualité")
    // Takes the last button of that name in the document, since the one that opened the question
    // may bear the same words.
    await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).last().click()
    await expect(card).toHaveCount(0)
  }
  await expect(cardOf(page, 'Texte premier')).toBeVisible()
})

test('what is pasted from a tangled page holds up nobody, and keeps its words and marks', async ({ open }) => {
  const page = await open('employee', `/posts/category/3/workspace/${demoWorkspaces.garden}`)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const text = page.getByRole('dialog').locator('.ql-editor')
  // The clipboard object has to be made inside the browser, so the markup is handed over as an
  // argument. A paste event made by script inserts nothing by itself; what appears was put there
  // by the editor's own handler.
  await text.evaluate((editor, html) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', html)
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, `<p>Semis de <copied-word><b>mars</b></copied-word></p>${harmful.marques}`)
  await expect(text.locator('p').first()).toHaveText('Semis de mars')
  // The bold tag comes out as strong although it lay within an unknown element, and it must be the
  // only one in the editor.
  await expect(text.locator('strong')).toHaveText('mars')
  // None of the 2000 short paragraphs may be lost, so the effort cannot be saved by cutting the
  // text.
  await expect(text.getByText('a', { exact: true })).toHaveCount(2000)
})
