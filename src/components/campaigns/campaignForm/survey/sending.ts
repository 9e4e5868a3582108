import { CampaignForm, isToldByForm } from '@/components/campaigns/campaignForm/campaignForm'
import { celebrate } from '@/components/campaigns/displayReward/displayReward'
import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import type { Campaign } from '@/services/campaigns/records'
import { getEarnedNow } from '@/services/campaigns/status'
import type { SurveyAnswers } from '@/services/campaigns/submits'
import { SurveyCampaignSubmit } from '@/services/campaigns/survey/surveyCampaignSubmit'

/** Returns whether the answers have arrived; until then the panel keeps them. */
export function sendSurvey(campaign: Campaign, answers: SurveyAnswers) {
  const { opening, editingAnswers } = CampaignForm
  return act(campaign, 'submit', {
    send: () => quietly(SurveyCampaignSubmit.postSurveyCampaignSubmit(answers), isToldByForm),
    settle(stored) {
      const { submits = [], submits_count = 0, reward } = campaign
      const others = submits.filter(({ user }) => !user || !User.isMe(user.id))
      Object.assign(campaign, {
        user_already_answered: true,
        answer_anonymously: answers.answer_anonymously,
        submits: [...others, stored],
        submits_count: submits_count + (editingAnswers ? 0 : 1),
      })
      CampaignForm.finish(campaign, opening)
      if (!editingAnswers) celebrate({ points: getEarnedNow(stored, reward) })
    },
  })
}
