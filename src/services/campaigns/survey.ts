import { copyRecord } from '@/services/copy'
import { toBody } from './body'
import type { ByPosition, Campaign, CampaignQuestion, QuestionKind } from './records'
import type { SurveyAnswers } from './submits'

/** What somebody has answered to one question. */
export type Given = Pick<CampaignQuestion, 'answer' | 'files' | 'otherIndexValue' | 'remaining_points'>

export const isKind = ({ type }: CampaignQuestion, ...kinds: QuestionKind[]) =>
  kinds.includes(type?.type as QuestionKind)

const isMissing = (value: unknown): value is null | undefined => value === undefined || value === null

/**
 * Copies the questions for the form, since the campaign may change while somebody writes. Answers from a draft are
 * filled in where the question is still the same.
 */
export function startAnswers(questions: CampaignQuestion[], begun: (Given & { title: string })[] = []) {
  return questions.map((question, index): CampaignQuestion => {
    const own = begun[index]
    return copyRecord(own?.title === question.title ? { ...question, ...own } : question)
  })
}

/**
 * In stored answers, the person's own text replaces the title of the "other" answer. For the form this restores the
 * title, and the text stays in its own field.
 */
export function nameOthers(stored: CampaignQuestion[] | null, questions?: CampaignQuestion[] | null) {
  const current = questions ?? []
  return (stored ?? current).map((question, index) => {
    const { title, answers } = current[index] ?? {}
    return question.otherIndexValue && title === question.title ? { ...question, answers } : question
  })
}

/** The answers alone, to be stored in a draft. */
export const getGiven = (questions: CampaignQuestion[]) =>
  questions.map(({ title, answer, files, otherIndexValue, remaining_points }) => {
    return { title, answer, files, otherIndexValue, remaining_points }
  })

const isTicked = ({ answer }: CampaignQuestion, position: number) =>
  !isMissing(answer) && typeof answer === 'object' && (answer as ByPosition<boolean>)[position] === true

function isShown(question: CampaignQuestion, questions: CampaignQuestion[], depth = 0): boolean {
  const { conditional, conditionQuestionIndex, conditionValueIndex } = question
  if (isMissing(conditionQuestionIndex) || conditional === false) return true
  const earlier = questions[conditionQuestionIndex]
  if (!earlier) return true // a question that was removed hides no other
  if (depth > questions.length || !isShown(earlier, questions, depth + 1)) return false
  const wanted = Number(conditionValueIndex)
  if (isKind(earlier, 'checkbox')) return isTicked(earlier, wanted)
  return isKind(earlier, 'radio') && !isMissing(earlier.answer) && Number(earlier.answer) === wanted
}

/** The questions whose conditions are met. */
export const getQuestionsFullyConditional = (questions: CampaignQuestion[]) =>
  questions.filter((question) => isShown(question, questions))

/** Deletes the answers of questions that are no longer shown, so that they are empty when shown again. */
export function forgetHidden(questions: CampaignQuestion[], shown: CampaignQuestion[]) {
  for (const question of questions) if (!shown.includes(question)) delete question.answer
}

/** Counted from 1, without the texts between the questions. */
export const getQuestionNumber = (question: CampaignQuestion, shown: CampaignQuestion[]) =>
  shown.filter((each) => !isKind(each, 'free_text')).indexOf(question) + 1

const getPoints = ({ answer }: CampaignQuestion) =>
  Object.entries((answer ?? {}) as ByPosition<number | null>).map(([position, points]) => ({
    position: Number(position),
    points: Number(points) || 0,
  }))
const sum = (entries: { points: number }[]) => entries.reduce((total, { points }) => total + points, 0)

export const getRemainingPoints = (question: CampaignQuestion) => (question.points ?? 0) - sum(getPoints(question))

/** Gives points to one answer. With sliders, at most those that the others have left. */
export function givePoints(question: CampaignQuestion, position: number, points: number | null) {
  const others = getPoints(question).filter((entry) => entry.position !== position)
  const most = (question.points ?? 0) - sum(others)
  const given = question.is_range ? Math.min(points ?? 0, most) : points
  question.answer = { ...((question.answer ?? {}) as ByPosition<number | null>), [position]: given }
  question.remaining_points = getRemainingPoints(question)
}

function isAnswered(question: CampaignQuestion) {
  const { answer, files } = question
  if (isKind(question, 'file')) return Boolean(files?.length)
  if (isMissing(answer)) return false
  if (isKind(question, 'checkbox')) return Object.values(answer).includes(true)
  if (isKind(question, 'text', 'long_text')) return String(answer).trim() !== ''
  return !isKind(question, 'division') || getRemainingPoints(question) === 0
}

export const submitIsAvailable = (shown: CampaignQuestion[]) =>
  shown.every((question) => !question.required || isKind(question, 'free_text') || isAnswered(question))

/** The middle of a scale, where its slider starts. */
export function getMiddle({ answers = [] }: CampaignQuestion) {
  const { min = 0, max = 0 } = answers[0] ?? {}
  return Number(min) + Math.round((Number(max) - Number(min)) / 2)
}

const trim = <Value>(value: Value) => (typeof value === 'string' ? value.trim() : value) as Value

/** Replaces the title of the "other" answer with the person's own text. */
function toSent(question: CampaignQuestion): CampaignQuestion {
  const { otherIndex, answers } = question
  const otherIndexValue = trim(question.otherIndexValue)
  const sent = { ...question, answer: trim(question.answer), ...(otherIndexValue && { otherIndexValue }) }
  if (!otherIndex || !otherIndexValue) return sent
  const named = answers?.map((answer, index) =>
    index === otherIndex - 1 ? { ...answer, title: otherIndexValue } : answer,
  )
  return { ...sent, answers: named }
}

/** The campaign with its answered questions, as it is sent. */
export function toSurveyAnswers(
  campaign: Campaign,
  questions: CampaignQuestion[],
  answer_anonymously?: boolean,
): SurveyAnswers {
  return { ...toBody(campaign), questions: questions.map(toSent), ...(campaign.anonymous && { answer_anonymously }) }
}
