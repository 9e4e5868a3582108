import { watch } from 'vue'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'
import { areSameQuestions, findSame } from '@/services/campaigns/sameQuestions'
import { getGiven, startAnswers } from '@/services/campaigns/survey'
import { CampaignForm } from './campaignForm'

/** Managers may change the questions while somebody answers: each answer stays with its question. */
export function followQuestions(getCampaign: () => Campaign, state: { questions: CampaignQuestion[] }) {
  watch(
    () => getCampaign().questions ?? [],
    (questions) => {
      const before = state.questions
      const isLost = (question: CampaignQuestion, place: number) =>
        typeof question.answer === 'string' && findSame(question, place, questions) < 0
      CampaignForm.lost.push(...before.filter(isLost))
      CampaignForm.haveQuestionsChanged ||= !areSameQuestions(questions, before)
      state.questions = startAnswers(questions, getGiven(before))
    },
  )
}
