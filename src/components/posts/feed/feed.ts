import type { Dayjs } from 'dayjs'
import { inject, markRaw, provide, reactive, type InjectionKey } from 'vue'
import { matchesGlob, type Params } from '@/core/router/router'
import { RoleStore } from '@/core/roles'
import type { BackButton } from '@/core/shell/top'
import { Init } from '@/core/start/init'
import type { Category } from '@/services/workspaces/categories/records'
import type { Comment } from '@/services/posts/comments/records'
import type { Folder } from '@/services/workspaces/folders/records'
import { createPages, type PostPages } from '@/services/posts/pages'
import type { Post } from '@/services/posts/records'
import { Tags } from '@/services/posts/tags/tags'
import type { Workspace } from '@/services/workspaces/records'
import { sendRequest, type Request } from './request'

type Load<Value> = (params: Params) => Promise<Value>

/** What a state's screen shows. Each load reads all that it needs from the parameters. */
export interface FeedSource {
  posts: Load<Post[]>
  /** When it isn't the platform's. */
  pageSize?: number
  category?: Load<Category>
  workspace?: Load<Workspace>
  folder?: Load<Folder>
  /** On the page of moderation. */
  scheduledPosts?: Load<Post[]>
  comments?: Load<Comment[]>
}

/** Where the reader was in the list. */
export interface Position {
  /** The card that was being read, and how far down the window it began. */
  postId: number
  offset: number
}

const toId = (value: unknown) => (value ? Number(value) : null)

/** One feed: what it shows, and how far the reader has come. */
export class FeedContent {
  readonly pages: PostPages
  /** Settles with the first posts, whatever becomes of them. */
  readonly opening: Promise<void>
  readonly category: Request<Category> | null
  readonly workspace: Request<Workspace> | null
  readonly folder: Request<Folder> | null
  readonly scheduledPosts: Request<Post[]> | null
  readonly comments: Request<Comment[]> | null
  hasScheduledPosts = false
  /** Others have published or changed something. */
  hasNews = false
  /** While a live campaign runs the posts wait until somebody asks for them. */
  readonly isPaused = Init.lessXhrMode
  /** Its screen is the one that one looks at. */
  isShown = false
  position: Position | null = null
  /** Notes the position; there while the list is on the screen. */
  notePosition: (() => void) | null = null
  /** How high each post was when it was last drawn. */
  readonly heights = markRaw(new Map<number, number>())
  /** How far back a weekly list goes, and whether there is nothing older. */
  weekStart: Dayjs | null = null
  isOldestWeek = false
  backButton: BackButton | null = null

  constructor(
    readonly state: string,
    readonly params: Params,
    source: FeedSource,
  ) {
    const ask = <Value>(load?: Load<Value>) => (load ? sendRequest(() => load(params)) : null)
    const loadPage = (page: number) => source.posts({ ...params, page })
    this.pages = createPages(loadPage, { firstPage: Number(params.page) || 1, size: source.pageSize })
    this.opening = this.pages.loadFirst()
    this.category = ask(source.category)
    this.workspace = ask(source.workspace)
    this.folder = ask(source.folder)
    this.scheduledPosts = ask(source.scheduledPosts)
    this.comments = ask(source.comments)
  }

  /** Brings everything up to date, and leaves the list in its place. */
  async refresh() {
    this.hasNews = false
    this.notePosition?.()
    const { pages, position, category, workspace, folder, scheduledPosts, comments } = this
    await Promise.all([
      pages.refresh(position?.postId),
      ...[category, workspace, folder, scheduledPosts, comments].map((each) => each?.send()),
    ])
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

  get isStacked() {
    return this.is('auth.stacked.**')
  }

  /** Moderation, and what the reader has scheduled. */
  get isReview() {
    return this.is('auth.posts.review')
  }

  get isScheduled() {
    return this.is('auth.posts.scheduled')
  }

  /** Posts of every place. */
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

  /** Somebody has published or changed a post. What the reader follows silently, or what belongs elsewhere, is no news. */
  announce({ workspace_id: id }: { workspace_id?: number }) {
    const isElsewhere = this.workspaceId && this.workspaceId !== Number(id)
    if (!isElsewhere && !(id && RoleStore.has(`${id}_SILENT`))) this.hasNews = true
  }
}

export const openFeed = (state: string, params: Params, source: FeedSource) =>
  reactive(new FeedContent(state, params, source)) as FeedContent

const key: InjectionKey<FeedContent> = Symbol('feed')
export const provideFeed = (feed: FeedContent) => provide(key, feed)
export const useFeed = () => inject(key)!
