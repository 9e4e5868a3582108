import type { Dayjs } from 'dayjs'
import { inject, markRaw, provide, reactive, type InjectionKey } from 'vue'
import { FeedScope, type Load, type FeedScopeSource } from '@/components/posts/scope/feedScope'
import { go, type Params } from '@/core/router/router'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { loadPart } from '@/core/parts'
import { RoleStore } from '@/core/roles'
import { Init } from '@/core/start/init'
import { User } from '@/core/user/user'
import type { Comment } from '@/services/posts/comments/records'
import { createPages, loadNews, type HasNext, type PostPages } from '@/services/posts/pages'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import type { Request } from '@/core/request'
import { Tree } from '@/services/workspaces/tree/tree'
import { isBack } from './returning'

/** What a state's screen shows. */
export interface FeedSource extends FeedScopeSource {
  posts: Load<Post[]>
  /** When it isn't the platform's. */
  pageSize?: number
  /** For servers that tell how many pages there are. */
  hasNext?: HasNext
  /** On the page of moderation. */
  scheduledPosts?: Load<Post[]>
  comments?: Load<Comment[]>
}

/** Where the reader was in the list. */
interface Position {
  /** The card that was being read, and how far down the window it began. */
  postId: number
  offset: number
}

/** One feed: what it shows, and how far the reader has come. */
export class FeedContent extends FeedScope {
  readonly pages: PostPages
  /** Tells its list from that of other filters, which takes its place. */
  readonly key = Symbol('list')
  /** Settles with the first posts, whatever becomes of them. */
  readonly opening: Promise<void>
  readonly scheduledPosts: Request<Post[]> | null
  readonly comments: Request<Comment[]> | null
  hasScheduledPosts: boolean
  /** Somebody suggests that the reader publish it. */
  suggestedPost: Post | null = null
  /** While a live campaign runs the posts wait until somebody asks for them. */
  readonly isPaused = Init.lessXhrMode
  /** Whether the feed's screen is on the page. */
  isShown = false
  position: Position | null = null
  /** Notes the position; there while the list is on the screen. */
  notePosition: (() => void) | null = null
  /** How high each post was when it was last drawn. */
  readonly heights = markRaw(new Map<number, number>())
  /** How far back a weekly list goes, and whether there is nothing older. */
  weekStart: Dayjs | null = null
  isOldestWeek = false

  private readonly openedAt = Date.now()

  constructor(state: string, params: Params, source: FeedSource, before?: FeedContent) {
    super(state, params, source, before)
    this.hasScheduledPosts = before?.hasScheduledPosts ?? false
    this.pages = createPages((page) => source.posts({ ...params, page }), {
      firstPage: Number(params.page) || 1,
      size: source.pageSize,
      hasNext: source.hasNext,
    })
    this.opening = this.pages.loadFirst()
    this.scheduledPosts = this.ask(source.scheduledPosts)
    this.comments = this.ask(source.comments)
  }

  /** Asks for all of it as it is by now. What somebody reads stays where it is, as after a press of theirs. */
  async refresh({ isPressed = false } = {}) {
    const { category, workspace, folder, scheduledPosts, comments } = this
    await Promise.all([
      this.renewPosts(() => !isPressed && isBack()),
      ...[category, workspace, folder, scheduledPosts, comments].map((each) => each?.send()),
    ])
  }

  private async renewPosts(mayBegin = isBack) {
    const { pages } = this
    if (!pages.isLoaded) return pages.loadFirst()
    try {
      const { loadAgain, look } = await loadPart(loadNews)
      if (this.isReview || !this.isShared) await loadAgain(pages, this.isReview)
      else if (await look(pages, () => mayBegin() && this.isAtTop()))
        Object.assign(this, { weekStart: null, isOldestWeek: false })
    } catch (failure) {
      if (isRefused(failure as ErrorBody)) pages.fail(failure)
    }
  }

  /** Whoever writes there stays, too. */
  private isAtTop() {
    this.notePosition?.()
    return this.pages.firstPage === 1 && !this.position
  }

  /**
   * What came before the live channel was there shows as if that had told of it. Posts and comments go to the top, so the
   * newest post alone tells whether there is anything. By the time that a late channel opens, the newest may lie elsewhere.
   */
  async hearMissed() {
    const isLate = Date.now() - this.openedAt > 10_000
    await this.opening
    if (!this.pages.isLoaded) return // it offers to try again, with all that belongs to it
    // In moderation, the newest one may be what has just been published there.
    if (!isLate && !this.isReview) {
      const { isInPlace } = await loadPart(loadNews)
      const [top] = await quietly(Posts.getPosts({ page: 1, limit: 1 })).catch(() => [])
      if (!top || isInPlace(this.pages, top) || !this.takesFrom(top.workspace?.id)) return
    }
    await this.renewPosts()
  }

  /** The newest posts, in a list of their own. */
  beginAnew() {
    Posts.resetCache() // not as they were when the button came
    return go(this.state, { ...this.params, page: 1 }, { replace: true })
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

  override get isRecipient() {
    return this.pages.posts.some(({ targetUsers }) => targetUsers?.some(({ id }) => User.isMe(id)))
  }

  /** Others put posts into it: it isn't one post, what the reader has scheduled, or what they have tagged themselves. */
  private get isShared() {
    return !(this.is('auth.*.post') || this.isScheduled || (this.tag && !this.tag.admin))
  }

  /** Whether posts of this workspace can come in here. */
  private takesFrom(id?: number) {
    if (!this.isShared) return false
    if (this.workspaceId) return this.workspaceId === Number(id)
    const places = id && this.categoryId ? Tree.findCategoryNodes(this.categoryId) : []
    const workspaces = places.flatMap((place) => Tree.getOnlyWorkspace(place.workspaces))
    return !places.length || workspaces.some(({ workspace_data }) => workspace_data.workspace.id === Number(id))
  }

  /** Offers to show new posts, unless none can come in here or the reader has muted their workspace. */
  announce({ workspace_id: id }: { workspace_id?: number }) {
    if (!this.takesFrom(id) || (id && RoleStore.has(`${id}_SILENT`))) return
    const { status, query } = this.params // only posts of that status, or with such answers in their form, come in
    if (!status && !query?.length) this.pages.hasNews = true
    else if (this.isShown) void loadPart(loadNews).then(({ lookSoon }) => lookSoon(this.pages))
  }

  /** Where posts are chosen by their status, one that gets another leaves the list or comes into it. Nobody tells from where. */
  announceStatus(id: number) {
    const { status } = this.params
    if (!status) return
    Posts.listChanges++
    if (Number(status) === id) this.announce({ workspace_id: this.workspaceId! })
  }
}

/** `before` is the one whose filters were changed. */
export const openFeed = (state: string, params: Params, source: FeedSource, before?: FeedContent) =>
  reactive(new FeedContent(state, params, source, before)) as FeedContent

const key: InjectionKey<FeedContent> = Symbol('feed')
export const provideFeed = (feed: FeedContent) => provide(key, feed)
export const useFeed = () => inject(key)!
