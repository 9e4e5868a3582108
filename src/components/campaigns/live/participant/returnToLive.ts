import { later } from '@/core/later'
import { LiveCampaign } from './liveCampaign'

/** Stands in the page once somebody is signed in, and draws nothing. */
export default {
  setup() {
    // Failures aren't shown: most people don't take part in a live campaign.
    later(() => LiveCampaign.find().catch(() => {}))
    return () => null
  },
}
