/*
 * Exercises a list that loads page by page, with numbers as ids and loaders whose answers the
 * tests can change between calls. The tests cover failed and simultaneous loads, entries that
 * shift between pages, and a return to the top with a fresh first page.
 */
import { expect, test } from 'vitest'
import { createGrowingList } from './growingList'

test('grows by pages, each once, whatever fails or moves meanwhile', async () => {
  const pages: Record<number, number[]> = { 2: [3, 4], 3: [5] }
  const asked: number[] = []
  let isCut = true
  const list = createGrowingList<{ id: number }>({
    page: 1,
    isFixed: true,
    async load(page) {
      asked.push(page)
      if (isCut) throw new Error('cut')
      return { items: pages[page].map((id) => ({ id })), hasMore: page < 3 }
    },
  })
  // Id 3 comes again with page 2, as if entries had moved, and must appear once.
  list.take({ items: [{ id: 1 }, { id: 2 }, { id: 3 }], hasMore: true })

  await list.loadMore()
  expect(list).toMatchObject({ hasFailed: true, hasMore: true, isLoading: false })
  isCut = false
  await Promise.all([list.loadMore(), list.loadMore()])
  expect(list.hasFailed).toBe(false)
  await list.loadMore()
  // Page 2 is asked for twice because the first attempt failed; the two simultaneous calls led to
  // one request.
  expect(asked).toEqual([2, 2, 3])
  expect(list.items.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5])
  expect(list.hasMore).toBe(false)
})

test('an entry that moves up to the page before, because another has gone, is not left out', async () => {
  let ids = [9, 8, 7, 6, 5, 4, 3]
  const load = async (page: number) => ({
    items: ids.slice(2 * page - 2, 2 * page).map((id) => ({ id })),
    hasMore: ids.length > 2 * page,
  })
  const list = createGrowingList<{ id: number }>({ page: 1, load })
  const grow = async (now: number[]) => {
    ids = now
    await list.loadMore()
    return list.items.map(({ id }) => id)
  }
  list.take(await load(1))
  // Without 8, 7 slides onto page 1, and page 2 holds just 6 and 5, so page 2 alone would skip 7.
  expect(await grow([9, 7, 6, 5, 4, 3])).toEqual([9, 8, 7, 6, 5])
  expect(await grow([10, 9, 7, 6, 5, 4, 3])).toEqual([9, 8, 7, 6, 5, 4]) // what is new belongs to the top
})

test('whoever comes back finds what they had loaded, below what is new', () => {
  const toItems = (...ids: number[]) => ids.map((id) => ({ id }))
  const list = createGrowingList<{ id: number }>({ page: 1, load: async () => ({ items: [], hasMore: false }) })
  list.take({ items: toItems(9, 8, 7), hasMore: true })
  list.take({ items: toItems(6, 5), hasMore: false })
  list.takeFirst({ items: toItems(10, 9, 7), hasMore: true }) // 10 is new, and 8 gone
  // `hasMore` stays false, as the last page was already taken, although the new first page says
  // true.
  expect([list.items.map(({ id }) => id), list.hasMore]).toEqual([[10, 9, 7, 6, 5], false])
  list.takeFirst({ items: toItems(20, 19, 18), hasMore: true }) // too much is new to tell what lies between
  expect([list.items.map(({ id }) => id), list.hasMore, list.page]).toEqual([[20, 19, 18], true, 1])
})

test('leaves out what is gone from a later page, once somebody comes back', async () => {
  const pages = [[9, 8], [7, 6], [5]]
  const load = async (page: number) => ({ items: pages[page - 1].map((id) => ({ id })), hasMore: page < 3 })
  const list = createGrowingList<{ id: number }>({ page: 1, load })
  list.take(await load(1))
  await list.loadMore()
  pages[1] = [6, 5]
  list.takeFirst(await load(1))
  expect(list.items.map(({ id }) => id)).toEqual([9, 8, 7, 6])
  // 7 is still there right after `takeFirst`; it goes once page 2 has been loaded again, which
  // happens later, hence the polling.
  await expect.poll(() => list.items.map(({ id }) => id)).toEqual([9, 8, 6, 5])
})
