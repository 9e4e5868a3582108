/*
 * Checks the category tree that the service builds from a flat list of articles: the order on both
 * levels, ids sent as text, and articles without a category.
 */
import { expect, test } from 'vitest'
import { Helpdesk } from './helpdesk'
import type { HelpdeskArticle, HelpdeskCategory } from './records'

const category = (id: number, position: number, parent?: HelpdeskCategory) => ({ id, position, name: {}, parent })
const article = (id: number, position: number, filed?: HelpdeskCategory): HelpdeskArticle => ({
  id,
  position,
  category: filed,
  contents: [],
})

test('files articles in a tree of two levels, each in its order', () => {
  // Builds a new object on each call, because the service writes its lists into the category it
  // meets first.
  const b = () => category(2, 2)
  const tree = Helpdesk.extractCategoriesFromArticles([
    article(1, 1, b()),
    // Some servers write an id as text.
    article(2, 0, category(9, 1, { ...b(), id: '2' as unknown as number })),
    article(3, 0, category(8, 1, b())),
    article(4, 1, b()),
    article(5, 0, b()),
    article(6, 0, category(7, 1)),
    article(7, 0, category(6, 1)),
    article(8, 0),
    // This reader sees nothing else of the parent category.
    article(9, 0, category(11, 0, category(10, 3))),
  ])
  const ids = (list: { id: number }[]) => list.map(({ id }) => id)
  // Categories 6 and 7 share position 1, so the id decides. Article 8 has no category and adds
  // nothing.
  expect(ids(tree)).toEqual([6, 7, 2, 10])
  const [, , top, last] = tree
  expect([ids(top.helpdesk_categories), ids(top.helpdesk_articles)]).toEqual([
    [8, 9],
    [5, 1, 4],
  ])
  expect(top.helpdesk_categories.map((sub) => ids(sub.helpdesk_articles))).toEqual([[3], [2]])
  expect([last.helpdesk_articles, ids(last.helpdesk_categories)]).toEqual([[], [11]])
  expect(top.helpdesk_articles.every((each) => !('category' in each))).toBe(true)
})
