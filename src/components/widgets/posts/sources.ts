import { RoleStore } from '@/core/roles'
import type { PostNotice } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import type { PickedItem } from '@/services/widgets/settings/records'

interface PostSource {
  load(): Promise<Post[]>
  /** Whether what happened to a post can change the list. */
  concerns(notice: PostNotice): boolean
}

interface Settings {
  displayMode?: string
  feeds?: PickedItem[]
  tag?: PickedItem
  limit?: number
}

const has = (id: unknown, right: string) => RoleStore.has(`${id}_${right}`)
const nothing: PostSource = { load: async () => [], concerns: () => false }

/** Where the posts of the widget come from: everywhere, the first workspace that the person reads, or a shared tag. */
export function getSource({ displayMode, feeds = [], tag, limit }: Settings): PostSource {
  if (displayMode === 'latestByFeeds') {
    const feed = feeds.find(({ value }) => has(value, 'READ'))
    if (!feed) return nothing
    return {
      load: () => Posts.getPostsByWorkspace(Number(feed.value), { page: 1 }),
      concerns: ({ workspace_id: id }) => !id || String(id) === String(feed.value),
    }
  }
  if (displayMode === 'latestBySharedTag') {
    if (!tag) return nothing
    return {
      load: () => Posts.getPostsByTag(Number(tag.value), { page: 1, type: 'default', limit }),
      concerns: () => true,
    }
  }
  return {
    load: () => Posts.getPosts({ page: 1, mode: 'springboard' }),
    concerns: ({ workspace_id: id }) => !id || (has(id, 'READ') && !has(id, 'SILENT')),
  }
}
