/*
 * Holds the one shared content tree, keeps its unread counts right and leads to the places in it.
 * For each kind of place a private method works out a target, which is then either opened or
 * turned into an address, so a link and a click agree. Opening a category or workspace with unread
 * posts also resets their counts. At the end the tree is tied to events: another person makes it
 * forget everything, and reported changes load it again at once or later.
 */
import { reactive } from 'vue'
import { followChanges } from '@/core/changes'
import { quietly } from '@/core/http'
import { go, href, isWithin, type Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { stagger } from '@/core/stagger'
import { onPersonChange } from '@/core/user/person'
import { User } from '@/core/user/user'
import type { Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Post } from '@/services/posts/records'
import type { Workspace } from '@/services/workspaces/records'
import { isCategoryNode, TreeContent, valuesOf } from './content'
import type { Collection, TreeNode, WorkspaceData } from './records'

/**
 * The type below is derived from this list, so a new view is added here.
 */
const views = ['stacked', 'essentials', 'meili-search', 'folders', 'calendar', 'tables', 'tile', 'posts'] as const
export type View = (typeof views)[number]

interface Target {
  state: string
  params: Params
  /** Keeps the other parameters of the address, for a search its words, period and tab. */
  inherit?: boolean
}

const open = ({ state, params, inherit }: Target) => go(state, params, { inherit })
const toAddress = ({ state, params, inherit }: Target) => href(state, params, inherit)

/** The content tree, and links to the posts of a category, workspace or folder. */
class TreeService extends TreeContent {
  isView(names: View | View[]) {
    return isWithin(...[names].flat().map((name) => `auth.${name}.**`))
  }

  getView(): View {
    // Outside of these views, for instance in the administration, posts is the answer.
    return views.find((view) => this.isView(view)) ?? 'posts'
  }

  /** The view in which the posts of a category, workspace or folder open. */
  getFilterableView(): View {
    const view = this.getView()
    if (view === 'essentials') return User.hasRole('HAS_STACKED_VIEW') ? 'stacked' : 'posts'
    // The tile, table and calendar views and the search aren't carried over to other places; these
    // open in posts.
    return ['stacked', 'folders'].includes(view) ? view : 'posts'
  }

  goToCategory(category: Category, view?: View) {
    // The target comes first: it reads the unread count that is reset below, and would otherwise
    // lack the unread parameter.
    const target = this.getCategoryTarget(category, view)
    if (target.params.unread) {
      category.total_unread_category = 0
      // The category passed in may be a copy from getOnlyCategory, so those in the tree are reset
      // too.
      for (const { category: seen } of this.findCategoryNodes(category.id)) seen.total_unread_category = 0
    }
    return open(target)
  }

  getCategoryLink(category: Category, view?: View) {
    return toAddress(this.getCategoryTarget(category, view))
  }

  goToWorkspace(data: WorkspaceData, view?: View | null) {
    const target = this.getWorkspaceTarget(data, view)
    // In the search the target has no unread parameter, so the posts stay unread there.
    if (target.params.unread) {
      // Must come before data is emptied: data may be the tree's own record, and noteVisit would
      // then find nothing to take off the category's count.
      this.noteVisit(data.workspace.id)
      data.unread_post = []
    }
    return open(target)
  }

  /** Marks the posts of a workspace as read. */
  noteVisit(id: number) {
    for (const { workspace_data: data } of this.findWorkspaceById(id)) {
      if (!data.unread_post?.length) continue
      // Uses the length of the list, so it has to run before the list is replaced.
      this.countUnread(data, -data.unread_post.length)
      data.unread_post = []
    }
  }

  /** For another person, who sees other places. */
  forget() {
    this.tree = null
    // Without this, a request still under way could store the former person's tree after the
    // change.
    this.latest.drop()
  }

  /** With hundreds of workspaces it is large: so it is loaded again once in a while only, unless a menu opens. */
  renewSoon() {
    renewal.ask()
  }

  /** Corrects the number of new posts in the workspace's category. */
  countUnread({ workspace }: WorkspaceData, change: number) {
    // The count stays at 0 or above even if it was out of step: 1 with a change of -3 gives 0.
    for (const { category } of this.findCategoryNodes(workspace.category.id))
      category.total_unread_category = Math.max(0, (category.total_unread_category ?? 0) + change)
  }

  getWorkspaceLink(data: WorkspaceData, view?: View | null) {
    return toAddress(this.getWorkspaceTarget(data, view))
  }

  goToFolder(folder: Pick<Folder, 'id'>, workspace: Workspace, view?: View) {
    return open(this.getFolderTarget(folder, workspace, view))
  }

  getFolderLink(folder: Pick<Folder, 'id'>, workspace: Workspace, view?: View) {
    return toAddress(this.getFolderTarget(folder, workspace, view))
  }

  goToPost(post: Pick<Post, 'id' | 'workspace'>) {
    return open(this.getPostTarget(post))
  }

  getPostLink(post: Pick<Post, 'id' | 'workspace'>) {
    return toAddress(this.getPostTarget(post))
  }

  /** In the search a place narrows what is found, unless somebody names the view in which it opens. */
  private getCategoryTarget({ id, total_unread_category = 0 }: Category, view?: View): Target {
    // A named view skips the search, which is how a widget leads out of it.
    if (!view && this.isView('meili-search')) return this.getSearchTarget(id)
    const unread = total_unread_category > 0 ? { unread: true } : {}
    return { state: `auth.${view ?? this.getFilterableView()}.category`, params: { category: id, page: 1, ...unread } }
  }

  private getWorkspaceTarget({ workspace, unread_post = [] }: WorkspaceData, view?: View | null): Target {
    const { id, category, default_view_status: status = null } = workspace
    if (!view && this.isView('meili-search')) return this.getSearchTarget(category.id, id)
    // The parameter is left out when nothing is unread. Its presence also tells goToWorkspace to
    // reset the counts.
    const unread = unread_post.length ? { unread: true } : {}
    const params = { category: category.id, workspace: id, page: 1, status, ...unread }
    return { state: `auth.${view ?? this.getDefaultView(workspace)}.workspace`, params }
  }

  private getFolderTarget(folder: Pick<Folder, 'id'>, { id, category }: Workspace, view?: View): Target {
    if (!view && this.isView('meili-search')) return this.getSearchTarget(category.id, id, folder.id)
    const params = { category: category.id, workspace: id, folder: folder.id, page: 1 }
    return { state: `auth.${view ?? this.getFilterableView()}.folder`, params }
  }

  private getPostTarget({ id, workspace }: Pick<Post, 'id' | 'workspace'>): Target {
    const params = { category: workspace.category.id, workspace: workspace.id, post: id, page: 1 }
    // A single post opens in this state whatever the current view, the search included.
    return { state: 'auth.posts.post', params }
  }

  private getSearchTarget(category: number, workspace: number | null = null, folder: number | null = null): Target {
    // As the other parameters are inherited, a missing workspace or folder is passed as null. Left
    // out, the one chosen before would still narrow the search.
    return { state: 'auth.meili-search', params: { category, workspace, folder, page: 1 }, inherit: true }
  }

  /** If the client doesn't have the workspace's default view, the feed is shown. */
  getDefaultView(workspace: Workspace): View {
    // Someone already in the calendar stays there if the workspace has one, even if it isn't its
    // default.
    const isCalendar = workspace.has_default_calendar_view || this.isView('calendar')
    // The order is the priority: with both tile and calendar wanted, tile wins.
    const wanted: [View, unknown][] = [
      ['tile', workspace.has_tile_view && workspace.has_default_tile_view],
      ['tables', workspace.has_table_view && workspace.has_default_table_view],
      ['calendar', workspace.has_calendar_view && isCalendar],
    ]
    // A view without a registered state is passed over, and the next wanted one gets its chance.
    const found = wanted.find(([view, isWanted]) => isWanted && hasState(`auth.${view}.workspace`))
    return found?.[0] ?? this.getFilterableView()
  }

  /** Returns a list, as a category can be in several places. */
  findCategoryNodes(id: number, collection: Collection<TreeNode> | null = this.tree) {
    const nodes = valuesOf(collection).filter(isCategoryNode)
    // A match isn't searched any further. The null matters: undefined would bring in the default,
    // the whole tree, and the recursion would never end.
    return nodes.flatMap((node): typeof nodes =>
      node.category.id === id ? [node] : this.findCategoryNodes(id, node.workspaces ?? null),
    )
  }
}

/**
 * Methods called on this object work on the reactive tree, so what is shown follows changes to
 * counts and lists.
 */
export const Tree = reactive(new TreeService()) as TreeService

onPersonChange(() => Tree.forget())

/**
 * Does nothing until a tree has been loaded. If the request fails, the present tree stays.
 */
const renew = () => void (Tree.tree && quietly(Tree.getTreeFromServer()).catch(() => {}))
const renewal = stagger(renew, { within: 600_000, rest: 600_000, isPatient: true })

followChanges(['tree'], (changed) => {
  // In the administration the tree is just dropped, and the next getTree loads it. Elsewhere a
  // change to the tree itself renews it at once, while other news waits for renewSoon.
  if (isWithin('auth.admin.**')) Tree.tree = null
  else if (changed.includes('tree')) renew()
  else Tree.renewSoon()
})
