import { reactive } from 'vue'
import { tellFailure } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import type { ErrorBody } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { go } from '@/core/router/router'
import { onPersonChange } from '@/core/user/person'
import { MissionRecords } from '@/services/missions/missions'
import type { Mission } from '@/services/missions/records'
import { isReviewer } from '@/services/missions/status'

/** Opens missions: the list of a store, one of them, or the inbox of a reviewer. */
class MissionsService extends MissionRecords {
  selectedTab: 'progress' | 'timeout' = 'progress'
  selectedMission: Mission | null = null
  /** Where closing the mission leads back to. */
  fromMissions = false
  fromPushNotification = false

  isReviewer = isReviewer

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
      const mission = await this.loadMission(missionId)
      if (isFromPush) this.fromPushNotification = true
      this.openMission(mission)
    } catch (failure) {
      tellFailure(failure as ErrorBody, 'BOOTSTRAP_FAILED_TEXT', 5000)
    }
  }

  /** Colleagues and reviewers work on it at the same time. What the person has begun stays. */
  async refreshMission() {
    const id = this.selectedMission?.id
    if (id) await this.loadMission(id).catch(() => {}) // what is shown stays
  }

  closeMission() {
    const { fromMissions, fromPushNotification } = this
    Object.assign(this, { selectedMission: null, fromMissions: false, fromPushNotification: false })
    if (fromMissions) this.openMissions().catch(() => {}) // the request layer has said why
    if (fromPushNotification) go(Config.getHomeStateName(), {}, { reload: false })
  }
}

export const Missions = reactive(new MissionsService()) as MissionsService
onPersonChange(() => {
  Object.assign(Missions, { missions: [], realizations: [], realizationsLevels: [], selectedMission: null })
})
