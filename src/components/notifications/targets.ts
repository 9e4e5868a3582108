import type { Params } from '@/core/router/router'
import type { Notification } from '@/services/notifications/records'

interface Target {
  state: string
  params: Params
}

/** Where a notification leads; nowhere when it only informs. */
export function getTarget({
  postId,
  workspaceId,
  categoryId,
  channelId,
  campaignId,
  campaignType,
}: Notification): Target | null {
  if (postId)
    return { state: 'auth.posts.post', params: { category: categoryId, workspace: workspaceId, post: postId } }
  if (channelId) return { state: 'auth.chat.channel', params: { id: channelId } }
  if (campaignId && campaignType)
    return { state: 'auth.campaigns.campaign', params: { type: campaignType, id: campaignId } }
  return null
}
