/*
 * Brings campaigns into the feed through its extension points: pushed ones between the posts, live
 * ones at its opening, and attached ones inside their post. The conditions stand in the registered
 * callbacks, so roles and configuration are read when the feed calls them, not at registration.
 */
import { h } from 'vue'
import { extendFeed, openFeedWith } from '@/components/posts/feed/extensions'
import { extendPosts } from '@/components/posts/post/extensions'
import { definePart } from '@/components/ui/definePart'
import { withTexts } from '@/components/ui/withTexts'
import { Config } from '@/core/config/config'
import { hasAction } from '@/core/navbar/actions'
import { User } from '@/core/user/user'

const LiveCampaigns = definePart(withTexts(() => import('./inFeed/LiveCampaigns.vue')))
const PushedCampaign = definePart(withTexts(() => import('./inFeed/PushedCampaign.vue')))

// Campaigns that the platform puts forward stand between the posts, at the places that it has chosen.
extendFeed((feed, index) => {
  // With positions [2, 7], index 7 gives rank 1 and index 3 gives -1, which shows nothing. The
  // rank also makes the key, so two places never share one.
  const rank = (Config.pushed_campaign_positions ?? []).indexOf(index)
  const isShown = rank >= 0 && feed.isHome && feed.is('auth.posts.**') && !User.hasRole('HIDE_IMPORTANT_CAMPAIGN')
  return isShown && h(PushedCampaign, { rank, key: `campaign ${rank}` })
})

openFeedWith(
  (feed) =>
    !feed.isPaused &&
    !feed.isWeekly &&
    !feed.isScheduled &&
    User.hasRole('HAS_LIVE_VOTING') &&
    hasAction('joinLive') &&
    h(LiveCampaigns),
)

extendPosts(
  'campaign',
  (post) => Boolean(post.campaign),
  () => import('./inFeed/AttachedCampaign.vue'),
)
