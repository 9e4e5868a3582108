import { markRaw, reactive } from 'vue'
import { countSent } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { GrowingList } from '@/core/growingList'
import type { ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import { isRefused, quietly } from '@/core/http'
import { loadPart } from '@/core/parts'
import type { Post } from './records'

const loadFreshPage = () => import('./freshPage')

type LoadPage = (page: number) => Promise<Post[]>

/** Whether there is another page after this one, which has `count` posts. By default, a full page means yes. */
export type HasNext = (page: number, count: number) => boolean

/** How many posts the server puts on a page. */
const getPageSize = () => (User.userHasRole('POST_LIMIT_IN_FEED_ACTIVE') && Number(Config.post_limit_in_feed)) || 10

/**
 * Leaves out posts that are already shown, campaigns, which are shown elsewhere, and posts deleted since the request.
 */
const getNew = (posts: Post[], shown: Post[] = []) =>
  [...new Set(posts)].filter((post) => !post.is_campaign && !post.isDeleted && !shown.includes(post))

/** Most feeds do; "L'essentiel" goes by another date. */
const goesByLastChange = (posts: Post[]) =>
  posts.every((post, place) => !place || post.updated_at <= posts[place - 1].updated_at)

/** A list of posts that is loaded page by page, and can be brought up to date. */
class PostPages extends GrowingList<Post> {
  /** The posts of each page. A page without new posts is empty. */
  batches: readonly Post[][] = []
  /** Why the first page could not be loaded. */
  failure: ErrorBody | null = null
  /** The ids of the posts on the first page. In the condensed view, these are the new ones. */
  firstIds: number[] = []
  /** How many have come in above those with which the list began. */
  countAbove = 0
  /** The latest change on the first page, as that was loaded: the records may have been read again since. */
  private latest = ''
  /** The indexes of pages whose posts may have changed since they were loaded. */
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
        return { items, hasMore: hasNext(page, countSent(items)) }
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

  private noteFirst(posts: Post[]) {
    this.firstIds = posts.map(({ id }) => id)
    this.latest = posts.reduce((last, { updated_at: date }) => (date > last ? date : last), '')
  }

  protected override add(posts: Post[]) {
    const fresh = getNew(posts, this.posts)
    if (!this.batches.length) this.noteFirst(fresh)
    this.show([...this.batches, fresh])
  }

  async loadFirst() {
    this.failure = null
    await this.ask(this.firstPage)
  }

  /** Stops after a page that isn't full. With `insists`, it asks for another page all the same. */
  async loadMore({ insists = false } = {}) {
    if (!this.isLoaded || (!insists && (!this.hasMore || this.hasFailed))) return null
    return this.ask(this.page + 1)
  }

  /** If the reader may no longer see the posts, the list is emptied. */
  protected override fail(failure: unknown) {
    if (this.isLoaded && !isRefused(failure as ErrorBody)) this.hasFailed = true
    else {
      this.show([])
      Object.assign(this, { isLoaded: false, hasMore: false, failure })
    }
  }

  /** Marks all pages as outdated. Each is loaded again when somebody reads it. */
  outdate() {
    for (const index of this.batches.keys()) this.outdated.add(index)
  }

  /**
   * Loads the first outdated page that contains one of these posts, or the first page if none does. If that fails, the
   * list stays as it is. Returns whether the first page was loaded again.
   */
  async renew(...postIds: number[]) {
    if (!this.isLoaded) {
      await this.loadFirst()
      return true
    }
    if (!this.outdated.size) return false // this is called very often while the reader scrolls
    const isRead = (posts: Post[]) => posts.some(({ id }) => postIds.includes(id))
    const read = [...this.batches.keys()].filter((index) => isRead(this.batches[index]))
    const index = (read.length ? read : [0]).find((each) => this.outdated.has(each))
    if (index === undefined) return false
    await this.run(() => this.loadAgain(index, !postIds.length))
    return !index && !this.outdated.has(0)
  }

  private async loadAgain(index: number, isAtTop: boolean) {
    this.outdated.delete(index)
    try {
      let { items, hasMore } = await this.options.load(this.firstPage + index)
      const newest = getNew(items)
      // More may have come than a page holds: nothing is left out between that and what was there. A known post doesn't tell
      // where that begins in a list by the last change: somebody may just have answered it.
      const isNew = () => {
        const posts = getNew(items)
        if (!posts.some((post) => this.posts.includes(post))) return true
        return posts.at(-1)!.updated_at > this.latest && goesByLastChange(posts)
      }
      for (let more = 1; !index && hasMore && more < 5 && isNew(); more++) {
        const next = await this.options.load(this.firstPage + more)
        items = [...items, ...next.items]
        hasMore = next.hasMore
      }
      const fresh = getNew(items)
      const { placePage } = await loadPart(loadFreshPage)
      const { posts: before } = this
      const options = { hasMore, isAtTop, isInOrder: goesByLastChange(fresh) }
      this.show(await placePage(this.batches, index, fresh, this.firstPage + index, this.options.load, options))
      // New ones may also stand between the first two.
      const now = new Set(this.posts)
      const known = before.filter((post) => now.has(post)).slice(0, 2)
      this.countAbove += this.posts.indexOf(known.at(-1)!) - known.length + 1
      if (!index) this.noteFirst(newest)
      if (index === this.batches.length - 1) this.hasMore = hasMore
    } catch (failure) {
      if (isRefused(failure as ErrorBody)) this.fail(failure)
      else this.show(this.batches.map((batch) => batch.filter(({ isDeleted }) => !isDeleted)))
    }
  }
}

export type { PostPages }
export const createPages = (
  load: LoadPage,
  { firstPage = 1, size = getPageSize(), hasNext }: { firstPage?: number; size?: number; hasNext?: HasNext } = {},
) => reactive(new PostPages(load, firstPage, size, hasNext)) as PostPages
