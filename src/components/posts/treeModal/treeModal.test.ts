/*
 * Checks what is unfolded in the tree, first on opening from route parameters, then after a series
 * of clicks. Each test sets the route and calls `init`, which resets the shared `TreeModal` and
 * fills it from the canned tree, so nothing carries over from the test before.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import { Tree } from '@/services/workspaces/tree/tree'
import type { OpenCategory } from '@/components/posts/tree/path'
import { TreeModal } from './treeModal'

const category = (id: number, parent: number | null, workspaces: object = {}) => ({
  category: { id, name: `c${id}`, parent: parent && { id: parent }, categories_id: [] },
  workspaces,
})
const workspace = (id: number, categoryId: number, folders: object[] = []) => ({
  workspace_data: { workspace: { id, name: `w${id}`, category: { id: categoryId } }, folders, unread_post: [] },
})
/**
 * A folder entry is an array, its record first and its inner entries after: 39 holds 40, while 41
 * lies beside 39.
 */
const tree = {
  cat_5: category(5, null, {
    cat_6: category(6, 5, { 1: workspace(11, 6) }),
    cat_7: category(7, 5, { 1: workspace(12, 7, [[{ id: 39 }, [{ id: 40 }]], [{ id: 41 }]]) }),
    1: workspace(10, 5),
  }),
  cat_8: category(8, null, { 1: workspace(13, 8) }),
}
const ids = (path: { id: number }[]) => path.map(({ id }) => id)
/**
 * Both paths read from the top down; without a workspace the middle value is `undefined`.
 */
const draw = () => [ids(TreeModal.selectedCategories), TreeModal.selectedWorkspace?.id, ids(TreeModal.selectedFolders)]
const get = (id: number) => Tree.getOnlyCategory(TreeModal.tree).find((each) => each.id === id) as OpenCategory

beforeEach(() => {
  setUpPlatform()
  answerRequests({ 'GET /tree': tree })
})

// A workspace is looked up within its category only: without one, or with the unknown 99, nothing
// unfolds.
test.each([
  [{ category: '7', workspace: '12', folder: '40' }, [[5, 7], 12, [39, 40]]],
  [{ category: '8' }, [[8], undefined, []]],
  [{ workspace: '12' }, [[], undefined, []]],
  [{ category: '99', workspace: '12' }, [[], undefined, []]],
])('the tree of %j opens at its place', async (params, expected) => {
  Route.params = params
  await TreeModal.init()
  expect(draw()).toEqual(expected)
})

test('one branch is open at a time, and what is folded takes along what lies within', async () => {
  Route.params = { category: '7', workspace: '12', folder: '40' }
  await TreeModal.init()
  TreeModal.selectFolder(TreeModal.selectedFolders[0])
  expect(draw()).toEqual([[5, 7], 12, []])
  // Category 6 has a parent, so it joins the end of the path, though it lies beside 7.
  TreeModal.selectCategory(get(6))
  expect(draw()).toEqual([[5, 7, 6], undefined, []])
  // Category 7 is at index 1: the path is cut there, and 6 behind it goes too.
  TreeModal.selectCategory(get(7))
  expect(draw()).toEqual([[5], undefined, []])
  TreeModal.selectCategory(get(8))
  expect(draw()).toEqual([[8], undefined, []])
  TreeModal.selectCategory(get(8))
  expect(draw()).toEqual([[], undefined, []])
})
