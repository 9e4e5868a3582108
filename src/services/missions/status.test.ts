/*
 * Judges each mission by three functions at once: the button's label, the index of the next step
 * and whether it can be sent. A second table checks which restricted targets make somebody a
 * reviewer.
 */
import { expect, test } from 'vitest'
import type { UserRef } from '@/core/user/records'
import type { Mission, MissionStatus, MissionStep } from './records'
import { canBeSent, findNextStep, getActionLabel, isReviewer } from './status'

const user: UserRef = { id: 1 }
const step = (isAnswered: boolean, status?: MissionStatus): MissionStep => ({
  id: 1,
  title: 'a',
  user: isAnswered ? user : null,
  ...(status && { last_history: { status } }),
})
/**
 * An empty status is falsy, so hasStatus treats such a mission as having none. The default end
 * lies far ahead, so isExpired stays false unless a row passes a past date.
 */
const mission = (status: MissionStatus | '', steps: MissionStep[], end_at = '2999-01-01 10:00:00'): Mission => ({
  id: 1,
  title: 'a',
  steps,
  end_at,
  last_history: { status },
})

// The label follows the mission's own status, the index that of its steps. With VALIDATED and
// UPDATED steps the label stays MISSIONS_START_FIX, though no step is left and the mission can be
// sent.
test.each([
  ['START_MISSION', 0, mission('', [step(false), step(false)]), false],
  ['RESUME_MISSION', 1, mission('', [step(true), step(false)]), false],
  ['MISSIONS_VIEW', 1, mission('', [step(true), step(false)], '2001-01-01 10:00:00'), false],
  ['RESUME_MISSION', null, mission('', [step(true), step(true)]), true],
  ['MISSIONS_START_FIX', 1, mission('TO_BE_IMPROVED', [step(true, 'VALIDATED'), step(true, 'TO_BE_IMPROVED')]), false],
  ['MISSIONS_START_FIX', null, mission('TO_BE_IMPROVED', [step(true, 'VALIDATED'), step(true, 'UPDATED')]), true],
  ['MISSIONS_VIEW', null, mission('VALIDATED', [step(true, 'VALIDATED')]), true],
])('%s leads to the step %s', (label, next, given, isReady) => {
  // Passing false keeps the default isReviewer() from running, so the label doesn't depend on who
  // is signed in.
  expect([getActionLabel(given, false), findNextStep(given), canBeSent(given)]).toEqual([label, next, isReady])
})

// Zero counts as a number and as text, but '' doesn't: a plain Number('') gives 0 and would break
// the third row.
test.each([
  [0, true],
  ['0', true],
  ['', false],
  ['4', false],
])('whoever manages missions for "%s" reviews them all: %s', (target, expected) => {
  expect(isReviewer({ id: 1, campaign_restricted_targets: { ROLE_MISSION: target } })).toBe(expected)
})
