import type { CampaignQuestion } from '@/services/campaigns/records'
import { findSame, isSameQuestion } from '@/services/campaigns/survey/sameQuestions'
import { findChanges, type Changes } from '@/services/differences'
import type { CampaignModel } from './records'

const find = (question: CampaignQuestion, questions?: CampaignQuestion[] | null) =>
  question.id == null ? undefined : questions?.find(({ id }) => id === question.id)

/** A question that a colleague has deleted stays if this person has written in it: it counts as their own. */
export function keepOwnQuestions(changes: Changes | null, { questions }: CampaignModel): Changes | null {
  const [before, after] = [changes?.before, changes?.after].map((fields) => fields?.questions as CampaignQuestion[])
  if (!changes || !before || !after) return changes
  const isOwn = (question: CampaignQuestion) => {
    const written = find(question, after)
    return !find(question, questions) && written && findChanges(question, written)
  }
  return { ...changes, before: { ...changes.before, questions: before.filter((question) => !isOwn(question)) } }
}

/** Once people have answered, only the words of questions can change: the rest stays as it is. */
export function keepQuestions(now: CampaignModel, changed: CampaignModel): CampaignModel {
  const questions = now.questions?.map((question, nth) => {
    const own = changed.questions?.[findSame(question, nth, changed.questions)]
    const { required, conditional, conditionQuestionIndex, conditionValueIndex } = question
    if (!own || !isSameQuestion(question, own)) return question
    const answers = question.answers?.map((answer, index) => {
      return { ...answer, ...own.answers?.[index], explanations: answer.explanations }
    })
    return { ...own, required, conditional, conditionQuestionIndex, conditionValueIndex, answers }
  })
  return { ...changed, questions }
}
