import { watch } from 'vue'
import { User } from '@/core/user/user'
import { tellVisits } from '@/services/workspaces/visits'
import type { FeedContent } from './feed'

const isNew = (postId: number) => {
  const { unread_posts = [], own_unread_posts = [] } = User.getUserObject() ?? {}
  return [...unread_posts, ...own_unread_posts].map(Number).includes(postId)
}

/** Whoever follows the number of new posts to a place, or opens a new post, has seen what is new there. */
export function useVisits(feed: FeedContent) {
  const { unread, post } = feed.params
  /** Tells at once if the ids are known, else when they come. */
  const tellOnce = (find: () => number[] | null | undefined) => {
    let isTold = false
    const tell = (ids?: number[] | null) => {
      if (!ids || isTold) return
      isTold = true
      tellVisits(ids)
    }
    watch(find, tell, { immediate: true })
  }
  const hasUnread = String(unread) === 'true'
  if (hasUnread && feed.workspaceId) tellOnce(() => feed.workspace?.value && [feed.workspaceId!])
  else if (hasUnread) tellOnce(() => feed.category?.value?.workspaces?.map(({ id }) => id))
  if (post && isNew(Number(post))) tellOnce(() => feed.pages.posts[0] && [feed.pages.posts[0].workspace.id])
}
