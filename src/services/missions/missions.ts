import { compareTexts } from '@/core/compareTexts'
import { Config } from '@/core/config/config'
import { apiPath, Http, quietly } from '@/core/http'
import { onlyLatest } from '@/core/request'
import { changeCampaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { Registry } from '@/services/registry'
import { MissionCampaign } from './missionCampaigns'
import type { FilterLevel, Mission, MissionRealization, Verdict } from './records'
import { isReviewer } from './status'

type Id = number | string | null

/** One object for each mission that the reader's store carries out, so that cards show what changes in the dialog. */
const known = new Registry<Mission>({ lists: ['steps', 'comments'] })

const latest = onlyLatest()

/** The missions of a store, and the inbox of a reviewer. */
export class MissionRecords {
  missions: Mission[] = []
  realizations: MissionRealization[] = []
  realizationsLevels: FilterLevel[] = []

  async keepOne(mission: Mission | Promise<Mission>) {
    const [kept] = await known.keep(Promise.resolve(mission).then((found) => [{ ...found }]))
    return kept
  }

  loadMission(id: number) {
    return this.keepOne(quietly(MissionCampaign.getRealizationForRm(id)))
  }

  async getFilteredMissions() {
    this.missions = (await MissionCampaign.getFilteredMissions()) ?? []
  }

  async getFilteredLevels() {
    const levels = (await MissionCampaign.getFilteredLevels()) ?? []
    this.realizationsLevels = levels.sort((one, other) => compareTexts(one.name, other.name))
  }

  /**
   * Loads the inbox of a reviewer, or else the missions of the store. An answer that comes after a later request is
   * dropped. Returns whether the list was replaced.
   */
  async getMissionsFromServer(status = '', missionId: Id = '', levelId: Id = '', reviews = isReviewer()) {
    const shown = reviews
      ? latest(
          MissionCampaign.getFilteredRealizations(status, missionId, levelId),
          (found) => (this.realizations = Object.values(found ?? [])),
        )
      : latest(
          known.keep(MissionCampaign.getAllLevelRealizations(status).then((answer) => answer ?? [])),
          (found) => (this.missions = found),
        )
    return Boolean(await shown)
  }

  /** In the list of a reviewer. */
  showVerdict({ id, submit_level }: Mission, status: Verdict) {
    const isMeant = ({ missionId, levelId }: MissionRealization) =>
      Number(missionId) === Number(id) && Number(levelId) === Number(submit_level?.id)
    const row = this.realizations.find(isMeant)
    if (row) row.status = status
  }

  getMissions() {
    return this.missions
  }
  getRealizations() {
    return this.realizations
  }
  getRealizationsLevels() {
    return this.realizationsLevels
  }

  exportMissionData({ id }: Pick<Campaign, 'id'>) {
    return Config.openUrl(`${Config.apiUrl}/campaign/campaigns/${id}/mission/export`, '_blank')
  }

  expireMission({ id }: Pick<Campaign, 'id'>, seen?: string) {
    return Http.post(apiPath`/dashboard/expire/mission/${id}`, undefined, { ...changeCampaigns, doubles: false, seen })
  }
}
