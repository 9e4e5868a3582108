/*
 * Checks how a list of posts grows, begins anew and tells of news, against pages that the tests
 * keep in memory. `open` serves a record of pages that a test may change between requests, while
 * `openLive` imitates a feed whose posts move as they are published, commented on or deleted. A
 * typical test loads a first page, changes what the server has, calls `loadMore`, `look` or
 * `loadAgain`, and compares ids, flags and the pages asked for. The last test stands apart and
 * reads filters.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast } from '@/core/dispatcher'
import { answerRequests, type SentRequest } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { readSelection, toFormFilter } from './filters'
import { leaveOut, loadAgain, look } from './listNews'
import { createPages } from './pages'
import { Posts } from './posts'
import type { FeedItem, Post } from './records'

/**
 * Without `comments` or `edited_at` in `changes`, sending the same id again looks like no change
 * to the post.
 */
const item = (id: number, changes: Partial<Post> = {}) =>
  ({ post: { id, likes: [], ...changes } }) as unknown as FeedItem
const items = (...ids: number[]) => ids.map((id) => item(id))
const idsOf = (list: { posts: readonly { id: number }[] }) => list.posts.map(({ id }) => id)

/**
 * `load` looks into `pages` at each call, so whatever a test puts there later is the next answer.
 * A page that is null or absent rejects with status 0.
 */
function open(pages: Record<number, FeedItem[] | null>, firstPage = 1) {
  const load = vi.fn((page: number) => Posts.keep(Promise.resolve(pages[page] ?? Promise.reject({ status: 0 }))))
  // With a size of 2, two posts make a full page and a single one ends the list.
  return { load, list: createPages(load, { firstPage, size: 2 }), pages }
}

test('a list grows by full pages, without repeating a post, until a short one', async () => {
  const { list, load } = open({ 1: items(9, 8), 2: items(8, 7), 3: items(6) })
  await list.loadFirst()
  // Two calls at once bring one page: `page` is 2 afterwards, not 3. The server sent 8 and 7, a
  // full page, so `hasMore` stays true although only 7 is new.
  await Promise.all([list.loadMore(), list.loadMore()])
  expect([idsOf(list), list.page, list.hasMore]).toEqual([[9, 8, 7], 2, true])
  await list.loadMore()
  expect([idsOf(list), list.hasMore]).toEqual([[9, 8, 7, 6], false])
  load.mockClear()
  await list.loadMore()
  expect(load).not.toHaveBeenCalled()
})

test('campaigns among the posts count for the page, and show elsewhere', async () => {
  // Two posts were sent for a size of 2, so another page is expected even though `getNew` leaves
  // only 9.
  const { list } = open({ 1: [item(9), item(8, { is_campaign: true })] })
  await list.loadFirst()
  expect([idsOf(list), list.hasMore]).toEqual([[9], true])
})

test('a post that cannot be read is missing, and those after it come all the same', async () => {
  setUpPlatform()
  // `lost` has no workspace and doesn't get into the list. The page still counts as full by the
  // two posts sent, so page 2 is asked for, and its single post ends the list.
  const [whole, lost] = [{ post: { id: 9, workspace: { id: 4 } } }, { post: { id: 8 } }]
  answerRequests({
    'GET /posts/all': ({ url }: SentRequest) =>
      [[whole, lost], [{ post: { ...whole.post, id: 7 } }]][Number(url.searchParams.get('page')) - 1],
  })
  const list = createPages((page) => Posts.getPosts({ page }), { size: 2 })
  await list.loadFirst()
  await list.loadMore()
  expect([idsOf(list), list.hasMore]).toEqual([[9, 7], false])
})

test('a page that failed comes when the reader asks again, not by scrolling on', async () => {
  const { list, load, pages } = open({ 1: null, 2: null })
  await list.loadFirst()
  expect([list.isLoaded, list.failure]).toEqual([false, { status: 0 }])
  pages[1] = items(9, 8)
  await list.loadFirst()
  expect([list.isLoaded, list.failure]).toEqual([true, null])

  // The first call fails and sets `hasFailed`, at which the second returns without a request: with
  // the two for page 1 that makes three. `page` stays 1, so insisting asks for page 2 again.
  await list.loadMore()
  await list.loadMore()
  expect([load.mock.calls.length, list.hasFailed, list.page]).toEqual([3, true, 1])
  pages[2] = items(7, 6)
  await list.loadMore({ insists: true })
  expect([idsOf(list), list.hasFailed, list.page]).toEqual([[9, 8, 7, 6], false, 2])
})

const [reader, colleague] = [1, 2]

/** A list that shows some pages of a server's, which has two posts on each, the last change first. */
async function openLive(shownPages = 2) {
  // The news leaves out what the reader did last, so the list has to know who that is.
  User.user = { id: reader, roles: [] } as unknown as UserRecord
  let time = 0
  const feed: { id: number; userId: number; comments: { id: number; user: { id: number } }[] }[] = []
  const server = {
    publish(id: number, userId = colleague) {
      feed.unshift({ id, userId, comments: [] })
    },
    // Takes the post out and puts it on top with one more comment: after `comment(4)` the feed is
    // 4, 9, 8, 7, 6, 5, 3, 2, 1.
    comment(id: number, userId = colleague) {
      const [post] = server.remove(id)
      feed.unshift({ ...post, comments: [...post.comments, { id: ++time, user: { id: userId } }] })
    },
    // Expects an id that is in the feed, and returns its post in an array. It uses no `this`, so
    // `forEach` can take it as it is.
    remove: (id: number) =>
      feed.splice(
        feed.findIndex((post) => post.id === id),
        1,
      ),
  }
  // Leaves 9 down to 1: page 1 is 9 and 8, page 2 is 7 and 6, and page 5 is 1 alone.
  for (let id = 1; id < 10; id++) server.publish(id)
  // The page is cut from the feed at the moment it is asked for. Comments are copied, so nothing
  // done to a record of the list reaches the feed.
  const load = vi.fn(async (page: number) =>
    feed
      .slice(2 * page - 2, 2 * page)
      .map(({ id, userId, comments }) =>
        item(id, { user: { id: userId }, comments: comments.map((comment) => ({ ...comment })) } as Partial<Post>),
      ),
  )
  const list = createPages((page) => Posts.keep(load(page)), { size: 2 })
  await list.loadFirst()
  for (let page = 1; page < shownPages; page++) await list.loadMore()
  // From here on, `askedPages` counts only what a test itself sets off.
  load.mockClear()
  return { list, server, askedPages: () => load.mock.calls.map(([page]) => page) }
}
type Server = Awaited<ReturnType<typeof openLive>>['server']
/** As the live channel does; a comment under somebody else's post is told to few. */
const tell = () => Broadcast.dispatch('posts:update-tree', {})

/**
 * Ids from 11 on don't meet the nine that exist.
 */
const publishMany = (count: number) => (server: Server) => {
  for (let id = 11; id < 11 + count; id++) server.publish(id)
  tell()
}

// The last column is the pages in the order they are asked for. After 8 is deleted, page 3 is 4
// and 3 and repeats nothing, so page 2 is asked once more: its 6 is in place, and 5, 4, 3 follow.
// With seven new posts, pages 3, 2 and 1 hold none of the list's, and the search goes on to page
// 6, where 5 follows 6. With forty it ends after nine further pages, 4 to 12. Comments without
// `tell` leave page 3 as it was, so one request is enough.
test.each<[string, change: (server: Server) => void, posts: number[], hasNews: boolean, asked: number[]]>([
  ['nothing has happened', () => {}, [9, 8, 7, 6, 5, 4], false, [3]],
  ['an older post has gone up', (server) => server.comment(4), [9, 8, 7, 6, 5], true, [3, 1]],
  ['one’s own comment has taken one up', (server) => server.comment(4, reader), [9, 8, 7, 6, 5], false, [3, 1]],
  ['a whole page has come', publishMany(2), [9, 8, 7, 6, 5, 4], true, [3, 4, 1]],
  ['one has been deleted', (server) => (server.remove(8), tell()), [9, 8, 7, 6, 5, 4, 3], false, [3, 2]],
  ['most of it has gone', (server) => ([6, 7, 8].forEach(server.remove), tell()), [9, 8, 7, 6, 5], false, [3, 2, 1]],
  [
    'all of it has been commented on',
    (server) => [6, 7, 8, 9].forEach((id) => server.comment(id)),
    [9, 8, 7, 6, 5, 4],
    false,
    [3],
  ],
  ['more has come than it is long', publishMany(7), [9, 8, 7, 6, 5], true, [3, 2, 1, 4, 5, 6]],
  ['older ones are too far away', publishMany(40), [9, 8, 7, 6], true, [3, 2, 1, 4, 5, 6, 7, 8, 9, 10, 11, 12]],
])('a list goes on at its end: %s', async (_, change, posts, hasNews, asked) => {
  const { list, server, askedPages } = await openLive()
  change(server)
  await new Promise((resolve) => setTimeout(resolve)) // the list has heard of it
  await list.loadMore()
  expect([idsOf(list), list.hasNews, askedPages()]).toEqual([posts, hasNews, asked])
})

test.each([[], [9]])(
  'older ones follow a first page that isn’t full at once, whatever has become of it: %j',
  async (...ids) => {
    const { list, load, pages } = open({ 1: items(...ids), 2: items(7, 6) })
    await list.loadFirst()
    pages[1] = ids.map((id) => item(id, { edited_at: '2027-01-02 10:00:00' }))
    Broadcast.dispatch('posts:update-tree', {})
    await new Promise((resolve) => setTimeout(resolve))
    // `hasMore` is false after a short page, so only insisting asks at all, and `findNext` takes
    // page 2 as it comes instead of calling `findOlder`.
    await list.loadMore({ insists: true })
    expect([idsOf(list), list.hasNews, load.mock.calls.length]).toEqual([[...ids, 7, 6], false, 2])
  },
)

// With 11 on top, page 1 is 11 and 9: 9 is unchanged and 11 stands above it, which is news unless
// the reader wrote it. After 9 is deleted, page 1 is 8 and 7, both known and unchanged.
test.each<[string, change: (server: Server) => void, hasNews: boolean]>([
  ['a new post', (server) => server.publish(11), true],
  ['a comment', (server) => server.comment(7), true],
  ['a whole page of new ones', publishMany(2), true],
  ['one’s own post', (server) => server.publish(11, reader), false],
  ['a deletion, after which others have moved up', (server) => server.remove(9), false],
])('a list that somebody reads stays, and tells of others: %s', async (_, change, hasNews) => {
  const { list, server } = await openLive()
  change(server)
  await look(list, () => false)
  expect([idsOf(list), list.hasNews]).toEqual([[9, 8, 7, 6], hasNews])
  await look(list, () => true)
  expect([list.posts.length, list.hasNews, list.page]).toEqual([2, false, 1])
})

// `order` is how the answers arrive, `begins` which looks may replace the list. In the last row
// the first look makes 12 part of the list and notes it, so the second finds nothing new.
test.each([
  ['the older answer comes late', [2, 1], [1, 2], [13, 12, 9], [13, 12, 9], false],
  ['it comes late to whoever reads on', [2, 1], [], [13, 12, 9], [9, 8], true],
  ['somebody reads on from what it has brought', [1, 2], [1], [12, 9, 8], [12, 9, 8], false],
])('of two looks at once, the last one counts: %s', async (_, order, begins, last, posts, hasNews) => {
  const { list, load } = open({ 1: items(9, 8) })
  await list.loadFirst()
  const answers: ((items: FeedItem[]) => void)[] = []
  load.mockImplementation(() => Posts.keep(new Promise((resolve) => answers.push(resolve))))
  const looks = [1, 2].map((number) => look(list, () => begins.includes(number)))
  // Both requests must be out before either is answered, or the looks wouldn't overlap.
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  for (const number of order) {
    answers[number - 1](items(...(number === 1 ? [12, 9, 8] : last)))
    await looks[number - 1]
  }
  expect([idsOf(list), list.hasNews]).toEqual([posts, hasNews])
})

test('what is deleted while a list is looked at doesn’t hide that others have come', async () => {
  const { list, load, pages } = open({ 1: items(9, 88, 7) })
  await list.loadFirst()
  pages[1] = items(12, 9, 7)
  // `look` has noted 9, 88 and 7 by now. Taking 88 out leaves that note alone and asks for
  // nothing, so 12 above the unchanged 9 still counts.
  const looks = look(list)
  Posts.drop(Posts.find(88))
  leaveOut(list)
  await looks
  expect([idsOf(list), list.hasNews, load.mock.calls.length]).toEqual([[9, 7], true, 2])
})

test.each([
  [[9, 7], false],
  [[12, 9], true],
])('what others publish while a list begins anew is looked for once more: %j', async (now, hasNews) => {
  const { list, load, pages } = open({ 1: items(9, 7) })
  await list.loadFirst()
  let answer!: (items: FeedItem[]) => void
  // Only this request is held back; the third is answered from `pages` again.
  load.mockImplementationOnce(() => Posts.keep(new Promise((resolve) => (answer = resolve))))
  const begun = look(list, () => true)
  tell()
  await new Promise((resolve) => setTimeout(resolve))
  answer(items(9, 7))
  await begun
  pages[1] = items(...now)
  dispatchEvent(new Event('focus')) // they do something: it needn't wait
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(3))
  // `waitFor` sees the call, not its answer, which the list still has to take in.
  await new Promise((resolve) => setTimeout(resolve))
  expect([idsOf(list), list.hasNews]).toEqual([[9, 7], hasNews])
})

test('a list to which nobody else adds comes anew as far as one had come, and what waits for moderators at its end', async () => {
  const { list, server } = await openLive()
  server.remove(8)
  server.publish(11)
  await loadAgain(list)
  expect([idsOf(list), list.page]).toEqual([[11, 9, 7, 6], 2])
  const { list: waiting, load, pages } = open({ 1: items(9, 8, 7) })
  await waiting.loadFirst()
  pages[1] = items(12, 9, 7)
  // With `keepsOrder`, 9 and 7 stay in front and 12 goes behind them, though the server has it
  // first.
  await loadAgain(waiting, true)
  expect([idsOf(waiting), load.mock.calls.length]).toEqual([[9, 7, 12], 2])
})

test('whoever lost the right to read sees no more posts', async () => {
  let status = 200
  const load = () => Posts.keep(status === 200 ? Promise.resolve(items(9, 8)) : Promise.reject({ status }))
  const list = createPages(load, { size: 2 })
  await list.loadFirst()
  // A 403 empties the list, where status 0 on a later page would keep the posts and only set
  // `hasFailed`.
  status = 403
  await list.loadMore()
  expect([list.posts, list.isLoaded, list.hasFailed, list.failure]).toEqual([[], false, false, { status }])
})

test('the filters of an address are read whole or not at all', () => {
  const query = [toFormFilter(5, 'Été à Málaga'), toFormFilter(9, '東京')]
  expect([...readSelection(query)]).toEqual([
    ['Été à Málaga', 5],
    ['東京', 9],
  ])
  // One entry that can't be read empties the whole selection, even beside two good ones.
  expect(readSelection([...query, '9,%']).size).toBe(0)
})
