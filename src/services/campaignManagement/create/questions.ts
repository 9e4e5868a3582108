import { t } from '@/core/translations/translate'
import type { CampaignQuestion, QuestionAnswer } from '@/services/campaigns/records'
import { isLiveKind, newAnswer } from './options'

/** Where an entry of a list stands after the list was changed; null once it is gone. */
export type NewIndex = (index: number) => number | null

const follow = (index: number | null | undefined, getNewIndex: NewIndex) => (index == null ? null : getNewIndex(index))

const noCondition = { conditional: false, conditionQuestionIndex: null, conditionValueIndex: null }

export const hasChoices = ({ type }: CampaignQuestion) => type?.type === 'checkbox' || type?.type === 'radio'

/** Whether people could choose an answer that says nothing. Some questions take pictures in place of a text. */
export const isWordless = ({ title, document }: Partial<QuestionAnswer>, takesPictures = false) =>
  !title?.trim() && !(takesPictures && document)

export const lacksWords = (answers: Partial<QuestionAnswer>[] = [], takesPictures = false) =>
  !answers.length || answers.some((answer) => isWordless(answer, takesPictures))

/** What keeps the slider from moving. The first answer holds its limits; one that is missing is asked for, not guessed. */
export function findRangeFaults({ answers }: CampaignQuestion) {
  const { min, max } = answers?.[0] ?? {}
  const [low, high] = [min, max].map((limit) => (limit == null || limit === '' ? NaN : Number(limit)))
  return {
    min: isNaN(low) && 'UI_FILL_IN',
    max: isNaN(high) ? 'UI_FILL_IN' : low >= high && 'UI_RANGE_NEEDS_ROOM',
  }
}

/** Whether there is nothing to share out among its answers. */
export const lacksPoints = ({ type, points }: CampaignQuestion) => type?.type === 'division' && !(Number(points) > 0)

/** Updates the conditions after questions have moved. One whose question now comes later, or is gone, is open again. */
export function followQuestions(questions: CampaignQuestion[], getNewIndex: NewIndex) {
  for (const [index, question] of questions.entries()) {
    if (question.conditionQuestionIndex == null) continue
    const conditionIndex = getNewIndex(question.conditionQuestionIndex)
    const isBefore = conditionIndex !== null && conditionIndex < index
    question.conditionQuestionIndex = isBefore ? conditionIndex : null
    if (!isBefore) question.conditionValueIndex = null
  }
}

/**
 * Updates everything that refers to an answer by its position: "other", the right answer, and conditions of later
 * questions.
 */
export function followAnswers(questions: CampaignQuestion[], index: number, getNewIndex: NewIndex) {
  const question = questions[index]
  if (question.correct != null) question.correct = getNewIndex(question.correct)
  if (question.otherIndex) {
    const other = getNewIndex(question.otherIndex - 1)
    question.otherIndex = other === null ? null : other + 1
  }
  for (const later of questions) {
    if (later.conditionQuestionIndex !== index || later.conditionValueIndex == null) continue
    later.conditionValueIndex = follow(later.conditionValueIndex, getNewIndex)
  }
}

/** The first answer also holds the texts about the whole question: moves them if another answer becomes the first. */
export function keepLegends(before?: QuestionAnswer, now?: QuestionAnswer) {
  if (!before || !now) return
  const { min, max, explanations } = before
  for (const member of ['min', 'max', 'explanations'] as const) delete before[member]
  Object.assign(now, { min, max, explanations })
}

function canComeTrue(
  { conditionQuestionIndex: index, conditionValueIndex: answer }: CampaignQuestion,
  questions: CampaignQuestion[],
) {
  const earlier = index == null ? undefined : questions[index]
  return answer != null && Boolean(earlier && hasChoices(earlier))
}

/** Whether it was made conditional, but nobody has said yet on what it depends. */
export const lacksCondition = (question: CampaignQuestion, questions: CampaignQuestion[]) =>
  Boolean(question.conditional) && !canComeTrue(question, questions)

/**
 * A condition without an answer to wait for would hide its question from everybody. One that was switched off goes as
 * well: servers that leave out `false` would bring it back.
 */
export function dropVainCondition(question: CampaignQuestion, questions: CampaignQuestion[]): CampaignQuestion {
  const { conditional, conditionQuestionIndex: index } = question
  if (index == null && !conditional) return question
  return conditional !== false && canComeTrue(question, questions) ? question : { ...question, ...noCondition }
}

/** Adds an answer for which people can type their own text. */
export function addOther(question: CampaignQuestion) {
  question.answers = [...(question.answers ?? []), newAnswer(t('OTHER'))]
  question.otherIndex ||= question.answers.length
}

/** Explanations between the questions are not counted. */
export const getQuestionNumber = (questions: CampaignQuestion[], index: number) =>
  questions.slice(0, index + 1).filter(({ type }) => type?.type !== 'free_text').length

/** A question or answer that a later question may depend on. */
export interface ConditionChoice {
  title: string
  answers: string[]
}

/** Removes what can't be asked live: files, explanations and pictures. */
export function keepLiveQuestions(questions: CampaignQuestion[]) {
  const kept = questions.filter(({ type }) => isLiveKind(type?.type))
  followQuestions(kept, (index) => {
    const found = kept.indexOf(questions[index])
    return found < 0 ? null : found
  })
  for (const question of kept) if (lacksCondition(question, kept)) Object.assign(question, noCondition)
  for (const { answers = [] } of kept)
    for (const answer of answers) {
      delete answer.attachment
      delete answer.document
    }
  return kept
}
