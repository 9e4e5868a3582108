/*
 * Posts what concerns a single step, found by its mission and its index: the store's answer, and
 * the reviewer's verdict on it.
 */
import { Http } from '@/core/http'
import { changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import { stepReplyShape, type HistoryEntry, type MissionStepSubmit, type StepVerdict } from './records'

/** A store's answers to the steps of a mission, and the reviewer's verdicts. */
class MissionCampaignSubmitService {
  postMissionCampaignSubmit(submit: MissionStepSubmit) {
    return Http.post('/dashboard/missions/campaigns/submits', submit, {
      ...changeCampaigns,
      doubles: false,
      reads: stepReplyShape,
    })
  }

  reviewMissionCampaignSubmit(verdict: StepVerdict, seen?: string) {
    // The type argument only informs the compiler; unlike the submit above, this request names no
    // shape for its reply.
    return Http.post<{ last_history: HistoryEntry }>('/dashboard/reviews/missions/campaigns/submits', verdict, {
      ...earnPoints,
      doubles: false,
      seen,
    })
  }
}

export const MissionCampaignSubmit = new MissionCampaignSubmitService()
