/*
 * Checks that unsent words survive a lost session for the person who wrote them and never reach
 * the server under another name. Three tests cover special cases: a second window, a file still on
 * its way and an open question. After them comes a table of places in which one can write, each
 * with its own way to open, fill, complete and send, and a loop that makes one test of each entry.
 * All those tests go through the same three rounds of signing out and in, on a page that is never
 * loaded anew.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import {
  closeReminder,
  demoPassword,
  desktop,
  emailOf,
  expect,
  goWithin,
  holdBack,
  phone,
  settle,
  signIn,
  test,
  type Who,
} from './fixtures'

// What somebody has written goes out in their name, or not at all.

const garden = `/posts/category/3/workspace/${demoWorkspaces.garden}`
/**
 * The dialog has more than one title, depending on where and how it opens, so either wording will
 * do.
 */
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une/ })
const text = (page: Page) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })
async function write(page: Page, words: string) {
  await page.locator('button', { has: page.locator('.invitation') }).click()
  await text(page).fill(words)
}
const publish = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true }).click()

test('somebody else signs in in another window: this one starts again, and keeps the words for their writer', async ({
  open,
  server,
}) => {
  const page = await open('employee', garden)
  await write(page, 'Les pivoines')
  const other = await page.context().newPage()
  // Replaces the session of the whole context, that is of both windows, without the first one
  // being told. It finds out once the other window loads a page.
  await signIn(page.context(), server, 'manager')
  await other.goto('/posts')
  // Nobody can refuse that: no question of the browser stands in the way.
  await expect(composer(page)).toBeHidden()
  await expect(page.locator('button', { has: page.locator('.invitation') })).toBeVisible()
  expect(server.posts.all.filter(({ content }) => content?.includes('pivoines') ?? false)).toEqual([])

  await signIn(page.context(), server, 'employee')
  await page.goto(garden)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  // The words weren't lost with the composer: they wait as a draft and are offered again only on
  // request, once their writer is back.
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(text(page)).toHaveText('Les pivoines')
  await composer(page).getByRole('button', { name: 'Fermer' }).click()

  // After a sign-out, the next customer of a shop reads nothing in the other window.
  await other.goto('/posts')
  await other.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await other.getByRole('button', { name: 'Déconnexion' }).click()
  await other.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  // The sign-out took place in the other window. This one, which nobody touched, must show the
  // sign-in form as well.
  await expect(page.getByLabel('Adresse email')).toBeVisible()
})

test('a post whose file is still under way stays with its writer when a colleague signs in on that page', async ({
  open,
  server,
}) => {
  const page = await open('employee', garden)
  // From here on uploads are kept waiting until the returned function is called, so the file is
  // still under way during everything that follows.
  const letArrive = await holdBack(page, /\/api\/attachments/)
  await write(page, 'Les dahlias nains')
  // Set up before the paste and awaited after it, since a request that left in between would
  // otherwise be missed.
  const isSent = page.waitForRequest(/\/api\/attachments/)
  await settle(page) // the editor itself takes what is pasted, once it has come
  await composer(page)
    .locator('.ql-editor')
    .evaluate((editor) => {
      // A paste made by hand: the file travels in the clipboard data, and the event must bubble
      // and be cancelable for the editor to handle it like a real one.
      const clipboardData = new DataTransfer()
      clipboardData.items.add(new File(['dahlias'], 'dahlias.png', { type: 'image/png' }))
      editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    })
  await isSent
  // The post can't go out yet, as its file hasn't arrived. It is still pending when the writer
  // closes the composer and signs out.
  await publish(page)
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  // The colleague signs in through the form on the same page, without a reload, so whatever the
  // page still holds in memory is there for them to inherit.
  await page.getByLabel('Adresse email').fill(emailOf('manager'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.getByLabel('Mot de passe').press('Enter')
  await expect(page.locator('[data-post]').first()).toBeVisible()
  const isThere = page.waitForResponse(/\/api\/attachments/)
  // Only now does the upload finish, in the colleague's session. A post that had merely waited for
  // its file would go out at this point in the wrong name.
  letArrive()
  await isThere
  await settle(page)
  expect(server.posts.all.filter(({ content }) => content?.includes('dahlias nains') ?? false)).toEqual([])
})

test('a question stays with the person who was asked: nobody else answers it after a lost session', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/admin/tags')
  const tag = server.posts.tags.find(({ admin }) => admin)!
  const row = page.getByRole('row').filter({ hasText: tag.name })
  await row.getByRole('button', { name: 'Supprimer' }).click()
  const yes = page.getByRole('button', { name: 'Oui, supprimer' })
  await expect(yes).toBeVisible()
  // Requests of the page's context share its cookies, so this ends the session behind the page's
  // back. The move to another address is what brings it to light.
  await page.request.post('/api/user/logout')
  await goWithin(page, '/admin/brands')
  await expect(page.getByLabel('Adresse email')).toBeVisible()
  await expect(yes).toHaveCount(0)
})

/**
 * Describes one place to the loop at the end. A path given as a function may also prepare the
 * server's records, so it runs before the page is opened, and just once per test.
 */
interface Place {
  who?: Who
  path: string | ((server: RunningServer) => string)
  /** Up to the field in which one writes. */
  begin?: (page: Page, hasDraft: boolean) => Promise<unknown>
  field: (page: Page) => Locator
  /** What else it needs to be sent. */
  complete?: (page: Page, words: string) => Promise<unknown>
  send: (page: Page) => Promise<unknown>
  /** A dialog says so, as soon as the server has counted them. */
  earnsPoints?: boolean
  /** Where the server keeps it. */
  collection: string
  /** The two belong to one store, whose work is done once. */
  undo?: (server: RunningServer, words: string) => void
}

const colleagueEmail = 'chloe.barbier@orival.test'

/**
 * Asks for no more than one method, so a page and a locator such as a dialog both fit.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
/**
 * Returns a function of the page, which is the shape that an entry needs for its last step.
 */
const pressIn = (name: string | RegExp) => (page: Page) => press(page.getByRole('dialog'), name)
const cardOf = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })

const places: Record<string, Place> = {
  'a conversation': {
    // Starts a new conversation between the two people who take turns in the test. Both may open
    // it, and it has no earlier messages.
    path({ chat, people }) {
      const [employee, colleague] = [emailOf('employee'), colleagueEmail].map((name) => people.byName(name)!)
      return `/channels/${chat.create(employee, [colleague.id], 'Vitrines').id}`
    },
    field: (page) => page.getByRole('textbox', { name: 'Taper un message' }),
    send: (page) => page.getByRole('textbox', { name: 'Taper un message' }).press('Enter'),
    collection: 'messages',
  },
  'a word with a message that goes on to others': {
    path: '/channels/1',
    async begin(page) {
      await settle(page) // a message that has just come takes no press
      await press(page, /^Choisir une action : Chloé Barbier/)
      await press(page, 'Transférer ce message')
    },
    field: (page) => page.getByRole('dialog').getByRole('textbox', { name: 'Taper un message' }),
    // The words alone aren't enough here: somebody has to be chosen to receive the message.
    async complete(page) {
      await page.getByRole('dialog').getByRole('combobox').fill('Louise')
      await page.getByRole('option', { name: 'Louise Renaud' }).click()
    },
    send: pressIn('Envoyer'),
    collection: 'messages',
  },
  'a comment': {
    path: garden,
    async begin(page) {
      await page.waitForURL(`**${garden}`) // other pages have posts, too
      const [field, button] = (['textbox', 'button'] as const).map((role) =>
        page.getByRole('article').first().getByRole(role, { name: 'Écrire un commentaire' }),
      )
      // The field is either open at once or behind a button of the same name, told apart by their
      // roles. Whichever comes first ends the wait, and the button is pressed only if it is the
      // one that came.
      await field.or(button).waitFor()
      if (await button.isVisible()) await button.click()
    },
    field: (page) => page.getByRole('textbox', { name: 'Écrire un commentaire' }),
    send: (page) => press(page, 'Envoyer'),
    collection: 'comments',
  },
  'a post': {
    path: garden,
    async begin(page, hasDraft) {
      await page.waitForURL(`**${garden}`) // other pages have the same button
      await page.locator('button', { has: page.locator('.invitation') }).click()
      // The composer doesn't fill itself with old words. When the caller knows of a draft, it has
      // to be taken up before the field is read or written.
      if (hasDraft) await press(page, 'Reprendre le brouillon')
    },
    field: text,
    send: publish,
    collection: 'posts',
  },
  'a mission': {
    path: ({ missions, people }) => {
      const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
      const employee = people.byName(emailOf('employee'))!
      // Gives the first step of the employee's level to that employee, so that the mission counts
      // as begun and the dialog offers to resume it.
      const [first] = missions.stepsOf(mission, missions.levelOf(employee)!.id)
      missions.submits.update(first.id, { personId: employee.id })
      return `/open-mission?missionid=${mission.id}`
    },
    async begin(page) {
      await press(page.getByRole('dialog'), 'Reprendre la mission')
      const add = page.getByRole('dialog').getByRole('button', { name: 'Ajouter un commentaire' })
      const field = page.getByPlaceholder('Laissez un commentaire')
      await add.or(field).waitFor()
      if (await add.isVisible()) await add.click()
    },
    field: (page) => page.getByPlaceholder('Laissez un commentaire'),
    async complete(page) {
      // The wait for the file chooser starts before the press that opens it, since the event isn't
      // repeated for somebody who listens late.
      const chooser = page.waitForEvent('filechooser')
      await pressIn('Ajouter une pièce-jointe')(page)
      await (await chooser).setFiles('server/demo/files/vitrine-1.webp')
    },
    send: pressIn("Valider l'étape"),
    collection: 'comments',
    // The colleague has handed in the very step that the writer needs for the next round. The
    // comment leads to the step, which loses its person, files and status, and then the comment
    // itself is removed.
    undo({ missions, discussions }, words) {
      const { subjectId } = discussions.comments.find(({ content }) => content.includes(words))!
      missions.submits.update(subjectId, { personId: null, attachmentIds: [], status: null })
      discussions.comments.removeWhere((comment) => comment.subjectId === subjectId && comment.content.includes(words))
    },
  },
  'what a reviewer asks to improve': {
    who: 'admin',
    path({ missions, people }) {
      const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
      const employee = people.byName(emailOf('employee'))!
      const { id } = missions.levelOf(employee)!
      // A review needs something handed in: all steps get the employee as their author, and the
      // mission moves on to the state in which it waits in the inbox.
      for (const step of missions.stepsOf(mission, id)) missions.submits.update(step.id, { personId: employee.id })
      missions.move(mission, id, 'WAITING_FOR_REVIEW', employee)
      return `/missions/dashboard/inbox/${mission.id}/${id}`
    },
    async begin(page) {
      await press(page, 'Commencer la revue')
      await press(page, 'Étape à améliorer')
    },
    field: (page) => page.getByLabel('Votre commentaire'),
    send: (page) => press(page, 'Ajouter et continuer'),
    collection: 'comments',
  },
  'a survey': {
    path({ campaigns, people }) {
      const { id } = people.byName(colleagueEmail)!
      campaigns.submits.removeWhere(({ personId }) => personId === id) // the demo has them answer, too
      return '/campaigns/survey/running'
    },
    async begin(page) {
      await press(cardOf(page, 'salle de pause'), 'Répondre')
      await page.getByRole('dialog').getByLabel('En ville').check()
    },
    field: (page) => page.getByRole('dialog').getByLabel(/Qu’est-ce qui vous ferait rester/),
    complete: (page) => page.getByRole('dialog').getByPlaceholder('Ma réponse').fill('Une bibliothèque'),
    send: pressIn('Envoyer mes réponses'),
    earnsPoints: true,
    collection: 'campaign_submits',
  },
  'a candidate': {
    path: '/campaigns/recruiting/running',
    begin: (page) => press(cardOf(page, 'Chef de rayon'), 'Proposer une candidature'),
    field: (page) => page.getByRole('dialog').getByLabel('Prénom'),
    async complete(page, words) {
      const form = page.getByRole('dialog')
      // Part of a label is enough for a match, whatever the case, so "Nom" also finds "Prénom",
      // which comes first. The second match is the family name.
      await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
      // An address can't contain a space: "Mot deux" becomes "Mot.deux" before the at sign. Each
      // round thus has an address of its own.
      await form.getByLabel('Adresse email').fill(`${words.replace(' ', '.')}@exemple.test`)
      await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
      await form.getByLabel(/J'ai obtenu le consentement/).check()
      await press(form, 'Étape suivante')
      // The form has two steps. This box is on the second one, whose button has the same name as
      // that of the first and is left for the sending.
      await form.getByLabel('Travail').check()
    },
    send: pressIn('Étape suivante'),
    earnsPoints: true,
    collection: 'campaign_submits',
  },
  'an article': {
    who: 'admin',
    path: '/blog/admin',
    begin: (page) => press(page, 'Nouvel article'),
    field: (page) => page.getByRole('dialog').getByLabel('Nom (FR)'),
    async complete(page) {
      await page.getByRole('dialog').getByRole('textbox', { name: 'Contenu (FR)' }).fill('Menthe et basilic')
      await page.getByRole('dialog').getByLabel('Catégorie').selectOption('Potager')
    },
    send: pressIn('Sauvegarder'),
    collection: 'blog_articles',
  },
  'the description of a folder': {
    who: 'admin',
    path: `/folders/category/3/workspace/${demoWorkspaces.garden}`,
    async begin(page) {
      await press(page, 'Choisir une action : Potager')
      await press(page, 'Modifier la description')
    },
    field: (page) => page.getByRole('dialog').getByLabel('Description'),
    send: pressIn('Modifier'),
    collection: 'folders',
  },
  'a tip of the back office': {
    who: 'admin',
    path: '/admin/tips',
    begin: (page) => press(page, 'Créer une astuce'),
    field: (page) => page.getByRole('dialog').getByRole('textbox').first(),
    send: pressIn(/^(Enregistrer|Sauvegarder|Valider)/),
    collection: 'tips',
  },
}

/**
 * Uses the form that the page already shows, without loading anything. The menu button tells that
 * the sign-in is complete.
 */
async function enter(page: Page, email: string) {
  await page.getByLabel('Adresse email').fill(email)
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.getByLabel('Mot de passe').press('Enter')
  await expect(page.getByRole('button', { name: 'Ouvrir mon menu' })).toBeVisible()
}

for (const [name, place] of Object.entries(places))
  test(`a session that ends over ${name} leaves the words to their writer, and none to the next person`, async ({
    open,
    server,
  }) => {
    const {
      who = 'employee',
      begin = async () => {},
      field,
      complete = async () => {},
      send,
      earnsPoints,
      collection,
      undo,
    } = place
    const path = typeof place.path === 'string' ? place.path : place.path(server)
    const [writer, colleague] = [emailOf(who), colleagueEmail].map((email) => server.people.byName(email)!)
    // Places of the back office are closed to an ordinary colleague, so the next person gets the
    // writer's roles there. Otherwise an empty field would prove nothing.
    if (who === 'admin') server.people.all.update(colleague.id, { roles: writer.roles })
    // Searches the whole record as text, so it doesn't matter which property holds the words. It
    // counts records, not occurrences: words found twice in one record give 1.
    const count = (words: string) =>
      server.store.collection(collection).filter((record) => JSON.stringify(record).includes(words)).length
    const read = () =>
      field(page).evaluate((element) =>
        ((element as HTMLInputElement).value ?? (element as HTMLElement).innerText).trim(),
      )
    const page = await open(who, path, phone)
    await settle(page) // what notes each press has come
    // A mark on the window lasts only until the next page load. The last line of the test looks
    // for it, to show that all the sign-ins took place on one and the same page.
    await page.evaluate(() => Object.assign(window, { isFirstPage: true }))

    // Writes the words and lets the session end at the very moment they are sent. Leaves the page
    // at the sign-in form, with no dialog over it.
    async function endOver(words: string, hasDraft = false) {
      await begin(page, hasDraft)
      await field(page).fill(words)
      await complete(page, words)
      // Before that, something else on the page could notice it.
      await page.route('**/api/**', async (route) => {
        // Only a request that writes ends the session: any POST, and a PUT if its address has
        // "folders" in it, as with the description of a folder. Reading goes on undisturbed until
        // then.
        if (/^POST|^PUT .*folders/.test(`${route.request().method()} ${route.request().url()}`))
          await page.context().clearCookies()
        await route.fallback()
      })
      await send(page)
      // Waits for either of two messages and then demands the right one. If the page claims that
      // the saving goes on, the test fails at once with that text rather than after a long wait.
      const told = page.getByText(/Vous avez été déconnecté|L’enregistrement continue/).first()
      expect(await told.textContent()).toContain('Vous avez été déconnecté')
      await expect(page.getByLabel('Adresse email')).toBeVisible()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      // Has to go before anybody signs in again, as a POST sent by the sign-in would lose its
      // cookies too.
      await page.unroute('**/api/**')
    }

    await endOver('Mot un')
    await enter(page, colleagueEmail)
    await goWithin(page, path)
    await begin(page, false)
    // The central check: the colleague stands in the same place, on the same page, and finds none
    // of the writer's words.
    expect(await read()).toBe('')
    await field(page).fill('Mot deux')
    await complete(page, 'Mot deux')
    await send(page)
    // Sending returns before the server has stored anything, hence the repeated look. Exactly one
    // record must have the words, so a second copy would fail as well.
    await expect.poll(() => count('Mot deux')).toBe(1)
    undo?.(server, 'Mot deux')

    // This dialog may come later than the record. Waiting for it here keeps it from appearing over
    // the menu that is pressed below.
    if (earnsPoints) await expect(page.getByText('Vous avez gagné')).toBeVisible()
    await settle(page)
    // Closes what is still open, one Escape at a time. It stops as soon as no dialog is left, and
    // after three presses in any case.
    for (let left = 3; left && (await page.getByRole('dialog').count()); left--) await page.keyboard.press('Escape')
    await page.setViewportSize(desktop)
    await expect(page.getByRole('button', { name: 'Raccourcis' })).toHaveCount(0) // only phones have it
    await press(page, 'Ouvrir mon menu')
    await press(page, 'Déconnexion')
    await pressIn('Déconnexion')(page)
    await enter(page, emailOf(who))
    await closeReminder(page)
    await goWithin(page, path)
    // "Mot un" still waits as the writer's draft, so it is taken up where a place asks for that,
    // and the new words then replace it.
    await endOver('Mot trois', true)
    await enter(page, emailOf(who))
    // The same person comes back to where they were. The mission, the only place with something to
    // undo, is the exception: there the page is at the posts, and the test has to go back by
    // itself.
    await expect(page).toHaveURL(undo ? '/posts' : path)
    await closeReminder(page)
    if (undo) await goWithin(page, path)
    await begin(page, true)
    // Read repeatedly, because the draft may reach the field a little after the field appears.
    await expect.poll(read).toBe('Mot trois')
    await complete(page, 'Mot trois')
    await send(page)
    await expect.poll(() => count('Mot trois')).toBe(1)
    // The words of the first round were replaced before anything of the writer's was accepted, so
    // no record may contain them.
    expect(count('Mot un')).toBe(0)
    expect(await page.evaluate(() => 'isFirstPage' in window)).toBe(true) // nothing was loaded anew
  })
