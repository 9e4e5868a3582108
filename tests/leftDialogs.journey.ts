/*
 * Drives dialogs that are left while their content is still being sent, or sent after the session
 * has ended, and checks what the server holds or what the writer is told. Two tables supply the
 * steps for most journeys, and the loop after each table turns its entries into tests. The first
 * table fills two records with 'Un' and 'Deux' and compares them in that order, so a mix-up shows
 * as swapped or absent words. The second goes up to the last button, clears the cookies, presses
 * it and expects one entry in the reminder after signing in. The remaining tests cover deleted
 * drafts, deleted posts and notifications.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { getFollowRules } from '../server/records/followRules'
import { demoPassword, emailOf, expect, goWithin, holdBack, settle, test, type Who } from './fixtures'

// Somebody saves a dialog, leaves it while it is still being sent, and opens the next record: each gets what was meant.

interface Kind {
  who: Who
  /**
   * A function gets the running server before the page opens, so it can look up an id or add a
   * record that the page must already show.
   */
  path: string | ((server: RunningServer) => string)
  /** Opens the dialog of the first record, or of the second one. */
  begin: (page: Page, index: number) => Promise<unknown>
  /**
   * The words are 'Un' for the first record and 'Deux' for the second. An entry without a text
   * field has to translate them into another choice, and back again in its read.
   */
  fill: (page: Page, words: string) => Promise<unknown>
  save: (page: Page) => Promise<unknown>
  /** Where Escape isn't enough. */
  leave?: (page: Page) => Promise<unknown>
  /** Also the second one is written before the line is back. */
  opensOffline?: true
  /** The words of both records, as they are stored. */
  read: (server: RunningServer) => unknown[]
}

/**
 * Of several open dialogs, the last one in the document is meant, so a step acts on the one opened
 * over the others.
 */
const dialog = (page: Page) => page.getByRole('dialog').last()
const press = (page: Page, name: string | RegExp) => dialog(page).getByRole('button', { name }).last().click()

/**
 * The position is the index that begin receives, and readFeeds answers in the same order.
 */
const feeds = ['Travaux et incidents', 'Visites de magasin']
async function openTool(page: Page, index: number, tool: string) {
  // The name has to be followed directly by its ID. List items that enclose the row contain the
  // same text but come earlier in the document, so last() lands on the innermost one.
  const row = page.getByRole('listitem').filter({ hasText: `${feeds[index]} (ID:` })
  await row.last().getByRole('button', { name: 'Modifier' }).click()
  await press(page, tool)
}
/**
 * Gives one value per feed, in the order of feeds. A feed name that the demo data lacks throws
 * here instead of giving an empty result.
 */
const readFeeds = ({ workspaces }: RunningServer, read: (id: number) => unknown) =>
  feeds.map((feed) => read(workspaces.all.find(({ name }) => name === feed)!.id))

const kinds: Record<string, Kind> = {
  'a post': {
    who: 'employee',
    path: `/posts/category/3/workspace/${demoWorkspaces.garden}`,
    // Index 0 is falsy, so only the second round asks for another post. The draft test below
    // passes 0 twice to come back to the post that waits.
    async begin(page, index) {
      await page.locator('button', { has: page.locator('.invitation') }).click()
      // The first one waits.
      if (index) await page.getByRole('button', { name: 'En écrire une autre' }).click()
    },
    fill: (page, words) => dialog(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(words),
    save: (page) => press(page, 'Publier'),
    leave: (page) => press(page, 'Fermer'),
    opensOffline: true,
    // Gives the word itself if a post holds exactly that paragraph, and undefined otherwise. Two
    // texts that ended up in one post would match neither.
    read: ({ posts }) =>
      ['Un', 'Deux'].map((words) => posts.all.find(({ content }) => content === `<p>${words}</p>`) && words),
  },
  'a status': {
    who: 'admin',
    path: '/admin/tree?cId=2',
    begin: (page, index) => openTool(page, index, 'Gérer les statuts'),
    async fill(page, words) {
      await dialog(page).getByLabel('Label utilisé pour le filtre').fill(words)
      await dialog(page).getByLabel("Label utilisé pour l'action").fill(words)
      await press(page, '#6979F8')
    },
    save: (page) => press(page, 'Valider'),
    // Only the last status of a feed is compared, so statuses it had before don't disturb the
    // result. A feed without any gives undefined.
    read: (server) => readFeeds(server, (id) => server.workspaces.statusesOf(id).at(-1)?.label),
  },
  'a follow rule': {
    who: 'admin',
    path: '/admin/tree?cId=2',
    async begin(page, index) {
      await openTool(page, index, 'Gérer les suivis')
      await press(page, 'Créer une nouvelle règle de suivi')
    },
    // There is no free text here, so the word picks a person: 'Un' stands for the employee and
    // 'Deux' for the manager.
    async fill(page, words) {
      await dialog(page)
        .getByLabel('Utilisateurs')
        .fill(words === 'Un' ? 'employee@demo.test' : 'manager@demo.test')
      await dialog(page).getByLabel('Email', { exact: true }).check()
    },
    save: (page) => press(page, 'Valider'),
    // Turns the stored addresses back into words. Joining all rules of a feed makes a duplicate
    // visible: a rule stored twice in the first feed reads 'Un,Un' and fails the comparison.
    read: (server) =>
      readFeeds(server, (id) =>
        getFollowRules(server.store)
          .filter(({ workspaceId }) => workspaceId === id)
          .map(({ emails }) => (emails.includes(emailOf('employee')) ? 'Un' : 'Deux'))
          .join(),
      ),
  },
  'a summary': {
    who: 'manager',
    // Adds a post before the page is opened, with those tags of the manager that are essential;
    // flatMap drops the others, because an empty array adds nothing.
    path({ posts, people }) {
      const manager = people.byName(emailOf('manager'))!
      const tagIds = posts.tagsFor(manager).flatMap(({ id, isEssential }) => (isEssential ? id : []))
      posts.add({ workspaceId: demoWorkspaces.news, userId: manager.id, content: 'La serre est ouverte', tagIds })
      return '/essentials'
    },
    async begin(page, index) {
      await page.setViewportSize({ width: 1280, height: 4000 }) // cards below are drawn when they are seen
      await page
        .getByRole('button', { name: /résumé/ })
        .nth(index)
        .click()
    },
    fill: (page, words) => dialog(page).getByRole('textbox', { name: "Résumé de l'actualité" }).fill(words),
    save: (page) => press(page, 'Valider'),
    read: (server) =>
      ['Un', 'Deux'].map((words) => server.posts.all.find(({ resume }) => resume?.includes(words)) && words),
  },
  'what a slot is about': {
    who: 'employee',
    // Takes the first track that doesn't book by itself. Without such a track the lookup throws
    // before a page is opened.
    path: ({ slots }) => `/slots?track=${slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!.id}`,
    // The first one may be taken by then.
    begin: (page, index) => page.getByRole('button', { name: 'Réserver le créneau' }).nth(-index).click(),
    fill: (page, words) => dialog(page).getByLabel('Titre').fill(words),
    save: (page) => press(page, 'Sauvegarder'),
    read: ({ slots }) => ['Un', 'Deux'].map((words) => slots.all.find(({ title }) => title === words) && words),
  },
}

const escape = (page: Page) => page.keyboard.press('Escape')
// An entry that brings no leave of its own is left with Escape.
for (const [name, { who, path, begin, fill, save, leave = escape, opensOffline, read }] of Object.entries(kinds))
  for (const line of ['cut', 'slow'])
    test(`${name} that is left on a ${line} line is stored where it belongs`, async ({ open, server }) => {
      const page = await open(who, typeof path === 'string' ? path : path(server))
      await settle(page)
      await begin(page, 0)
      await fill(page, 'Un')
      // Holds one function for each request that is kept waiting; calling it sends that request
      // on.
      const letThrough: (() => void)[] = []
      if (line === 'cut') await page.context().setOffline(true)
      else
        await page.route('**/api/**', async (route) => {
          // Reading goes on as usual, so the page can still draw the next dialog; only requests
          // that change something wait.
          if (route.request().method() !== 'GET') await new Promise<void>((resolve) => letThrough.push(resolve))
          await route.fallback()
        })
      await save(page)
      // One attempt may not close everything, so leaving is repeated until no dialog remains. The
      // short inner timeout makes a failed attempt start over soon, and the count avoids looking
      // for a button in a dialog that has gone.
      await expect(async () => {
        if (await page.getByRole('dialog').count()) await leave(page)
        await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 500 })
      }).toPass()
      const restore = () => page.context().setOffline(false)
      // On a cut line this sends the first record on its way before the second dialog opens,
      // except for kinds that can open it offline. On a slow line it changes nothing, since the
      // page never went offline.
      if (!opensOffline) await restore()
      await begin(page, 1)
      if (line === 'slow') {
        // The first save is released only now, so its answer comes in while the second dialog is
        // open. The route is removed beforehand, or the second save would be held with nothing
        // left to release it.
        await page.unroute('**/api/**')
        for (const pass of letThrough) pass()
      }
      await fill(page, 'Deux')
      await save(page)
      await restore()
      // Sending may still be under way when the steps end, so the server is asked again until both
      // words are in place.
      await expect.poll(() => read(server)).toEqual(['Un', 'Deux'])
    })

for (const line of ['cut', 'slow'])
  test(`a post on a ${line} line whose draft is deleted: its writer reads if it may appear, and the next one is another`, async ({
    open,
    server,
  }) => {
    const { path, begin, fill, save, leave, read } = kinds['a post']
    const page = await open('employee', path as string)
    const warning = page.getByText('elle peut encore paraître')
    await settle(page)
    await begin(page, 0)
    await fill(page, 'Un')
    // The result also tells the two lines apart below: a function means that the post is on its
    // way, null that the line is cut and the post can't have left.
    const letArrive = line === 'slow' ? await holdBack(page, /\/api\/posts(\?|$)/) : null
    if (!letArrive) {
      await page.context().setOffline(true)
      await expect(page.getByText('Pas de réseau')).toBeVisible()
    }
    await save(page)
    await leave!(page)
    // Index 0 again, because this has to reopen the post that waits instead of starting another.
    await begin(page, 0)
    await page.getByRole('button', { name: "Ne pas l'envoyer" }).click()
    // Only a post that is already under way can still appear after its draft is deleted, so only
    // the slow line expects the warning.
    if (letArrive) await expect(warning).toBeVisible()
    await fill(page, 'Deux')
    await save(page)
    letArrive?.()
    await page.context().setOffline(false)
    // On the slow line the first post was already sent and is stored: 'Un', 'Deux'. On the cut
    // line it was dropped before it left: undefined, 'Deux'.
    await expect.poll(() => read(server)).toEqual([letArrive ? 'Un' : undefined, 'Deux'])
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

test('whoever has gone on gets back what they have corrected in a post that was deleted meanwhile', async ({
  open,
  server,
}) => {
  const { posts, people } = server
  const userId = people.byName(emailOf('employee'))!.id
  const { id } = posts.add({ workspaceId: demoWorkspaces.garden, userId, content: '<p>Semis</p>' })
  const page = await open('employee', `${kinds['a post'].path as string}/post/${id}`)
  await page.getByRole('article').getByRole('button', { name: 'Choisir une action' }).click()
  await press(page, "Modifier l'actualité")
  await dialog(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Semis de mars')
  // Held from before the save, so that the deletion below reaches the server's records while the
  // correction is still under way.
  const letArrive = await holdBack(page, /\/api\//)
  await press(page, "Modifier l'actualité")
  await press(page, 'Fermer')
  // Deletes the post directly in the server's records, so the page learns of it only from the
  // answer to its own request.
  posts.all.update(id, { deleted_at: server.now() })
  letArrive()
  await expect(dialog(page)).toContainText('Semis de mars')
  await expect(dialog(page)).toContainText("N'existe plus")
})

/**
 * Filling waits for the field to appear, so callers can use this right after whatever brings up
 * the sign-in form.
 */
const signInAgain = async (page: Page, who: Who = 'admin') => {
  await page.getByLabel('Adresse email').fill(emailOf(who))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.keyboard.press('Enter')
}
const reminder = (page: Page) => page.getByRole('dialog').filter({ hasText: 'Pas encore parti' })

// With null, the held request is the first to find the session over. With an address, another
// screen finds out first, and the held request is let go only when the sign-in form is showing.
for (const other of [null, '/admin/users'])
  test(`a session that ends over a dialog that is left, ${other ? 'noticed elsewhere' : 'noticed by it'}: its writer reads that nothing is stored, and finds it again`, async ({
    open,
  }) => {
    const page = await open('admin', '/admin/tips')
    // Used twice: to write the tip, and after signing in to see that the form opens with the same
    // words.
    const add = async () => {
      await page.getByRole('button', { name: 'Créer une astuce' }).click()
      return dialog(page).getByRole('textbox').first()
    }
    await (await add()).fill('Arroser le soir')
    const letArrive = await holdBack(page, /\/api\/tips(\?|$)/)
    await press(page, /^(Enregistrer|Sauvegarder|Valider)/)
    await expect(async () => {
      await escape(page)
      await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 500 })
    }).toPass()
    await page.context().clearCookies()
    if (other) {
      await goWithin(page, other)
      await expect(page.getByLabel('Adresse email')).toBeVisible()
    }
    letArrive()
    await signInAgain(page)
    // The entry is a link back: pressing it has to lead to the screen where the tip was written.
    await reminder(page).getByRole('listitem').getByRole('button').click()
    await expect(page).toHaveURL('/admin/tips')
    await expect(await add()).toHaveValue('Arroser le soir')
  })

for (const line of ['good', 'cut'])
  test(`a badge that is given on a ${line} line when the session is over: whoever gave it reads that it has not left`, async ({
    open,
  }) => {
    const page = await open('admin', '/admin/achievements')
    await page.getByRole('button', { name: 'Assigner' }).first().click()
    await dialog(page).getByRole('combobox').fill('camille rou')
    await page.getByRole('option').first().click()
    // On the cut line the badge first waits in the page. It meets the ended session only when the
    // line is back, whereas on the good line it does so at once.
    if (line === 'cut') await page.context().setOffline(true)
    await page.context().clearCookies()
    await press(page, 'Assigner')
    if (line === 'cut') {
      await expect(page.getByText('votre envoi partira').first()).toBeVisible()
      await page.context().setOffline(false)
    }
    await signInAgain(page)
    // A list of patterns also checks the number of entries, so a badge that was noted twice would
    // fail.
    await expect(reminder(page).getByRole('listitem')).toHaveText([/^Assigner.*un badge/])
  })

interface Lost {
  who: Who
  path: string | ((server: RunningServer) => string)
  begin: (page: Page) => Promise<unknown>
  /**
   * The name of the button that finally sends. It is pressed by the loop below, not by begin,
   * because the cookies have to be cleared in between.
   */
  send: string
  told: RegExp
}

async function chooseFile(page: Page, button: string, name: string, text: string) {
  // The wait starts before the click, otherwise the event could pass before anyone listens for it.
  const chooser = page.waitForEvent('filechooser')
  await dialog(page).getByRole('button', { name: button }).click()
  await (await chooser).setFiles({ name, mimeType: 'text/plain', buffer: Buffer.from(text) })
  // Seeing the name in the dialog means that the file was taken, so later steps can rely on it.
  await expect(dialog(page)).toContainText(name)
}

const lost: Record<string, Lost> = {
  'a record that had texts before': {
    who: 'admin',
    path: '/admin/achievements',
    async begin(page) {
      await page.getByRole('button', { name: 'Éditer le badge : Bien visible' }).click()
      await dialog(page).getByLabel('Nom').first().fill('Première photo !')
    },
    send: 'Sauvegarder',
    told: /^Sauvegarder.*un badge/,
  },
  'a form that ends with a question': {
    who: 'employee',
    path: '/palvoren',
    async begin(page) {
      await page.getByRole('button', { name: 'Ouvrir un formulaire Palvoren' }).click()
      // The form asks for two people: index 0 becomes Anne Roy and index 1 Anne Noël.
      for (const [index, name] of ['Roy', 'Noël'].entries()) {
        await dialog(page).getByPlaceholder('Nom', { exact: true }).nth(index).fill(name)
        await dialog(page).getByLabel('Prénom').nth(index).fill('Anne')
      }
      await dialog(page).getByLabel('Mme').last().check()
      await dialog(page).getByLabel('Téléphone ou email').fill('anne.noel@exemple.test')
      await dialog(page).getByLabel('Sa situation').selectOption('J’aménage mon jardin')
      // This doesn't end the form but brings up the question whose 'Oui' does.
      await press(page, 'Valider')
    },
    send: 'Oui',
    told: /^Création d'un lead/,
  },
  'an import that was counted': {
    who: 'admin',
    path: '/admin/tree?cId=2',
    async begin(page) {
      await openTool(page, 0, 'Importer des données')
      // One heading and one row: column A is called 'Objet' and holds 'Façade', which the steps
      // below assign to the field of that name.
      await chooseFile(page, 'Fichiers (Excel ou CSV)', 'a.csv', 'Objet\nFaçade\n')
      await press(page, 'Ajouter une correspondance')
      await dialog(page).getByLabel('Champ *').selectOption('Objet (Texte)')
      await dialog(page).getByLabel('Colonne').selectOption('A')
      await press(page, 'Valider')
    },
    send: 'Confirmer',
    told: /import/i,
  },
  'files for a binder': {
    who: 'manager',
    path: ({ sharedDocuments }) => {
      const { id, categoryId } = sharedDocuments.articles.find(({ title }) => title === 'Prendre la parole en ligne')!
      return `/shared/documents/${categoryId}/article/${id}`
    },
    async begin(page) {
      await page.getByRole('button', { name: 'Ajout direct de ressources' }).click()
      await chooseFile(page, 'Uploader un ou plusieurs fichiers', 'notes.txt', 'Bonjour')
    },
    send: 'Valider',
    told: /Quels documents/,
  },
}

for (const [name, { who, path, begin, send, told }] of Object.entries(lost))
  test(`${name}, sent when the session is over: its writer reads that it has not left`, async ({ open, server }) => {
    const page = await open(who, typeof path === 'string' ? path : path(server))
    await begin(page)
    const button = page.getByRole('dialog').getByRole('button', { name: send, exact: true })
    // The cookies stay until the last button is there and the page has settled, so the press on
    // that button is what meets the ended session.
    await button.waitFor()
    await settle(page)
    await page.context().clearCookies()
    await button.click()
    await signInAgain(page, who)
    await expect(reminder(page).getByRole('listitem')).toHaveText([told])
  })

test('whoever only looks at the notifications has lost nothing when the session ends', async ({ open }) => {
  const page = await open('manager')
  await settle(page)
  const letArrive = await holdBack(page, /\/api\/users\/\d+(\?|$)/)
  // Listening starts before the click. The session then ends only after the page has sent its PUT,
  // which is the request that must not count as lost work.
  const noted = page.waitForRequest((request) => request.method() === 'PUT')
  await page.getByRole('button', { name: 'Notifications' }).first().click()
  await noted
  await page.context().clearCookies()
  letArrive()
  await signInAgain(page, 'manager')
  // Waits for the page to be drawn again, because a reminder that simply hasn't appeared yet would
  // satisfy the check for none.
  await expect(page.getByRole('article').first()).toBeVisible()
  expect(await page.evaluate(() => localStorage.getItem('quorvel.pressed') ?? '{}')).toBe('{}')
  await expect(reminder(page)).toHaveCount(0)
})
