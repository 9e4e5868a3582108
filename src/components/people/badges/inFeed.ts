import { h } from 'vue'
import { User } from '@/core/user/user'
import { extendFeed } from '@/components/posts/feed/extensions'
import { definePart } from '@/components/ui/definePart'
import { withTexts } from '@/components/ui/withTexts'

const AchievementsWidget = definePart(withTexts(() => import('./AchievementsWidget.vue')))

// A badge to win, after the first post of the day.
extendFeed(
  (feed, index) =>
    index === 0 &&
    feed.isHome &&
    feed.is('auth.posts.**') &&
    User.hasRole('SHOW_TROPHIES_IN_FEED') &&
    h(AchievementsWidget),
)
