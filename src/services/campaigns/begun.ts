import type { Campaign, CampaignQuestion } from './records'
import { areSameQuestions, areSameSteps, withFixedIds } from './survey/sameQuestions'

/** What people take part under, and are paid for it: the same for everybody. */
export const fixed = [
  ...(['reward', 'reward_share', 'social_network_reward', 'reward_by_opportunity', 'socialNetworks'] as const),
  ...(['anonymous', 'is_event', 'opportunity', 'email_opportunity', 'has_coupon'] as const),
]

/** A stored campaign, or one in a form. */
type Version = Partial<Pick<Campaign, 'questions' | 'startDate' | 'endDate'>> & {
  status?: unknown
  steps?: Parameters<typeof areSameSteps>[0]
} & { [name in (typeof fixed)[number]]?: unknown }

/** Forms, bodies and records put different things in the place of nothing. */
const toText = (value: unknown) =>
  Array.isArray(value)
    ? value
        .flatMap(({ name, checked }: { name: string; checked?: boolean }) => (checked ? name : []))
        .sort()
        .join()
    : String(value || '')

/** Who has been asked a question, whether they could leave it out, and how it was explained to them. */
function getTerms({ required, answers, ...question }: CampaignQuestion) {
  const { conditional, conditionQuestionIndex, conditionValueIndex } = question
  const isConditional = conditional !== false && conditionQuestionIndex != null
  const condition = isConditional ? [conditionQuestionIndex, conditionValueIndex] : []
  return JSON.stringify([Boolean(required), condition.map(String), answers?.[0]?.explanations?.trim() ?? ''])
}

const isUnnamed = ({ id, answers = [] }: CampaignQuestion) => [{ id }, ...answers].every((entry) => entry.id == null)

/** Where a server keeps no ids, other words in the same place are a correction, as in the steps of missions. */
const areSameByPlace = (now: CampaignQuestion[], changed: CampaignQuestion[]) =>
  areSameSteps(now, changed) && areSameQuestions(withFixedIds(now), withFixedIds(changed))

function isSameSurvey(now: Version['questions'], changed: Version['questions']) {
  const [known, given] = [now ?? [], changed ?? []]
  const areSame = given.every(isUnnamed) ? areSameByPlace : areSameQuestions
  return areSame(known, given) && known.every((question, index) => getTerms(question) === getTerms(given[index]))
}

type Ending = Pick<Version, 'status' | 'endDate'>

/**
 * A closed mission that gets a later end goes on until then. One that was closed before its end may get an earlier one, so
 * that it can expire sooner. `now` is written like the dates.
 */
export const isReopened = (before: Ending, { status, endDate }: Ending, now: string) =>
  Number(status) === 3 && Boolean(endDate) && [now, before.endDate ?? ''].every((date) => String(endDate) > date)

/** Why a campaign that has begun can't be changed like this, as the key of a text. Nothing when it can. */
export function findFixed(now: Version, changed: Version, hasParticipants: boolean) {
  const isKept = (name: keyof Version) => changed[name] === undefined || toText(now[name]) === toText(changed[name])
  if (changed.startDate && Number(now.status) > 1 && !isKept('startDate')) return 'UI_CAMPAIGN_STARTED'
  if (!hasParticipants) return undefined
  if (changed.questions !== undefined && !isSameSurvey(now.questions, changed.questions)) return 'UI_QUESTIONS_ANSWERED'
  if (changed.steps && !areSameSteps(now.steps, changed.steps)) return 'UI_STEPS_BEGUN'
  return fixed.every(isKept) ? undefined : 'UI_CAMPAIGN_BEGUN'
}
