/*
 * Builds the heading for a mission or one of its steps, counting steps from one (index 0 of three
 * reads step 1, total 3), with a general title when there is no mission.
 */
import { t } from '@/core/translations/translate'
import type { Mission } from '@/services/missions/records'
import { isReviewer } from '@/services/missions/status'

/** Reviewers also read whose realization it is. */
export function getMissionTitle(mission: Mission | null | undefined, index: number | null) {
  if (!mission) return t('UI_MISSION')
  const title = index === null ? mission.title : t('UI_STEP_OF', { step: index + 1, total: mission.steps?.length ?? 0 })
  return isReviewer() && mission.submit_level ? t('UI_X_BY', { title, name: mission.submit_level.name }) : title
}
