import { watch } from 'vue'
import { t } from '@/core/translations/translate'
import { startFriend, type Friend } from '@/services/campaigns/lead'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'
import { areSameFields, areSameQuestions, findSame } from '@/services/campaigns/sameQuestions'
import { getGiven, startAnswers } from '@/services/campaigns/survey'
import { CampaignForm } from './campaignForm'

// Managers may change what is asked while somebody answers: each answer stays with its question.

function tell(hasChanged: boolean, lost: { title: string; text: unknown }[]) {
  CampaignForm.haveQuestionsChanged ||= hasChanged
  for (const { title, text } of lost)
    if (typeof text === 'string' && text.trim()) CampaignForm.lost.push({ title, text })
}

export function followQuestions(getCampaign: () => Campaign, state: { questions: CampaignQuestion[] }) {
  watch(
    () => getCampaign().questions ?? [],
    (questions) => {
      const before = state.questions
      const gone = before.filter((question, place) => findSame(question, place, questions) < 0)
      const lost = gone.map(({ title, answer: text }) => ({ title, text }))
      tell(!areSameQuestions(questions, before), lost)
      state.questions = startAnswers(questions, getGiven(before))
    },
  )
}

export function followFields(getCampaign: () => Campaign, friend: Friend) {
  watch(
    () => getCampaign().form ?? [],
    (form) => {
      const { inputs, values } = friend
      const typed = inputs.map((input, place) => ({ title: t(input.label), text: values[place], input, place }))
      const lost = typed.filter(({ input, place }) => findSame(input, place, form) < 0)
      tell(!areSameFields(form, inputs), lost)
      Object.assign(friend, startFriend(friend, getCampaign()))
    },
  )
}
