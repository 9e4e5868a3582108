import { Http } from '@/core/http'
import type { HistoryEntry, MissionStepReply, MissionStepSubmit, StepVerdict } from './records'

/** What a store answers to a step, and what its reviewer says to that. */
class MissionCampaignSubmitService {
  postMissionCampaignSubmit(submit: MissionStepSubmit) {
    return Http.post<MissionStepReply>('/dashboard/missions/campaigns/submits', submit)
  }

  reviewMissionCampaignSubmit(verdict: StepVerdict) {
    return Http.post<{ last_history: HistoryEntry }>('/dashboard/reviews/missions/campaigns/submits', verdict)
  }
}

export const MissionCampaignSubmit = new MissionCampaignSubmitService()
