import { Missions } from '@/components/missions/missions'
import type { Params } from '@/core/router/router'
import { MissionCampaign } from '@/services/missions/missionCampaigns'

/** The lists show as each of them comes. Returns whether those to filter by have come, too. */
export async function loadInbox({ status, mission, level }: Params) {
  const filters = Promise.allSettled([Missions.getFilteredMissions(), Missions.getFilteredLevels()])
  await Missions.getMissionsFromServer(status, mission, level)
  return (await filters).every(({ status: outcome }) => outcome === 'fulfilled')
}

export const loadRealization = ({ missionId, levelId }: Params) => MissionCampaign.getRealization(missionId, levelId)

export const loadStatistics = () => MissionCampaign.getDrStatistics()
