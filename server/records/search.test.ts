// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from '../testing'

/**
 * Both tests share this server and everything written to it, so the second one searches for a word
 * of its own, "Quokka", that no post of the first contains.
 */
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

/**
 * Keeps the order of the answer, so comparing with toEqual checks the ranking as well as the
 * matches.
 */
const ids = (list: { post: { id: number } }[]) => list.map(({ post }) => post.id)
const find = async (who: string, path: string) => (await (await started.visitor(`${who}@demo.test`)).get(path)).body

it('finds posts by the beginnings of their words, titles first, and follows every change', async () => {
  const { posts, people, files } = started.server
  const userId = people.byName('manager@demo.test')!.id
  const write = (content: string) => posts.add({ workspaceId: 1, userId, content }).id
  // The first block, "Ce matin", becomes the title of this post, so its two matches count only as
  // text.
  const inText = write('<p>Ce matin</p><p>Les xylophénols du cœur, et encore les xylophénols</p>')
  const inTitle = write('<h2>Xylophénol&nbsp;: le point</h2><p>Rien de neuf au coeur du sujet</p>')
  const search = (query: string) => find('employee', `/search/posts?page=1&q=${encodeURIComponent(query)}`)

  // Both posts hold both words, in spite of the capitals, the missing accent and "œ" against "oe".
  // One match in the title outweighs two in the text.
  expect(ids((await search('coeur XYLOPHE')).posts)).toEqual([inTitle, inText])
  expect((await search('xylophénol')).paging).toEqual({ nb_pages: 1, total: 2 })
  // "phenol" stands inside the word but doesn't begin it.
  expect((await search('phenol')).posts).toEqual([])
  // No word is left in this query, which must give an empty list and not an error.
  expect((await search('"* (')).posts).toEqual([])

  const long = write(`<p>${'la lune '.repeat(20_000)}</p>`)
  const measure = async (query: string) => {
    const began = performance.now()
    expect(ids((await search(query)).posts)).toEqual([long])
    return performance.now() - began
  }
  const usual = await measure('l lune')
  // The limit is a multiple of the usual time, so it doesn't depend on the speed of the machine.
  expect(await measure(`l L ${'l '.repeat(1000)} lune`)).toBeLessThan(100 * usual) // it once took a thousand times as long

  posts.all.update(inTitle, { content: '<p>Autre chose</p>' })
  posts.all.update(inText, { deleted_at: '2020-01-01 08:00:00' })
  expect((await search('xylophénol')).posts).toEqual([])

  const file = files.attachments.find(({ type }) => type === 'application/pdf')!
  posts.all.update(inTitle, { attachmentIds: [file.id] })
  // The post was linked before the file gets its new name, so the name is only found if a change
  // to the file renews the post in its postId.
  files.attachments.update(file.id, { name: 'Zythologie 2031.pdf', postId: inTitle })
  expect(ids((await find('employee', '/search/documents?page=1&q=zytho')).posts)).toEqual([inTitle])
  const { documentPosts, documentPostsCount } = await find('employee', '/meili/search/documents?query=zytho%202031')
  expect([documentPosts[0].attachment.name, documentPostsCount]).toEqual(['Zythologie 2031.pdf', 1])
})

it('keeps to what the person may read, and to what the search is narrowed to', async () => {
  const { posts, people, workspaces } = started.server
  const userId = people.byName('manager@demo.test')!.id
  const add = (more: object) => posts.add({ workspaceId: 1, userId, content: '<p>Quokka</p>', ...more }).id
  // So late in the evening, this post is only found if the end of a period covers its whole last
  // day.
  const old = add({ created_at: '2019-03-05 23:30:00', tagIds: [1] })
  const fresh = add({})
  add({ drafted_at: '2019-03-05 23:30:00' })
  const closed = workspaces.all.find((one) => !workspaces.mayRead(one, people.byName('external@demo.test')!))!
  const hidden = add({ workspaceId: closed.id })

  const filters = (given: object) => encodeURIComponent(JSON.stringify(given))
  const legacy = async (given: object) =>
    ids((await find('admin', `/search/posts?q=quokka&filters=${filters(given)}`)).posts)
  // Posts with the same created_at are sorted by falling id, which puts the later one, hidden,
  // before fresh.
  expect(await legacy({ orderBy: 'date' })).toEqual([hidden, fresh, old])
  expect(await legacy({ start: '2019-03-05', end: '2019-03-05' })).toEqual([old])
  expect(await legacy({ workspace: `${closed.id}`, user: userId })).toEqual([hidden])
  expect(await legacy({ tag: 1 })).toEqual([old])

  expect(ids((await find('external', '/alt/search?query=quokka')).posts)).not.toContain(hidden)
  expect(ids((await find('admin', `/alt/search?query=${old}&postId=${old}`)).posts)).toEqual([old])
  expect(ids((await find('admin', '/meili/search?query=quokka&days=7')).posts)).not.toContain(old)
  workspaces.all.update(closed.id, { no_index: true })
  expect(await legacy({})).not.toContain(hidden)
  // The count below includes the post in this workspace, so the flag has to be cleared first.
  workspaces.all.update(closed.id, { no_index: false })
  // The period begins one day after the old post, and drafts aren't indexed, which leaves fresh
  // and hidden.
  const custom = await find('admin', `/meili/search?query=quokka&days=custom&startDate=2019-03-06&userId=${userId}`)
  expect([custom.postsCount, custom.user.id]).toEqual([2, userId])
})
