import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import { savedRecord, withLists } from '@/core/records'
import { changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import type { Campaign, CampaignFilter, CampaignPage } from '@/services/campaigns/records'
import type {
  FilterLevel,
  FilterMission,
  FullRealization,
  HistoryEntry,
  Mission,
  MissionRealization,
  PhotoLibraryFilters,
  PhotoLibraryPage,
  RealizationVerdict,
  ReviewerStatistics,
  StoreLevelDetail,
  StoreStatistics,
} from './records'

type Id = number | string | null

/** Missions: the work of the stores, and the lists for reviewers and managers. */
class MissionCampaignService {
  getMissionCampaign(id: number) {
    return Http.get<Campaign>(apiPath`/dashboard/missions/${id}/campaign`)
  }

  getMissionsAndLevelsFilters() {
    return Http.get<PhotoLibraryFilters>('/dashboard/missions/and/levels/filters')
  }

  getAllDashboardMissionCampaign(status: CampaignFilter, page: number) {
    const answer = Http.get<CampaignPage>('/dashboard/all/missions', { params: { status, page } })
    return withLists(answer, 'campaigns')
  }

  getFilteredRealizations(status: string, missionFilter: Id, levelFilter: Id) {
    const params = { status, missionFilter, levelFilter }
    return Http.get<MissionRealization[] | Record<string, MissionRealization>>('/dashboard/mission/dr/realizations', {
      params,
    })
  }

  getAllLevelRealizations(status: string) {
    return Http.get<Mission[]>('/dashboard/all/rm/realizations', { params: { status } })
  }

  getFilteredMissions() {
    return Http.get<FilterMission[]>('/dashboard/mission/dr/missions')
  }

  getFilteredLevels() {
    return Http.get<FilterLevel[]>('/dashboard/mission/dr/levels')
  }

  getFullRealization(missionId: number, levelId: number) {
    return Http.get<FullRealization>(apiPath`/dashboard/mission/full/realization/${missionId}`, {
      params: { level: levelId },
    })
  }

  /** The work of a store, as its reviewers see it. */
  async getRealization(missionId: number, levelId: number) {
    const { realizations } = await this.getFullRealization(missionId, levelId)
    return realizations?.[missionId]?.[levelId] ?? null
  }

  getRealizationForRm(missionId: number) {
    return Http.get<Mission>(apiPath`/dashboard/mission/realization/rm/${missionId}`)
  }

  getDrStatistics(campaignsFilter: 'running' | 'timeout' = 'running') {
    return Http.get<ReviewerStatistics>('/dashboard/dr/own/stats', { params: { campaignsFilter } })
  }

  getPhotoLibrary(page = 1, order = 'DESC', levelId: Id = '', missionId: Id = '', stepIndex: Id = '') {
    const filters = { levelFilter: levelId ?? '', missionFilter: missionId ?? '', stepIndexFilter: stepIndex ?? '' }
    return Http.get<PhotoLibraryPage>('/dashboard/photo/library', { params: { page, order, ...filters } })
  }

  getLevelsStatistics(startDate = '', endDate = '') {
    return Http.get<Record<string, StoreStatistics>>('/dashboard/levels/statistics', { params: { startDate, endDate } })
  }

  getDeeplyLevelStats(levelId: number, startDate = '', endDate = '') {
    return Http.get<StoreLevelDetail>('/dashboard/deeply/level/stats', { params: { levelId, startDate, endDate } })
  }

  /** The address of an archive with the photos. */
  downloadAllPhotoLibrary(userId: number, attachmentIds: number[] = []) {
    const query = `userId=${userId}&strAttachmentsIds=${attachmentIds.join(',')}`
    return `${Config.staticUrl}dashboard/download/all/photo/library.json?${query}`
  }

  /** Creates a mission, or changes the one with its id. */
  postMissionCampaign(campaign: Partial<Campaign>) {
    return Http.post('/dashboard/missions/campaigns', campaign, { ...changeCampaigns, isOnce: !campaign.id })
  }

  postMissionCampaignHistoryToReview(body: { missionId: number }) {
    const answer = Http.post<HistoryEntry>('/dashboard/missions/campaigns/histories/tos/reviews', body, changeCampaigns)
    return savedRecord(answer, { status: 'WAITING_FOR_REVIEW' })
  }

  postMissionCampaignHistoryToImproveOrValidate(body: RealizationVerdict, seen?: string) {
    const answer = Http.post<HistoryEntry>('/dashboard/missions/campaigns/histories/tos/improves/ors/validates', body, {
      ...earnPoints,
      seen,
    })
    return savedRecord(answer, { status: body.nextStatus })
  }
}

export const MissionCampaign = new MissionCampaignService()
