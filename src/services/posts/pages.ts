import { markRaw, reactive, toRaw } from 'vue'
import { Config } from '@/core/config/config'
import type { ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import { isRefused, quietly } from '@/core/http'
import { ListedPost } from './listed'
import type { FeedItem } from './records'

type LoadPage = (page: number) => Promise<FeedItem[]>

/** How many posts the server puts on a page. */
export const getPageSize = () =>
  (User.userHasRole('POST_LIMIT_IN_FEED_ACTIVE') && Number(Config.post_limit_in_feed)) || 10

/** The posts that aren't in the list yet, each once. Campaigns among them show elsewhere. */
function getNew(items: FeedItem[], shown: ListedPost[] = []) {
  const ids = new Set(shown.map(({ id }) => id))
  const isNew = ({ post: { id, is_campaign } }: FeedItem) => !is_campaign && !ids.has(id) && ids.add(id)
  return items.filter(isNew).map((item) => new ListedPost(item))
}

/**
 * The list as the server has it now. What is shown already keeps its record and its batch, so that its card stays
 * as the reader has left it, and gets what has changed: likes and reactions leave no date.
 */
function mergeFresh(batches: readonly ListedPost[][], fresh: FeedItem[]) {
  const known = new Map(batches.flatMap((batch, index) => batch.map((post) => [post.id, { post, index }])))
  const merged: ListedPost[][] = batches.map(() => [])
  // From the end: posts are new above the others, and those that change move up.
  let current = batches.length - 1
  for (const post of getNew(fresh).reverse()) {
    const own = known.get(post.id)
    own?.post.renew(toRaw(post.item))
    current = Math.min(current, own?.index ?? current)
    merged[current].unshift(own?.post ?? post)
  }
  return merged
}

/** A list of posts that grows page by page. */
class PostPages {
  /** The posts, as they came together. */
  batches: readonly ListedPost[][] = []
  /** The first list is there. */
  isLoaded = false
  failure: ErrorBody | null = null
  /** The server may have more. */
  hasMore = false
  isLoading = false
  /** The next page could not be loaded; only the reader asks for it again. */
  hasFailed = false
  page: number
  /** The posts of the first list: in the condensed view, those that are new. */
  firstIds: number[] = []

  constructor(
    private readonly load: LoadPage,
    readonly firstPage: number,
    private readonly size: number,
  ) {
    this.page = firstPage
  }

  get posts(): ListedPost[] {
    return this.batches.flat()
  }

  async loadFirst() {
    await this.run(async () => {
      this.failure = null
      try {
        const items = await quietly(this.load(this.firstPage))
        this.batches = markRaw([getNew(items)])
        this.firstIds = this.posts.map(({ id }) => id)
        this.hasMore = items.length >= this.size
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
        const items = await quietly(this.load(this.page + 1))
        this.page++
        const posts = getNew(items, this.posts)
        // An empty batch would leave a gap.
        if (posts.length) this.batches = markRaw([...(this.posts.length ? this.batches : []), posts])
        this.hasMore = items.length >= this.size
        return items
      } catch (failure) {
        this.hasFailed = !this.withdraw(failure as ErrorBody)
        return null
      }
    })
  }

  /** Brings every page that was reached up to date. Without an answer, everything stays as it is. */
  async refresh() {
    if (!this.isLoaded) return this.loadFirst()
    await this.run(async () => {
      const pages = Array.from({ length: this.page - this.firstPage + 1 }, (_, index) => this.firstPage + index)
      const fresh = await Promise.all(pages.map((page) => quietly(this.load(page)))).catch((failure) => {
        this.withdraw(failure)
      })
      if (!fresh) return
      this.batches = markRaw(mergeFresh(this.batches, fresh.flat()))
      this.hasMore = fresh.at(-1)!.length >= this.size
    })
  }

  /** What was done to posts elsewhere shows here too. */
  replace(posts: ListedPost[]) {
    const changed = new Map(posts.map((post) => [post.id, post]))
    this.batches = markRaw(this.batches.map((batch) => batch.map((own) => changed.get(own.id) ?? own)))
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
export const createPages = (load: LoadPage, { firstPage = 1, size = getPageSize() } = {}) =>
  reactive(new PostPages(load, firstPage, size)) as PostPages
