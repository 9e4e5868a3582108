import { markRaw, reactive } from 'vue'
import { Config } from '@/core/config/config'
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

/** A list of posts that grows page by page. */
class PostPages {
  /** The posts, page by page. A page that brought nothing new is empty. */
  batches: readonly Post[][] = []
  /** The first list is there. */
  isLoaded = false
  failure: ErrorBody | null = null
  /** The server may have more. */
  hasMore = false
  isLoading = false
  /** The next page could not be loaded; only the reader asks for it again. */
  hasFailed = false
  page: number
  /** The posts of the first page: in the condensed view, those that are new. */
  firstIds: number[] = []
  /** Pages whose posts may have gone or moved since they came. */
  private readonly outdated = new Set<number>()

  constructor(
    private readonly load: LoadPage,
    readonly firstPage: number,
    private readonly size: number,
    private readonly hasNext: HasNext = (_page, count) => count >= this.size,
  ) {
    this.page = firstPage
  }

  get posts(): Post[] {
    return this.batches.flat()
  }

  async loadFirst() {
    await this.run(async () => {
      this.failure = null
      try {
        const posts = await quietly(this.load(this.firstPage))
        this.batches = markRaw([getNew(posts)])
        this.firstIds = this.posts.map(({ id }) => id)
        this.hasMore = this.hasNext(this.firstPage, posts.length)
        this.isLoaded = true
      } catch (failure) {
        this.failure = failure as ErrorBody
      }
    })
  }

  /** Scrolling stops at the first short page; who insists may find that there is more after all. */
  async loadMore({ insists = false } = {}) {
    if (!this.isLoaded || (!insists && (!this.hasMore || this.hasFailed))) return null
    return this.run(async () => {
      this.hasFailed = false
      try {
        const posts = await quietly(this.load(this.page + 1))
        this.page++
        this.batches = markRaw([...this.batches, getNew(posts, this.posts)])
        this.hasMore = this.hasNext(this.page, posts.length)
        return posts
      } catch (failure) {
        this.hasFailed = !this.withdraw(failure as ErrorBody)
        return null
      }
    })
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
      const posts = await quietly(this.load(this.firstPage + index))
      const fresh = getNew(posts)
      const placed = placePage(this.batches, index, fresh)
      const gone = await this.findGone(index, fresh, placed)
      const isThere = (post: Post) => !post.isDeleted && !gone.includes(post)
      this.batches = markRaw(keepBatches(this.batches, placed.filter(isThere)))
      if (!index) this.firstIds = fresh.map(({ id }) => id)
      if (index === this.batches.length - 1) this.hasMore = this.hasNext(this.page, posts.length)
    } catch (failure) {
      this.withdraw(failure as ErrorBody)
    }
  }

  /** What the page no longer begins with may have slipped to the page before: only that one can tell. */
  private async findGone(index: number, fresh: Post[], placed: Post[]) {
    const above = placed.slice(0, Math.max(0, placed.indexOf(fresh[0])))
    const unnamed = this.batches[index].filter((post) => above.includes(post))
    if (!unnamed.length) return []
    const before = await quietly(this.load(this.firstPage + index - 1)).catch(() => unnamed)
    return unnamed.filter((post) => !before.includes(post))
  }

  /** Whoever may no longer read the posts no longer sees them. */
  private withdraw(failure: ErrorBody) {
    if (!isRefused(failure)) return false
    Object.assign(this, { batches: [], isLoaded: false, hasMore: false, failure })
    return true
  }

  private async run<Result>(action: () => Promise<Result>) {
    if (this.isLoading) return null
    this.isLoading = true
    try {
      return await action()
    } finally {
      this.isLoading = false
    }
  }
}

export type { PostPages }
export const createPages = (
  load: LoadPage,
  { firstPage = 1, size = getPageSize(), hasNext }: { firstPage?: number; size?: number; hasNext?: HasNext } = {},
) => reactive(new PostPages(load, firstPage, size, hasNext)) as PostPages
