import type { Mission } from '@/services/missions/records'
import { isReviewer } from '@/services/missions/status'

/** Reviewers also read whose realization it is. */
export function getMissionTitle(mission: Mission | null | undefined, index: number | null) {
  if (!mission) return 'Mission'
  const title = index === null ? mission.title : `Étape ${index + 1}/${mission.steps?.length ?? 0}`
  return isReviewer() && mission.submit_level ? `${title} par ${mission.submit_level.name}` : title
}
