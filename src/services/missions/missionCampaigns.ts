import { Http } from '@/core/http'
import type { Campaign } from '@/services/campaigns/records'

/** Missions as those who manage them see them. */
class MissionCampaignService {
  getAllDashboardMissionCampaign(status: 'running' | 'coming' | 'draft' | 'closed' | 'expired', page: number) {
    return Http.get<{ campaigns: Campaign[] }>('/dashboard/all/missions', { params: { status, page } })
  }
}

export const MissionCampaign = new MissionCampaignService()
