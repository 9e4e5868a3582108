import type { CampaignQuestion } from '@/services/campaigns/records'

type Reference = number | null | undefined
interface Holder {
  questions?: CampaignQuestion[] | null
}

/** The id is marked, since some servers send an index as text. */
function toId(index: Reference, entries: { id?: number | string }[] = [], first = 0) {
  const id = index == null ? null : entries[Number(index) - first]?.id
  return id == null ? index : (`#${id}` as unknown as number)
}

/** Returns -1 if the entry is gone. */
function toIndex(reference: Reference, entries: { id?: number | string }[] = []) {
  const isNamed = `${reference}`.startsWith('#')
  return isNamed ? entries.findIndex(({ id }) => `${reference}` === `#${id}`) : reference
}

const change = <Model extends Holder>(
  model: Model,
  convert: (question: CampaignQuestion, index: number, all: CampaignQuestion[]) => Partial<CampaignQuestion>,
): Model =>
  model.questions
    ? {
        ...model,
        questions: model.questions.map((question, ...more) => ({ ...question, ...convert(question, ...more) })),
      }
    : model

/**
 * Questions refer to each other, and to answers, by place. While the changes of two people are joined, places move:
 * until then, references name ids.
 */
export const nameReferences = <Model extends Holder>(model: Model) =>
  change(
    model,
    ({ conditionQuestionIndex: index, conditionValueIndex, otherIndex, correct, answers }, _index, all) => ({
      conditionQuestionIndex: toId(index, all),
      conditionValueIndex: toId(conditionValueIndex, index == null ? [] : all[Number(index)]?.answers),
      otherIndex: toId(otherIndex, answers, 1),
      correct: toId(correct, answers),
    }),
  )

export const resolveReferences = <Model extends Holder>(model: Model) =>
  change(model, (question, index, all) => {
    const conditionIndex = toIndex(question.conditionQuestionIndex, all)
    const value = toIndex(question.conditionValueIndex, conditionIndex == null ? [] : all[conditionIndex]?.answers)
    const [other, correct] = [question.otherIndex, question.correct].map((each) => toIndex(each, question.answers))
    // A condition is open again if its question or answer is gone, or if the question now comes later.
    const isOpen = conditionIndex != null && (conditionIndex < 0 || conditionIndex >= index)
    return {
      conditionQuestionIndex: isOpen ? null : conditionIndex,
      conditionValueIndex: isOpen || value === -1 ? null : value,
      otherIndex: other === question.otherIndex ? other : other! + 1 || null,
      correct: correct === -1 ? null : correct,
    }
  })
