/*
 * Declares the preview dialog and registers the action that opens it, with the code of both
 * imported on demand. A whole post is shown directly, while anything less is loaded by its id
 * first.
 */
import { quietly } from '@/core/http'
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/page/release'
import type { Post } from '@/services/posts/records'

export const dialogs: Dialog[] = [{ modalName: 'preview-post', component: () => import('./PreviewPostDialog.vue') }]

/**
 * Only the key counts: { id: 5 } is not whole and goes through showById.
 */
const isWhole = (post: { id: number }): post is Post => 'workspace' in post

registerActions({
  async previewPost(post) {
    try {
      const { PreviewPost } = await loadPart(() => import('./previewPost'))
      if (isWhole(post)) PreviewPost.show({ post })
      else await quietly(PreviewPost.showById(post.id, { overrideTitle: post.overrideTitle }))
    } catch {
      tellMissing()
    }
  },
})
