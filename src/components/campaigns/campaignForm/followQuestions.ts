import { watch } from 'vue'
import { t } from '@/core/translations/translate'
import { startFriend, type Friend } from '@/services/campaigns/product/lead'
import { startCandidate } from '@/services/campaigns/recruiting/candidate'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'
import { findLostAnswers } from '@/services/campaigns/survey/lostAnswers'
import { areSameFields, areSameQuestions, findSame } from '@/services/campaigns/survey/sameQuestions'
import type { Candidate } from '@/services/campaigns/submits'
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
  tell(begun.length > 0 && !areSameQuestions(questions, begun), findLostAnswers(begun, questions))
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
  const friend = startFriend(begun, campaign)
  const given = inputs.map((input, index) => ({ title: t(input.label), text: values[index], input, index }))
  // With its field, or because a choice isn't offered any more.
  const lost = given.filter(({ text, input, index }) => text && friend.values[findSame(input, index, form)] !== text)
  tell(inputs.length > 0 && (lost.length > 0 || !areSameFields(form, inputs)), lost)
  return friend
}

/** The same for a candidate, with what is asked about this job alone. */
export function followJob(getCampaign: () => Campaign, candidate: Candidate) {
  const getAsked = () => [getCampaign().custom_inputs, getCampaign().zones_list]
  watch(
    () => JSON.stringify(getAsked()),
    () => {
      const [given, next] = [candidate, startCandidate(candidate, getCampaign())].map(({ custom_inputs }) =>
        Object.values(custom_inputs ?? {}),
      )
      const isKept = (one: (typeof given)[0]) =>
        next.some(({ label, value }) => label === one.label && value === one.value)
      const lost = given.filter((one) => !isKept(one))
      tell(
        given.length > 0 && (lost.length > 0 || next.length > given.length),
        lost.map(({ label, value }) => ({ title: label, text: value })),
      )
      Object.assign(candidate, startCandidate(candidate, getCampaign()))
    },
    { flush: 'sync' }, // a field can't be drawn before its answer has a place
  )
}

export function followFields(getCampaign: () => Campaign, friend: Friend) {
  watch(
    () => getCampaign().form,
    () => Object.assign(friend, takeUpFriend(getCampaign(), friend)),
  )
}
