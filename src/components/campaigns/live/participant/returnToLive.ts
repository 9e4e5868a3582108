import { later } from '@/core/later'
import { LiveCampaign } from './liveCampaign'

/** Stands in the page once somebody is signed in, and draws nothing. */
export default {
  setup() {
    // Most people aren't in one, and nobody has to hear that it couldn't be learned.
    later(() => LiveCampaign.find().catch(() => {}))
    return () => null
  },
}
