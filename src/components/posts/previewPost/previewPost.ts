import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { confirmReading } from '@/services/posts/confirmReading'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { Tags } from '@/services/posts/tags/tags'

interface PreviewOptions {
  /** Not saved yet. */
  isPostPreview?: boolean
  overrideTitle?: string | null
  /** The final status that the post takes with the reader's comment, which is begun at once. */
  lastStatusId?: number
}

/** One post in a dialog above the page. Whoever opens it there has read it. */
class PreviewPostService {
  post: Post | null = null
  overrideTitle: string | null = null
  isPostPreview = false
  lastStatusId: number | null = null

  show(options: PreviewOptions & { post?: Post | null }) {
    this.reset()
    this.overrideTitle = options.overrideTitle ?? null
    this.lastStatusId = options.lastStatusId ?? null
    if (!options.post) return
    this.isPostPreview = options.isPostPreview ?? false
    // What isn't saved yet may have the id of a post that shows elsewhere.
    this.post = (!this.isPostPreview && Posts.find(options.post.id)) || options.post
    Tags.load()
    if (!this.isPostPreview) confirmReading(this.post)
    Modal.open('preview-post')
  }

  /** For whoever knows no more than the post's id. Rejects when it can't be loaded. */
  async showById(postId: number, options: PreviewOptions = {}) {
    const [post] = await Posts.getPostById(postId)
    this.show({ ...options, post })
  }

  cancel() {
    Modal.close('preview-post')
  }

  reset() {
    Object.assign(this, { post: null, overrideTitle: null, isPostPreview: false, lastStatusId: null })
  }
}

export const PreviewPost = reactive(new PreviewPostService() as object) as PreviewPostService
