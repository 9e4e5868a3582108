import { Campaigns } from '@/services/campaigns/campaigns'
import type { CampaignType } from '@/services/campaigns/records'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { Comment } from '@/services/posts/comments/records'
import { Posts } from '@/services/posts/posts'
import type { TargetProps } from './target'

/** What is being commented, with its comments as the server has them by now. Null where nobody can ask for that. */
export async function readTarget({
  postItem,
  campaignItem,
  articleItem,
  activityItem,
}: TargetProps): Promise<{ comments?: Comment[] } | null | undefined> {
  if (postItem) return Posts.readPost(postItem.id)
  if (campaignItem?.id)
    return campaignItem.type === 'mission'
      ? null
      : Campaigns.getCampaign(campaignItem.type as CampaignType, campaignItem.id)
  if (!articleItem?.id) return activityItem ? Campaigns.getActivityById(activityItem.id) : null
  const { article, slug } = Blog.getAddress(articleItem as BlogArticle)
  return Blog.getArticle(article, slug, { isPreview: true })
}
