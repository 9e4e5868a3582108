/*
 * Sends referrals, reminders and ratings of candidates, and looks up earlier submissions by e-mail
 * address. A referral carries the options of earnPoints, a reminder those of changeCampaigns, and
 * a rating names its own list of changes.
 */
import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import type { RecruitingRating } from '@/services/campaigns/activities/records'
import { changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import { earnedShape } from '@/services/campaigns/records'
import { duplicateShape, type Application } from '@/services/campaigns/submits'

/** Candidates whom people have referred. */
class RecruitingCampaignSubmitService {
  postRecruitingCampaignSubmit(application: Application) {
    return Http.post('/dashboard/recruitments/campaigns/submits', application, { ...earnPoints, reads: earnedShape })
  }

  /** Reminds the candidate to send a CV. */
  askCV(activityId: number) {
    return Http.put(apiPath`/dashboard/recruitments/${activityId}/campaign/submit/relaunch`, undefined, {
      ...changeCampaigns,
      doubles: true,
    })
  }

  findDuplicateSubmit(campaignId: number, email: string) {
    const params = { campaignId, email }
    // The campaign's id and the address travel as query parameters. The answer is read as a list,
    // so callers must expect several entries or none.
    return Http.get('/dashboard/recruitings/duplicates/submits/find', { params, reads: list(duplicateShape) })
  }

  /** How the person who shared the job rates the candidate. */
  putSubmitRating(activity: { id: number; rating: RecruitingRating }) {
    // The whole activity is the body, so its id is sent twice, in the path and beside the rating.
    return Http.put(apiPath`/dashboard/recruitments/${activity.id}/campaign/submit/rating`, activity, {
      changes: ['campaigns', 'notifications', 'user'],
    })
  }
}

export const RecruitingCampaignSubmit = new RecruitingCampaignSubmitService()
