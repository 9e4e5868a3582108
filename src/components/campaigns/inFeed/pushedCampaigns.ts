import { shallowRef } from 'vue'
import { Config } from '@/core/config/config'
import { quietly } from '@/core/http'
import { ofPerson, watchPerson } from '@/core/user/person'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'

/** The campaigns of the last visit show at once, so that people who come back to the feed find their place. */
export const pushed = ofPerson(shallowRef<Campaign[]>([]))

export async function loadPushed() {
  const isSame = watchPerson()
  const count = Config.pushed_campaign_positions?.length ?? 0
  const campaigns = await quietly(Campaigns.findAvailablePushedCampaign(count)).catch(() => null) // then there are none
  if (campaigns && isSame()) pushed.value = campaigns
}
