/*
 * Derives from the status, answers and end of a mission what its button says, which step comes
 * next and who may still act. Statuses become slugs, which isStatus compares; the other rules
 * build on it and on hasStatus. The end date counts just for missions without a status: once there
 * is one, it decides instead. Nothing is stored, so each answer holds for the given records and
 * the present time.
 */
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import type { Reviewing } from '@/core/user/permissions'
import type { Mission, MissionStep, WithStatus } from './records'

const slugs = {
  WAITING_FOR_REVIEW: 'review',
  UPDATED: 'updated',
  TO_BE_IMPROVED: 'improved',
  VALIDATED: 'validated',
  TIMEOUT: 'timeout',
} as const
type StatusSlug = (typeof slugs)[keyof typeof slugs]

/**
 * The cast doesn't check anything: null, undefined or '' matches no key and gives undefined.
 */
export const toSlug = (status?: string | null): StatusSlug | undefined => slugs[status as keyof typeof slugs]

type Record = WithStatus | null | undefined
export const hasStatus = (record: Record) => Boolean(record?.last_history?.status)
export function isStatus(record: Record, wanted: StatusSlug | StatusSlug[]) {
  const slug = toSlug(record?.last_history?.status)
  return slug !== undefined && [wanted].flat().includes(slug)
}
/**
 * Also true for a record without a status, which lets a fresh mission pass in isOpen and a fresh
 * step in isAnswerable.
 */
const unlessStatus = (record: Record, unwanted: StatusSlug | StatusSlug[]) => !isStatus(record, unwanted)

export const isReviewer = (person?: Reviewing | null) => User.isReviewer(person)

export const isAnswered = ({ user }: MissionStep) => Boolean(user)
export const isJudged = (step: MissionStep) => isStatus(step, ['validated', 'improved'])
/**
 * A mission without an end never expires.
 */
export const isExpired = ({ end_at }: Pick<Mission, 'end_at'>) =>
  Boolean(end_at) && toMoment(end_at).isBefore(toMoment())

/**
 * A status outweighs the answer: an answered step that is TO_BE_IMPROVED blocks sending until it
 * is UPDATED. The length is checked because every() is true for an empty list.
 */
export const canBeSent = ({ steps = [] }: Mission) =>
  steps.length > 0 &&
  steps.every((step) => (hasStatus(step) ? isStatus(step, ['updated', 'validated']) : isAnswered(step)))

/** The text of the button on a mission's card. */
export function getActionLabel(mission: Mission, reviews = isReviewer()) {
  if (reviews) return 'MISSIONS_VIEW'
  if (hasStatus(mission)) return isStatus(mission, 'improved') ? 'MISSIONS_START_FIX' : 'MISSIONS_VIEW'
  // Comes after the status check, so a mission to be improved keeps its MISSIONS_START_FIX button
  // past its end.
  if (isExpired(mission)) return 'MISSIONS_VIEW'
  return mission.steps?.some(isAnswered) ? 'RESUME_MISSION' : 'START_MISSION'
}

const isBroken = (step: MissionStep) => isStatus(step, 'improved')
/**
 * Gives a position in the list, not a step's id. Null instead of -1 lets findNextStep fall back
 * with ??, which keeps a valid index 0.
 */
const find = ({ steps = [] }: Mission, isMeant: (step: MissionStep) => boolean) => {
  const index = steps.findIndex(isMeant)
  return index < 0 ? null : index
}
/** The step with which the store should continue; null when all are done. */
export const findNextStep = (mission: Mission) =>
  isStatus(mission, 'improved')
    ? (find(mission, isBroken) ?? find(mission, (step) => !hasStatus(step) && !isAnswered(step)))
    : (find(mission, (step) => !isAnswered(step)) ?? find(mission, isBroken))
export const findStepToReview = (mission: Mission) => find(mission, (step) => !isJudged(step))

/** In these states, neither the store nor its reviewer can change anything. */
const closed: StatusSlug[] = ['validated', 'timeout']
export const isClosed = (mission: Mission) => isStatus(mission, closed)
/**
 * While a mission waits for review the store can't change it, but isReviewable still holds if it
 * has a submit_level.
 */
const fixed: StatusSlug[] = [...closed, 'review']
/** Whether the store may carry it out now. */
export const isOpen = (mission: Mission) =>
  Boolean(mission.submit_level) && unlessStatus(mission, fixed) && (hasStatus(mission) || !isExpired(mission))
/** Whether it is too late for the store. */
export const hasEnded = (mission: Mission) =>
  isStatus(mission, 'timeout') || (!hasStatus(mission) && isExpired(mission))
/** Whether the store may answer the step now. */
export const isAnswerable = (mission: Mission, step: MissionStep) => isOpen(mission) && unlessStatus(step, fixed)
/**
 * A mission sent back for improvement can't be reviewed until its status changes; one without a
 * status can.
 */
export const isReviewable = (mission: Mission) =>
  Boolean(mission.submit_level) && unlessStatus(mission, ['improved', ...closed])

export function mayComment(mission: Mission, step: MissionStep, reviews: boolean) {
  if (!mission.submit_level || isClosed(mission)) return false
  // Reviewers skip the conditions below, so they may comment on a step without an answer, but not
  // in a closed mission.
  if (reviews) return true
  // Existing comments keep the exchange available to the store even where allowCommentSystem is
  // off.
  const isOffered = step.allowCommentSystem || Boolean(step.comments?.length)
  return isOffered && isAnswered(step) && unlessStatus(step, ['validated', 'review']) && unlessStatus(mission, 'review')
}
