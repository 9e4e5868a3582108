/*
 * Runs one real server for all tests and talks to it over HTTP and a socket, as an employee, a
 * manager, an admin and a visitor who isn't signed in. The tests share that server, its records
 * and a clock that they can move, so their order matters: the table of access rights needs "Semer
 * au chaud" to be still unpublished. A later test moves the clock past its date, and the last one
 * renames it and makes the manager an editor. New tests that depend on rights or dates must take
 * their place in that order into account.
 */
import { type Socket, io } from 'socket.io-client'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { day } from '../dates'
import { type Visitor, startServer } from '../testing'

let started: Awaited<ReturnType<typeof startServer>>
/**
 * The server reads this variable through a closure, so raising it moves the server's time without
 * waiting.
 */
let time = Date.now()
/**
 * The order of insertion counts: employee, manager, admin, then visitor. The access test goes
 * through the entries in this order and compares them with the columns of its table.
 */
const readers: Record<string, Visitor> = {}
beforeAll(async () => {
  started = await startServer({ clock: () => time })
  for (const name of ['employee', 'manager', 'admin']) readers[name] = await started.visitor(`${name}@demo.test`)
  readers.visitor = await started.visitor()
})
afterAll(() => started.server.close())

/**
 * Looks only at the title in the first language. The `!` means that a title missing from the demo
 * records makes the calling test fail with a TypeError.
 */
const findArticle = (title: string) =>
  started.server.blog.articles.find(({ contents }) => contents[0].title.includes(title))!

it.each([
  // employee in a shop, manager at the head office, editor, visitor
  ['potager sur trois mètres', [200, 200, 200, 200]],
  ['Sept heures dans la serre', [200, 200, 200, 403]],
  ['le parking rétrécit', [403, 200, 200, 403]],
  ['jardin au repos', [403, 403, 200, 403]],
  ['Semer au chaud', [403, 403, 200, 403]],
])('shows "%s" and its pictures to whom it is meant for', async (title, expected) => {
  const { id, contents } = findArticle(title)
  const [text, picture, listed] = [[], [], []] as number[][]
  for (const [name, reader] of Object.entries(readers)) {
    // Visitors have their own routes. The path of the pictures is the same for everyone, so there
    // the server must decide by the person alone.
    const base = name === 'visitor' ? '/blog/public' : '/blog'
    text.push((await reader.get(`${base}/articles/${id}/x`)).status)
    picture.push((await reader.get(`/download/blog-article/attachments/${contents[0].thumbnailId}`)).status)
    const { body } = await reader.get(`${base}/articles?page=1`)
    const { body: next } = await reader.get(`${base}/articles?page=2`)
    const isThere = [...body.articles, ...next.articles].some((article) => article.id === id)
    // Presence in the list is written as 200 or 403, so that the same row of the table serves all
    // three comparisons.
    listed.push(isThere ? 200 : 403)
  }
  expect(text).toEqual(expected)
  expect(picture).toEqual(expected)
  // Only editors see drafts and scheduled articles.
  const isOut = started.server.blog.articles.get(id)!.status === 'publish'
  // An unpublished article must be missing from everybody's list. For "jardin au repos", the admin
  // opens the text with 200, but the expected list is four times 403.
  expect(listed).toEqual(isOut ? expected : expected.map(() => 403))
})

it('lists articles that nobody has written in the language of the reader', async () => {
  const { people } = started.server
  const { id: readerId } = people.byName('manager@demo.test')!
  people.all.update(readerId, { lang: 'cs' })
  const { body } = await readers.manager.get('/blog/articles?page=1')
  // The language is put back before the expectation, so a failure here doesn't leave the manager
  // with Czech in later tests.
  people.all.update(readerId, { lang: 'fr' })
  expect(body.articles.map(({ id }: { id: number }) => id)).toContain(findArticle('Sept heures').id)
})

it('publishes what was planned when its time comes', async () => {
  const { id } = findArticle('Semer au chaud')
  // The clock isn't turned back, so the article stays published for the tests below.
  time += 7 * day
  const { body } = await readers.employee.get(`/blog/articles/${id}/x`)
  expect([body.status, Boolean(body.published_at)]).toEqual(['publish', true])
})

it('tells visitors neither who has read, liked and commented an article, nor how to reach its author', async () => {
  const { body } = await readers.visitor.get(`/blog/public/articles/${findArticle('potager').id}/x`)
  expect(body).toMatchObject({ likes: [], comments: [] })
  expect(JSON.stringify(body)).not.toContain('@orival.test')
})

// "omelette" is found until only titles are searched, so it must come from the text. "metres
// trois" shows that accents and word order don't matter, unless the exact phrase is asked for.
it.each([
  ['compost', {}, 'Compost', true],
  ['omelette', {}, 'Un potager', true],
  ['omelette', { onlyTitle: true }, 'Un potager', false],
  ['metres trois', {}, 'Un potager', true],
  ['metres trois', { exactPhrase: true }, 'Un potager', false],
  ['trois metres', { exactPhrase: true }, 'Un potager', true],
])('searches for %j with %j', async (query, options, title, isFound) => {
  // The JSON round trip turns the options into `any`, which the type checker accepts here.
  // URLSearchParams then sends `true` as text.
  const params = new URLSearchParams({ query, ...JSON.parse(JSON.stringify(options)) })
  const { body } = await readers.employee.get(`/blog/articles/search?${params}`)
  const titles = body.articles.map((article: { contents: { title: string }[] }) => article.contents[0].title)
  expect(titles.some((each: string) => each.startsWith(title))).toBe(isFound)
})

it('tells readers of likes and comments at once, and the author in a notice', async () => {
  const { id, userId } = findArticle('Sept heures')
  const socket: Socket = io(started.server.url, {
    path: '/socket',
    extraHeaders: { cookie: readers.manager.cookie },
    transports: ['websocket'],
  })
  const topics: string[] = []
  // Meanwhile, a post may come out whose time has come.
  socket.on('notification', ({ topic }) => topic.includes('article') && topics.push(topic))
  // Events sent before the socket is connected would be missed, so the first like has to wait for
  // this.
  await new Promise<void>((resolve) => socket.on('connect', resolve))
  const { body: like } = await readers.employee.post('/blog-article/likes', { articleId: id })
  const { body: comment } = await readers.employee.post('/blog-article/comments', {
    blog_article_id: id,
    content: '<p>Bravo</p>',
  })
  await readers.employee.request('DELETE', `/api/likes/${like.id}`)
  await readers.employee.request('DELETE', `/api/comments/${comment.id}`)
  // Events may arrive after the HTTP answers, hence the polling. The comparison also fixes their
  // order and allows no extra article event.
  await expect
    .poll(() => topics)
    .toEqual([
      `add_blog_article_like_${id}`,
      `add_blog_article_comment_${id}`,
      `delete_blog_article_like_${id}`,
      `delete_comment_blog_article_${id}`,
    ])
  socket.close()
  const notices = started.server.notices.of(userId).filter(({ blogArticleId }) => blogArticleId === id)
  // The notices come newest first, so the comment stands before the like. Older notices about the
  // article may follow.
  expect(notices.slice(0, 2)).toMatchObject([{ type: 'comment' }, { type: 'like' }])
})

it('lets editors alone write, and touch no files but those of the article', async () => {
  const { server } = started
  const { id, contents, categoryId } = findArticle('Semer au chaud')
  // A file that belongs to a post. The request below tries both to attach it and to delete it.
  const foreign = server.posts.all.find(({ attachmentIds }) => attachmentIds.length > 0)!.attachmentIds[0]
  const own = contents[0].thumbnailId!
  const sent = {
    category: String(categoryId),
    contents: { fr: { locale: 'fr', title: 'Semer', content: '<p>Au chaud</p>', attachments: [{ id: foreign }] } },
    attachmentsToDelete: [own, foreign],
  }
  expect((await readers.manager.put(`/blog/articles/${id}`, sent)).status).toBe(403)
  const manager = server.people.byName('manager@demo.test')!
  // The same request is refused before this role is given and accepted after it. The manager keeps
  // the role until the end.
  server.people.all.update(manager.id, { roles: [...manager.roles, 'ROLE_ADMIN_BLOG'] })
  expect((await readers.manager.put(`/blog/articles/${id}`, sent)).body.contents[0].title).toBe('Semer')
  const areThere = [own, foreign].map((file) => Boolean(server.files.attachments.get(file)))
  expect(areThere).toEqual([false, true])

  // One's own file in a post stays there, and the article gets a copy.
  server.files.attachments.update(foreign, { personId: manager.id })
  const { body } = await readers.manager.put(`/blog/articles/${id}`, { ...sent, attachmentsToDelete: [] })
  expect(body.contents[0].attachments).toHaveLength(1)
  expect(body.contents[0].attachments[0].id).not.toBe(foreign)

  // A colleague has deleted the category meanwhile.
  const gone = server.blog.categories.insert({ ...server.blog.categories.get(categoryId)!, id: undefined }).id
  server.blog.categories.remove(gone)
  const refusal = { status: 409, body: { error: 'UI_CATEGORY_GONE' } }
  expect(await readers.manager.post('/blog/articles', { ...sent, category: String(gone) })).toMatchObject(refusal)
})
