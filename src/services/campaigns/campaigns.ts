import { Http } from '@/core/http'
import type { ActivityPage, CampaignActivity } from './activities/records'

/** Campaigns, and what people have done for them. */
class CampaignsService {
  /** The server wants the word "null" for nobody. */
  getAllActivitiesWithTrophies(page: number, user: number | null, lightData = false) {
    const params = { page, user: String(user), lightData }
    return Http.get<ActivityPage>('/campaign/all/activities/with/trophies', { params })
  }

  getActivityById(id: number) {
    return Http.get<CampaignActivity>(`/campaign/activity/${id}`)
  }
}

export const Campaigns = new CampaignsService()
