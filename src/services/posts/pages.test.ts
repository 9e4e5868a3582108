import { expect, test, vi } from 'vitest'
import { readSelection, toFormFilter } from './filters'
import { ListedPost } from './listed'
import { createPages } from './pages'
import type { FeedItem, Post } from './records'

const item = (id: number, updated_at = '1') => ({ post: { id, updated_at } }) as FeedItem
const items = (...ids: number[]) => ids.map((id) => item(id))
const idsOf = (list: { posts: { id: number }[] }) => list.posts.map(({ id }) => id)

function open(pages: Record<number, FeedItem[] | null>, firstPage = 1) {
  const load = vi.fn(async (page: number) => pages[page] ?? Promise.reject({ status: 0 }))
  return { load, list: createPages(load, { firstPage, size: 2 }), pages }
}

test('a list grows by full pages, without repeating a post, until a short one', async () => {
  const { list, load } = open({ 1: items(9, 8), 2: items(8, 7), 3: items(6) })
  await list.loadFirst()
  await Promise.all([list.loadMore(), list.loadMore()])
  expect([idsOf(list), list.page, list.hasMore]).toEqual([[9, 8, 7], 2, true])
  await list.loadMore()
  expect([idsOf(list), list.hasMore]).toEqual([[9, 8, 7, 6], false])
  await list.loadMore()
  expect(load).toHaveBeenCalledTimes(3)
})

test('campaigns among the posts count for the page, and show elsewhere', async () => {
  const campaign = { post: { id: 8, is_campaign: true } } as FeedItem
  const { list } = open({ 1: [item(9), campaign] })
  await list.loadFirst()
  expect([idsOf(list), list.hasMore]).toEqual([[9], true])
})

test('a page that failed comes when the reader asks again, not by scrolling on', async () => {
  const { list, load, pages } = open({ 1: null, 2: null })
  await list.loadFirst()
  expect([list.isLoaded, list.failure]).toEqual([false, { status: 0 }])
  pages[1] = items(9, 8)
  await list.loadFirst()
  expect([list.isLoaded, list.failure]).toEqual([true, null])

  await list.loadMore()
  await list.loadMore()
  expect([load.mock.calls.length, list.hasFailed, list.page]).toEqual([3, true, 1])
  pages[2] = items(7, 6)
  await list.loadMore({ insists: true })
  expect([idsOf(list), list.hasFailed, list.page]).toEqual([[9, 8, 7, 6], false, 2])
})

test('coming back to the application keeps every page, in the order of the server', async () => {
  const { list, pages } = open({ 3: items(9, 8), 4: items(7, 6) }, 3)
  await list.loadFirst()
  await list.loadMore()
  const [, eight] = list.posts
  const { post } = eight.item

  // Somebody has liked it, which leaves its date alone.
  const liked = { ...item(8), alreadyLiked: 5 }
  Object.assign(pages, { 3: [item(12), item(11)], 4: [liked, item(7)] })
  await list.refresh()
  expect(idsOf(list)).toEqual([12, 11, 8, 7])
  expect([list.posts[2] === eight, eight.item.post === post, post.alreadyLiked]).toEqual([true, true, 5])

  pages[4] = null
  await list.refresh()
  expect(idsOf(list)).toEqual([12, 11, 8, 7])
})

test('posts that move up or come new leave the others in the batches that they came in', async () => {
  const { list, pages } = open({ 1: items(9, 8), 2: items(7, 6), 3: items(5, 4) })
  await list.loadFirst()
  await list.loadMore()
  await list.loadMore()
  Object.assign(pages, { 1: items(10, 5), 2: items(9, 7), 3: items(6, 4) })
  await list.refresh()
  expect(list.batches.map((posts) => idsOf({ posts }))).toEqual([[10, 5, 9], [7, 6], [4]])
})

test('a post that is put away comes back as it was changed last, and is found by what it is about', async () => {
  const post = { id: 9, likes: [], comments: [{ id: 30 }], blog_article: { id: 2 } } as unknown as Post
  const listed = new ListedPost({ post, tags_id: [1] })
  const putAway = async () => {
    const farewell = vi.fn()
    listed.putAway(farewell)
    await vi.waitFor(() => expect(farewell).toHaveBeenCalledOnce())
  }
  const { item } = listed
  item.post.content = 'Été 🌻'
  await putAway()
  expect([listed.isAbout('comment', 30), listed.isAbout('article', 2), listed.isAbout('post', 30)]).toEqual([
    true,
    true,
    false,
  ])
  expect(listed.item).not.toBe(item)
  expect(listed.item).toEqual(item)
  await putAway()
  listed.renew({ post: { ...post, content: 'Hiver' } })
  expect(listed.item.post.content).toBe('Hiver')

  // Somebody looks at it again before it has gone, or has begun something in it.
  const { item: shown } = listed
  listed.putAway()
  expect(listed.item).toBe(shown)
  listed.isTouched = true
  listed.putAway()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(listed.item).toBe(shown)
})

test.each(['loadMore', 'refresh'] as const)('whoever lost the right to read sees no posts after %s', async (name) => {
  let status = 200
  const load = async () => (status === 200 ? items(9, 8) : Promise.reject({ status }))
  const list = createPages(load, { size: 2 })
  await list.loadFirst()
  status = 403
  await list[name]()
  expect([list.posts, list.isLoaded, list.hasFailed, list.failure]).toEqual([[], false, false, { status }])
})

test('the filters of an address are read whole or not at all', () => {
  const query = [toFormFilter(5, 'Été à Málaga'), toFormFilter(9, '東京')]
  expect([...readSelection(query)]).toEqual([
    ['Été à Málaga', 5],
    ['東京', 9],
  ])
  expect(readSelection([...query, '9,%']).size).toBe(0)
})
