import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Campaigns, FollowTypes, type FollowType } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'

/** Being told of what others write about a campaign. */
export const subscribe = (campaign: Campaign, type: FollowType) => {
  const user = User.getUserObject()!
  return act(campaign, 'follow', {
    send: () => Campaigns.addCampaignUserSubscription(campaign, user, type),
    settle: () => (user.campaign_subscriptions ??= []).push({ campaign_id: campaign.id, type }),
  })
}

export const unSubscribe = (campaign: Campaign) => {
  const user = User.getUserObject()!
  return act(campaign, 'follow', {
    send: () => Campaigns.removeCampaignUserSubscription(campaign, user),
    settle() {
      const subscriptions = user.campaign_subscriptions ?? []
      const last = subscriptions.findLastIndex(({ campaign_id }) => Number(campaign_id) === campaign.id)
      if (last >= 0) subscriptions.splice(last, 1)
    },
  })
}

/** People who comment follow the other comments from then on. */
export function followComments(campaign: Campaign) {
  if (!User.isSubscribedToCampaignByType(campaign.id, FollowTypes.comments)) subscribe(campaign, FollowTypes.comments)
}

export const chooseFollowing = (campaign: Campaign, cancel: () => void) =>
  Alert.showActionSheet({
    title: t('CAMPAIGN_FOLLOW'),
    text: t('POST_YOU_CAN'),
    cancel,
    buttons: [
      { label: t('POST_FOLLOW_COMMENTS'), callback: () => void subscribe(campaign, FollowTypes.comments) },
      {
        label: t('POST_FOLLOW_COMMENTS_AND_LIKES'),
        callback: () => void subscribe(campaign, FollowTypes.commentsAndLikes),
      },
    ],
  })
