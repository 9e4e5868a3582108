/*
 * Builds the menus of categories, workspaces and folders, and lets administrators change the
 * categories. `treeOf` produces both tree routes by recursion, with a filter and a function that
 * adds figures to each workspace; the flat category lists go through `withWorkspaces`. Apart from
 * the requests, `tellMenus` follows changes in the two collections and notifies the people
 * concerned, so an edit made elsewhere in the program reaches open windows too.
 */
import { toTreeState } from '../../src/services/workspaces/comparedState'
import { Colour, Fields, Figure, Html, Id, List, type Sent, Text } from '../bodies'
import { dateText, day } from '../dates'
import { Crowd } from '../records/crowd'
import { type Person, hasRole } from '../records/people'
import { checkSeen, defineRoutes, isTrue, needs, only, queryNumbers, refuse, takes } from '../requests'
import type { Category, Workspace } from '../records/workspaces'
import type { Server } from '../server'
import type { Entity } from '../store'
import type * as Wire from '../wire'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const administering = needs({ id: 'administer category' })
const form = { name: Text, description: Html, icon_color: Colour, parent: Id('administer category') }
const positions = List(Fields({ categoryId: Id('administer category'), position: Figure }))

/** A folder, followed by the entries of its subfolders. */
type FolderEntry = [folder: Omit<Wire.Folder, 'folders'>, ...inner: FolderEntry[]]
/**
 * Turns nested objects into nested arrays: folder A with the subfolders B and C becomes `[A, [B],
 * [C]]`, each without its `folders` member.
 */
const entryOf = ({ folders = [], ...folder }: Wire.Folder): FolderEntry => [folder, ...folders.map(entryOf)]

const byPosition = (one: { position: number }, other: { position: number }) => one.position - other.position

/**
 * A change notifies open windows only if one of these fields differs. A field newly shown in the
 * menus has to be added here, or windows keep the old value until they reload.
 */
const inMenus = [
  ...['name', 'icon_name', 'icon_color', 'hidden', 'position', 'archived_at', 'categoryId', 'parentId'],
  // To whom they show it.
  ...['readable_by_default', 'readable_by_default_for_internals', 'readable_by_default_for_externals'],
  ...['is_secret', 'subscription_management_read_by_user'],
]

/** What changes in the menus shows in the open windows of those who see it there. */
function tellMenus({ workspaces, people, live }: Server) {
  // Gathers the ids of changed workspaces until `tell` runs, so many changes in a row lead to a
  // single notification.
  const changed = new Set<number>()
  function tell() {
    // The workspaces are looked up and the set emptied at the start, so that a change made after
    // this schedules a round of its own.
    const seen = [...changed].map((id) => workspaces.all.get(id))
    changed.clear()
    const all = people.all.all().map(({ id }) => id)
    // Nobody knows any more who saw a place that is gone.
    const concerned = new Crowd(seen.includes(undefined) ? all : [])
    for (const workspace of seen.filter((each) => each !== undefined)) {
      // Whoever can read, write or manage the workspace is concerned. The crowds are joined, so a
      // person who belongs to several is notified once.
      for (const right of ['is_readable', 'is_writable'] as const)
        concerned.join(workspaces.crowdWith(workspace, right))
      for (const { id } of workspaces.managersOf(workspace)) concerned.put(id)
    }
    live.notify(
      all.filter((id) => concerned.has(id)),
      'update_tree',
      { people: concerned.size },
    )
  }
  function note(ids: number[]) {
    // An empty set means that no round is waiting. The test must come before the ids are added, or
    // the set would never be empty here and nothing would be scheduled.
    if (!changed.size && ids.length) setImmediate(tell)
    for (const id of ids) changed.add(id)
  }
  // A record that was just created or removed has no version on one side, so each field with a
  // value counts as different. The cast only satisfies the compiler.
  const isOther = (before?: Entity, now?: Entity) =>
    inMenus.some((name) => before?.[name as 'id'] !== now?.[name as 'id'])
  workspaces.all.follow((id, before) => {
    if (id && isOther(before, workspaces.all.get(id))) note([id])
  })
  // A category is reported through the workspaces in it, at any depth, since these determine who
  // sees it. One that was just created has no `before` and holds nothing yet, so it is skipped.
  workspaces.categories.follow((id, before) => {
    if (id && before && isOther(before, workspaces.categories.get(id)))
      note(
        workspaces.all.filter(({ categoryId }) => workspaces.isWithin(categoryId, id)).map((workspace) => workspace.id),
      )
  })
}

/** The tree of categories, workspaces and folders. */
export default defineRoutes((server) => {
  tellMenus(server)
  const { api, workspaces, posts, discussions, clock, now } = server
  const { categories } = workspaces

  // `isShown` picks the workspaces, and `keepsEmpty` decides whether categories without contents
  // stay in the tree.
  interface Pruning {
    isShown: (workspace: Workspace) => boolean
    keepsEmpty: boolean
  }
  /** Additional members for a node of the tree, and for its workspace. */
  type Describe = (workspace: Workspace) => { node?: object; data?: object }

  function treeOf(person: Person, { isShown, keepsEmpty }: Pruning, describe: Describe) {
    // Fetched once for the whole tree; the categories and workspaces below only filter this list.
    const unread = posts.unreadPosts(person)

    // Calls itself through `node`, starting with the categories that have no parent. Because the
    // inner levels are built first, emptiness travels upwards: a category whose only subcategory
    // was dropped is dropped as well.
    function branch(parentId: number | null): Record<string, object> {
      // The prefixes keep category 5 and workspace 5 apart in the same object. They also preserve
      // the sorting, as JavaScript would put purely numeric keys in numeric order.
      const entries = categories
        .filter((category) => category.parentId === parentId)
        .sort(byPosition)
        .map((category) => [`cat_${category.id}`, node(category)] as const)
      return Object.fromEntries(entries.filter(([, { workspaces: inner }]) => keepsEmpty || Object.keys(inner).length))
    }
    function node(category: Category) {
      const held = workspaces.all
        .filter((workspace) => workspace.categoryId === category.id && isShown(workspace))
        .sort(byPosition)
      const leaves = held.map((workspace) => [`workspace_${workspace.id}`, leaf(workspace)])
      // Only workspaces directly in this category count for its unread total; those in
      // subcategories count for theirs.
      const isNew = ({ workspaceId }: { workspaceId: number }) => held.some(({ id }) => id === workspaceId)
      return {
        category: { ...workspaces.category(category), total_unread_category: unread.filter(isNew).length },
        workspaces: { ...branch(category.id), ...Object.fromEntries(leaves) },
      }
    }
    function leaf(workspace: Workspace) {
      const isHere = ({ workspaceId }: { workspaceId: number }) => workspaceId === workspace.id
      // What `describe` returns is spread last, so it adds to the usual members and would replace
      // one of the same name.
      const { node, data } = describe(workspace)
      return {
        workspace_data: {
          workspace: workspaces.record(workspace, person),
          folders: workspaces.foldersIn(workspace.id).map(entryOf),
          unread_post: unread.filter(isHere).map(({ id }) => id),
          ...data,
        },
        is_writable: workspaces.mayWrite(workspace, person),
        ...node,
      }
    }
    return branch(null)
  }

  // The result is compared with `created_at` as text, which works only while both have a format
  // that sorts by time.
  const since = (days: number) => dateText(new Date(clock() - days * day))
  const postsIn = posts.all.groupedBy(({ workspaceId }) => workspaceId)
  const published = ({ id }: Workspace) => postsIn(id).filter((post) => posts.isPublished(post))

  api.get('/tree', ({ user }) =>
    treeOf(user, { isShown: (workspace) => workspaces.isListed(workspace, user), keepsEmpty: false }, (workspace) => {
      const dates = published(workspace).map(({ created_at }) => created_at)
      const countSince = (days: number) => dates.filter((date) => date > since(days)).length
      return { node: { total_posts_since_30_days: countSince(30), total_posts_since_90_days: countSince(90) } }
    }),
  )

  api.get('/full/tree', editors, ({ user }) =>
    treeOf(user, { isShown: () => true, keepsEmpty: true }, (workspace) => {
      const held = published(workspace)
      // Adds up one count over the published posts of the workspace: posts with 2, 0 and 3
      // comments give 5.
      const sum = (count: (id: number) => number) => held.reduce((total, { id }) => total + count(id), 0)
      const data = {
        total_posts: held.length,
        total_comments: sum((id) => discussions.countComments('post', id)),
        total_likes: sum((id) => discussions.likesOf('post', id).length),
        total_reactions: held.reduce((total, post) => total + posts.reactionsOf(post).length, 0),
      }
      return { data }
    }),
  )

  const withWorkspaces = (category: Category, person: Person, isShown: (workspace: Workspace) => boolean) => ({
    category: workspaces.category(category),
    workspaces: workspaces.all
      .filter((workspace) => workspace.categoryId === category.id && isShown(workspace))
      .sort(byPosition)
      .map((workspace) => ({
        workspace: workspaces.record(workspace, person),
        folders: workspaces.foldersIn(workspace.id),
      })),
  })

  api.get<{ Querystring: { withoutAnyFilter?: string } }>('/categories', (request) => {
    const { user, query } = request
    const excluded = queryNumbers(request, 'excludedIds')
    // Others may send `withoutAnyFilter` too, but for them it has no effect. Ids in `excludedIds`
    // are left out even for administrators who ask for everything.
    const showsAll = isTrue(query.withoutAnyFilter) && hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
    const isShown = (workspace: Workspace) =>
      !excluded.includes(workspace.id) && (showsAll || workspaces.isListed(workspace, user))
    return categories
      .all()
      .sort(byPosition)
      .map((category) => withWorkspaces(category, user, isShown))
      .filter((entry) => showsAll || entry.workspaces.length)
  })

  api.get('/categories/:id(\\d+)', needs({ id: 'read category' }), ({ user, named }) =>
    withWorkspaces(named.category, user, (workspace) => workspaces.isListed(workspace, user)),
  )
  api.get('/simple/categories', () =>
    categories.filter((category) => !workspaces.isArchived(category)).map(({ id, name }) => ({ id, name })),
  )

  // Shared by creating and changing. A new category has no `id` and nothing beneath it, so the
  // check for loops applies only to changes.
  function fieldsOf({ name, description, icon_color, parent: parentId = null }: Sent<typeof form>, id?: number) {
    if (!name?.trim()) refuse(400)
    if (parentId && !categories.get(parentId)) refuse(409, { error: 'UI_CATEGORY_GONE' })
    // A colleague may have moved the parent into this one.
    if (id && workspaces.isWithin(parentId, id)) refuse(409)
    return { name: name.trim(), description: description ?? '', icon_color: icon_color ?? '#30CCD6', parentId }
  }
  // The number of categories serves as the position: with four at positions 0 to 3, the new one
  // gets 4 and comes last.
  api.post('/categories', takes(form, editors), ({ body }) =>
    workspaces.category(categories.insert({ ...fieldsOf(body), position: categories.size, archived_at: null })),
  )
  api.put('/categories/:id(\\d+)', takes(form, administering), ({ named: { category }, body }) => {
    // The stored record calls its parent `parentId` and the form calls it `parent`, so it is
    // passed under that name first. What the body contains then takes precedence over the stored
    // values.
    const fields = fieldsOf({ parent: category.parentId, ...category, ...body }, category.id)
    return workspaces.category(categories.update(category.id, fields)!)
  })
  // Only empty categories can be deleted. A colleague may have put something in since the page was loaded.
  api.delete('/categories/:id(\\d+)', administering, ({ named, query }) => {
    checkSeen(query, toTreeState(named.category))
    const { id } = named.category
    const isFilled =
      workspaces.all.find(({ categoryId }) => categoryId === id) ?? categories.find(({ parentId }) => parentId === id)
    if (isFilled) refuse(409, { error: 'UI_CATEGORY_NOT_EMPTY' })
    categories.remove(id)
  })
  api.post('/categories/archive/:id(\\d+)', administering, ({ named }) => {
    const { id, archived_at } = named.category
    // Archiving a second time keeps the first date.
    categories.update(id, { archived_at: archived_at ?? now() })
  })
  api.patch('/categories/position', takes({ categoriesData: positions }, editors), ({ body }) => {
    // Entries without a category are skipped, and one without a position gets 0. A body without
    // the list is refused.
    for (const { categoryId, position } of body.categoriesData ?? refuse(400))
      if (categoryId) categories.update(categoryId, { position: position ?? 0 })
  })
  api.get('/left/side/content', () => [])
})
