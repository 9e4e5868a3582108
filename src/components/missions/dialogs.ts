/*
 * Makes missions available to the rest of the application without loading their code at the start:
 * two dialogs for readers with the role, and two actions that others run by name. Each action
 * loads the module first and then calls it.
 */
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { User } from '@/core/user/user'

const isOffered = () => User.hasRole('HAS_MISSIONS')
const load = () => loadPart(() => import('./missions')).then(({ Missions }) => Missions)
const ignoreFailure = () => {} // the request layer or `loadPart` has shown the failure

export const dialogs: Dialog[] = [
  { modalName: 'missions', component: () => import('./list/MissionsDialog.vue'), isOffered },
  { modalName: 'mission', component: () => import('./mission/MissionDialog.vue'), isOffered },
]

registerActions({
  // The second argument of `then` takes a failed load, the `catch` a failure of `openMissions`
  // itself.
  openMissions: () =>
    void load()
      .then((missions) => missions.openMissions(), ignoreFailure)
      .catch(ignoreFailure),
  // With a level the work is opened for review, without one for the store's own answer.
  openRealization: (id, levelId) =>
    void load().then(
      (missions) => (levelId ? missions.openRealizationForDr(id, levelId) : missions.openRealizationForRm(id)),
      ignoreFailure,
    ),
})
