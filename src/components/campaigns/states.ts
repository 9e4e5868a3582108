/**
 * Campaigns, for those who take part; managers work in `src/campaignManagement`. `Campaigns` (`services/campaigns`)
 * holds one record for each.
 *
 * - `services/campaigns/entries` tells what a card offers, `./card/operations` what each entry does.
 * - Name and sign of a kind: `getKind` (`services/campaigns/kinds`), also for one that only the server knows. Its colour
 *   is the class `is-<type>` of `./kinds.css`.
 * - Answers live in `./campaignForm/answerDrafts` until they are sent, and stay with their question by its id
 *   (`services/campaigns/survey/sameQuestions`).
 * - Open cards and forms follow what managers change or end (`./followCampaigns`).
 * - Celebrate the points that the server's answer names: `getEarnedNow` (`services/campaigns/status`), then `celebrate`
 *   (`./displayReward/displayReward`), or `runAction('showReward', { points })` from another area.
 * - What came in: `./activities`.
 */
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
