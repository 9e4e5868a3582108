import { reactive } from 'vue'
import { tellFailure } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { apiPath, Http, quietly, type ErrorBody } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { onlyLatest } from '@/core/request'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'
import { changeCampaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import type { FilterLevel, Mission, MissionRealization, Verdict } from '@/services/missions/records'
import { isReviewer } from '@/services/missions/status'
import { Registry } from '@/services/registry'

type Id = number | string | null

/** One object for each mission that the reader's store carries out, so that cards show what changes in the dialog. */
const known = new Registry<Mission>({ lists: ['steps', 'comments'] })

const latest = onlyLatest()

/** The missions of a store, the inbox of a reviewer, and the mission that is open in the dialog. */
class MissionsService {
  missions: Mission[] = []
  realizations: MissionRealization[] = []
  realizationsLevels: FilterLevel[] = []
  selectedTab: 'progress' | 'timeout' = 'progress'
  selectedMission: Mission | null = null
  /** Where closing the mission leads back to. */
  fromMissions = false
  fromPushNotification = false

  isReviewer = isReviewer

  keepOne(mission: Mission) {
    return known.keep(Promise.resolve([{ ...mission }])).then(([kept]) => kept)
  }

  async getFilteredMissions() {
    this.missions = (await MissionCampaign.getFilteredMissions()) ?? []
  }

  async getFilteredLevels() {
    const levels = (await MissionCampaign.getFilteredLevels()) ?? []
    this.realizationsLevels = levels.sort((one, other) => one.name.localeCompare(other.name))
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

  /** In the list of a reviewer who has gone on to something else meanwhile. */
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

  async openMissions() {
    if (isReviewer()) return void go('auth.missions.dashboard.inbox')
    this.selectedTab = 'progress'
    await this.getMissionsFromServer('', '', '', false)
    Modal.open('missions')
  }

  openMission(mission: Mission, isFromList = false) {
    this.selectedMission = mission
    if (isFromList || Modal.isOpen('missions')) {
      this.fromMissions = true
      Modal.close('missions')
    }
    Modal.open('mission')
  }

  async openAnyRealization(missionId: number, isForStore = false) {
    if (isForStore || !isReviewer()) await this.openRealizationForRm(missionId)
    else go('auth.missions.dashboard.inbox', { mission: `${missionId}` })
  }

  openRealizationForDr(missionId: number, levelId: number) {
    go('auth.missions.dashboard.inbox.realization', { missionId, levelId })
  }

  async openRealizationForRm(missionId: number, isFromPush = false) {
    try {
      const answer = quietly(MissionCampaign.getRealizationForRm(missionId))
      const [mission] = await known.keep(answer.then((found) => [found]))
      if (isFromPush) this.fromPushNotification = true
      this.openMission(mission)
    } catch (failure) {
      tellFailure(failure as ErrorBody, 'BOOTSTRAP_FAILED_TEXT', 5000)
    }
  }

  /** Colleagues and reviewers work on it at the same time. What the person has begun stays. */
  async refreshMission() {
    const id = this.selectedMission?.id
    if (!id) return
    const answer = quietly(MissionCampaign.getRealizationForRm(id))
    await known.keep(answer.then((found) => [found])).catch(() => {}) // what is shown stays
  }

  closeMission() {
    const { fromMissions, fromPushNotification } = this
    Object.assign(this, { selectedMission: null, fromMissions: false, fromPushNotification: false })
    if (fromMissions) this.openMissions().catch(() => {}) // the request layer has said why
    if (fromPushNotification) go(Config.getHomeStateName(), {}, { reload: false })
  }

  exportMissionData({ id }: Pick<Campaign, 'id'>) {
    return Config.openUrl(`${Config.apiUrl}/campaign/campaigns/${id}/mission/export`, '_blank')
  }

  expireMission({ id }: Pick<Campaign, 'id'>) {
    return Http.post(apiPath`/dashboard/expire/mission/${id}`, undefined, changeCampaigns)
  }
}

export const Missions = reactive(new MissionsService()) as MissionsService
User.onPersonChange(() => {
  Object.assign(Missions, { missions: [], realizations: [], realizationsLevels: [], selectedMission: null })
})
