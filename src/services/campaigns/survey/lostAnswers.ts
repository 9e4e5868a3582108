import { punctuate } from '@/core/translations/punctuation'
import type { CampaignQuestion } from '@/services/campaigns/records'
import { findSame, offersAnswers } from './sameQuestions'
import { findChoice, followAnswer, getMiddle, isAskedAlike, isKind, type Given } from './survey'

function nameChoice({ answers, otherIndex, otherIndexValue }: Given, index: number, value: unknown) {
  const own = index + 1 === otherIndex && otherIndexValue?.trim()
  const title = own || (answers?.[index]?.title ?? '')
  return typeof value === 'number' ? punctuate(title, ':', value) : title
}

/** What of an answer has no place in the question as it is asked by now, in words. */
function nameLost(given: Given, question?: CampaignQuestion) {
  const { answer, files } = given
  const now = question && isAskedAlike(given, question) ? question : null
  if (isKind(given, 'file')) return now ? [] : (files ?? []).map(({ name }) => name)
  if (answer === undefined || answer === null) return []
  if (offersAnswers(given))
    return Object.entries(typeof answer === 'object' ? answer : { [answer]: true })
      .filter(([index, value]) => value && (!now || findChoice(given, now, Number(index)) < 0))
      .map(([index, value]) => nameChoice(given, Number(index), value))
  // A slider stands in the middle until somebody moves it.
  if (isKind(given, 'range') && Number(answer) === getMiddle(given)) return []
  return now && followAnswer(given, now) !== undefined ? [] : [`${answer as string | number}`]
}

/** What somebody has written or chosen, and the questions as they are by now no longer ask or offer. */
export const findLostAnswers = (begun: Given[], questions: CampaignQuestion[]) =>
  begun
    .map((given, index) => ({
      title: given.title,
      text: nameLost(given, questions[findSame(given, index, questions)]).join('\n'),
    }))
    .filter(({ text }) => text.trim())
