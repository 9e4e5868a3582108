import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Campaigns, FollowTypes, type FollowType } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'

/** Being told of what others write about a campaign. */
const subscribe = (campaign: Campaign, type: FollowType, { isQuiet = false } = {}) => {
  const user = User.getUserObject()!
  return act(campaign, 'follow', {
    send: () => Campaigns.addCampaignUserSubscription(campaign, user, type),
    settle: () => (user.campaign_subscriptions ??= []).push({ campaign_id: campaign.id, type }),
    ...(isQuiet && { failed: null }),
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

/** People who comment follow the other comments from then on. A failure would look as if the comment were lost. */
export function followComments(campaign: Campaign) {
  const { comments } = FollowTypes
  if (!User.isSubscribedToCampaignByType(campaign.id, comments)) subscribe(campaign, comments, { isQuiet: true })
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
