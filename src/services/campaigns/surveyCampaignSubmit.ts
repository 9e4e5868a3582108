/*
 * Posts survey answers with no further options; the type given for the reply is only a
 * compile-time claim, checked nowhere here.
 */
import { Http } from '@/core/http'
import type { SurveySubmit } from './records'
import type { SurveyAnswers } from './submits'

class SurveyCampaignSubmitService {
  /** Answers what the server has stored. */
  postSurveyCampaignSubmit(answers: SurveyAnswers) {
    return Http.post<SurveySubmit>('/dashboard/surveys/campaigns/submits', answers)
  }
}

export const SurveyCampaignSubmit = new SurveyCampaignSubmitService()
