/*
 * Holds the rules text and, if there is one, its campaign for the rules panel. The title follows
 * from whether a campaign is set.
 */
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'
import type { Campaign } from '@/services/campaigns/records'

/** How points are earned in a campaign, or how they are used. */
class DisplayRulesService extends Panel {
  campaign: Campaign | null = null
  rules: string | null = null

  get title() {
    return t(this.campaign ? 'QV_CAMPAIGN_REWARD_SCALE' : 'QV_CAMPAIGN_REWARD_HOW_USE_MY_POINTS')
  }

  createPanel({ campaign = null, rules = null }: { campaign?: Campaign | null; rules?: string | null }) {
    // Nulls are written too; otherwise a call without a campaign would keep the former title.
    Object.assign(this, { campaign, rules })
    return this.ask()
  }
}

export const DisplayRules = new DisplayRulesService('display_rules')
