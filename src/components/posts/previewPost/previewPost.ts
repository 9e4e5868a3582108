import { quietly } from '@/core/http'
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { User } from '@/core/user/user'
import { confirmReading } from '@/services/posts/actions'
import { Posts } from '@/services/posts/posts'
import type { FeedItem, Post } from '@/services/posts/records'
import type { Tag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'

/** A post with what its list knows of it. */
export type PreviewedPost = Post & Omit<FeedItem, 'post'>

interface PreviewOptions {
  /** The reader's own tags and the shared ones. Those that aren't given are asked for. */
  tags?: Tag[] | null
  sharedTags?: Tag[] | null
  /** Not saved yet. */
  isPostPreview?: boolean
  overrideTitle?: string | null
}

/** One post in a dialog above the page. Whoever opens it there has read it. */
class PreviewPostService {
  post: PreviewedPost | null = null
  tags: Tag[] | null = null
  sharedTags: Tag[] | null = null
  overrideTitle: string | null = null
  isPostPreview = false

  show(options: PreviewOptions & { post?: PreviewedPost | null }) {
    this.reset()
    this.overrideTitle = options.overrideTitle ?? null
    if (!options.post) return
    this.isPostPreview = options.isPostPreview ?? false
    this.post = options.post
    this.offer('tags', options.tags, 'SHOW_TAGS', () => Tags.getTags())
    this.offer('sharedTags', options.sharedTags, 'HAS_ADMIN_TAGS', () => Tags.getAdminTags())
    if (!this.isPostPreview) confirmReading(this.post)
    Modal.open('preview-post')
  }

  /** For whoever knows no more than the post's id. Rejects when it can't be loaded. */
  async showById(postId: number, options: PreviewOptions = {}) {
    const [{ post, ...known }] = await Posts.getPostById(postId)
    this.show({ ...options, post: Object.assign(post, known) })
  }

  cancel() {
    Modal.close('preview-post')
  }

  reset() {
    Object.assign(this, { post: null, tags: null, sharedTags: null, overrideTitle: null, isPostPreview: false })
  }

  private async offer(
    kind: 'tags' | 'sharedTags',
    given: Tag[] | null | undefined,
    role: string,
    load: () => Promise<Tag[]>,
  ) {
    this[kind] = given ?? (User.hasRole(role) ? null : [])
    if (this[kind]) return
    const { post } = this
    const tags = await quietly(load()).catch(() => []) // the post shows without them
    if (this.post === post) this[kind] = tags
  }
}

export const PreviewPost = reactive(new PreviewPostService() as object) as PreviewPostService
