/*
 * These tests follow what people do to a post, from the click in one browser to the server's
 * records and the screens of others. Most of them pick a post with findPost, open its feed as one
 * or two people, and find its card by the post's id. The server runs within reach of the test, so
 * its records can be read or changed directly, and a call to /test/answer makes it refuse a given
 * request. Where a change has to travel over the live channel, the tests first wait until the
 * pages are connected, since nothing is pushed to a page that isn't.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces, type DemoWorkspace } from '../server/demo/workspaces'
import { emailOf, expect, listen, phone, stirUntil, test } from './fixtures'
import { leaveLists } from './presses'

/** The latest post of a workspace that people can still act on, liked by nobody yet, and the workspace's feed. */
function findPost({ posts, people, workspaces, discussions }: RunningServer, name: DemoWorkspace) {
  // The demo workspace must exist and its feed must hold a suitable post. Otherwise the test stops
  // here with an error rather than further on.
  const { id, categoryId } = workspaces.all.get(demoWorkspaces[name])!
  const employee = people.byName(emailOf('employee'))!
  const feed = posts.feed(employee, ({ workspaceId }) => workspaceId === id)
  // Locked and closed posts are passed over, and so are the employee's own, so that the employee
  // acts on somebody else's post.
  const post = feed.find((each) => !each.locked && !posts.isClosed(each) && each.userId !== employee.id)!
  // With the likes gone from the records, a button that isn't pressed is there for whoever opens
  // the feed. This has to happen before the page is opened.
  discussions.likes.removeWhere(({ kind, subjectId }) => kind === 'post' && subjectId === post.id)
  return { id: post.id, path: `/posts/category/${categoryId}/workspace/${id}` }
}

/**
 * The selector compares the end of the link, slash included. For post 7 it looks for "/post/7",
 * which neither "/post/17" nor "/post/70" ends with.
 */
const cardOf = (page: Page, postId: number) =>
  page.getByRole('article').filter({ has: page.locator(`a[href$="/post/${postId}"]`) })

/** The number beside a reaction, or beside "J'aime". */
const counter = (card: Locator, name: string) => card.locator('.counters .counter').filter({ hasText: name })

/** Chooses an action in the card's menu, and answers the questions that follow. */
async function choose(card: Locator, ...names: string[]) {
  // The names are pressed one after the other, each in whatever dialog is open by then. Deleting a
  // post therefore takes the same name twice, once for the action and once for its confirmation.
  await card.getByRole('button', { name: 'Choisir une action' }).first().click()
  for (const name of names) await card.page().getByRole('dialog').getByRole('button', { name, exact: true }).click()
}

/**
 * Has to be awaited before the click it is meant for, or the request could reach the server first
 * and succeed.
 */
const refuseNext = (page: Page, method: string, path: string) =>
  page.request.post('/test/answer', { data: { method, path, status: 500 } })

test('what one person does to a post reaches the other', async ({ open, server }) => {
  const work = findPost(server, 'works')
  const manager = cardOf(await open('manager', work.path), work.id)
  const employee = cardOf(await open('employee', work.path, phone), work.id)
  // Counted before the click, so that both cards can be compared with exactly one more.
  const likes = server.discussions.likesOf('post', work.id).length
  await employee.locator('.actions').getByRole('button', { name: "J'aime", exact: true, pressed: false }).click()
  // Neither page is reloaded: the manager's card has to learn of the employee's like by itself.
  for (const card of [employee, manager]) await expect(counter(card, "J'aime")).toContainText(`${likes + 1}`)

  // A last word that isn't written takes its status along.
  await choose(manager, 'Modifier le statut', 'Marquer comme résolu', 'Publier une réponse')
  const status = manager.locator('.comment-editor .chip')
  await expect(status).toHaveText('Résolu')
  await expect(manager.locator('.comment-editor [contenteditable]')).toBeFocused()
  // The focus leaves the editor while nothing is written in it. The chosen status must go with it,
  // as if the manager had never picked it.
  await manager.page().keyboard.press('Shift+Tab')
  await manager.getByRole('button', { name: 'Choisir une action' }).first().focus()
  await expect(status).not.toHaveText('Résolu')

  // Without an answer the status applies at once, and it must show on the employee's card as well.
  await choose(manager, 'Modifier le statut', 'Marquer comme résolu', 'Continuer sans réponse')
  for (const card of [manager, employee]) await expect(card.getByRole('link', { name: 'Résolu' })).toBeVisible()
  await expect(
    employee.locator('.actions').getByRole('button', { name: "J'aime", exact: true, pressed: true }),
  ).toHaveCount(0)

  const news = findPost(server, 'news')
  await Promise.all([manager, employee].map((card) => card.page().goto(news.path)))
  // The cards are looked up anew, because the earlier locators still search for the post of the
  // other workspace.
  const [own, other] = [manager, employee].map((card) => cardOf(card.page(), news.id))
  const thanks = parseInt((await counter(own, 'Merci').textContent())!)
  // Loading a new page drops its connection. A reaction sent before both are connected again would
  // not be pushed to the manager, and the counter would stay as it was.
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(2)
  await other.getByRole('button', { name: 'Merci', exact: true }).click()
  await expect(counter(own, 'Merci')).toContainText(`${thanks + 1}`)

  await choose(own, 'Verrouiller les commentaires')
  // A change made by somebody else doesn't alter the list under the reader's eyes: a button offers
  // the news, and it has to be pressed after the locking and again after the deletion.
  const refresh = other.page().getByRole('button', { name: 'Voir les nouvelles actualités' })
  await refresh.click()
  // Listening starts before the deletion and is read after it, so that it covers the whole time
  // between. Whoever deletes a post must not be told of their own change as news.
  const said = await listen(own.page())
  await choose(own, "Supprimer l'actualité", "Supprimer l'actualité")
  await expect(own).toHaveCount(0)
  await refresh.click()
  expect((await said.jsonValue()).join()).not.toContain('Voir les nouvelles actualités')
  // An article must be visible first. A list that is still loading holds no card either, and the
  // next check would pass for the wrong reason.
  await expect(other.page().getByRole('article').first()).toBeVisible()
  await expect(other).toHaveCount(0)
})

test('a message reaches the others it was sent to, where its data feed is closed to them', async ({ open, server }) => {
  const [author, reader] = (['manager', 'external'] as const).map((who) => server.people.byName(emailOf(who))!)
  const workspaceId = demoWorkspaces.direct
  const content = '<p>Pour vous seulement</p>'
  // Added straight to the records, with the reader as its only target. The reader then opens it by
  // its own address.
  const { id } = server.posts.add({ workspaceId, userId: author.id, targetIds: [reader.id], content })
  const page = await open('external', `/posts/category/1/workspace/${workspaceId}/post/${id}`)
  await expect(cardOf(page, id)).toContainText('Pour vous seulement')
  await expect(page.getByText("Vous n'avez pas accès à ce contenu")).toHaveCount(0)
})

test('what the server refuses is put back and told', async ({ open, server }) => {
  const { id, path } = findPost(server, 'life')
  const page = await open('manager', path)
  const card = cardOf(page, id)
  const told = page.getByText("Une erreur s'est produite")
  // The locator matches only while the button isn't pressed. Finding it again after the refusal
  // therefore proves that the like was taken back.
  const like = card.locator('.actions').getByRole('button', { name: "J'aime", exact: true, pressed: false })
  const likes = await counter(card, "J'aime").textContent()
  await refuseNext(page, 'POST', '/posts/likes')
  await like.click()
  // Waiting for the message makes sure that the refusal has arrived. Checked earlier, the button
  // and the counter could still be in a passing state.
  await expect(told).toBeVisible()
  await expect(like).toBeVisible()
  await expect(counter(card, "J'aime")).toHaveText(likes!)

  // A reaction shows before the server has answered.
  const news = findPost(server, 'news')
  // Loading another page also clears the first message, so the one awaited below can only come
  // from the reaction.
  await page.goto(news.path)
  const bravo = cardOf(page, news.id).getByRole('button', { name: 'Bravo', exact: true })
  await refuseNext(page, 'POST', '/posts/reactions')
  await bravo.click()
  await expect(told).toBeVisible()
  await expect(bravo).toHaveAttribute('aria-pressed', 'false')
})

test('two people who act in the same second end up seeing the same', async ({ open, server }) => {
  const { id, path } = findPost(server, 'news')
  const cards = [cardOf(await open('manager', path), id), cardOf(await open('employee', path, phone), id)]
  // Each row is one round, the manager's choice first and the employee's second. They press the
  // same reaction, then two different ones, and then the manager goes back to Bravo while the
  // employee presses Inspirant again.
  const choices = [
    ['Bravo', 'Bravo'],
    ['Merci', 'Inspirant'],
    ['Bravo', 'Inspirant'],
  ]
  await expect.poll(() => server.live.io.sockets.sockets.size).toBe(2)
  // Both click at the same time within a round, and the next round waits for both clicks.
  for (const names of choices)
    await Promise.all(cards.map((card, index) => card.getByRole('button', { name: names[index], exact: true }).click()))

  const kinds = server.workspaces.reactions.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
  // The expected numbers come from the server's records instead of being worked out here, because
  // the order in which simultaneous clicks arrive is open.
  const kept = () => server.posts.reactionsOf(server.posts.all.get(id)!).map(({ reactionId }) => reactionId)
  const shown = (card: Locator) => Promise.all(kinds.map(({ name }) => counter(card, name).innerText()))
  // The shown and the expected counts both follow the order of kinds, so they can be compared as
  // lists. A reaction that nobody holds is expected to show 0.
  for (const card of cards)
    await expect
      .poll(async () => (await shown(card)).map((text) => parseInt(text)))
      .toEqual(kinds.map((kind) => kept().filter((reactionId) => reactionId === kind.id).length))
})

test('whoever was cut off from the live channel sees what others did meanwhile', async ({ open, server }) => {
  const { id, path } = findPost(server, 'life')
  const [page, other] = [await open('manager', path, phone), await open('employee', '/')]
  const likes = counter(cardOf(page, id), "J'aime")
  const count = parseInt((await likes.textContent())!)
  const manager = server.people.byName(emailOf('manager'))!
  // Without this wait there might be no connection to cut yet, and the like would arrive by the
  // ordinary way.
  await expect.poll(() => server.live.isConnected(manager.id)).toBe(true)
  // Closes the connections underneath the sockets, which the browser sees as a broken line and not
  // as a farewell, so it tries to connect again.
  for (const socket of server.live.io.sockets.sockets.values()) socket.conn.close()
  // Sent with the employee's session, but not through the page. The manager's page has to catch up
  // on what it missed while it was cut off.
  await other.request.post('/api/posts/likes', { data: { post_id: id } })
  await stirUntil(page, () => expect(likes).toContainText(`${count + 1}`, { timeout: 1000 }))
})

test('a proposal goes back to its author with a word, and is published in the end', async ({ open, server }) => {
  const employee = await open('employee', '/posts')
  const content = '<p>Un composteur derrière chaque magasin.</p>'
  // The proposal is sent by a direct request, since this test is about what the manager does with
  // it.
  const sent = await employee.request.post('/api/posts', { data: { workspace: { id: demoWorkspaces.voice }, content } })
  const { post } = await sent.json()

  const manager = await open('manager', '/posts/review', phone)
  const card = cardOf(manager, post.id)
  const question = manager.getByRole('dialog')
  const instruction = manager.getByLabel("Vos consignes pour l'auteur")
  await card.getByRole('button', { name: 'Refuser' }).click()
  // Escape closes the question without choosing either answer.
  await expect(manager.getByRole('dialog')).toBeVisible()
  await manager.keyboard.press('Escape')
  await expect(manager.getByRole('dialog')).toHaveCount(0)
  await card.getByRole('button', { name: 'Refuser' }).click()
  await question.getByRole('button', { name: 'Fermer' }).click()
  await expect(manager.getByRole('dialog')).toHaveCount(0)
  // The question has now been closed by Escape and by its button, and the proposal must still be
  // there to refuse.
  await card.getByRole('button', { name: 'Refuser' }).click()
  await question.getByRole('button', { name: 'Demander des modifications' }).click()
  await instruction.fill('Qui le viderait ?')
  await manager.request.post('/test/answer', { data: { method: 'POST', path: '/posts/comments', status: 503 } }) // busy
  await question.getByRole('button', { name: 'Envoyer' }).click()
  await expect(question).toHaveCount(0)
  // The first sending is answered with 503, yet the instruction must reach the author, and just
  // once.
  await expect.poll(() => server.discussions.commentsOf('post', post.id).length).toBe(1)

  const answer = '<p>Un composteur derrière chaque magasin, vidé par le rayon jardin.</p>'
  // The whole post is sent back with only its content replaced, so the other fields keep their
  // values. The manager's page is then reloaded to judge the new text.
  await employee.request.put(`/api/posts/${post.id}`, { data: { ...post, content: answer } })
  await manager.reload()
  await card.getByRole('button', { name: 'Publier' }).click()
  await expect(manager.getByRole('dialog', { name: 'Publier une actualité' })).toContainText('Camille')
  await question.getByRole('button', { name: 'Publier' }).click()
  await leaveLists(manager)
  await expect(card).toHaveCount(0)
  // The employee's page was loaded before the publication, so it is opened again to show the post.
  await employee.goto('/posts')
  await expect(cardOf(employee, post.id)).toContainText('vidé par le rayon jardin')
})
