/*
 * Tests the content tree from the server's answer to the addresses that its links lead to. Small
 * builders make categories and workspaces, draw turns a tree into a short text to compare, and a
 * spy on the router records where the service would go. Tree, the roles and the route are shared
 * by all tests, so they are reset before each one. Requests are answered locally and counted where
 * their number matters.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { Route, router } from '@/core/router/router'
import { registerStates } from '@/core/router/states'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import type { Workspace } from '@/services/workspaces/records'
import { countNewPost, countRemovedPost } from './newPosts'
import { orderByPosition, orderFoldersByName, removeEmptyTopLevelCategories } from './order'
import { treeShape, type Collection, type FolderEntry, type TreeNode, type WorkspaceNode } from './records'
import { Tree } from './tree'

/**
 * Contents may be a list or a record with keys, as the reduction depends on that difference.
 */
const category = (id: number, workspaces: object, changes: object = {}) =>
  ({ category: { id, name: `c${id}`, ...changes }, workspaces }) as TreeNode
/**
 * Each workspace names category 1 unless changed, so its links and unread counts refer to that
 * one.
 */
const workspace = (id: number, changes: object = {}) =>
  ({
    workspace_data: { workspace: { id, name: `w${id}`, category: { id: 1 }, ...changes }, unread_post: [] },
  }) as unknown as WorkspaceNode
/** Categories with their contents in brackets. */
const draw = (collection: Collection<TreeNode>): string =>
  Object.values(collection)
    .map((node) =>
      'category' in node ? `${node.category.name}[${draw(node.workspaces ?? [])}]` : node.workspace_data.workspace.name,
    )
    .join(' ')

const calls = () => vi.mocked(router.stateService.go).mock
/**
 * The first two arguments of the latest navigation: the state and its parameters.
 */
const opened = () => calls().lastCall!.slice(0, 2)

beforeAll(() => {
  // The table view isn't registered yet.
  const views = ['posts', 'tile', 'calendar'].flatMap((view) => [`auth.${view}`, `auth.${view}.workspace`])
  // Default views are taken only if their state is registered, so the missing table view lets a
  // test check the fallback.
  registerStates(['auth', ...views].map((name) => ({ name, component: async () => ({ default: {} }) })))
})

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  Route.name = 'auth.posts.feed'
  vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
  Tree.tree = null
  // The tree's request uses the same cache as the posts. Without this, an answer from an earlier
  // test could be used again.
  Posts.resetCache()
})

test('a category without workspaces gives its place to its categories, at every depth', () => {
  const tree = {
    cat_1: category(1, { cat_2: category(2, [workspace(20)]), cat_3: category(3, {}) }),
    cat_4: category(4, { 0: workspace(40), cat_5: category(5, { cat_6: category(6, [workspace(60)]) }) }),
    cat_7: category(7, {}),
    cat_8: category(8, []),
  }
  const reduced = removeEmptyTopLevelCategories(tree)
  // c1 has nothing but "cat_" keys, so c2 and c3 take its place. c4 stays because of key 0, but
  // inside it c5 gives way to c6. c7 is an empty record, for which the check on all keys holds, so
  // it vanishes; c8 is a list without keys to judge by, so it stays.
  expect(draw(reduced)).toBe('c2[w20] c3[] c4[w40 c6[w60]] c8[]')
  expect(Object.values(reduced).map((node) => 'category' in node && node.category.hasHiddenParent)).toEqual([
    true,
    true,
    undefined,
    undefined,
  ])
  // The reduction builds new records and leaves the one it was given unchanged.
  expect(Object.keys(tree)).toHaveLength(4)
})

test('categories come in their order, and before workspaces', () => {
  const children = {
    0: workspace(1, { position: 0 }),
    cat_9: category(9, [], { position: 5 }),
    cat_8: category(8, [], { position: 2 }),
  }
  const tree = {
    cat_1: category(1, children, { position: 3 }),
    cat_2: category(2, [workspace(3, { position: 2 }), workspace(2, { position: 1 })], { order: 2 }),
    cat_3: category(3, [], { position: 1 }),
  }
  // At the top the places are 1, 2 (from order, as position is missing) and 3. Within c1 they are
  // 2, 5 and 1000 + 0, which puts w1 last although its own position is 0.
  expect(draw(orderByPosition(tree))).toBe('c3[] c2[w2 w3] c1[c8[] c9[] w1]')
})

test('folders come by name, whether as a list or with places as keys', () => {
  const entry = {
    0: { name: 'x' },
    1: [{ name: 'b' }],
    2: { 0: { name: 'A' } },
    3: [{ name: 'École' }],
    4: [{ name: 'f' }],
  }
  const names = orderFoldersByName(entry as unknown as FolderEntry).map(
    (each) => (Object.values(each)[0] as { name: string }).name,
  )
  // The folder itself, x, is left out as the first value. Capitals and accents don't push a name
  // to the end.
  expect(names).toEqual(['A', 'b', 'École', 'f'])
})

test('the tree lists its categories, workspaces and folders from the top down', () => {
  // The first entry is a list with two subfolders, the second a record with its place as key.
  const folders = [[{ id: 1 }, [{ id: 2 }], [{ id: 3 }]], { 0: { id: 4 } }]
  const node = workspace(10)
  node.workspace_data.folders = folders as unknown as FolderEntry[]
  const tree = { cat_1: category(1, { 0: node, cat_2: category(2, [workspace(20)]) }) }
  expect(Tree.getOnlyCategory(tree).map(({ id, workspaces }) => [id, workspaces?.map((each) => each.id)])).toEqual([
    [1, [10]],
    [2, [20]],
  ])
  expect(Tree.getOnlyFolder(tree).map(({ id }) => id)).toEqual([1, 2, 3, 4])
  // The tree above was passed as an argument and not stored, so the search by id has nothing to
  // look through.
  expect([Tree.getOnlyWorkspace(null), Tree.findWorkspaceById(10)]).toEqual([[], []])
})

test('archived places leave the tree with what they hold, also where the server still sends them', async () => {
  const archived_at = '2026-01-05 10:00:00'
  // Covers a workspace, a nested category and a top-level category whose own workspace isn't
  // archived.
  const nodes = {
    cat_1: category(1, {
      0: workspace(10),
      1: workspace(11, { archived_at }),
      cat_2: category(2, [], { archived_at }),
    }),
    cat_3: category(3, [workspace(30)], { archived_at }),
  }
  answerRequests({ 'GET /tree': nodes })
  expect(draw((await Tree.getTree())!)).toBe('c1[w10]')
})

test('the tree is asked for once, again after the posts change, and anew for another person', async () => {
  // The number of requests so far becomes the category's id, so each answer differs.
  const requests = answerRequests({ 'GET /tree': () => ({ cat_1: category(requests.length, []) }) })
  await Tree.getTree()
  Posts.resetCache()
  await Tree.getTree()
  // The second call finds the stored tree, so emptying the cache makes no difference to it.
  expect(requests).toHaveLength(1)
  await Tree.getTreeFromServer()
  // This call passes over the stored tree, and as the cache was emptied, it reaches the server.
  expect(requests).toHaveLength(2)
  // Not awaited yet, so that the person changes while the request is under way. Its answer must
  // not bring back a tree that was just forgotten.
  const late = Tree.getTreeFromServer()
  User.switchUser({ username: 'lea' })
  await late
  expect(Tree.tree).toBeNull()
  // The user is shared as well, so the switch is undone for the tests that follow.
  User.exitSwitchUser()
})

const everyView = { has_calendar_view: true, has_table_view: true, has_tile_view: true }
// The rows cover, in turn: feeds that stay or fall back to posts, the calendar kept because the
// reader is already in it, the tile view winning over the calendar when both are defaults, a named
// view winning over the default, and a default without a registered state.
test.each<[string, object, undefined | 'posts', string]>([
  ['posts', {}, undefined, 'posts'],
  ['stacked', {}, undefined, 'stacked'],
  ['essentials', {}, undefined, 'posts'],
  ['tables', everyView, undefined, 'posts'],
  ['calendar', everyView, undefined, 'calendar'],
  ['posts', { ...everyView, has_default_calendar_view: true, has_default_tile_view: true }, undefined, 'tile'],
  ['posts', { ...everyView, has_default_tile_view: true }, 'posts', 'posts'],
  ['posts', { ...everyView, has_default_table_view: true }, undefined, 'posts'],
])('from %s, a workspace %j opens in %s: %s', (from, settings, view, expected) => {
  Route.name = `auth.${from}.feed`
  Tree.goToWorkspace(workspace(9, settings).workspace_data, view)
  expect(opened()).toEqual([`auth.${expected}.workspace`, { category: 1, workspace: 9, page: 1, status: null }])
})

test('opening a place marks its posts as seen, here and in the tree; its address alone does not', () => {
  const node = workspace(9)
  node.workspace_data.unread_post = [1, 2]
  Tree.tree = { cat_1: category(1, [node], { total_unread_category: 2 }) }
  // This is a copy of the category, so opening it must also reset the count in the tree.
  const [shown] = Tree.getOnlyCategory(Tree.tree)
  // If making a link reset the count, the next step would open the category without unread.
  Tree.getCategoryLink(shown)
  Tree.goToCategory(shown)
  expect(opened()).toEqual(['auth.posts.category', { category: 1, page: 1, unread: true }])
  // A copy again: the node in the tree has to be found by its id. Its unread posts are still
  // there, since opening the category reset only the category's count.
  Tree.goToWorkspace({ ...node.workspace_data })
  expect(opened()[1]).toMatchObject({ unread: true })
  // The count was 0 already, and taking off 2 more leaves it at 0.
  expect([
    Tree.getOnlyCategory(Tree.tree)[0].total_unread_category,
    Tree.findWorkspaceById(9)[0].workspace_data.unread_post,
  ]).toEqual([0, []])
})

test('a new post counts where it stands, once, until it is seen or deleted, without another request', () => {
  const requests = answerRequests({})
  const node = workspace(9)
  Tree.tree = { cat_1: category(1, [node]) }
  const counts = () => [
    Tree.findWorkspaceById(9)[0].workspace_data.unread_post!.length,
    Tree.findCategoryNodes(1)[0].category.total_unread_category,
  ]
  // The second 5 is skipped. The two posts without an id get -1 - 2 = -3 and -1 - 3 = -4, so the
  // list becomes 5, 6, -3, -4.
  for (const id of [5, 5, 6, undefined, undefined]) countNewPost(9, id) // some servers don't name it
  expect(counts()).toEqual([4, 4])
  countRemovedPost(9, 5)
  // Post 4 was never counted, so removing it changes nothing: 4 less post 5 leaves 3.
  countRemovedPost(9, 4)
  expect(counts()).toEqual([3, 3])
  Tree.noteVisit(9)
  // The counts are corrected in the tree itself, without a request.
  expect([counts(), requests]).toEqual([[0, 0], []])
})

test('the search keeps its words until a widget leads out of it', () => {
  const record = { id: 9, category: { id: 1 } } as Workspace
  Route.name = 'auth.meili-search'
  const { workspace_data: data } = workspace(9)
  data.unread_post = [1]
  Tree.goToWorkspace(data)
  expect(data.unread_post).toEqual([1]) // nobody has seen it yet
  Tree.goToFolder({ id: 12 }, record)
  // The search state is kept, and inherit carries its other parameters along.
  expect(calls().lastCall).toMatchObject([
    'auth.meili-search',
    { category: 1, workspace: 9, folder: 12, page: 1 },
    { inherit: true },
  ])
  // Naming a view is what leads out, even though it was worked out while still in the search.
  Tree.goToWorkspace(data, Tree.getDefaultView(data.workspace)) // a widget leads out of it
  expect(opened()[0]).toBe('auth.posts.workspace')
  Route.name = 'auth.essentials.feed'
  RoleStore.replace(['HAS_STACKED_VIEW'])
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  // The essentials have no state for a single place, so the role decides between stacked and
  // posts.
  expect(Tree.getFilterableView()).toBe('stacked')
})

test('numbers and switches that arrive as texts are made true at every depth', () => {
  const form = { id: '2', workspace_form_inputs: [{ id: '5', require: '0' }] }
  const data = { workspace: { id: '9', rewards: '0', workspace_form: form }, unread_post: ['7'] }
  const inner = { category: { id: '2', total_unread_category: '1' }, workspaces: [{ workspace_data: data }] }
  // The null category must not stop the reading of its neighbour.
  const tree = treeShape.read({ cat_1: { category: { id: '1' }, workspaces: { cat_2: inner, cat_3: null } } })
  // Shapes differ by field: rewards "0" becomes the number 0, but require "0" becomes false.
  expect(tree).toMatchObject({
    cat_1: {
      workspaces: {
        cat_2: {
          category: { id: 2, total_unread_category: 1 },
          workspaces: {
            0: {
              workspace_data: {
                workspace: { id: 9, rewards: 0, workspace_form: { workspace_form_inputs: [{ require: false }] } },
                unread_post: [7],
              },
            },
          },
        },
      },
    },
  })
})
