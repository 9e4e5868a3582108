import { t } from '@/core/translations/translate'
import { copyRecord } from '@/services/copyRecord'
import { toBody } from '@/services/campaigns/body'
import type { ByPosition, Campaign, CampaignQuestion, GivenAnswer, QuestionKind } from '@/services/campaigns/records'
import { findSame, offersAnswers } from './sameQuestions'
import type { SurveyAnswers } from '@/services/campaigns/submits'

/** What somebody has answered to one question, and what was asked then. */
export type Given = Pick<
  CampaignQuestion,
  'id' | 'title' | 'type' | 'points' | 'answers' | 'otherIndex' | 'answer' | 'files' | 'otherIndexValue'
>

export const isKind = ({ type }: CampaignQuestion, ...kinds: QuestionKind[]) =>
  kinds.includes(type?.type as QuestionKind)

const kinds: QuestionKind[] = ['checkbox', 'radio', 'text', 'long_text', 'range', 'division', 'file', 'free_text']
/** Whoever is asked in a way that came after this client answers in words. */
export const isWritten = (question: CampaignQuestion) =>
  isKind(question, 'text', 'long_text') || !isKind(question, ...kinds)

const isMissing = (value: unknown): value is null | undefined => value === undefined || value === null

/** Whoever has chosen an answer has named its index, which may be another one by now, or -1. */
export function findChoice({ answers, otherIndex }: Given, question: CampaignQuestion, index: number) {
  // People put their own words in the place of "other".
  if (index + 1 === otherIndex) return (question.otherIndex ?? 0) - 1
  return answers?.[index] ? findSame(answers[index], index, question.answers ?? []) : -1
}

function followChoice(given: Given, question: CampaignQuestion) {
  const { answer, answers } = given
  if (isMissing(answer) || !answers) return answer
  if (typeof answer !== 'object') {
    const index = findChoice(given, question, Number(answer))
    return index < 0 ? undefined : index
  }
  const followed = Object.entries(answer).map(
    ([index, value]) => [findChoice(given, question, Number(index)), value] as const,
  )
  return Object.fromEntries(followed.filter(([index]) => index >= 0)) as GivenAnswer
}

/** An answer of another kind means nothing here. */
export const isAskedAlike = ({ type }: Given, question: CampaignQuestion) => !type || type.type === question.type?.type

export function followAnswer(given: Given, question: CampaignQuestion) {
  if (offersAnswers(question)) return followChoice(given, question)
  const { min, max } = question.answers?.[0] ?? {}
  const isOutside = Number(given.answer) < Number(min) || Number(given.answer) > Number(max)
  return isKind(question, 'range') && isOutside ? undefined : given.answer
}

/**
 * Copies the questions for the form, since the campaign may change while somebody writes. What they have answered
 * before stays with its question.
 */
export function startAnswers(questions: CampaignQuestion[], begun: Given[] = []) {
  return questions.map((question, index): CampaignQuestion => {
    const given = begun[findSame(question, index, begun)]
    if (!given || !isAskedAlike(given, question)) return copyRecord(question)
    const { files, otherIndexValue } = given
    const answered = { ...question, answer: followAnswer(given, question), files, otherIndexValue }
    const isShared = isKind(question, 'division') && !isMissing(answered.answer)
    return copyRecord({ ...answered, ...(isShared && { remaining_points: getRemainingPoints(answered) }) })
  })
}

/** What is to be stored in a draft. */
export const getGiven = (questions: CampaignQuestion[]) =>
  questions.map(({ id, title, type, points, answers, otherIndex, answer, files, otherIndexValue }): Given => {
    return { id, title, type, points, answers, otherIndex, answer, files, otherIndexValue }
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

/** Gives points to one answer, never less than none. With sliders, at most those that the others have left. */
export function givePoints(question: CampaignQuestion, position: number, points: number | null) {
  const others = getPoints(question).filter((entry) => entry.position !== position)
  const most = (question.points ?? 0) - sum(others)
  const given = question.is_range ? Math.min(points ?? 0, most) : points && Math.max(points, 0)
  question.answer = { ...((question.answer ?? {}) as ByPosition<number | null>), [position]: given }
  question.remaining_points = getRemainingPoints(question)
}

function isAnswered(question: CampaignQuestion) {
  const { answer, files } = question
  if (isKind(question, 'file')) return Boolean(files?.length)
  if (isMissing(answer)) return false
  if (isKind(question, 'checkbox')) return Object.values(answer).includes(true)
  if (isWritten(question)) return String(answer).trim() !== ''
  return !isKind(question, 'division') || getRemainingPoints(question) === 0
}

/** What a question still asks for, if it needs an answer. No question takes more points than it has. */
export function findMissingAnswer(question: CampaignQuestion) {
  const isSurplus = isKind(question, 'division') && getRemainingPoints(question) < 0
  if (!isSurplus && (!question.required || isKind(question, 'free_text') || isAnswered(question))) return false
  if (isKind(question, 'division')) return t('UI_SHARE_OUT_X_POINTS', { points: question.points ?? 0 })
  if (isKind(question, 'file')) return 'UI_ADD_FILE_FIRST'
  return isWritten(question) ? 'UI_FILL_IN' : 'UI_MAKE_CHOICE'
}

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

/** What was written for a question stays in the form when the question vanishes. Nobody else reads it. */
function withoutHidden(questions: CampaignQuestion[]) {
  const shown = getQuestionsFullyConditional(questions)
  const empty = { answer: undefined, files: undefined, otherIndexValue: undefined, remaining_points: undefined }
  return questions.map((question) => (shown.includes(question) ? question : { ...question, ...empty }))
}

/** The campaign with its answered questions, as it is sent. */
export function toSurveyAnswers(
  campaign: Campaign,
  questions: CampaignQuestion[],
  answer_anonymously?: boolean,
): SurveyAnswers {
  return {
    ...toBody(campaign),
    questions: withoutHidden(questions).map(toSent),
    ...(campaign.anonymous && { answer_anonymously }),
  }
}
