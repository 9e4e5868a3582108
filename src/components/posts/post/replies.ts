import { addComment } from '@/services/posts/comments/lists'
import type { Comment } from '@/services/posts/comments/records'
import { SubscriptionTypes } from '@/services/posts/posts'
import type { Card } from './card'
import { afterwards } from './rareParts'

/** After the reader has commented on the post; the status is the one that they chose with it. */
export async function addReply({ post }: Card, comment: Comment, statusId?: number | null) {
  addComment(post, comment)
  if (!post.user_is_subscribed) void afterwards(({ follow }) => follow(post, SubscriptionTypes.comments))
  if (statusId && statusId !== post.post_status?.id)
    await afterwards(({ choosePostStatus }) => void choosePostStatus(post, statusId))
}
