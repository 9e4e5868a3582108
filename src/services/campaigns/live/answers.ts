/*
 * Prepares, checks and words the answer that a person gives to a live question. The form of the
 * answer depends on the kind: a position for a radio, a map from positions to booleans for a
 * checkbox or to points for a division, and a plain value otherwise. Preparing returns a new
 * question and leaves the given one as it was.
 */
import { t } from '@/core/translations/translate'
import type { ByPosition, CampaignQuestion } from '@/services/campaigns/records'
import { getRemainingPoints, isKind } from '@/services/campaigns/survey/survey'

/**
 * Null stands for an answer without points: the check skips it, and shareOut turns it into 0.
 */
type Points = ByPosition<number | null>

/** The question before it is answered: sliders stand at 0. */
export function begin(question: CampaignQuestion): CampaignQuestion {
  const fresh = { ...question, is_answered: false }
  // Must happen before shareOut, which would otherwise keep the earlier points.
  delete fresh.answer
  return isKind(question, 'division') && question.is_range ? shareOut(fresh) : fresh
}

/** Fills in 0 for the answers that got no points. */
export function shareOut(question: CampaignQuestion): CampaignQuestion {
  const given = (question.answer ?? {}) as Points
  // Goes by the question's answers, so each gets a number: { 1: 4 } with three answers becomes {
  // 0: 0, 1: 4, 2: 0 }.
  const points = (question.answers ?? []).map((_, position) => [position, Number(given[position]) || 0])
  return { ...question, answer: Object.fromEntries(points) }
}

/** What keeps an answer from being sent. */
export function findMissingAnswer(question: CampaignQuestion) {
  const answer = question.answer ?? ''
  // False means that nothing is missing. The first two checks otherwise give the key of a text,
  // the last one a translated text.
  if (isKind(question, 'checkbox')) return !Object.values(answer).includes(true) && 'UI_MAKE_CHOICE'
  // Compared as a string, so that 0 counts as an answer, be it a number on a scale or the first
  // choice.
  if (!isKind(question, 'division'))
    return String(answer).trim() === '' && (isKind(question, 'radio') ? 'UI_MAKE_CHOICE' : 'UI_FILL_IN')
  const given = Object.values(answer as Points).filter((points) => points !== null)
  // Not all points must be given, but no more than there are: 4 of 10 will do, 7 and 4 won't.
  const isShared = given.length > 0 && given.every((points) => points >= 0) && getRemainingPoints(question) >= 0
  return !isShared && t('UI_SHARE_OUT_X_POINTS', { points: question.points ?? 0 })
}

export const isSubmittable = (question: CampaignQuestion) => !question.is_answered && !findMissingAnswer(question)

/** The person's answer as a text. */
export function getAnswer(question: CampaignQuestion) {
  const { answer, answers = [], points: total = 0 } = question
  // Tested against undefined and null because 0 is a real answer.
  if (answer === undefined || answer === null) return ''
  if (isKind(question, 'radio')) return answers[Number(answer)]?.title ?? ''
  if (isKind(question, 'checkbox'))
    return answers.flatMap(({ title }, position) => ((answer as ByPosition<boolean>)[position] ? title : [])).join(', ')
  if (!isKind(question, 'division')) return String(answer)
  const given = answer as Points
  return answers
    .flatMap(({ title }, position) => {
      // Answers missing from the map are left out of the text, while one that holds null is listed
      // with 0 points.
      const points = given[position] ?? 0
      return position in given ? `${title} = ${t('LIVE_CAMPAIGN_QUESTION_DIVISION_X_POINTS', { points, total })}` : []
    })
    .join(', ')
}
