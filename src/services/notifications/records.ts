import type { NotificationRecord } from '@/core/user/records'

/** What happened, and in which of its members the subject stands. */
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
}
