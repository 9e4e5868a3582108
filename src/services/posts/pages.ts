import { markRaw, reactive } from 'vue'
import { Config } from '@/core/config/config'
import { GrowingList } from '@/core/growingList'
import type { ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import { isRefused, quietly } from '@/core/http'
import { keepBatches, placePage } from './freshPage'
import type { Post } from './records'

type LoadPage = (page: number) => Promise<Post[]>

/** Whether a page follows this one, which has brought so many posts. Without an answer of its own a full page tells it. */
export type HasNext = (page: number, count: number) => boolean

/** How many posts the server puts on a page. */
const getPageSize = () => (User.userHasRole('POST_LIMIT_IN_FEED_ACTIVE') && Number(Config.post_limit_in_feed)) || 10

/**
 * The posts that aren't in the list yet, each once. Campaigns among them show elsewhere, and an answer may be older than a
 * deletion.
 */
const getNew = (posts: Post[], shown: Post[] = []) =>
  [...new Set(posts)].filter((post) => !post.is_campaign && !post.isDeleted && !shown.includes(post))

/** A list of posts that grows page by page, and is kept up to date. */
class PostPages extends GrowingList<Post> {
  /** The posts, page by page. A page that brought nothing new is empty. */
  batches: readonly Post[][] = []
  /** Why there are no posts. */
  failure: ErrorBody | null = null
  /** The posts of the first page: in the condensed view, those that are new. */
  firstIds: number[] = []
  /** Pages whose posts may have gone or moved since they came. */
  private readonly outdated = new Set<number>()

  constructor(
    load: LoadPage,
    readonly firstPage: number,
    size: number,
    hasNext: HasNext = (_page, count) => count >= size,
  ) {
    super({
      page: firstPage,
      async load(page) {
        const items = await quietly(load(page))
        return { items, hasMore: hasNext(page, items.length) }
      },
    })
  }

  get posts() {
    return this.items
  }

  private show(batches: Post[][]) {
    this.batches = markRaw(batches)
    this.items = markRaw(batches.flat())
  }

  protected override add(posts: Post[]) {
    const fresh = getNew(posts, this.posts)
    if (!this.batches.length) this.firstIds = fresh.map(({ id }) => id)
    this.show([...this.batches, fresh])
  }

  async loadFirst() {
    this.failure = null
    await this.ask(this.firstPage)
  }

  /** Scrolling stops at the first short page; who insists may find that there is more after all. */
  async loadMore({ insists = false } = {}) {
    if (!this.isLoaded || (!insists && (!this.hasMore || this.hasFailed))) return null
    return this.ask(this.page + 1)
  }

  /** Whoever may no longer read the posts no longer sees them. */
  protected override fail(failure: unknown) {
    if (this.isLoaded && !isRefused(failure as ErrorBody)) this.hasFailed = true
    else {
      this.show([])
      Object.assign(this, { isLoaded: false, hasMore: false, failure })
    }
  }

  /** Posts have come, gone or moved: each page is asked for again once somebody reads it. */
  outdate() {
    for (const index of this.batches.keys()) this.outdated.add(index)
  }

  /**
   * Brings the first outdated page of these posts up to date, or else the first of all. Without an answer it stays as it
   * is. Returns whether the first page has been asked for.
   */
  async renew(...postIds: number[]) {
    if (!this.isLoaded) {
      await this.loadFirst()
      return true
    }
    if (!this.outdated.size) return false // asked at each step of the reader
    const isRead = (posts: Post[]) => posts.some(({ id }) => postIds.includes(id))
    const read = [...this.batches.keys()].filter((index) => isRead(this.batches[index]))
    const index = (read.length ? read : [0]).find((each) => this.outdated.has(each))
    if (index === undefined) return false
    await this.run(() => this.loadAgain(index))
    return !index && !this.outdated.has(0)
  }

  private async loadAgain(index: number) {
    this.outdated.delete(index)
    try {
      const { items, hasMore } = await this.options.load(this.firstPage + index)
      const fresh = getNew(items)
      const placed = placePage(this.batches, index, fresh)
      const gone = await this.findGone(index, fresh, placed)
      const isThere = (post: Post) => !post.isDeleted && !gone.includes(post)
      this.show(keepBatches(this.batches, placed.filter(isThere)))
      if (!index) this.firstIds = fresh.map(({ id }) => id)
      if (index === this.batches.length - 1) this.hasMore = hasMore
    } catch (failure) {
      if (isRefused(failure as ErrorBody)) this.fail(failure)
    }
  }

  /** What the page no longer begins with may have slipped to the page before: only that one can tell. */
  private async findGone(index: number, fresh: Post[], placed: Post[]) {
    const above = placed.slice(0, Math.max(0, placed.indexOf(fresh[0])))
    const unnamed = this.batches[index].filter((post) => above.includes(post))
    if (!unnamed.length) return []
    const before = await this.options.load(this.firstPage + index - 1).catch(() => ({ items: unnamed }))
    return unnamed.filter((post) => !before.items.includes(post))
  }
}

export type { PostPages }
export const createPages = (
  load: LoadPage,
  { firstPage = 1, size = getPageSize(), hasNext }: { firstPage?: number; size?: number; hasNext?: HasNext } = {},
) => reactive(new PostPages(load, firstPage, size, hasNext)) as PostPages
