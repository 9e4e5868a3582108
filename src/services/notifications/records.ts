import { flag, id, listIfSent, number, shape, type Shape } from '@/core/answerShapes'
import { notificationRecordShape, type NotificationRecord } from '@/core/user/records'
import type { RecruitingRating } from '@/services/campaigns/activities/records'
import type { Post } from '@/services/posts/records'

/** A notification. Its kind decides which member holds the subject. */
export interface Notification extends NotificationRecord {
  image?: string | null
  workspaceId?: number
  workspaceName?: string
  workspaceColor?: string
  categoryId?: number
  postId?: number
  channelId?: number
  campaignId?: number
  campaignType?: string
  campaignComment?: boolean
  /** An application. If it has no rating, the person who referred the candidate is asked for one. */
  activity?: { id: number; rating?: RecruitingRating | null; user?: { firstName?: string; lastName?: string } } | null
  submitId?: number
  isAssistant?: boolean
  post_suggest_id?: number
  sharedDocumentCategoryId?: number
  sharedDocumentArticleId?: number
  commentReviewId?: number
  postReviewId?: number
  /** The store whose mission is to be reviewed. */
  levelId?: number
  slotId?: number
  week?: number
  trackId?: number
  year?: number
  blogArticleId?: number
  slug?: string
  articleType?: string
  sponsorshipClientLeadId?: number
  /** The address that a manually written notification leads to. */
  route?: string
}

export const notificationShape = shape<Notification>(
  { campaignComment: flag, activity: shape({ id, rating: number }), week: number, year: number },
  notificationRecordShape,
)

/** The post of a notification, with short names. */
export interface FollowedPost extends Pick<Post, 'id'>, Partial<Omit<Post, 'id'>> {
  /** The id of its picture. */
  aId?: number | null
  /** The author. */
  uId: number
  firstName?: string
  lastName?: string
  wName?: string
  createdAt: string
  updatedAt: string
  countLikes?: number
  countReactions?: number
  countComments?: number
}

/** Notifications that belong together. */
export interface NotificationGroup {
  key: string
  read: boolean
  created_at?: string
  notifications?: Notification[]
  post?: FollowedPost
  /** Empty when the person doesn't follow the post. */
  notification_subscription?: { pId: number }[]
}

export type StackedNotification =
  { type: 'default'; data: Notification } | { type: 'important' | 'moderation' | 'post'; data: NotificationGroup }

const groupShape = shape<NotificationGroup>({
  read: flag,
  notifications: listIfSent(notificationShape),
  post: shape({ id, countLikes: number, countReactions: number, countComments: number }),
  notification_subscription: listIfSent(shape({})),
})

export const stackedNotificationShape: Shape<StackedNotification> = {
  read(sent) {
    const { type, data } = (sent ?? {}) as Partial<StackedNotification>
    return (type === 'default' ? notificationShape : groupShape).read(data) && (sent as StackedNotification)
  },
}
