import { watch } from 'vue'
import { t } from '@/core/translations/translate'
import { startFriend, type Friend } from '@/services/campaigns/product/lead'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'
import { areSameFields, areSameQuestions, findSame } from '@/services/campaigns/survey/sameQuestions'
import { getGiven, startAnswers, type Given } from '@/services/campaigns/survey/survey'
import { CampaignForm } from './campaignForm'

// Managers may change what is asked after somebody has begun to answer: each answer stays with its question.

function tell(hasChanged: boolean, lost: { title: string; text: unknown }[]) {
  CampaignForm.haveQuestionsChanged ||= hasChanged
  for (const { title, text } of lost)
    if (typeof text === 'string' && text.trim()) CampaignForm.lost.push({ title, text })
}

/** Goes on with what was answered to an earlier version of the questions. */
export function takeUpAnswers(questions: CampaignQuestion[], begun: Given[] = []) {
  const gone = begun.filter((question, index) => findSame(question, index, questions) < 0)
  const lost = gone.map(({ title, answer: text }) => ({ title, text }))
  tell(begun.length > 0 && !areSameQuestions(questions, begun), lost)
  return startAnswers(questions, begun)
}

export function followQuestions(getCampaign: () => Campaign, state: { questions: CampaignQuestion[] }) {
  watch(
    () => getCampaign().questions ?? [],
    (questions) => (state.questions = takeUpAnswers(questions, getGiven(state.questions))),
  )
}

/** The same for the form about an acquaintance. */
export function takeUpFriend(campaign: Campaign, begun: Partial<Friend>) {
  const { form = [] } = campaign
  const { inputs = [], values = [] } = begun
  const typed = inputs.map((input, index) => ({ title: t(input.label), text: values[index], input, index }))
  const lost = typed.filter(({ input, index }) => findSame(input, index, form) < 0)
  tell(inputs.length > 0 && !areSameFields(form, inputs), lost)
  return startFriend(begun, campaign)
}

export function followFields(getCampaign: () => Campaign, friend: Friend) {
  watch(
    () => getCampaign().form,
    () => Object.assign(friend, takeUpFriend(getCampaign(), friend)),
  )
}
