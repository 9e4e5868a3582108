import { reactive, toRaw } from 'vue'
import { Config } from '@/core/config/config'
import type { ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import { isRefused } from '../load'
import type { FeedItem } from './records'

type LoadPage = (page: number) => Promise<FeedItem[]>

const idOf = ({ post }: FeedItem) => post.id

/** How many posts the server puts on a page. */
export const getPageSize = () =>
  (User.userHasRole('POST_LIMIT_IN_FEED_ACTIVE') && Number(Config.post_limit_in_feed)) || 10

/** The posts of the first list that aren't in the second, each once. */
function getNew(items: FeedItem[], shown: FeedItem[]) {
  const ids = new Set(shown.map(idOf))
  return items.filter((item) => !ids.has(idOf(item)) && ids.add(idOf(item)))
}

/** Only what has changed, so that only that is drawn anew. */
function update<Kind extends object>(own: Kind, fresh: Partial<Kind>) {
  const known = toRaw(own) // ten times faster to read
  for (const name of Object.keys(fresh) as (keyof Kind)[])
    if (JSON.stringify(known[name]) !== JSON.stringify(fresh[name])) own[name] = fresh[name]!
}

/**
 * The list as the server has it now. What is shown already keeps its record, so that its card stays
 * as the reader has left it, and gets what has changed: likes and reactions leave no date.
 */
export function mergeFresh(shown: FeedItem[], fresh: FeedItem[]) {
  const known = new Map(shown.map((item) => [idOf(item), item]))
  return getNew(fresh, []).map((item) => {
    const own = known.get(idOf(item))
    if (!own) return item
    const { post, ...listing } = item
    update(own.post, { ...post, alreadyLiked: item.alreadyLiked })
    update(own, listing)
    return own
  })
}

/** A list of posts that grows page by page. */
class PostPages {
  items: FeedItem[] = []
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

  async loadFirst() {
    await this.run(async () => {
      this.failure = null
      try {
        const items = await this.load(this.firstPage)
        this.items = getNew(items, [])
        this.firstIds = this.items.map(idOf)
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
        const items = await this.load(this.page + 1)
        this.page++
        this.items.push(...getNew(items, this.items))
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
      const fresh = await Promise.all(pages.map((page) => this.load(page))).catch((failure) => {
        this.withdraw(failure)
      })
      if (!fresh) return
      this.items = mergeFresh(this.items, fresh.flat())
      this.hasMore = fresh.at(-1)!.length >= this.size
    })
  }

  /** What was done to posts elsewhere shows here too. */
  replace(items: FeedItem[]) {
    const changed = new Map(items.map((item) => [idOf(item), item]))
    this.items.forEach((own, index) => {
      const item = changed.get(idOf(own))
      if (item) this.items[index] = item
    })
  }

  /** Whoever may no longer read the posts no longer sees them. */
  private withdraw(failure: ErrorBody) {
    if (!isRefused(failure)) return false
    Object.assign(this, { items: [], isLoaded: false, hasMore: false, failure })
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
