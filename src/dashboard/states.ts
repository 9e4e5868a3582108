/*
 * Declares the activities screens as a chain: an abstract parent, the list, and a single activity
 * nested in the list. Each adds its part to the address, so activity 7 ends in
 * /activities/home/view/7. Components are imported on demand, and the resolves fetch their data
 * from the address parameters.
 */
import { optional } from '@/core/router/params'
import { awaited, type State } from '@/core/router/states'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { CampaignType } from '@/services/campaigns/records'

/** What the managers of campaigns work with. */
export const states: State[] = [
  {
    name: 'auth.dashboard.activities',
    url: '/activities',
    abstract: true,
    component: () => import('@/core/router/Container.vue'),
  },
  {
    name: 'auth.dashboard.activities.home',
    url: '/home?campaignId&campaignType&{page:int}',
    params: { page: optional(1) },
    // Without parameters the list asks for page 1, with both filters null.
    component: () => import('@/components/campaigns/activities/Activities.vue'),
    resolve: {
      activities: awaited(({ page, campaignId = null, campaignType = null }) =>
        Campaigns.getAdminActivities(
          page,
          { campaignId, campaignType: campaignType as CampaignType | null },
          User.QVViewAll,
        ),
      ),
    },
  },
  {
    name: 'auth.dashboard.activities.home.view',
    url: '/view/{activity}',
    // The parameter comes from the address as text, so "7" becomes 7 before the request.
    component: () => import('@/components/campaigns/activities/ActivityView.vue'),
    resolve: { activity: awaited(({ activity }) => Campaigns.getActivityById(Number(activity))) },
  },
]
