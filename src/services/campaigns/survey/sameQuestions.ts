import type { CampaignFormInput, CampaignQuestion } from '@/services/campaigns/records'

/** A question, an answer that it offers, or a field of a form. */
interface Entry {
  id?: number | string
  title?: string | null
  label?: string | null
}

type Step = Entry & { answers?: Entry[] }

/** By its id, an entry is found again wherever it has moved, and whoever has corrected its words. */
export const createId = () => Math.random().toString(36).slice(2)

/** Ids that are always the same, for what a new form begins with: a draft is taken up again on another new form. */
export const withFixedIds = <Kind extends Entry & { answers?: Entry[] }>(entries: Kind[]) =>
  entries.map((entry, index) => ({
    ...entry,
    id: `q${index + 1}`,
    ...(entry.answers && {
      answers: entry.answers.map((answer, answerIndex) => ({ ...answer, id: `q${index + 1}a${answerIndex + 1}` })),
    }),
  }))

const wordsOf = ({ title, label }: Entry) => title ?? label ?? ''

/**
 * Where an entry stands in another version of its list, or -1. Some servers keep no ids: then its words tell. Where both
 * have one, the same words under another id are something new.
 */
export function findSame(entry: Entry, index: number, list: Entry[]) {
  const found = entry.id == null ? -1 : list.findIndex(({ id }) => String(id) === String(entry.id))
  if (found >= 0) return found
  const isSame = (other: Entry) => (entry.id == null || other.id == null) && wordsOf(entry) === wordsOf(other)
  return list[index] && isSame(list[index]) ? index : list.findIndex(isSame)
}

/** Quizzes don't say their kind: each question has a choice of answers. */
export const offersAnswers = ({ type }: Pick<CampaignQuestion, 'type'>) =>
  !type || ['checkbox', 'radio', 'division'].includes(type.type)

const limitsOf = ({ type, points, answers }: CampaignQuestion) =>
  [type?.type, ...[points, answers?.[0]?.min, answers?.[0]?.max].map((limit) => Number(limit) || 0)].join()

/** Whether an answer means the same for both versions of a question. */
export function isSameQuestion(one: CampaignQuestion, other: CampaignQuestion) {
  if (limitsOf(one) !== limitsOf(other)) return false
  if (!offersAnswers(one)) return true
  const [answers, others] = [one.answers ?? [], other.answers ?? []]
  // People put their own words in the place of "other".
  const isSame = (index: number) => index + 1 === one.otherIndex || findSame(answers[index], index, others) === index
  return answers.length === others.length && answers.every((_answer, index) => isSame(index))
}

const areSame = <Kind extends Entry>(
  some: Kind[] | null | undefined,
  others: Kind[] | null | undefined,
  isSame: (one: Kind, other: Kind) => boolean,
) => {
  const [known, given] = [some ?? [], others ?? []]
  const isThere = (entry: Kind, index: number) => findSame(entry, index, given) === index && isSame(entry, given[index])
  return known.length === given.length && known.every(isThere)
}

/** Whether the same is asked in the same order. Words may have been corrected. */
export const areSameQuestions = (some?: CampaignQuestion[] | null, others?: CampaignQuestion[] | null) =>
  areSame(some, others, isSameQuestion)

export const areSameFields = (some?: CampaignFormInput[], others?: CampaignFormInput[]) =>
  areSame(some, others, (one, other) => one.type.type === other.type.type)

const haveMoved = (some: Entry[], others: Entry[]) =>
  some.length !== others.length || some.some((entry, index) => ![-1, index].includes(findSame(entry, index, others)))

/** Whether a mission has the same steps and answers in the same order. They have no ids: words may have been corrected. */
export const areSameSteps = (some: Step[] = [], others: Step[] = []) =>
  !haveMoved(some, others) && some.every(({ answers = [] }, index) => !haveMoved(answers, others[index].answers ?? []))
