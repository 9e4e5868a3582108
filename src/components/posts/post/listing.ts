import type { FeedItem, Post } from '@/services/posts/records'
import type { Card } from './card'

/** The post's own record with what its list knows of it, for the dialogs that show it once more. */
export function withListing({ post, props }: Card): Post & Omit<FeedItem, 'post'> {
  // A like given since then is on the post already.
  if (post.alreadyLiked === undefined) post.alreadyLiked = props.alreadyLiked
  const { download, tags, tagIds, consultations } = props
  return Object.assign(post, { download, tags, tags_id: tagIds, post_consultations: consultations })
}
