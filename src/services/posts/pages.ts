import { markRaw, reactive } from 'vue'
import { countSent } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { GrowingList, type Page } from '@/core/growingList'
import type { ErrorBody } from '@/core/http'
import { User } from '@/core/user/user'
import { isRefused, quietly } from '@/core/http'
import { loadPart } from '@/core/parts'
import { Sockets } from '@/core/sockets'
import { Posts } from './posts'
import type { Post } from './records'

/** What a list needs once others may have changed something: nobody waits for it at the start. */
export const loadNews = () => import('./listNews')

type LoadPage = (page: number) => Promise<Post[]>

/** Whether there is another page after this one, which has `count` posts. By default, a full page means yes. */
export type HasNext = (page: number, count: number) => boolean

/** How many posts the server puts on a page. */
const getPageSize = () => (User.userHasRole('POST_LIMIT_IN_FEED_ACTIVE') && Number(Config.post_limit_in_feed)) || 10

/**
 * Leaves out posts that are already shown, campaigns, which are shown elsewhere, and posts deleted since the request.
 */
export const getNew = (posts: Post[], shown: Post[] = []) =>
  [...new Set(posts)].filter((post) => !post.is_campaign && !post.isDeleted && !shown.includes(post))

/** A post as it was: its record changes in place. */
export const toVersion = ({ edited_at: editedAt, comments }: Post) => ({ editedAt, comments: comments?.length ?? 0 })

/**
 * A list of posts that is loaded page by page. While somebody reads it, nothing in it moves: it grows at its end, what is
 * deleted leaves, and what is newer waits above until the list begins anew.
 */
class PostPages extends GrowingList<Post> {
  /** The posts of each page. A page without new posts is empty. */
  batches: readonly Post[][] = []
  /** Why the first page could not be loaded. */
  failure: ErrorBody | null = null
  /** Others have published or changed something since the list began. */
  hasNews = false
  /** How each post was when it came. */
  readonly versions = markRaw(new WeakMap<Post, ReturnType<typeof toVersion>>())
  /** When its end was loaded: posts may have gone or moved since. */
  private end = { changes: 0, at: 0 }

  constructor(
    load: LoadPage,
    public firstPage: number,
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

  /** `fresh` are those that come, or stand in another place than before. */
  show(batches: Post[][], fresh: Post[] = []) {
    for (const post of fresh) this.versions.set(post, toVersion(post))
    this.batches = markRaw(batches)
    this.items = markRaw(batches.flat())
  }

  protected override add(posts: Post[]) {
    const fresh = getNew(posts, this.posts)
    this.show([...this.batches, fresh], fresh)
  }

  async loadFirst() {
    this.failure = null
    await this.ask(this.firstPage)
  }

  /** Stops after a page that isn't full. With `insists`, it asks for another page all the same. */
  async loadMore({ insists = false } = {}) {
    if (!this.isLoaded || (!insists && (!this.hasMore || this.hasFailed))) return null
    return this.ask(this.page + 1, this.end.changes !== Posts.listChanges || Sockets.hasMissed(this.end.at))
  }

  /** A page as it is by now. */
  loadAnew(page: number) {
    Posts.resetCache()
    return this.options.load(page)
  }

  protected override async findNext(page: number, hasMoved: boolean) {
    const end = { changes: Posts.listChanges, at: Date.now() }
    const next: Page<Post> & { page: number } = { ...(await this.options.load(page)), page }
    const isRepeated = next.items.some((post) => this.posts.includes(post))
    const mayFollow = !this.hasMore || !(hasMoved || isRepeated)
    const found = mayFollow ? next : await (await loadPart(loadNews)).findOlder(this, next, isRepeated)
    this.end = end
    return found
  }

  /** If the reader may no longer see the posts, the list is emptied. */
  override fail(failure: unknown) {
    if (this.isLoaded && !isRefused(failure as ErrorBody)) this.hasFailed = true
    else {
      this.show([])
      Object.assign(this, { isLoaded: false, hasMore: false, failure })
    }
  }
}

export type { PostPages }
export const createPages = (
  load: LoadPage,
  { firstPage = 1, size = getPageSize(), hasNext }: { firstPage?: number; size?: number; hasNext?: HasNext } = {},
) => reactive(new PostPages(load, firstPage, size, hasNext)) as PostPages
