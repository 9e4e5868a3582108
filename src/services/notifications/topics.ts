import { DispatcherService } from '@/core/dispatcher'
import type { ChatMessage, PinChange, ReadChange } from '@/services/chat/records'
import type { UserLike } from '@/services/reactions/records'

export interface PostNotice {
  workspace_id?: number | string
  /** Not every server names it. */
  post_id?: number
}

/** Not every server says which campaign it is. */
export interface CampaignNotice {
  type?: string
  campaignId?: number
  notification?: { type?: string }
}

export interface PostTopics {
  post_status_changed: { user_id: number; post_status_id: number; comment_id?: number }
}

/** Of an article that posts can carry. What was done on the post itself comes as an event of the post. */
export interface ArticleTopics {
  add_blog_article_like: { params?: { like?: UserLike; post?: unknown } }
  delete_blog_article_like: { dislike_user_id?: number; notification?: { dislike_user_id?: number } }
  add_blog_article_comment: { notification?: { id: number }; params?: { id?: number; post_id?: number } }
  delete_comment_blog_article: { id: number }
}

/** The id of their subject ends their name. */
type WithId<Topics> = { [Name in keyof Topics & string as `${Name}_${number}`]: Topics[Name] }

/** What each topic carries, as far as somebody listens to it. */
interface Topics extends WithId<PostTopics>, WithId<ArticleTopics> {
  new_post: PostNotice
  update_post_notification: PostNotice
  delete_post_notification: PostNotice
  new_campaign: CampaignNotice
  update_campaign: CampaignNotice
  add_mission_notification: CampaignNotice
  add_slot_notification: object
  post_message: ChatMessage
  [reading: `user_${number}_read_channel`]: ReadChange
  new_channel_invitation: object
  leave_channel: { channelId: number }
  /** Its name, or who is in it. */
  update_channel: { channelId: number }
  /** Published by the conversation in which the person does it. */
  pinned_channel: PinChange
}

/** The topics of the server's notifications, and those that services publish. */
export const Dispatcher = new DispatcherService<Topics>()

/** What happens to posts. */
export const postTopics = ['new_post', 'update_post_notification', 'delete_post_notification'] as const
