import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { ActivityPage, CampaignActivity } from './activities/records'
import type { Campaign, CampaignType } from './records'

const cache = getCache('campaigns')

/** Campaigns, and what people have done for them. */
class CampaignsService {
  /** The server wants the word "null" for nobody. */
  getAllActivitiesWithTrophies(page: number, user: number | null, lightData = false) {
    const params = { page, user: String(user), lightData }
    return Http.get<ActivityPage>('/campaign/all/activities/with/trophies', { params })
  }

  /** The server wants the word "null" for all workspaces. Without the limit, all come at once. */
  getAllRunning(page = 1, type: CampaignType | 'all' = 'all', limit = true, workspaceId: number | null = null) {
    const params = { page, type, limit, workspaceId: String(workspaceId) }
    return Http.get<{ campaigns: Campaign[] }>('/campaign/running', { params, cache })
  }

  getActivityById(id: number) {
    return Http.get<CampaignActivity>(`/campaign/activity/${id}`)
  }
}

export const Campaigns = new CampaignsService()
