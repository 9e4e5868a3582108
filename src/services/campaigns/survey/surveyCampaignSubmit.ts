/*
 * Sends a person's survey answers in one request and reads the reply as a submission.
 */
import { Http } from '@/core/http'
import { earnPoints } from '@/services/campaigns/campaigns'
import { submitShape } from '@/services/campaigns/records'
import type { SurveyAnswers } from '@/services/campaigns/submits'

class SurveyCampaignSubmitService {
  /** Returns the submission as the server has stored it. */
  postSurveyCampaignSubmit(answers: SurveyAnswers, seen?: string) {
    // "seen" and "reads" come after the spread, so they win over options of the same name in
    // earnPoints.
    return Http.post('/dashboard/surveys/campaigns/submits', answers, { ...earnPoints, seen, reads: submitShape })
  }
}

export const SurveyCampaignSubmit = new SurveyCampaignSubmitService()
