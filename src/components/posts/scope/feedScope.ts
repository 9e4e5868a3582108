import { reactive } from 'vue'
import { isRefused } from '@/core/http'
import { toId } from '@/core/router/params'
import { getAwaited } from '@/core/router/moves'
import { matchesGlob, type Params } from '@/core/router/router'
import type { BackButton } from '@/core/shell/top'
import { sendRequest, type Request } from '@/core/request'
import { Categories } from '@/services/workspaces/categories/categories'
import type { Category } from '@/services/workspaces/categories/records'
import { Folders } from '@/services/workspaces/folders/folders'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'
import { Tags } from '@/services/posts/tags/tags'
import { Workspaces } from '@/services/workspaces/workspaces'

export type Load<Value> = (params: Params) => Promise<Value>

/** What tells of a scope. Each load reads all that it needs from the parameters. */
export interface FeedScopeSource {
  category?: Load<Category>
  workspace?: Load<Workspace>
  folder?: Load<Folder>
}

const category: Load<Category> = (params) => Categories.getCategory(params.category)
const workspace: Load<Workspace> = (params) => Workspaces.getWorkspaceInfos(params.workspace)
const folder: Load<Folder> = (params) => Folders.getFolder(params.folder)

/** By the last part of a state's name, in every view. */
export const feedScopeSources: Record<string, FeedScopeSource> = {
  category: { category },
  workspace: { workspace },
  folder: { workspace, folder },
  post: { workspace },
}

/** Whose posts a view shows: all, or those of a category, a workspace, a folder. */
export class FeedScope {
  readonly category: Request<Category> | null
  readonly workspace: Request<Workspace> | null
  readonly folder: Request<Folder> | null
  backButton: BackButton | null

  constructor(
    readonly state: string,
    /** Those of the address. */
    public params: Params,
    source: FeedScopeSource = feedScopeSources[state.split('.')[2]] ?? {},
    /** The same scope with other filters. */
    before?: FeedScope,
  ) {
    this.category = before?.category ?? this.ask(source.category)
    this.workspace = before?.workspace ?? this.ask(source.workspace)
    this.folder = before?.folder ?? this.ask(source.folder)
    // Somebody may have changed its statuses, or the reader's rights.
    for (const request of [before?.category, before?.workspace, before?.folder]) void request?.send()
    this.backButton = before?.backButton ?? null
  }

  is(...globs: string[]) {
    return globs.some((glob) => matchesGlob(this.state, glob))
  }

  get categoryId() {
    return toId(this.params.category)
  }

  get workspaceId() {
    return toId(this.params.workspace)
  }

  /** What is chosen by now: a press that closes the list of a filter may choose something else, too. */
  get chosen(): Params {
    const awaited = getAwaited(this.state)
    return awaited.workspace && toId(awaited.workspace) === this.workspaceId ? awaited : this.params
  }

  /** The reader may not see what is in there. */
  get isClosed() {
    return [this.workspace, this.folder].some((request) => isRefused(request?.failure ?? null))
  }

  /** All posts. */
  get isHome() {
    return this.is('auth.*.feed')
  }

  /** The tag whose posts these are. */
  get tag() {
    const id = toId(this.params.tag)
    return id ? (Tags.known.find((tag) => tag.id === id) ?? null) : null
  }

  /** Week by week. */
  get isWeekly() {
    return this.is('auth.essentials.**') || Boolean(this.tag?.admin && this.tag.isWeeklyListing)
  }

  /** Whether a post on the screen was sent to the reader. Feeds replace this. */
  get isRecipient() {
    return false
  }

  protected ask<Value>(load?: Load<Value>) {
    return load ? sendRequest(() => load(this.params)) : null
  }
}

/** For the screens of views that list no posts as a feed does. */
export const openFeedScope = (state: string, params: Params, source?: FeedScopeSource) =>
  reactive(new FeedScope(state, params, source)) as FeedScope

/** For links within a scope: its filters are those of the moment in which somebody presses one. */
export const withFilters = (scope: FeedScope, params: Params): Params => ({
  ...params,
  get query() {
    return scope.chosen.query
  },
})
