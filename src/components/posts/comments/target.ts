import { User } from '@/core/user/user'
import type { Campaign } from '@/services/campaigns/records'
import { CampaignStatuses } from '@/services/campaigns/statuses'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { Comment, CommentForm } from '@/services/posts/comments/records'
import type { Post } from '@/services/posts/records'
import { getDraft, isBegun } from './drafts'

/** What is being commented: one of these. */
export interface TargetProps {
  postItem?: Post
  articleItem?: Pick<BlogArticle, 'id'> & { comments?: Comment[] }
  campaignItem?: Pick<Campaign, 'id' | 'status' | 'comments'> & { type: string }
  activityItem?: { id: number; type: string; comments?: Comment[] }
}

/** The members that say where a comment goes. */
export function toTarget({ postItem, campaignItem, articleItem, activityItem }: TargetProps): Partial<CommentForm> {
  if (postItem) return { post_id: postItem.id, ...(postItem.waiting_for_review && { isReviewInstruction: true }) }
  if (campaignItem?.id) return { campaign_id: campaignItem.id, campaign_type: campaignItem.type }
  if (articleItem?.id) return { blog_article_id: articleItem.id }
  return { activity_id: activityItem?.id, activity_type: activityItem?.type }
}

/** Stays the same whatever becomes of the target. */
export function keyOfTarget({ postItem, campaignItem, articleItem, activityItem }: TargetProps) {
  if (postItem) return `post ${postItem.id}`
  if (campaignItem?.id) return `${campaignItem.type} ${campaignItem.id}`
  return articleItem?.id ? `article ${articleItem.id}` : `${activityItem?.type} activity ${activityItem?.id}`
}

/** There is something unsent on it: its editor stays, whatever becomes of the target. */
export const holdsDraft = (target: TargetProps) => isBegun(getDraft(keyOfTarget(target)))

export const getComments = ({ postItem, campaignItem, articleItem, activityItem }: TargetProps) =>
  (postItem ?? campaignItem ?? articleItem ?? activityItem)?.comments ?? []

/** Posts can be commented by whoever may read them: in their workspace, or because they have to do with them. */
export function mayWrite({ postItem, articleItem, campaignItem, activityItem }: TargetProps) {
  if (!postItem) return Boolean(articleItem || campaignItem || activityItem)
  const { user, workspace, targetUsers = [] } = postItem
  const rights = ['READ', 'WRITE', 'ADMIN'].map((right) => `${workspace.id}_${right}`)
  return (
    User.hasAtLeastOneRole([...rights, 'ROLE_ADMIN']) ||
    [user, workspace.owner, ...targetUsers].some((person) => person && User.isMe(person.id))
  )
}

/** Key of the reason why a comment can't be sent any more: the post or campaign has changed since it was begun. */
export function findObstacle({ postItem: post, campaignItem: campaign }: TargetProps, comment?: Comment) {
  if (comment?.isDeleted) return 'UI_COMMENT_DELETED'
  if (campaign?.status === CampaignStatuses.closed && !comment) return 'UI_CAMPAIGN_OVER'
  if (!post) return null
  const { post_status: status, workspace } = post
  const isOwnEnd = !comment && (!status?.user || User.isMe(status.user.id))
  if (status?.final && !isOwnEnd) return 'UI_COMMENTS_CLOSED'
  if (comment) return null
  if (post.locked && !User.isMe(post.user.id)) return 'UI_COMMENTS_LOCKED'
  const isForWriters = workspace.only_writer_can_comment && !User.hasRole(`${workspace.id}_WRITE`)
  return isForWriters ? 'UI_COMMENTS_FOR_WRITERS' : null
}

/** Somebody has chosen the next status of the post with their last word, and left without writing it. */
export function forgetStatus({ postItem }: TargetProps) {
  if (postItem) postItem.nextStatusId = null
}

export const takesFiles = ({ postItem }: TargetProps) => !postItem?.workspace.disable_attachments_in_comments

/** With a comment, the post may move on in its workspace's workflow. */
export function mayChangeStatus({ postItem }: TargetProps) {
  if (!postItem?.post_status || postItem.post_status.final) return false
  const { workspace, user } = postItem
  return User.hasRole(`${workspace.id}_ADMIN`) || (Boolean(workspace.can_writer_change_status) && User.isMe(user.id))
}
