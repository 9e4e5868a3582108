import { reactive } from 'vue'
import { Composer } from '@/components/composer/composer'
import { Modal } from '@/core/modal/modal'
import type { Post } from '@/services/posts/records'

/** Warns that others have written of the same matter. */
class DuplicatesPostsService {
  posts: Post[] = []

  show(posts: Post[]) {
    this.posts = posts
    Modal.open('duplicates-posts')
  }

  cancel() {
    Modal.close('duplicates-posts')
  }

  /** For writers who find that their post exists already. */
  closeComposer() {
    this.cancel()
    Composer.cancel()
  }
}

export const DuplicatesPosts = reactive(new DuplicatesPostsService() as object) as DuplicatesPostsService
