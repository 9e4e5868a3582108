import { Panel } from '@/core/modal/panel'
import type { Campaign, SurveyQuestionStats } from '@/services/campaigns/records'
import { SurveyCampaign } from '@/services/campaigns/survey/surveyCampaign'

/** What all have answered to a survey. */
class LiveFeedbackService extends Panel {
  campaign: Campaign | null = null

  createPanel({ campaign }: { campaign: Campaign }) {
    this.campaign = campaign
    this.load(campaign)
    return this.ask()
  }

  /** Keeps the results apart from the questions, which may hold the person's own answers. */
  private async load(campaign: Campaign) {
    const statistics = await SurveyCampaign.getSurveyStats(campaign.id).catch(() => null) // the request layer has said why
    // Some servers name only what was written: the pictures stand on the questions.
    const withPictures = ({ answers, ...figures }: SurveyQuestionStats, index: number) => ({
      ...figures,
      answers: answers?.map((answer, answerIndex) => ({
        ...campaign.questions?.[index]?.answers?.[answerIndex],
        ...answer,
      })),
    })
    if (statistics) campaign.statistics = statistics.map(withPictures)
  }
}

export const LiveFeedback = new LiveFeedbackService('live_feedback')
