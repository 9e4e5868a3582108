/*
 * Types faster than the pages can answer and checks that letters, names and focus end up where
 * they belong. The tests slow down or hold back a script or an answer, act in the gap, then let it
 * through and look at what has become of the keys. A hold has to be in place before the step that
 * asks for the held resource, and the function that holdBack returns is called once the typing is
 * over. Two groups of tests come from tables, one of searches and one of forms that are being
 * sent.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, holdBack, phone, test, type Who } from './fixtures'
import { kinds } from './writes'

test('a post begins with its first letter, on a slow line too', async ({ open }) => {
  const page = await open('manager', '/posts')
  await page.getByRole('article').first().waitFor()
  // Set after the first page has shown its posts, so that the wait for them isn't slowed. With 300
  // ms for each request and 60 ms between keys, about five letters are typed while one answer is
  // on its way.
  await page.route(/\/(assets|api)\//, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 300))
    await route.continue()
  })
  await page.goto('/posts/category/1/workspace/1')
  await page.locator('button', { has: page.locator('.invitation') }).click()
  await page.keyboard.type('Bonjour tout le monde', { delay: 60 })
  await page.keyboard.press('Enter')
  await page.keyboard.type('et puis demain', { delay: 60 })
  const text = page.getByRole('dialog').locator('.ql-editor').first()
  // An array asks for exactly these paragraphs in this order, so the Enter pressed early must have
  // become a paragraph break.
  await expect(text.locator('p')).toHaveText(['Bonjour tout le monde', 'et puis demain'])
  await expect(text).toBeFocused()
  await expect(page.locator('.typing-ahead')).toHaveCount(0)
})

test('whoever types before a dialog has come can go on in it by keyboard', async ({ open }) => {
  const page = await open('manager', '/posts')
  const dialog = page.getByRole('dialog')
  // Called twice, it adds the route twice, but the delay stays 300 ms: the newest handler comes
  // first, and continue() sends the request on without asking the older one.
  const openTyping = async (button: Locator) => {
    await page.route(/\/(assets|api)\//, async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 300))
      await route.continue()
    })
    await button.press('Enter')
    await page.keyboard.type('Bonjour', { delay: 60 })
    await expect(dialog.getByRole('button').nth(1)).toBeVisible()
  }

  await openTyping(page.getByRole('button', { name: /^Taguer/ }).first())
  await expect(page.locator('.typing-ahead')).toHaveCount(0) // it has no field
  // The letters had nowhere to go, but the focus must still be inside the dialog: one Tab has to
  // land on one of its buttons.
  await page.keyboard.press('Tab')
  await expect(dialog.locator('button:focus')).toHaveCount(1)
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)

  await openTyping(page.locator('button', { has: page.locator('.invitation') }))
  for (const name of ['Vie de l’entreprise', 'Actualités Orival']) {
    const place = dialog.getByRole('button', { name })
    // How many stops lie before the button isn't fixed here. Each round presses Tab once and looks
    // for 100 ms, then toPass tries again until the button has the focus.
    await expect(async () => {
      await page.keyboard.press('Tab')
      await expect(place).toBeFocused({ timeout: 100 })
    }).toPass()
    await page.keyboard.press('Enter')
  }
  await expect(dialog.locator('.ql-editor').first()).toHaveText('Bonjour')
})

test('a moderator who presses a letter while a post opens can read it by keyboard', async ({ open, server }) => {
  // With a folder required, the dialog needs the list of folders. That answer is held back below,
  // which keeps the dialog unfinished while a key is pressed.
  server.workspaces.all.update(demoWorkspaces.voice, { post_must_be_in_folder: true })
  const page = await open('manager', '/posts/review')
  const release = await holdBack(page, /\/api\/.*folders/)
  const post = page.getByRole('main').locator('article', { hasText: 'grainothèque' })
  await post.getByRole('button', { name: /^Publier/ }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  await page.keyboard.press('j')
  await expect(page.locator('.typing-ahead')).toHaveCount(1)
  release()
  // The field that caught the letter goes away, and the focus must pass to the post rather than be
  // lost with it.
  await expect(dialog.locator('.content')).toBeFocused()
})

test('what is typed in an article before its editor has come ends up there', async ({ open }) => {
  const page = await open('admin', '/blog/admin')
  const release = await holdBack(page, /\/quill-[^/]*\.js/)
  // The script may have been loaded with the first visit; a reload asks for it again, now with the
  // hold in place.
  await page.reload()
  await page.getByRole('button', { name: 'Éditer' }).first().click()
  const text = page.locator('.field', { hasText: 'Contenu (FR)' }).locator('.box')
  await expect(text).toContainText(/\w{4}/)
  await text.click()
  await page.keyboard.type('Et voilà')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  release()
  const editor = text.locator('.ql-editor[contenteditable=true]')
  await expect(editor).toContainText('Et voilà')
  await expect(editor).toBeFocused()
  await page.keyboard.type('!')
  // The Enters came before the editor did. The exclamation mark stands alone in the last paragraph
  // if the line breaks and the place of the caret were carried over.
  expect(await editor.locator('p').last().innerText()).toBe('!')
})

test('the last word before a final status is written in one box, and arrives', async ({ open, server }) => {
  const { posts, people } = server
  const works = posts.feed(people.byName('manager@demo.test')!, ({ workspaceId }) => workspaceId === 7)
  // The status is still to be changed, so a locked or closed post wouldn't serve. If the demo data
  // has no other, taking the id from undefined ends the test here.
  const { id } = works.find((each) => !each.locked && !posts.isClosed(each))!
  const page = await open('manager')
  const release = await holdBack(page, /\/(posts-comments|quill)-[^/]*\.js/)
  await page.goto(`/posts/category/2/workspace/7/post/${id}`)
  await page.getByRole('article').getByRole('button', { name: 'Choisir une action' }).first().click()
  for (const name of ['Modifier le statut', 'Marquer comme résolu', 'Publier une réponse'])
    await page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  // No click comes first: the last choice alone must have put the focus where the words are kept.
  await page.keyboard.type('Tout est en place')
  release()
  const editor = page.locator('.comment-editor')
  await expect(editor.locator('[contenteditable=true]')).toHaveText('Tout est en place')
  // No plain box may remain beside the editor, or the same words would stand in two places.
  await expect(editor.locator('textarea')).toHaveCount(0)
  await editor.getByRole('button', { name: 'Envoyer' }).click()
  await expect(page.locator('.comments, article').getByText('Tout est en place').first()).toBeVisible()
})

test('whoever is named in full is chosen, though the list comes later', async ({ open }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  const field = dialog.getByRole('combobox')
  const chosen = dialog.getByRole('button', { name: /^Retirer/ })
  const next = dialog.getByRole('button', { name: /Valider/ })
  await expect(field).toBeFocused()

  // Enter ends the first name and Tab the second, both before any answer. The second lacks its
  // capitals and its accent, and must still find Chloé Barbier.
  let release = await holdBack(page, /\/autocomplete/)
  await page.keyboard.type('Nicolas Ferrand')
  await page.keyboard.press('Enter')
  await page.keyboard.type('chloe barbier')
  await page.keyboard.press('Tab')
  // The focus has moved on before the answer comes. The late choice must neither pull it back nor
  // open the list again.
  await next.focus()
  release()
  await expect(chosen).toHaveCount(2)
  await expect(field).toHaveValue('')
  await expect(next).toBeFocused()
  await expect(page.getByRole('listbox')).toHaveCount(0)

  // Half a name may be anybody's, and nobody is meant by what has been deleted.
  release = await holdBack(page, /\/autocomplete/)
  await field.click()
  await page.keyboard.type('Perrine Allard')
  // Enter sets the name aside, Backspace brings it back into the field, and the last two keys
  // empty it. The answer for Perrine Allard then arrives for a name that is no longer there, so
  // the number of chosen people stays at two.
  for (const key of ['Enter', 'Backspace', 'Control+A', 'Delete']) await page.keyboard.press(key)
  await page.keyboard.type('mar')
  await page.keyboard.press('Tab')
  release()
  await expect(field).toHaveAccessibleDescription(/Choisissez dans la liste/)
  await expect(dialog.getByRole('button', { name: 'mar', exact: true })).toBeVisible()
  await expect(chosen).toHaveCount(2)
})

test('an arrow key leads nowhere in a list that is still about fewer letters', async ({ open }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  const chosen = dialog.getByRole('button', { name: /^Retirer/ })
  await dialog.getByRole('combobox').fill('pa')
  await expect(page.getByRole('option').nth(3)).toBeVisible()
  const release = await holdBack(page, /\/autocomplete/)
  await page.keyboard.type('ul guerin')
  // The list still belongs to 'pa', while the field reads 'paul guerin'. The arrow must not mark
  // an old entry, or Enter would choose that one instead of waiting for Paul.
  for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key)
  release()
  await expect(chosen).toHaveAccessibleName('Retirer Paul Guérin')
})

test('a pasted address adds nobody else than whoever has it', async ({ open, server }) => {
  const { chat, people } = server
  const [anne] = ['Anne', 'Anne-Laure'].map((first_name) =>
    people.add({ email: `${first_name}.legall@orival.test`, first_name, last_name: 'Le Gall' }),
  )
  // Anne belongs to the channel already, so her address leaves nobody to add, and Anne-Laure,
  // whose name begins alike, must not be taken in her place.
  const { id } = chat.create(
    people.byName(emailOf('employee'))!,
    [anne.id, people.byName(emailOf('manager'))!.id],
    'Quai',
  )
  const page = await open('employee', `/channels/${id}`)
  await page.getByRole('button', { name: 'Ajouter un participant' }).first().click()
  const dialog = page.getByRole('dialog')
  // A paste event made by a script inserts no text by itself, so whatever appears comes from the
  // page's own handler. It has to bubble to reach a handler further up, and be cancelable for
  // preventDefault to count.
  await dialog.getByRole('combobox').evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Anne Le Gall <anne.legall@orival.test>; Chloé <chloe.barbier@orival.test>')
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await expect(dialog.getByRole('button', { name: /^Retirer/ })).toHaveAccessibleName('Retirer Chloé Barbier')
  await expect(dialog.getByRole('button', { name: 'Anne Le Gall', exact: true })).toHaveAccessibleDescription(
    /Choisissez dans la liste/,
  )
})

test('a group that is sent before its last names are found waits for them', async ({ open, server }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  const field = dialog.getByRole('combobox')
  await field.pressSequentially('Karim Benali, Benoît Marquet,')
  await dialog.getByRole('textbox', { name: 'Nom du fil de discussion' }).fill('Vitrine')
  const release = await holdBack(page, /\/autocomplete/)
  await field.pressSequentially('Nicolas Ferrand, Chloé Barbier,')
  // The last two names are still unanswered when the form is sent. If it didn't wait, the group
  // would be made without them.
  await dialog.getByRole('button', { name: 'Valider' }).click()
  release()
  await expect(page.getByRole('heading', { name: 'Vitrine', level: 2 })).toBeVisible()
  // Four names were typed, and the employee who creates the group makes five.
  expect(server.chat.channels.find(({ name }) => name === 'Vitrine')!.members).toHaveLength(5)
})

test('a name that fits nobody stays in the field while the next one chooses somebody', async ({ open }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  const field = dialog.getByRole('combobox')
  await expect(field).toBeFocused()
  const release = await holdBack(page, /\/autocomplete/)
  // The first lacks an r and the second is half a name, so neither may choose anybody; both stay
  // behind as entries, while the third is exact and gets through.
  for (const name of ['Nicolas Ferand', 'Gossel', 'Chloé Barbier']) {
    await page.keyboard.type(name)
    await page.keyboard.press('Enter')
  }
  release()
  await expect(dialog.getByRole('button', { name: /^Retirer/ })).toHaveAccessibleName('Retirer Chloé Barbier')
  for (const name of ['Nicolas Ferand', 'Gossel'])
    await expect(dialog.getByRole('button', { name, exact: true })).toHaveAccessibleDescription(
      /Choisissez dans la liste/,
    )

  // What somebody corrects before the answer is there doesn't come back.
  const releaseAgain = await holdBack(page, /\/autocomplete/)
  await dialog.getByRole('button', { name: 'Gossel', exact: true }).click()
  await expect(field).toHaveValue('Gossel')
  await field.fill('Nicolas Ferrant')
  // From 'Nicolas Ferrant': Enter sets it aside, the first Backspace fetches it back, the second
  // takes off the t, and d makes it Ferrand. The answer for Ferrant must not bring that spelling
  // back.
  for (const key of ['Enter', 'Backspace', 'Backspace', 'd', 'Enter']) await page.keyboard.press(key)
  releaseAgain()
  await expect(dialog.getByRole('button', { name: 'Retirer Nicolas Ferrand' })).toBeVisible()
  // The array also fixes number and order: two buttons without text, as many as there are people
  // chosen by now, and the one name left over. Gossel and Ferrant are gone.
  await expect(dialog.locator('.box').getByRole('button')).toHaveText(['', '', 'Nicolas Ferand'])
})

test('a list that narrows takes no press until the next entry there can have been seen', async ({ open }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  const option = (name: string) => page.getByRole('option', { name })
  await dialog.getByRole('combobox').fill('be')
  await expect(option('Karim Benali')).toBeVisible()
  const { x, y, height } = (await option('Béatrice Gosselin').boundingBox())!
  // However slow this machine is, the press comes at once.
  await page.evaluate(() => (performance.now = () => 1e9))
  await page.keyboard.type('n')
  await expect(option('Béatrice Gosselin')).toHaveCount(0)
  // Presses where Béatrice stood. 'ben' no longer fits her, so another entry may have moved there,
  // and this press must choose nobody.
  await page.mouse.click(x + 9, y + height / 2)
  await expect(option('Benoît Marquet')).toBeVisible()
  await option('Benoît Marquet').click()
  await expect(dialog.getByRole('button', { name: 'Retirer Benoît Marquet' })).toBeVisible()
})

const searches = [
  { who: 'employee', path: '/blog/search?query=eau', answer: '/blog/articles/search', pressed: /query=cactus/ },
  { who: 'employee', path: '/alt/search?query=eau', answer: '/alt/search', pressed: /query=cactus/ },
  { who: 'external', path: '/directory?q=eau', answer: '/search/users', pressed: /q=cactus/ },
] as const
for (const { who, path, answer, pressed } of searches)
  test(`what is typed on while the results of ${path} come stays in the search`, async ({ open }) => {
    const page = await open(who, path)
    const field = page.getByRole('main').getByRole('searchbox')
    await field.fill('cactus')
    const release = await holdBack(page, new RegExp(`${answer}\\?`))
    await page.keyboard.press('Enter')
    await page.keyboard.type(' vert')
    release()
    await expect(page).toHaveURL(pressed)
    // One more letter shows that focus and caret have survived the results: it must follow ' vert'
    // directly.
    await page.keyboard.type('s')
    await expect(field).toHaveValue('cactus verts')
    // One step back leads to the first search, so what was typed after Enter has added no entry to
    // the history.
    await page.goBack()
    await expect(field).toHaveValue('eau')
  })

test('on a phone, the keyboard of a search leaves the people in sight that were found', async ({ open }) => {
  const page = await open('external', '/directory', phone)
  const field = page.getByRole('main').getByRole('searchbox')
  await field.fill('mar')
  await field.press('Enter')
  await expect(page.getByRole('button', { name: /mar/ }).first()).toBeVisible() // the way back to all
  // That something doesn't happen can't be waited for: right after the results, the check could
  // pass before the focus came back to the field.
  await page.waitForTimeout(200)
  await expect(field).not.toBeFocused()
})

/**
 * One form to be sent. The tests call path first, which may prepare the server's data, then fill
 * on the opened page; button sends the form, and address tells its POST from other requests.
 */
interface Sent {
  who: Who
  path: (server: RunningServer) => string
  /** Returns a field of the form, which is complete. */
  fill: (page: Page) => Promise<Locator>
  button: string
  address: RegExp
}

const forms: Record<string, Sent> = {
  'a survey': {
    who: 'employee',
    // Does more than give an address: it takes away the employee's earlier answers, so that the
    // survey can be filled in.
    path({ campaigns, people }) {
      const { id } = people.byName(emailOf('employee'))!
      campaigns.submits.removeWhere(({ personId }) => personId === id) // the demo has them answer, too
      return '/campaigns/survey/running'
    },
    async fill(page) {
      const card = page.getByRole('article').filter({ hasText: 'salle de pause' })
      await card.getByRole('button', { name: 'Répondre' }).click()
      await page.getByRole('dialog').getByLabel('En salle de pause').check()
      return page.getByRole('dialog').getByPlaceholder('Ma réponse')
    },
    button: 'Envoyer mes réponses',
    address: /\/surveys\/campaigns\/submits/,
  },
  'a group': {
    who: 'employee',
    path: () => '/channels',
    async fill(page) {
      await kinds['a group'].fill(page)
      return page.getByRole('textbox', { name: 'Nom du fil de discussion' })
    },
    button: 'Valider',
    address: /\/channels(\?|$)/,
  },
  'a remark on a mission': {
    who: 'manager',
    // Puts the mission in front of the manager: it waits for review at the employee's level, and
    // the address is made of the mission and that level.
    path({ missions, people }) {
      const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
      const employee = people.byName(emailOf('employee'))!
      const { id } = missions.levelOf(employee)!
      missions.move(mission, id, 'WAITING_FOR_REVIEW', employee)
      return `/missions/dashboard/inbox/${mission.id}/${id}`
    },
    async fill(page) {
      await page.getByRole('button', { name: 'Ajouter un commentaire' }).click()
      return page.getByPlaceholder('Laissez un commentaire')
    },
    button: 'Enregistrer le commentaire',
    address: /\/comments/,
  },
}
for (const [name, { who, path, fill, button, address }] of Object.entries(forms))
  test(`${name} that is on its way takes no more words, which would not go along`, async ({ open, server }) => {
    const page = await open(who, path(server))
    const field = await fill(page)
    await field.fill('Des plantes')
    const release = await holdBack(page, address)
    // Starts listening before the click, as a quick request could otherwise be missed. The method
    // is checked because a GET may go to the same address.
    const sent = page.waitForRequest((request) => request.method() === 'POST' && address.test(request.url()))
    await page.getByRole('button', { name: button }).click()
    await sent
    // Pressed by coordinates, because a locator's click waits until its element is enabled, and
    // the field may be locked at this moment.
    const { x, y } = (await field.boundingBox())!
    await page.mouse.click(x + 20, y + 10)
    await page.keyboard.type(' vertes')
    await expect(field).toHaveValue('Des plantes')
    release()
    await expect(field).toBeHidden()
  })
