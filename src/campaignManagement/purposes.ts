import type { CampaignType } from '@/services/campaigns/records'

/** What each kind of campaign is for: their names don't tell. */
export const purposes: Record<CampaignType, string> = {
  product: 'UI_PRODUCT_DISCOVER_SELL',
  social: 'UI_SHARING_SOCIAL_NETWORKS',
  recruiting: 'UI_REFERRING_CANDIDATES',
  survey: 'UI_SURVEY',
  mission: 'UI_TASKS_CARRY_OUT_STORES',
}
