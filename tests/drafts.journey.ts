/*
 * Checks that words and files which someone has written but not yet got through survive what can
 * happen on the way: a lost session, a reload, a second window, a lost answer, or a post that is
 * locked or deleted meanwhile. Most journeys add a post straight to the server's store, write in
 * the browser, then hold back or spoil a request at a chosen moment. The order matters: routes and
 * waiters are set before the click that needs them, and released once the awaited state is
 * reached. Results are read on the page and often in the server's store too, where a comment must
 * not appear twice.
 */
import type { Page, Route } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces, type DemoWorkspace } from '../server/demo/workspaces'
import {
  closeReminder,
  countKeptFiles,
  demoPassword,
  emailOf,
  expect,
  holdBack,
  phone,
  settle,
  signIn,
  test,
} from './fixtures'
import { leaveLists } from './presses'

/** A new post of the manager's without comments. */
function addPost({ posts, people, workspaces }: RunningServer, place: DemoWorkspace = 'news') {
  const { id, categoryId } = workspaces.all.get(demoWorkspaces[place])!
  // Takes the first status of the workspace, or null where it has none. The journeys that go
  // through 'Signalé' and 'Résolu' therefore use 'works'.
  const statusId = workspaces.statuses.find(({ workspaceId }) => workspaceId === id)?.id ?? null
  const userId = people.byName(emailOf('manager'))!.id
  const post = posts.add({ workspaceId: id, userId, statusId, content: '<p>Marché</p>' })
  return { ...post, path: `/posts/category/${categoryId}/workspace/${id}/post/${post.id}` }
}

/**
 * The editor exists only while there is something to write in, so the journeys read a count of 0
 * as a closed editor without a draft.
 */
const box = (page: Page) => page.getByRole('textbox', { name: 'Écrire un commentaire' })
const sendButton = (page: Page) => page.getByRole('button', { name: 'Envoyer' })
const commentOf = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })
/**
 * The content of a file is its own name, which is enough for an upload and needs nothing on disk.
 */
const toFile = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })

/** In the post of `addPost`. */
async function write(page: Page, text: string) {
  await page
    .getByRole('article')
    .filter({ hasText: 'Marché' })
    .getByRole('button', { name: /^(Écrire un commentaire|Commenter)$/ })
    .first()
    .click()
  // The typing goes to whatever has the focus, so it must wait until the editor has it.
  await expect(box(page)).toBeFocused()
  await page.keyboard.type(text)
}

async function attach(page: Page, ...names: string[]) {
  // The waiter is created before the click and awaited after it; started later, it could miss the
  // chooser.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Joindre des fichiers' }).click()
  await (await chooser).setFiles(names.map(toFile))
}

async function choose(page: Page, button: string, answer: string) {
  // Names match in part by default. Without `exact`, the answer 'Supprimer' would also match a
  // button 'Supprimer le commentaire'.
  await page.getByRole('button', { name: button, exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: answer, exact: true }).click()
}

test('a comment outlives a lost session, a reload and a second window', async ({ open, server }) => {
  const { id, path } = addPost(server, 'works')
  const page = await open('manager', path)
  await write(page, 'Réparé ce matin')
  await attach(page, 'facture.txt')
  await choose(page, 'Signalé', 'Marquer comme résolu')
  // Ended any earlier, something else could be what loses it, and nothing would have been sent.
  const endSession = async (route: Route) => (await page.context().clearCookies(), route.continue())
  // Only the first attempt loses its session. With `times: 1` the second one, after signing in
  // again, reaches the server untouched.
  await page.route('**/api/posts/comments*', endSession, { times: 1 })
  await sendButton(page).click()
  await expect(page).toHaveURL(/\/login$/)
  await page.getByLabel('Adresse email').fill(emailOf('manager'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.keyboard.press('Enter')
  // Signing in leads back to the post and not to a start page, so the draft can be looked for at
  // once.
  await expect(page).toHaveURL(path)
  await closeReminder(page)

  const other = await page.context().newPage()
  await other.goto(path)
  for (const window of [page, other]) {
    await expect(box(window)).toHaveText('Réparé ce matin')
    await expect(window.getByRole('button', { name: 'Retirer facture.txt' })).toBeVisible()
    await expect(window.getByRole('button', { name: 'Résolu', exact: true })).toBeVisible()
  }
  // Puts the caret behind the existing words; otherwise the new ones could land in front of them
  // or between them.
  await box(other).press('Control+End')
  await other.keyboard.type(', merci')
  await expect(box(page)).toHaveText('Réparé ce matin, merci')
  await page.reload()
  await expect(box(other)).toHaveText('Réparé ce matin, merci')
  await sendButton(page).click()
  for (const window of [page, other]) {
    await expect(commentOf(window, 'Réparé ce matin, merci')).toContainText('facture.txt')
    await expect(box(window)).toHaveCount(0)
  }
  await expect(page.getByRole('article').getByRole('link', { name: 'Résolu' })).toBeVisible()
  // Comments that carry a status are left out of the count. What remains is the written one, which
  // must be there once although it was sent twice.
  expect(server.discussions.commentsOf('post', id).filter(({ statusId }) => !statusId)).toHaveLength(1)

  // Another person who uses the same browser isn't offered the draft.
  const shared = addPost(server)
  await page.goto(shared.path)
  await write(page, 'Entre nous')
  await page.context().clearCookies()
  await signIn(page.context(), server, 'employee')
  // Answers a question of the browser on leaving, so that the unsent draft can't stop the next
  // navigation.
  page.on('dialog', (dialog) => dialog.accept())
  await page.goto(shared.path)
  // Waits until the post is shown, because on a page that is still empty the count of 0 below
  // would pass without proving anything.
  await expect(page.getByText('Marché')).toBeVisible()
  await expect(box(page)).toHaveCount(0)
})

test('what follows a comment happens although its writer has gone, and a lost answer stores nothing twice', async ({
  open,
  server,
}) => {
  const { id, path } = addPost(server, 'works')
  const page = await open('manager', '/posts')
  await page.goto(path)
  await write(page, 'Fait')
  await choose(page, 'Signalé', 'Marquer comme résolu')
  // A promise runs its function at once, so `release` is already the real one when the route is
  // set. The requests wait on `line` until it is called.
  let release = () => {}
  const line = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/api/posts/comments*', async (route) => (await line, route.continue()))
  await sendButton(page).click()
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  // The comment is let through only after the page has been left; released earlier, it could be
  // answered while its editor is still open.
  await expect(page).not.toHaveURL(path)
  release()
  await expect(page.getByText('Le commentaire a bien été publié')).toBeVisible()
  // Closing the post is the step that follows the comment, so it is polled for and not expected at
  // the moment the message appears.
  await expect.poll(() => server.posts.isClosed(server.posts.all.get(id)!)).toBe(true)

  const news = addPost(server)
  await page.goto(news.path)
  await write(page, 'Bravo')
  await page.unroute(/\/api\/posts\/comments/)
  // The server receives the comment, but its answer is lost.
  await page.route('**/api/posts/comments*', async (route) => {
    await route.fetch()
    await route.abort()
  })
  // The route has no limit, so a repeated attempt would reach the server and lose its answer as
  // well. One comment in the store shows that repeats are recognised, and one on the page that the
  // writer sees it all the same.
  await sendButton(page).click()
  await expect(commentOf(page, 'Bravo')).toHaveCount(1)
  expect(server.discussions.commentsOf('post', news.id)).toHaveLength(1)
})

/** Its writer is on another page when a comment arrives, which is once the returned function is called. */
async function sendAndGoOn(page: Page) {
  const path = page.url()
  // The hold must be in place before the click, or the comment could arrive while its writer is
  // still on the page.
  const release = await holdBack(page, /\/api\/posts\/comments/)
  await sendButton(page).click()
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page).not.toHaveURL(path)
  return release
}

// In each row: a word for the title, the change made to the post while the comment is held back,
// the reason that the dialog must give, and the short message that must not appear in addition.
for (const [what, change, reason, toast] of [
  ['deleted', { deleted_at: '2027-01-01 10:00:00' }, /Ce que vous commentez n'existe plus/, "N'existe plus."],
  ['locked', { locked: true }, /Les commentaires ont été verrouillés/, "Vous n'y avez plus accès."],
] as const)
  test(`whoever has gone on gets the words back of a comment whose post was ${what} on its way`, async ({
    open,
    server,
  }) => {
    const { id, path } = addPost(server)
    const page = await open('employee', path)
    await write(page, 'Entendu, merci')
    const release = await sendAndGoOn(page)
    // Made directly in the store between sending and arriving, so the page accepted the comment
    // and the server is the one to refuse it.
    server.posts.all.update(id, change)
    release()
    const notice = page.getByRole('dialog', { name: reason })
    await expect(notice).toContainText('Entendu, merci')
    await notice.getByRole('button').first().click()
    // The dialog has already told the reason; a toast about the same failure would say it a second
    // time.
    await expect(page.getByText(toast)).toHaveCount(0)
  })

test('nobody else reads the words of a comment that comes back after its writer has signed out', async ({
  open,
  server,
}) => {
  const { id, path } = addPost(server)
  const page = await open('employee', path)
  await write(page, 'Entendu, merci')
  const release = await sendAndGoOn(page)
  server.posts.all.update(id, { deleted_at: server.now() })
  // Matches this post alone: for an id of 12, `/api/posts/12` and `/api/posts/12?x` fit, but
  // `/api/posts/123` and `/api/posts/12/y` don't.
  const post = new RegExp(`/api/posts/${id}(\\?|$)`)
  const releasePost = await holdBack(page, post)
  // Listens before the comment is released, since its failure is what makes the page ask for the
  // post. Once that request is under way, the writer signs out in the middle of it.
  const isRead = page.waitForRequest(post)
  release()
  await isRead
  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).last().click()
  await expect(page).toHaveURL(/login/)
  // Again a waiter first and the release second, or the answer could pass before anybody listens.
  const isOver = page.waitForResponse(post)
  releasePost()
  await isOver
  // Gives the page time to act on the late answer. Text that is absent at once proves nothing,
  // because it could still come.
  await settle(page)
  await expect(page.getByText('Entendu, merci')).toHaveCount(0)
})

test('what is written on in a second window stays when the first answer comes', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const first = await open('manager', path)
  await write(first, 'Bravo')
  const second = await first.context().newPage()
  await second.goto(path)
  await expect(box(second)).toHaveText('Bravo')
  // Holds back the first window only. The second one shares the draft but sends on its own, so
  // 'Bravo à tous' is on its way before 'Bravo' arrives.
  const letArrive = await holdBack(first, /\/api\/posts\/comments/)
  await sendButton(first).click()
  await box(second).press('Control+End')
  await second.keyboard.type(' à tous')
  await sendButton(second).click()
  letArrive()
  // The filter matches part of a text, so a separate 'Bravo à tous' would count here too: 1 means
  // that only one comment stands there.
  await expect(commentOf(first, 'Bravo')).toHaveCount(1)
  await expect(box(first)).toHaveText('Bravo à tous')
  // The second window is asked, since an earlier version is already published. Replacing it leaves
  // one comment with the longer text in both windows and in the store.
  await second.getByRole('button', { name: 'Remplacer' }).click()
  for (const window of [first, second]) {
    await expect(commentOf(window, 'Bravo à tous')).toHaveCount(1)
    await expect(box(window)).toHaveCount(0)
  }
  expect(server.discussions.commentsOf('post', id)).toHaveLength(1)
})

test('a second window adds nothing to what is written in the first', async ({ open, server }) => {
  const { path } = addPost(server)
  const first = await open('manager', path)
  const second = await first.context().newPage()
  await second.goto(path)
  const lookedUp: string[] = []
  // Listens before a word is written, and to the second window only. The first may look up the
  // link; the second receives the same text and must not ask again.
  second.on('request', (request) => request.url().includes('/api/links') && lookedUp.push(request.url()))
  await write(first, 'Voir https://orival.test ce soir')
  await expect(box(second)).toHaveText('Voir https://orival.test ce soir')
  await sendButton(first).click()
  for (const window of [first, second]) await expect(box(window)).toHaveCount(0)
  expect(lookedUp).toEqual([])
})

test('a comment stays when somebody closes or locks the post, and says why', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const page = await open('employee', path, phone)
  await write(page, 'Une question')
  // Changes the store behind the page's back; the reload then shows the draft beside the new state
  // of the post.
  server.posts.all.update(id, { locked: true })
  await page.reload()
  await expect(box(page)).toHaveText('Une question')
  await expect(page.getByText('Les commentaires ont été verrouillés')).toBeVisible()
  await expect(sendButton(page)).toBeDisabled()
  await page.getByRole('button', { name: 'Supprimer le brouillon' }).click()
  await expect(box(page)).toHaveCount(0)

  const work = addPost(server, 'works')
  await page.goto(work.path)
  await write(page, 'Et la porte ?')
  const manager = await open('manager', work.path)
  const post = manager.getByRole('article').filter({ hasText: 'Marché' })
  await post.getByRole('button', { name: 'Choisir une action' }).first().click()
  // Three dialogs or steps in a row: each click waits for its button, so the order of the names is
  // the order in which they appear.
  for (const name of ['Modifier le statut', 'Marquer comme résolu', 'Continuer sans réponse'])
    await manager.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  await expect(page.getByText("L'actualité a pris son statut final")).toBeVisible()
  await expect(box(page)).toHaveText('Et la porte ?')
})

test('a rewritten comment stays when somebody else deletes it, and says why', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const page = await open('employee', path)
  await write(page, 'Une faute')
  await sendButton(page).click()
  const comment = commentOf(page, 'Une faute')
  await comment.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Modifier le commentaire' }).click()
  await box(page).press('Control+End')
  await page.keyboard.type(' corrigée')

  const admin = await open('admin', path)
  await commentOf(admin, 'Une faute').getByRole('button', { name: 'Choisir une action' }).click()
  await choose(admin, 'Supprimer le commentaire', 'Supprimer')
  // Makes sure that the comment is gone on the server before the writer's page is expected to tell
  // it.
  await expect.poll(() => server.discussions.commentsOf('post', id)).toHaveLength(0)
  await expect(page.getByText('Ce commentaire a été supprimé entre-temps')).toBeVisible()
  // Typed without another click into the box, so the notice must leave the focus and the caret
  // where they were.
  await page.keyboard.type(', voilà')
  // The same checks run twice: on the open page, then after the reload that ends the first round.
  for (const moment of ['now', 'after a reload']) {
    await expect(box(page), moment).toHaveText('Une faute corrigée, voilà')
    await expect(sendButton(page)).toBeDisabled()
    if (moment === 'now') await page.reload()
  }
  await page.getByRole('button', { name: 'Annuler' }).click()
  await expect(box(page)).toHaveCount(0)
})

test('so does a new one when its post goes', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const page = await open('employee', path)
  await write(page, 'Bonne idée')
  const admin = await open('admin', path)
  // A request through the page's own context carries the administrator's session, so no screen is
  // needed to delete the post.
  expect((await admin.request.delete(`/api/posts/${id}`)).ok()).toBe(true)
  await sendButton(page).click()
  await expect(page.getByText("Ce que vous commentez n'existe plus")).toBeVisible()
  await expect(box(page)).toHaveText('Bonne idée')
})

test('files travel side by side, show how far they are, and are asked for when one leaves', async ({
  open,
  server,
}) => {
  const { id, path } = addPost(server)
  const page = await open('employee', '/posts', phone)
  await page.goto(path)
  // An empty text only opens the editor, which is what the files below need.
  await write(page, '')
  for (const name of ['Joindre des fichiers', 'Emoji', 'Envoyer'])
    await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 })
  let release = () => {}
  const line = new Promise<void>((resolve) => (release = resolve))
  // Holds the uploads, also those that start again after the reload, until `release` is called.
  // Both progress bars are visible together only if the second file doesn't wait for the first.
  await page.route('**/api/attachments*', async (route) => (await line, route.continue()))
  await attach(page, 'un.txt')
  await attach(page, 'deux.txt', 'setup.exe')
  await expect(page.getByRole('progressbar', { name: 'un.txt' })).toBeVisible()
  await expect(page.getByRole('progressbar', { name: 'deux.txt' })).toBeVisible()
  await expect(commentOf(page, 'setup.exe')).toContainText("Ce type de fichier n'est pas accepté")
  // Two and not three, as 'setup.exe' is refused. Leaving before the files are kept would leave
  // nothing to restore after the reload.
  await expect.poll(() => countKeptFiles(page)).toBe(2) // people need longer to leave
  await page.getByRole('navigation').getByRole('link', { name: 'Actualités' }).first().click()
  const question = page.getByRole('dialog').filter({ hasText: "Votre commentaire n'a pas été envoyé" })
  await question.getByRole('button', { name: 'Rester' }).click()
  // Set before the reload, which makes the browser ask its own question; the dialog above belongs
  // to the page and covers links only.
  page.once('dialog', (dialog) => dialog.accept())
  await page.reload()
  await expect(page.getByRole('progressbar', { name: 'un.txt' })).toBeVisible()
  await expect(page.getByRole('progressbar', { name: 'deux.txt' })).toBeVisible()
  release()
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await box(page).click()
  await page.keyboard.type('Voici')
  await sendButton(page).click()
  await expect(commentOf(page, 'Voici')).toContainText('deux.txt')
  expect(server.discussions.commentsOf('post', id)[0].attachmentIds).toHaveLength(2)
})

test('an administrator comments where they have no right of their own', async ({ open, server }) => {
  const admin = server.people.byName(emailOf('admin'))!
  // Looks for a demo workspace that the administrator's own rule doesn't let them read. The `!`
  // relies on the demo data having one.
  const place = (Object.keys(demoWorkspaces) as DemoWorkspace[]).find(
    (name) => !server.workspaces.ruleOf(server.workspaces.all.get(demoWorkspaces[name])!, admin).is_readable,
  )!
  const { path } = addPost(server, place)
  const page = await open('admin', path)
  await write(page, 'Vu')
  await sendButton(page).click()
  await commentOf(page, 'Vu').getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Modifier le commentaire' }).click()
  await expect(box(page)).toHaveText('Vu')
})

test('a summary and an instruction survive a click beside their dialog', async ({ open, server }) => {
  const manager = await open('manager', '/essentials')
  const dialog = manager.getByRole('dialog')
  const openSummary = () =>
    manager
      .getByRole('button', { name: /résumé/ })
      .first()
      .click()
  const summary = dialog.getByRole('textbox', { name: "Résumé de l'actualité" })
  await openSummary()
  await summary.click()
  // Selects the existing summary, so that the new words replace it and don't join it.
  await manager.keyboard.press('ControlOrMeta+a')
  await manager.keyboard.type('En deux mots')
  // A point near the left edge, outside the dialog. It closes this one, yet the unsaved words must
  // be there when it opens again.
  await manager.mouse.click(5, 400)
  await expect(dialog).toHaveCount(0)
  await openSummary()
  await expect(summary).toHaveText('En deux mots')
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(manager.getByRole('article').filter({ hasText: 'En deux mots' })).toBeVisible()

  const employee = server.people.byName(emailOf('employee'))!
  const waiting = server.posts.add({
    workspaceId: demoWorkspaces.voice,
    userId: employee.id,
    content: '<p>Un composteur ?</p>',
    waiting_for_review: true,
  })
  await manager.goto('/posts/review')
  const instruction = manager.getByLabel("Vos consignes pour l'auteur")
  const askForChanges = async () => {
    const card = manager.getByRole('article').filter({ hasText: 'Un composteur ?' })
    await card.getByRole('button', { name: 'Refuser' }).click()
    await dialog.getByRole('button', { name: 'Demander des modifications' }).click()
  }
  await askForChanges()
  await instruction.fill('Qui le viderait ?')
  await manager.mouse.click(5, 400)
  // Read without opening anything again: unlike the summary's dialog, this one has to stay open
  // after the click beside it.
  await expect(instruction).toHaveValue('Qui le viderait ?')
  await manager.reload()
  await askForChanges()
  await expect(instruction).toHaveValue('Qui le viderait ?')

  // A colleague is quicker: the words can still be copied, and the list lets the post go.
  server.posts.all.update(waiting.id, { waiting_for_review: false })
  await dialog.getByRole('button', { name: 'Envoyer' }).click()
  await expect(dialog.filter({ hasText: 'Déjà validé par un collègue' })).toContainText('Qui le viderait ?')
  await dialog.getByRole('button', { name: 'Fermer' }).click()
  await leaveLists(manager)
  await expect(manager.getByRole('article').filter({ hasText: 'Un composteur ?' })).toHaveCount(0)
})
