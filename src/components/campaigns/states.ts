import { optional } from '@/core/router/params'
import { loadPart } from '@/core/parts'
import { redirect } from '@/core/router/router'
import { pending, type State } from '@/core/router/states'

const loads = () => import('./list/loads')

/** What runs now, and each campaign by itself. */
export const states: State[] = [
  {
    name: 'auth.campaigns',
    url: '/campaigns',
    abstract: true,
    component: () => import('./list/Campaigns.vue'),
  },
  {
    name: 'auth.campaigns.campaign',
    url: '/campaign/{type}/{id}',
    // Missions have screens of their own.
    redirectTo(transition) {
      const { type, id } = transition.params()
      return type === 'mission' ? redirect('auth.open-mission', { missionid: Number(id) }) : undefined
    },
    component: () => import('./list/CampaignPage.vue'),
    resolve: {
      campaignItemResolver: pending(async ({ type, id }) => (await loadPart(loads)).getCampaign(type, Number(id))),
    },
  },
  {
    name: 'auth.campaigns.feed',
    url: '/{type}/{status}?{page:int}&tab',
    params: {
      type: { value: 'all' },
      status: { value: 'running' },
      page: optional(1),
      tab: optional('feed'),
    },
    component: () => import('./list/CampaignsList.vue'),
    resolve: {
      campaignsDataResolver: pending(async ({ page, type }) => (await loadPart(loads)).getCampaigns(page, type)),
    },
  },
]
