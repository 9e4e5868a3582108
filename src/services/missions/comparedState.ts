import type { Mission, MissionStep } from './records'

/** What a verdict on a step rests on: the store's answer, and the verdicts of colleagues. */
export const toStepState = ({ answer, answer_files = [], user, last_history }: MissionStep) => [
  user ? answer : null,
  answer_files.map(({ id }) => Number(id)).sort((one, other) => one - other),
  Boolean(user),
  last_history?.status || null,
]

export const toMissionState = ({ last_history, steps = [] }: Mission) => [
  last_history?.status || null,
  steps.map(toStepState),
]
