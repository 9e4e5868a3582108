import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, type SentRequest } from '@/core/testing'
import { readSelection, toFormFilter } from './filters'
import { keepBatches, insertPage } from './freshPage'
import { createPages } from './pages'
import { Posts } from './posts'
import type { FeedItem, Post } from './records'

const item = (id: number, changes: Partial<Post> = {}) =>
  ({ post: { id, likes: [], ...changes } }) as unknown as FeedItem
const items = (...ids: number[]) => ids.map((id) => item(id))
const idsOf = (list: { posts: readonly { id: number }[] }) => list.posts.map(({ id }) => id)

function open(pages: Record<number, FeedItem[] | null>, firstPage = 1) {
  const load = vi.fn((page: number) => Posts.keep(Promise.resolve(pages[page] ?? Promise.reject({ status: 0 }))))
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
  const { list } = open({ 1: [item(9), item(8, { is_campaign: true })] })
  await list.loadFirst()
  expect([idsOf(list), list.hasMore]).toEqual([[9], true])
})

test('a post that cannot be read is missing, and those after it come all the same', async () => {
  setUpPlatform()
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

  await list.loadMore()
  await list.loadMore()
  expect([load.mock.calls.length, list.hasFailed, list.page]).toEqual([3, true, 1])
  pages[2] = items(7, 6)
  await list.loadMore({ insists: true })
  expect([idsOf(list), list.hasFailed, list.page]).toEqual([[9, 8, 7, 6], false, 2])
})

test('a refresh asks for the page that one reads, and for each other one when somebody gets to it', async () => {
  const { list, load, pages } = open({ 3: items(9, 8), 4: items(7, 6), 5: items(5, 4) }, 3)
  await list.loadFirst()
  await list.loadMore()
  await list.loadMore()
  const [, , seven] = list.posts
  Object.assign(pages, { 1: items(20, 19), 2: items(18, 17), 3: items(12, 8), 4: [item(7, { locked: true }), item(5)] })
  load.mockClear()
  list.outdate()
  await list.renew(seven.id)
  expect([idsOf(list), seven.locked, load.mock.calls]).toEqual([[9, 8, 7, 5, 4], true, [[4], [1], [3]]])
  await list.renew(seven.id)
  load.mockClear()
  await list.renew(9)
  expect([idsOf(list), load.mock.calls, list.firstIds]).toEqual([
    [12, 8, 7, 5, 4],
    [[3], [1], [2]],
    [12, 8],
  ])

  pages[5] = null
  seven.isDeleted = true
  await list.renew(4)
  expect(idsOf(list)).toEqual([12, 8, 5, 4])
  seven.isDeleted = false // other tests have the same record
})

test('a post that has been changed stays where one reads it, and new ones come above', async () => {
  const { list, pages } = open({ 1: items(9, 8), 2: items(7, 6), 3: items(5, 4) })
  await list.loadFirst()
  for (let page = 2; page < 4; page++) await list.loadMore()
  for (const changed of [4, 7, 8]) {
    const others = [9, 8, 7, 6, 5, 4].filter((id) => id !== changed)
    Object.assign(pages, {
      1: items(changed, others[0]),
      2: items(others[1], others[2]),
      3: items(others[3], others[4]),
    })
    list.outdate()
    for (const id of [changed, 9, 7, 5]) await list.renew(id)
    expect(idsOf(list)).toEqual([9, 8, 7, 6, 5, 4])
  }
  Object.assign(pages, { 1: items(12, 9), 2: items(8, 7) })
  list.outdate()
  await list.renew(9)
  expect([idsOf(list), list.countAbove]).toEqual([[12, 9, 8, 7, 6, 5, 4], 1])
})

test('where more has come than a page holds, nothing is left out between that and what was there', async () => {
  const { list, pages } = open({ 1: items(9, 8), 2: items(7, 6) })
  await list.loadFirst()
  await list.loadMore()
  Object.assign(pages, { 1: items(12, 11), 2: items(10, 9), 3: items(8, 7) })
  list.outdate()
  await list.renew(9)
  expect(idsOf(list)).toEqual([12, 11, 10, 9, 8, 7, 6])
})

/** A server that lists what has changed last first, with three pages of it shown. */
async function openInOrder() {
  let time = 10
  const changes = new Map<number, number>()
  const change = (...ids: number[]) => ids.forEach((id) => changes.set(id, ++time))
  change(3, 4, 5, 6, 7, 8, 9)
  const load = async (page: number) =>
    [...changes]
      .sort(([, one], [, other]) => other - one)
      .slice(2 * page - 2, 2 * page)
      .map(([id, second]) => item(id, { updated_at: `2027-01-01 10:00:${second}` }))
  const list = createPages((page) => Posts.keep(load(page)), { size: 2 })
  await list.loadFirst()
  for (let page = 2; page < 4; page++) await list.loadMore()
  return { list, change }
}

test.each<[string, changed: number[], read: number[], expected: number[]]>([
  ['the newest come above what somebody has answered since', [12, 11, 8], [9], [11, 12, 9, 8, 7, 6, 5, 4]],
  ['nothing is left out where much has been answered between', [12, 4, 11, 5, 9], [9], [11, 12, 9, 8, 7, 6, 5, 4]],
  ['what has only gone on to the next page stays', [12], [9], [12, 9, 8, 7, 6, 5, 4]],
  ['the first stays first for whoever hasn’t scrolled', [12, 11, 9], [], [9, 11, 12, 8, 7, 6, 5, 4]],
  ['newer ones come above it for them, too', [9, 12, 11], [], [11, 12, 9, 8, 7, 6, 5, 4]],
])('after a cut line, for which a list is refreshed twice, %s', async (_, changed, read, expected) => {
  const { list, change } = await openInOrder()
  change(...changed)
  for (let time = 0; time < 2; time++) {
    list.outdate()
    await list.renew(...read)
  }
  expect([idsOf(list), list.countAbove]).toEqual([expected, expected.length - 6])
})

test('a list that goes by another date is loaded no further for a post that somebody has answered', async () => {
  const dated = (dates: Record<number, string>) => [10, 9, 8].map((id) => item(id, { updated_at: dates[id] }))
  const { list, load, pages } = open({ 1: dated({ 10: '3', 9: '2', 8: '1' }), 2: items(7, 6) })
  await list.loadFirst()
  pages[1] = dated({ 10: '5', 9: '2', 8: '4' })
  list.outdate()
  await list.renew(9)
  expect([idsOf(list), load.mock.calls.length]).toEqual([[10, 9, 8], 2])
})

test.each<[string, Record<number, string>]>([
  ['the last change', { 9: '9', 8: '8', 7: '7' }],
  ['another date', { 9: '7', 8: '8', 7: '8' }],
])('where posts go by %s, one that has gone is not kept for the older one that has slipped up', async (_, dates) => {
  const dated = (...ids: number[]) => ids.map((id) => item(id, { updated_at: dates[id] }))
  const { list, pages, load } = open({ 1: dated(9, 8), 2: items(7, 6), 3: items(5, 4) })
  await list.loadFirst()
  Object.assign(pages, { 1: dated(9, 7), 2: items(6, 5) })
  list.outdate()
  await list.renew(9)
  expect([idsOf(list), load.mock.calls.length]).toEqual([[9, 7], 2])
})

test('an older post that slips onto a page stands at its end, and new ones above, whatever the page ends with', async () => {
  const { list, pages } = open({ 1: items(9, 8), 2: items(7, 6), 3: items(4, 3) })
  await list.loadFirst()
  for (let page = 2; page < 4; page++) await list.loadMore()
  pages[2] = items(6, 5) // 7 has gone before the third page came
  list.outdate()
  await list.renew(6)
  expect(idsOf(list)).toEqual([9, 8, 6, 5, 4, 3])
  pages[1] = items(4, 12)
  list.outdate()
  await list.renew(9)
  expect(idsOf(list)).toEqual([12, 9, 8, 6, 5, 4, 3])
})

test('a post that a page no longer begins with has gone, unless the page before has it', async () => {
  for (const [before, expected] of [
    [items(9, 8, 7), [9, 8, 7, 5, 4, 3]],
    [items(9, 8, 6), [9, 8, 7, 6, 5, 4, 3]],
  ] as const) {
    const { list, pages } = open({ 1: items(9, 8, 7), 2: items(6, 5, 4) })
    await list.loadFirst()
    await list.loadMore()
    Object.assign(pages, { 1: before, 2: items(5, 4, 3) })
    list.outdate()
    await list.renew(5)
    expect(idsOf(list)).toEqual(expected)
  }
})

test('what a last page no longer holds has gone: there is none to which it could have slipped', async () => {
  const { list, pages } = open({ 1: items(9, 8) })
  await list.loadFirst()
  pages[1] = items(10)
  list.outdate()
  await list.renew()
  expect(idsOf(list)).toEqual([10])
})

test.each<[string, index: number, fresh: number[], posts: number[][]]>([
  ['one has gone', 0, [9, 7, 6], [[9, 7], [6, 5, 4], [3]]],
  ['one is new above', 0, [10, 9, 8], [[10, 9, 8, 7], [6, 5, 4], [3]]],
  ['one has moved up from below', 0, [5, 9, 8], [[5, 9, 8, 7], [6, 4], [3]]],
  ['one is new, and the last one has been changed', 0, [10, 7, 9], [[10, 7, 9, 8], [6, 5, 4], [3]]],
  ['one is new on a page above', 1, [7, 6, 5], [[9, 8, 7], [6, 5, 4], [3]]],
  ['one has gone from a page above', 1, [5, 4, 3], [[9, 8, 7], [6, 5, 4], [3]]],
  ['one has gone from the middle', 1, [6, 4, 3], [[9, 8, 7], [6, 4], [3]]],
  ['a whole page is new above', 1, [9, 8, 7], [[9, 8, 7], [6, 5, 4], [3]]],
  ['all have gone', 2, [], [[9, 8, 7], [6, 5, 4], []]],
])('when %s, the others stay, and in the batches in which they came', (_name, index, fresh, expected) => {
  const posts = new Map<number, Post>()
  const find = (id: number) => posts.get(id) ?? posts.set(id, { id } as Post).get(id)!
  const batches = [[9, 8, 7], [6, 5, 4], [3]].map((ids) => ids.map(find))
  const placed = keepBatches(batches, insertPage(batches, index, fresh.map(find)))
  expect(placed.map((batch) => idsOf({ posts: batch }))).toEqual(expected)
})

test.each(['loadMore', 'renew'] as const)('whoever lost the right to read sees no posts after %s', async (name) => {
  let status = 200
  const load = () => Posts.keep(status === 200 ? Promise.resolve(items(9, 8)) : Promise.reject({ status }))
  const list = createPages(load, { size: 2 })
  await list.loadFirst()
  status = 403
  list.outdate()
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
