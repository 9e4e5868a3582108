import { User } from '@/core/user/user'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { CommentForm } from '@/services/posts/comments/records'
import type { Post } from '@/services/posts/records'

/** What is being commented: one of these. */
export interface TargetProps {
  postItem?: Post
  articleItem?: Pick<BlogArticle, 'id'>
  campaignItem?: { id: number; type: string }
  activityItem?: { id: number; type: string }
}

/** The members that say where a comment goes. */
export function toTarget({ postItem, campaignItem, articleItem, activityItem }: TargetProps): Partial<CommentForm> {
  if (postItem) return { post_id: postItem.id, ...(postItem.waiting_for_review && { isReviewInstruction: true }) }
  if (campaignItem?.id) return { campaign_id: campaignItem.id, campaign_type: campaignItem.type }
  if (articleItem?.id) return { blog_article_id: articleItem.id }
  return { activity_id: activityItem?.id, activity_type: activityItem?.type }
}

export const keyOfTarget = (target: TargetProps) => JSON.stringify(toTarget(target))

/** Posts can be commented by those who read or write their workspace, or to whom they are addressed. */
export function mayWrite({ postItem, articleItem, campaignItem, activityItem }: TargetProps) {
  if (!postItem) return Boolean(articleItem || campaignItem || activityItem)
  const { workspace, targetUsers = [] } = postItem
  return (
    User.hasAtLeastOneRole([`${workspace.id}_READ`, `${workspace.id}_WRITE`]) ||
    targetUsers.some(({ id }) => User.isMe(id))
  )
}

export const takesFiles = ({ postItem }: TargetProps) => !postItem?.workspace.disable_attachments_in_comments

/** With a comment, the post may move on in its workspace's workflow. */
export function mayChangeStatus({ postItem }: TargetProps) {
  if (!postItem?.post_status || postItem.post_status.final) return false
  const { workspace, user } = postItem
  return User.hasRole(`${workspace.id}_ADMIN`) || (Boolean(workspace.can_writer_change_status) && User.isMe(user.id))
}
