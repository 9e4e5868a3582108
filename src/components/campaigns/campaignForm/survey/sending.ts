import { CampaignForm, isToldByForm } from '@/components/campaigns/campaignForm/campaignForm'
import { celebrate } from '@/components/campaigns/displayReward/displayReward'
import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import type { Campaign } from '@/services/campaigns/records'
import { getEarnedNow } from '@/services/campaigns/status'
import type { SurveyAnswers } from '@/services/campaigns/submits'
import { toAnswersState } from '@/services/campaigns/survey/comparedState'
import { SurveyCampaignSubmit } from '@/services/campaigns/survey/surveyCampaignSubmit'
import { renewRecord } from '@/services/registry'

const findOwn = ({ submits = [] }: Campaign) => submits.find(({ user }) => user && User.isMe(user.id))

/** Answers that are changed, as they were when the person began. */
const seeAnswers = (campaign: Campaign) =>
  see({ answers: CampaignForm.seenAnswers }, toAnswersState, {
    async load() {
      await renewRecord(campaign)
      return findOwn(campaign)
    },
  })

/** Returns whether the answers have arrived; until then the panel keeps them. */
export function sendSurvey(campaign: Campaign, answers: SurveyAnswers) {
  const { editingAnswers } = CampaignForm
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    seen: editingAnswers ? seeAnswers(campaign) : undefined,
    send: (seen) => quietly(SurveyCampaignSubmit.postSurveyCampaignSubmit(answers, seen), isToldByForm),
    // They have been told: whoever presses again replaces what the other window has sent.
    refused: () => dialog.isOpen() && (CampaignForm.seenAnswers = findOwn(campaign)?.answers ?? null),
    settle(stored) {
      const { submits = [], submits_count = 0, reward } = campaign
      const others = submits.filter(({ user }) => !user || !User.isMe(user.id))
      Object.assign(campaign, {
        user_already_answered: true,
        answer_anonymously: answers.answer_anonymously,
        submits: [...others, stored],
        submits_count: submits_count + (editingAnswers ? 0 : 1),
      })
      CampaignForm.finish(campaign, dialog)
      if (!editingAnswers) celebrate({ points: getEarnedNow(stored, reward) })
    },
  })
}
