import { Http } from '@/core/http'
import type { RecruitingRating } from './activities/records'

/** Candidates whom people have referred. */
class RecruitingCampaignSubmitService {
  /** What the one who passed the job on thinks of the candidate. */
  putSubmitRating(activity: { id: number; rating: RecruitingRating }) {
    return Http.put(`/dashboard/recruitments/${activity.id}/campaign/submit/rating`, activity)
  }
}

export const RecruitingCampaignSubmit = new RecruitingCampaignSubmitService()
