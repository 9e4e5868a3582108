import { t } from '@/core/translations/translate'
import type { CampaignQuestion } from '@/services/campaigns/records'
import { isLiveKind } from './options'

/** Where an entry of a list stands after the list was changed; null once it is gone. */
export type NewPlace = (place: number) => number | null

const follow = (place: number | null | undefined, getNewPlace: NewPlace) => (place == null ? null : getNewPlace(place))

function endCondition(question: CampaignQuestion) {
  Object.assign(question, { conditional: false, conditionQuestionIndex: null, conditionValueIndex: null })
}

export const hasChoices = ({ type }: CampaignQuestion) => type?.type === 'checkbox' || type?.type === 'radio'

/** Conditions stay on their question, as long as it comes before them. */
export function followQuestions(questions: CampaignQuestion[], getNewPlace: NewPlace) {
  for (const [index, question] of questions.entries()) {
    if (question.conditionQuestionIndex == null) continue
    const place = getNewPlace(question.conditionQuestionIndex)
    if (place === null || place >= index) endCondition(question)
    else question.conditionQuestionIndex = place
  }
}

/** What refers to an answer by its place stays on it: "other", the right one, and conditions of later questions. */
export function followAnswers(questions: CampaignQuestion[], index: number, getNewPlace: NewPlace) {
  const question = questions[index]
  if (question.correct != null) question.correct = getNewPlace(question.correct) ?? 0
  if (question.otherIndex) {
    const other = getNewPlace(question.otherIndex - 1)
    question.otherIndex = other === null ? null : other + 1
  }
  for (const later of questions) {
    if (later.conditionQuestionIndex !== index || later.conditionValueIndex == null) continue
    later.conditionValueIndex = follow(later.conditionValueIndex, getNewPlace)
    if (later.conditionValueIndex === null) endCondition(later)
  }
}

/** The answer for which people type a text of their own. */
export function addOther(question: CampaignQuestion) {
  question.answers = [...(question.answers ?? []), { title: t('OTHER') }]
  question.otherIndex ||= question.answers.length
}

/** Explanations between the questions are not counted. */
export const getQuestionNumber = (questions: CampaignQuestion[], index: number) =>
  questions.slice(0, index + 1).filter(({ type }) => type?.type !== 'free_text').length

/** What a later question may depend on. */
export interface ConditionChoice {
  title: string
  answers: string[]
}

/** What can't be asked on a big screen goes: files, explanations and pictures. */
export function keepLiveQuestions(questions: CampaignQuestion[]) {
  const kept = questions.filter(({ type }) => isLiveKind(type?.type))
  followQuestions(kept, (place) => {
    const found = kept.indexOf(questions[place])
    return found < 0 ? null : found
  })
  for (const { answers = [] } of kept)
    for (const answer of answers) {
      delete answer.attachment
      delete answer.document
    }
  return kept
}
