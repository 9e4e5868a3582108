/*
 * Sends a reviewer's verdict on one step, on the whole realization, or on all steps and then the
 * whole. Each verdict goes through `act`, which gets what the reviewer has seen and hands a state
 * to `send`, to be posted with the verdict. Remarks leave before the verdict they belong to, so a
 * failure in `explain` keeps the verdict back. A refusal goes to `renew`, which shows the mission
 * as it is by now.
 */
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import { toMissionState, toStepState } from '@/services/missions/comparedState'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import { MissionCampaignSubmit } from '@/services/missions/missionSubmits'
import type { Mission, Verdict } from '@/services/missions/records'
import { Missions } from '@/components/missions/missions'
import { getMissionTitle } from './title'
import { explain, isHere, isInDialog, readWork, renew } from './work'

/** A step as the reviewer reads it. */
const seeStep = (mission: Mission, index: number, status: Verdict) =>
  see(mission.steps![index], toStepState, {
    // There is no request for a single step here: the whole mission is read and the step at the
    // same index taken from it.
    load: async () => (await readWork(mission))?.steps?.[index],
    isDone: (now) => now.last_history?.status === status,
  })

/** Nobody gives another verdict while the remark to this one is on its way. */
export function judgeStep(mission: Mission, index: number, status: Verdict, seen = seeStep(mission, index, status)) {
  const step = mission.steps![index]
  const submitLevelId = mission.submit_level!.id
  return act(step, 'judge', {
    seen,
    // When `explain` throws, for instance because somebody else has signed in meanwhile, nothing
    // is posted.
    async send(state) {
      await explain(mission, step, status, seen)
      const verdict = { missionId: mission.id, stepIndex: index, submitLevelId, status }
      return MissionCampaignSubmit.reviewMissionCampaignSubmit(verdict, state)
    },
    // A reply without a history entry still leaves the step showing the verdict just given.
    settle: (stored) => (step.last_history = stored?.last_history ?? { status }),
    refused: renew(mission),
  })
}

/** What waits beside a step can't be said once the whole has left. */
async function explainSteps(mission: Mission) {
  // One after the other, as each may open a prompt. Without a status, only steps with an unsent
  // draft get one.
  for (const step of mission.steps ?? []) await explain(mission, step)
}

export function judgeRealization(mission: Mission, nextStatus: Verdict) {
  const seen = see(mission, toMissionState, {
    load: () => readWork(mission),
    isDone: (now) => now.last_history?.status === nextStatus,
  })
  return act(mission, 'judge', {
    seen,
    async send(state) {
      await explainSteps(mission)
      await explain(mission, null, nextStatus, seen)
      const verdict = { missionId: mission.id, levelId: mission.submit_level!.id, nextStatus }
      return MissionCampaign.postMissionCampaignHistoryToImproveOrValidate(verdict, state)
    },
    settle(entry) {
      mission.last_history = entry ?? { status: nextStatus }
      Missions.showVerdict(mission, nextStatus) // in its place: the next store's work stays where it is
      // The reviewer may have moved on before the reply came; closing or navigating now would take
      // away what they are looking at.
      if (!isHere(mission)) return
      if (isInDialog(mission)) Modal.close('mission')
      const areWaiting = Missions.realizations.some(({ status }) => status === 'WAITING_FOR_REVIEW')
      // Once nothing listed waits, what has come meanwhile takes its place.
      go('auth.missions.dashboard.inbox', {}, { reload: areWaiting ? false : 'list', inherit: true, replace: true })
    },
    refused: renew(mission),
  })
}

const pace = 350
/** Validates step after step, and the mission once all of them are. */
export async function validateAll(mission: Mission) {
  // Made before the question is asked. The default of `judgeStep` would be made only at each
  // step's turn, after the reviewer has agreed.
  const seen = mission.steps!.map((_, index) => seeStep(mission, index, 'VALIDATED'))
  const question = {
    title: t('VALID_REALIZATION'),
    subject: getMissionTitle(mission, null),
    text: t('UI_APPROVE_ALL_TEXT'),
    button: { label: t('UI_APPROVE_ALL'), classes: ['bold'] },
    cancelButtonLabel: t('POST_DIALOG_CLOSE'),
  }
  const { length } = mission.steps!
  const isSame = watchPerson()
  const send = async () => {
    // Runs alongside the steps and sets the earliest moment for the final verdict: three steps
    // give 350 × 4 = 1400 from the start, however quickly the server answers.
    const isTime = wait(pace * (length + 1))
    await wait(pace)
    // The first verdict that fails ends the run: steps validated before it stay validated, and the
    // mission as a whole gets no verdict.
    for (let index = 0; index < length; index++)
      if (!isSame() || !(await judgeStep(mission, index, 'VALIDATED', seen[index]))) return
    await isTime
    if (isSame()) await judgeRealization(mission, 'VALIDATED')
  }
  // Has a name of its own, because `judgeRealization` acts on the same mission as "judge" while
  // this is still running.
  await act(mission, 'validation', { question, send })
}
