/*
 * Holds what a panel shows about one campaign, and opens it through `ask`.
 */
import { Panel } from '@/core/modal/panel'
import type { UserRecord } from '@/core/user/records'
import type { Campaign } from '@/services/campaigns/records'

interface Opening {
  campaign?: Campaign | null
  user?: UserRecord | null
  preview?: boolean
}

/** One campaign on its own, above any screen. */
class SingleCampaignService extends Panel {
  campaign: Campaign | null = null
  user: UserRecord | null = null
  preview = false

  /**
   * Each opening overwrites all three fields, so a `preview` or `user` left out doesn't linger
   * from the one before.
   */
  createPanel({ campaign = null, user = null, preview = false }: Opening) {
    Object.assign(this, { campaign, user, preview })
    return this.ask()
  }
}

export const SingleCampaign = new SingleCampaignService('single_campaign')
