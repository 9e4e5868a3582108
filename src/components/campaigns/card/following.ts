/*
 * Changes how the person follows a campaign. The person's campaign_subscriptions is the shared
 * state: subscribing appends a type to this campaign's entries, unsubscribing drops the last one,
 * and both pass the wanted list to follow. That one hands choose a way to show the list at once
 * and a way to send the difference to the server.
 */
import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { choose } from '@/services/choices'
import { Campaigns, FollowTypes, type FollowType } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'

/** What the person is told of: comments, or likes too. Each is asked for, and given up, by itself: the last one first. */
const getFollowed = ({ id }: Campaign) =>
  (User.getUserObject()?.campaign_subscriptions ?? [])
    .filter(({ campaign_id }) => Number(campaign_id) === id)
    .map(({ type }) => type as FollowType)

function follow(campaign: Campaign, wanted: FollowType[], { isQuiet = false } = {}) {
  const user = User.getUserObject()!
  return choose(campaign, 'follow', {
    from: getFollowed(campaign),
    to: wanted,
    show(types) {
      // Entries of other campaigns are kept as they are; ids are compared as numbers because they
      // may come as strings.
      const others = user.campaign_subscriptions?.filter(({ campaign_id }) => Number(campaign_id) !== campaign.id) ?? []
      user.campaign_subscriptions = [...others, ...types.map((type) => ({ campaign_id: campaign.id, type }))]
    },
    async send(types, stored) {
      // Types that stand at the same place in both lists stay. With one stored and two wanted,
      // kept is 1: nothing is removed and the second is added. With two stored and one wanted, one
      // removal is sent.
      const kept = types.filter((type, index) => type === stored[index]).length
      // A removal names no type, so it is repeated once for each surplus entry, and finished
      // before anything is added.
      for (let count = stored.length; count > kept; count--)
        await Campaigns.removeCampaignUserSubscription(campaign, user)
      for (const type of types.slice(kept)) await Campaigns.addCampaignUserSubscription(campaign, user, type)
    },
    ...(isQuiet && { failed: null }),
  })
}

const subscribe = (campaign: Campaign, type: FollowType, options?: { isQuiet: boolean }) =>
  follow(campaign, [...getFollowed(campaign), type], options)
export const unSubscribe = (campaign: Campaign) => follow(campaign, getFollowed(campaign).slice(0, -1))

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
