/*
 * Browser journeys for comments under posts, played by several people at once on pages of their
 * own while the test also reads and changes the server's records directly. Usually addPost stores
 * a post, open shows it to somebody, and the small helpers press and type by the French names that
 * a screen reader would hear. What is expected is then read from the pages or from
 * server.discussions. Order matters in the journeys that change something behind a page's back:
 * they first wait until that page knows the old state, or cut its connection, and only then make
 * the change.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { blankComment } from '../server/records/discussions'
import { demoWorkspaces, type DemoWorkspace } from '../server/demo/workspaces'
import { emailOf, expect, holdBack, phone, settle, test } from './fixtures'
import { leaveLists, pressTwice, readWhy } from './presses'

/** A new post that both people read, without comments yet. */
function addPost({ posts, people, workspaces }: RunningServer, place: DemoWorkspace = 'news') {
  // A demo workspace that isn't there makes this line throw, because undefined can't be taken
  // apart, so a wrong place shows at once and not as a page that stays empty.
  const { id, categoryId } = workspaces.all.get(demoWorkspaces[place])!
  // The first status of the workspace in stored order is where the post begins, which for 'works'
  // is the one shown as 'Signalé'. A workspace without statuses gives null.
  const statusId = workspaces.statuses.find(({ workspaceId }) => workspaceId === id)?.id ?? null
  // The manager is the author of what is added here, whoever opens it. A journey that needs
  // another author changes userId afterwards, as addWaiting does.
  const userId = people.byName(emailOf('manager'))!.id
  const post = posts.add({ workspaceId: id, userId, statusId, content: '<p>Marché</p>' })
  // Journeys compare the address of the page with this path after coming back, so it has to be the
  // form in which the application itself shows an open post.
  return { id: post.id, path: `/posts/category/${categoryId}/workspace/${id}/post/${post.id}` }
}

/**
 * A string matches any part of the item's text, whatever its case, so the text must be found in
 * one item alone before something in it can be pressed. 'Suite 1.' keeps its full stop for that:
 * without it, 'Suite 10.' to 'Suite 19.' would match too.
 */
const commentOf = (page: Page, text: string | RegExp) => page.getByRole('listitem').filter({ hasText: text })
const openMenu = (page: Page, text: string) =>
  commentOf(page, text).getByRole('button', { name: 'Choisir une action' }).click()
/**
 * The name has to match exactly because deleting takes two presses, 'Supprimer le commentaire' and
 * then 'Supprimer'. A loose match for the second would also find the first if that were still on
 * the page.
 */
const choose = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
const plan = { name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') }

/**
 * Ends as soon as the form lists the file, which doesn't mean that the file has been uploaded: it
 * also ends while requests for attachments are held back.
 */
async function attachPlan(page: Page) {
  // The wait starts before the press and is awaited after it. Awaited here, it would never end;
  // started after the press, it could miss the event.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Joindre des fichiers' }).click()
  await (await chooser).setFiles(plan)
  await expect(page.getByRole('button', { name: 'Retirer plan.pdf' })).toBeVisible()
}

/** What happens next, open windows miss. */
function cutLive({ live }: RunningServer) {
  // Closes the connection beneath each socket, which the browser takes for a broken line and mends
  // by itself after a moment. The change that a window is to miss must therefore follow in the
  // same turn, with no await in between.
  for (const { conn } of live.io.sockets.sockets.values()) conn.close()
}

/**
 * The keys go to whatever has the focus, so the box must have it before the first letter is typed.
 * The button differs between places, 'Commenter' or 'Écrire un commentaire', but the name of the
 * box is the same for both.
 */
async function write(page: Page, text: string, button = 'Écrire un commentaire') {
  await page.getByRole('button', { name: button }).click()
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  await page.keyboard.type(text)
}

test('two people talk under a post', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const manager = await open('manager', path)
  const employee = await open('employee', path, phone)
  const { full_name: name } = server.people.byName(emailOf('manager'))!

  // The text is typed before the editor's code has loaded.
  await employee.route('**/editor-*.js', (route) => setTimeout(() => route.continue(), 1000))
  await write(employee, `Merci @${name!.slice(0, 4)}`)
  await employee.getByRole('option', { name: name! }).click()
  await employee.keyboard.type('pour le plan')
  await attachPlan(employee)
  await employee.getByRole('button', { name: 'Envoyer' }).click()
  // The manager's page has been open since before the comment and isn't loaded again, so this also
  // shows that the comment reaches others live, with its file.
  for (const page of [employee, manager]) {
    await expect(commentOf(page, 'pour le plan')).toContainText(`Merci @${name} pour le plan`)
    await expect(commentOf(page, 'pour le plan').getByRole('button', { name: 'plan.pdf', exact: true })).toBeVisible()
  }
  const notices = () => server.notices.of(server.people.byName(emailOf('manager'))!.id).map(({ type }) => type)
  expect(notices()).toContain('comment_mention')

  // The unpressed state picks the manager's own switch. The employee then presses another button,
  // named after the count, which opens the list of those who like the comment.
  await commentOf(manager, 'pour le plan').getByRole('button', { name: "J'aime", pressed: false }).click()
  await commentOf(employee, 'pour le plan').getByRole('button', { name: "1 J'aime" }).click()
  await expect(employee.getByRole('dialog').getByRole('listitem')).toHaveText(name!)
  await employee.keyboard.press('Escape')

  await openMenu(employee, 'pour le plan')
  await choose(employee, 'Modifier le commentaire')
  await expect(employee.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  // Nothing is pressed in the box before typing, so the cursor must already stand at the end of
  // the old text for 'pour le plan du stand' to come out.
  await employee.keyboard.type(' du stand')
  await employee.keyboard.press('Control+Enter')
  for (const page of [employee, manager])
    await expect(commentOf(page, 'pour le plan du stand')).toContainText('modifié')
  // Correcting the words must not drop the file that was sent with them.
  expect(server.discussions.commentsOf('post', id)[0].attachmentIds).toHaveLength(1)

  await openMenu(manager, 'pour le plan')
  await choose(manager, 'Épingler le commentaire')
  for (const page of [employee, manager]) await expect(commentOf(page, 'pour le plan')).toContainText('Épinglé')

  await openMenu(employee, 'pour le plan')
  await choose(employee, 'Supprimer le commentaire')
  await choose(employee, 'Supprimer')
  for (const page of [employee, manager]) await expect(commentOf(page, 'pour le plan')).toHaveCount(0)
  // The menu that was in use went away with the comment, so the focus needs a new place. Without
  // one, whoever works with the keyboard would start again at the top of the page.
  await expect(employee.getByRole('button', { name: 'Écrire un commentaire' })).toBeFocused()
})

test('a comment stays under the hands of whoever corrects it when others write', async ({ open, server }) => {
  const { id: subjectId, path } = addPost(server)
  const about = { kind: 'post', subjectId, personId: server.people.byName(emailOf('employee'))!.id } as const
  const dates = { created_at: server.now(), updated_at: server.now() }
  // The comments go straight into the records, before any page is open, so that the employee finds
  // all three on arrival and only 'Quatre' comes in live.
  for (const content of ['Un', 'Deux', 'Trois'])
    server.discussions.comments.insert({ ...blankComment, ...about, ...dates, content, attachmentIds: [], reports: [] })
  const employee = await open('employee', path)
  await openMenu(employee, 'Un')
  await choose(employee, 'Modifier le commentaire')
  const field = employee.getByRole('textbox', { name: 'Écrire un commentaire' })
  await expect(field).toBeFocused()
  const manager = await open('manager', path)
  await write(manager, 'Quatre')
  await manager.keyboard.press('Control+Enter')
  await expect(commentOf(employee, 'Quatre')).toBeVisible()
  // Typed without touching the field again: it would go astray if the arriving comment had drawn
  // the list anew and taken the focus or the cursor with it.
  await employee.keyboard.type(' stand')
  await expect(field).toHaveText('Un stand')
  await employee.keyboard.press('Control+Enter')
  await expect(commentOf(employee, 'Un stand').getByRole('button', { name: 'Choisir une action' })).toBeFocused()
})

test('a comment begins with its first letter, on a slow line too', async ({ open, server }) => {
  // Where people like posts, one without comments has no box for them until somebody asks for it.
  for (const [place, button] of [
    ['news', 'Écrire un commentaire'],
    ['garden', 'Commenter'],
  ] as const) {
    const page = await open('employee')
    // Has to stand before the post is opened, as that page asks for the code. Both parts are held,
    // that of the comments and that of the editor, so at first neither can take a key.
    const release = await holdBack(page, /\/(posts-comments|quill)-[^/]*\.js/)
    await page.goto(addPost(server, place).path)
    const post = page.getByRole('article').filter({ hasText: 'Marché' })
    await post.getByRole('button', { name: button, exact: true }).click()
    // From here on typed letters are collected until the editor can take them. Keys pressed before
    // this element exists might reach nothing.
    await page.locator('.typing-ahead').waitFor()
    await page.keyboard.type('Merci à vous')
    release()
    const text = post.getByRole('textbox', { name: 'Écrire un commentaire' })
    await expect(text).toHaveText('Merci à vous')
    await expect(text).toBeFocused()
    // Shows that the cursor came over as well: a cursor left at the start would give ' deuxMerci à
    // vous'.
    await page.keyboard.type(' deux')
    await expect(text).toHaveText('Merci à vous deux')
  }
})

test('whoever takes a name with Tab before anybody knows it goes on writing, and the next Tab leads on', async ({
  open,
  server,
}) => {
  const { path } = addPost(server)
  const page = await open('employee', path)
  const letLoad = await holdBack(page, /\/editor-[^/]*\.js/)
  const letAnswer = await holdBack(page, /\/users\/autocomplete/)
  const text = page.getByRole('textbox', { name: 'Écrire un commentaire' })
  // The name is typed in full, while both the editor's code and the list of names are held back.
  // Tab then has nothing to choose from, and must neither leave the box nor put anything into the
  // text.
  await write(page, '@perrine allard')
  await page.keyboard.press('Tab')
  await page.keyboard.type(' merci')
  letLoad()
  await expect(text).toHaveText('@perrine allard merci')
  // Waits for the real editor to have the focus. Before that, the next Tab could still go to the
  // plain field that stands in for it.
  await page.locator('.ql-editor:focus').waitFor()
  await page.keyboard.press('Tab')
  await expect(text).not.toBeFocused()

  await text.press('Control+End')
  await page.keyboard.type(', @chloé')
  // Here the editor is there and only the names are missing. This Tab is kept as a wish to choose,
  // so the focus stays; once the answer has come, the next one takes the option.
  await page.keyboard.press('Tab')
  await expect(text).toBeFocused()
  letAnswer()
  await page.getByRole('option', { name: 'Chloé Barbier' }).waitFor()
  await page.keyboard.press('Tab')
  await page.keyboard.type('aussi')
  // The first name stays as it was typed and only the second becomes a mention. The loose parts
  // around that one allow for characters that the editor may put beside a mention without showing
  // them.
  await expect(text).toHaveText(/^@perrine allard merci, \W*@Chloé Barbier\W* aussi$/)
  await page.keyboard.press('Tab')
  await expect(text).not.toBeFocused()
})

test('what could not be sent stays with its files, and nobody leaves it behind unasked', async ({ open, server }) => {
  const { path } = addPost(server)
  const page = await open('employee', '/posts')
  await page.goto(path)
  await write(page, 'Je serai là')
  await attachPlan(page)
  // Makes the server fail the next sending. It counts for one answer, since the later press of the
  // same button gets through without anything being undone.
  await page.request.post('/test/answer', { data: { method: 'POST', path: '/posts/comments', status: 500 } })
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await expect(page.getByText(/c'est peut-être déjà fait/)).toBeVisible()

  const question = page.getByRole('dialog').filter({ hasText: "Votre commentaire n'a pas été envoyé" })
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await question.getByRole('button', { name: 'Rester' }).click()
  await expect(page).toHaveURL(path)
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  // Closing with the page's own question doesn't wait for the page to go, so the question is
  // caught here and dismissed, which means staying. The listener must be there before the page is
  // told to close.
  const closing = page.waitForEvent('dialog')
  page.close({ runBeforeUnload: true }).catch(() => {})
  await (await closing).dismiss()

  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toHaveText('Je serai là')
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await expect(commentOf(page, 'Je serai là').getByRole('button', { name: 'plan.pdf', exact: true })).toBeVisible()
  await page.getByRole('link', { name: 'Actualités' }).first().click()
  await expect(page).not.toHaveURL(path)
})

test('a comment waits for its file, and a page that goes meanwhile leaves both to the next one', async ({
  open,
  server,
}) => {
  const { id, path } = addPost(server)
  // Sixty paragraphs push the comment form far below the edge of a phone's screen. Only then does
  // finding it in view later on prove that the page has scrolled to it.
  server.posts.all.update(id, { content: '<p>Marché</p>'.repeat(60) })
  const page = await open('employee', path, phone)
  // Leaving with unsent words makes the browser ask. Accepting lets the page go, as somebody in a
  // hurry would.
  page.on('dialog', (question) => question.accept())
  const arrive = await holdBack(page, /\/api\/attachments/)
  const send = page.getByRole('button', { name: 'Envoyer', exact: true })
  await write(page, 'Voilà')
  // Two empty paragraphs after the text, which the last check expects to be gone from the
  // published comment.
  for (const key of ['Enter', 'Enter']) await page.keyboard.press(key)
  await attachPlan(page)
  await send.click()
  // While the comment waits for its file, the form takes no more input, so what is sent is what
  // was there at the press.
  await expect(page.locator('.comment-form')).toHaveAttribute('inert')

  await page.goto('/blog')
  await page.getByRole('dialog', { name: 'Pas encore parti' }).getByRole('listitem').getByRole('button').click()
  await expect(page).toHaveURL(path)
  await expect(page.getByRole('button', { name: 'Retirer plan.pdf' })).toBeInViewport()
  await send.click()
  arrive()
  const comment = commentOf(page, 'Voilà')
  await expect(comment.getByRole('button', { name: 'plan.pdf', exact: true })).toBeVisible()
  await expect(comment.getByRole('paragraph').filter({ hasText: /^$/ })).toHaveCount(0) // no gap for the others
})

test('a moderator deletes one waiting comment and publishes the other', async ({ open, server }) => {
  const { id, path } = addPost(server)
  const employee = await open('employee', path)
  for (const content of ['<p>À jeter</p>', '<p>À garder</p>'])
    await employee.request.post('/api/posts/comments', { data: { post_id: id, content, has_forbidden_word: true } })
  const { comments } = server.discussions
  // The last comment is 'À garder', which waits for a moderator, so its sixty copies wait too.
  // Setting the id to undefined keeps them from carrying that of the first one.
  const kept = comments.all().at(-1)!
  for (let index = 1; index <= 60; index++)
    comments.insert({ ...kept, id: undefined, content: `<p>Suite ${index}.</p>` })

  const reader = await open('admin', path)
  const manager = await open('manager', '/posts/review?tab=comments', phone)
  await openMenu(manager, 'À jeter')
  await choose(manager, 'Supprimer le commentaire')
  await choose(manager, 'Supprimer')
  await leaveLists(manager)
  await expect(commentOf(manager, 'À jeter')).toHaveCount(0)
  await commentOf(manager, 'À garder').getByRole('button', { name: 'Publier' }).click()
  await leaveLists(manager)
  await expect(commentOf(manager, 'À garder')).toHaveCount(0)
  for (const page of [reader, employee]) await expect(commentOf(page, 'À garder')).toBeVisible()

  // The others come as one scrolls to them.
  const list = manager.getByRole('main').getByRole('listitem')
  // One scroll may bring only some of the rest, so scrolling and looking are repeated together.
  // The short wait of half a second keeps each round from using up the time for the next scroll.
  await expect(async () => {
    await list.last().scrollIntoViewIfNeeded()
    await expect(commentOf(manager, 'Suite 60.')).toBeVisible({ timeout: 500 })
  }).toPass()
  // Exactly sixty: pieces of the list that overlap would give more, and a gap between them fewer.
  await expect(commentOf(manager, /Suite \d/)).toHaveCount(60)

  // Whoever decides about one of them goes on with the next.
  await commentOf(manager, 'Suite 57.').getByRole('button', { name: 'Publier' }).click()
  await leaveLists(manager)
  await expect(commentOf(manager, 'Suite 57.')).toHaveCount(0)
  await expect(commentOf(manager, 'Suite 58.')).toBeInViewport()
  await expect(commentOf(manager, 'Suite 58.').getByRole('button', { name: 'Publier' })).toBeFocused()
  await expect(commentOf(manager, /Suite \d/)).toHaveCount(59)
  // What is decided stays away, also for whoever looks at the posts in between.
  for (const name of ['À modérer', 'Commentaires']) await manager.getByRole('tab', { name }).click()
  // Back on the tab, the list starts from its first entry again, so the decided comment has had
  // its chance to return before its absence is checked.
  await expect(commentOf(manager, 'Suite 1.')).toBeVisible()
  await expect(commentOf(manager, 'À garder')).toHaveCount(0)
})

test('what an author and a moderator write to each other is published by nobody but them', async ({
  open,
  server,
  clock,
}) => {
  const { posts, people, discussions } = server
  const [userId, personId] = [emailOf('employee'), emailOf('manager')].map((name) => people.byName(name)!.id)
  // Turns the manager's post into one by the employee that waits for review, with a question that
  // the manager has already asked as part of it. That makes one stored comment from the start.
  function addWaiting() {
    const { id, path } = addPost(server, 'voice')
    const about = { kind: 'post', subjectId: id, personId, isReviewInstruction: true, content: '<p>Combien ?</p>' }
    const dates = { created_at: server.now(), updated_at: server.now() }
    discussions.comments.insert({ ...blankComment, ...about, ...dates, attachmentIds: [], reports: [] })
    return { path, post: posts.all.update(id, { userId, waiting_for_review: true, sent_back: false })! }
  }
  const { path, post } = addWaiting()
  const [author, manager] = [await open('employee', path, phone), await open('manager', path)]
  await write(author, 'Le budget est secret')
  await write(manager, 'Trop cher')
  const note = (page: Page) => page.getByText("L'actualité est maintenant publiée")
  await expect(note(author)).toHaveCount(0)
  const admin = await open('admin')
  // A question asked at 5.2 seconds and a publication at 5.8 would both be stored as 5, and nobody
  // could tell which came first. Moved on by 1000 milliseconds, the publication is stored as 6 and
  // the question counts as written before.
  await clock.forward(1000) // dates have whole seconds
  expect((await admin.request.put(`/api/posts/${post.id}/publish`, { data: {} })).ok()).toBe(true)
  for (const page of [author, manager]) await expect(note(page)).toBeVisible()
  await manager.getByRole('button', { name: 'Envoyer' }).click()
  await expect(commentOf(author, 'Trop cher')).toBeVisible()
  // What they had written before stands apart, and whoever answers reads that all see it.
  await expect(commentOf(manager, 'Combien ?')).toContainText('Écrit avant la validation')
  await expect(commentOf(manager, 'Trop cher')).not.toContainText('validation')
  await write(manager, 'Merci', 'Commenter')
  await expect(manager.getByText('Tous les lecteurs de cette actualité verront')).toBeVisible()

  // Its writer has missed that: the press itself finds out.
  const silent = addWaiting()
  await author.goto(silent.path)
  await write(author, 'Entre nous')
  await settle(author) // its first connection asks for the post again
  cutLive(server)
  posts.all.update(silent.post.id, { waiting_for_review: false })
  await author.getByRole('button', { name: 'Envoyer' }).click()
  await expect(note(author).first()).toBeVisible()
  // The one that remains is the moderator's question from addWaiting, so the press has stored
  // nothing.
  expect(discussions.commentsOf('post', silent.post.id)).toHaveLength(1)
  await expect(author.getByRole('textbox', { name: 'Écrire un commentaire' })).toHaveText('Entre nous')
})

test('whoever comments among a few learns that others read it by now', async ({ open, server }) => {
  const { posts, people } = server
  const [readerId, otherId] = (['employee', 'admin'] as const).map((who) => people.byName(emailOf(who))!.id)
  const { id, path } = addPost(server, 'direct')
  posts.all.update(id, { targetIds: [readerId] })
  const [page, author] = [await open('employee', path, phone), await open('manager')]
  const note = page.getByText("Cette actualité n'a plus les mêmes lecteurs")
  const send = page.getByRole('button', { name: 'Envoyer', exact: true })
  await write(page, 'Entre nous', 'Commenter')
  // The change below is announced over the live connection. Made before the reader is connected,
  // it would pass unheard and the note wouldn't come.
  await expect.poll(() => server.live.isConnected(readerId)).toBe(true)
  const data = { workspace: { id: demoWorkspaces.direct }, content: 'Marché', targetUsers: [readerId, otherId] }
  expect((await author.request.put(`/api/posts/${id}`, { data })).ok()).toBe(true)
  await expect(note).toBeVisible()
  await expect(page.getByRole('article')).toContainText('Sophie Delmas')
  // Emptying the box ends the matter: the note belongs to words written for the former readers.
  // What is typed afterwards is meant for the present ones and goes out at the first press.
  for (const key of ['Control+a', 'Delete']) await page.keyboard.press(key)
  await expect(note).toHaveCount(0)
  await page.keyboard.type('Entre nous') // begun anew, for all who read it by now
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toHaveText('Entre nous')
  await expect(note).toHaveCount(0)
  await send.click()
  await expect(commentOf(page, 'Entre nous')).toBeVisible()

  // Nobody hears that the post has moved: the press itself finds out.
  await write(page, 'Toujours entre nous')
  cutLive(server)
  posts.all.update(id, { workspaceId: demoWorkspaces.life })
  await send.click()
  await expect(note.first()).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toHaveText('Toujours entre nous')
  // The first press has only brought the note. A second one counts as consent only after there was
  // time to read it, as a hurried double press elsewhere shows.
  await readWhy(page)
  await send.click()
  await expect(commentOf(page, 'Toujours entre nous')).toBeVisible()
})

test('a comment for a few stays here once others have come to read it', async ({ open, server }) => {
  const { workspaces, people, discussions } = server
  const { id, path } = addPost(server, 'committee')
  const committee = workspaces.all.update(demoWorkspaces.committee, { is_secret: false })!
  const page = await open('manager', path)
  // The page learns here who reads the post as the writing begins. The colleague may be let in
  // only after this answer, or they would already count among the readers the comment was meant
  // for.
  const known = page.waitForResponse('**/followers')
  await write(page, 'Entre nous', 'Commenter')
  await known
  workspaces.setRule(committee, people.byName('chloe.barbier@orival.test')!, { is_readable: true })
  const send = page.getByRole('button', { name: 'Envoyer', exact: true })
  // Two presses 300 milliseconds apart are one hurried gesture. The second must not be taken for
  // an answer to the note that the first has brought, so nothing may be stored.
  await pressTwice(send, 300)
  await expect(page.getByText("Votre commentaire n'est pas parti")).toBeVisible()
  await expect(page.getByRole('article').getByText("Cette actualité n'a plus les mêmes lecteurs")).toBeVisible()
  expect(discussions.commentsOf('post', id)).toHaveLength(0)
  await readWhy(page)
  await send.click()
  await expect(commentOf(page, 'Entre nous')).toBeVisible()
})

test('an answer takes the post on to its next status', async ({ open, server }) => {
  const { path } = addPost(server, 'works')
  const page = await open('manager', path, phone)
  await write(page, 'Réparé ce matin', 'Commenter')
  await page.getByRole('button', { name: 'Signalé', exact: true }).click()
  await choose(page, 'Marquer comme résolu')
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await expect(commentOf(page, 'Réparé ce matin')).toBeVisible()
  await expect(page.getByRole('article').getByRole('link', { name: 'Résolu' })).toBeVisible()
  await expect(page.getByText(/^Nicolas Ferrand a passé le statut à RÉSOLU/)).toBeVisible()
})

test('an answer leaves the status that a colleague sets while it is on its way', async ({ open, server }) => {
  const { id, path } = addPost(server, 'works')
  const page = await open('manager', path)
  await write(page, 'Je regarde', 'Commenter')
  // Matches the address only where it ends or a query follows, so the comment itself is held while
  // other requests about comments pass.
  const release = await holdBack(page, /\/posts\/comments(\?|$)/)
  await page.getByRole('button', { name: 'Envoyer' }).click()
  const colleague = await open('admin')
  const next = server.workspaces.statuses.find(({ label }) => label === 'En cours')!
  await colleague.request.put(`/api/posts/${id}/status`, { data: { status_id: next.id } })
  await colleague.request.post('/api/comments/posts/statuses', { data: { post_id: id, post_status_id: next.id } })
  const status = page.getByRole('article').getByRole('link', { name: 'En cours' })
  // The page must have seen the colleague's choice before the comment is let go; otherwise an
  // unchanged status at the end would prove little.
  await expect(status).toBeVisible()
  // Collects requests to the address that sets a status. The pattern ends after 'status', so
  // '/statuses' doesn't count. It stays empty if the answer doesn't put its own status over the
  // colleague's.
  const changes: string[] = []
  page.on('request', (request) => /\/status(\?|$)/.test(request.url()) && changes.push(request.url()))
  release()
  await expect(commentOf(page, 'Je regarde')).toBeVisible()
  await expect(status).toBeVisible()
  expect(changes).toEqual([])
})
