/*
 * Wraps the server's mission addresses in typed calls, for campaigns, realizations, statistics and
 * the photo library. Reads mostly name a shape for the answer, and the caller gets the promise
 * back. Writes spread shared options from the campaigns service first and then set `doubles`, so
 * that the value given here wins. The service keeps no state of its own; lists that last are held
 * by its callers.
 */
import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import { list, mapById, maybe, savedRecord, shape } from '@/core/answerShapes'
import { changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import { campaignPageShape, campaignShape, type Campaign, type CampaignFilter } from '@/services/campaigns/records'
import {
  filterLevelShape,
  filterMissionShape,
  missionShape,
  photoLibraryFiltersShape,
  photoLibraryPageShape,
  reviewerStatisticsShape,
  storeLevelDetailShape,
  storeStatisticsShape,
  type FullRealization,
  type HistoryEntry,
  type MissionRealization,
  type RealizationVerdict,
  type StoreStatistics,
} from './records'

type Id = number | string | null

/** Missions: the work of the stores, and the lists for reviewers and managers. */
class MissionCampaignService {
  getMissionCampaign(id: number) {
    return Http.get(apiPath`/dashboard/missions/${id}/campaign`, { reads: campaignShape })
  }

  getMissionsAndLevelsFilters() {
    return Http.get('/dashboard/missions/and/levels/filters', { reads: photoLibraryFiltersShape })
  }

  getAllDashboardMissionCampaign(status: CampaignFilter, page: number) {
    return Http.get('/dashboard/all/missions', { params: { status, page }, reads: campaignPageShape })
  }

  /**
   * The answer may be a list or a record of rows, and no shape is given to even this out.
   * MissionRecords takes Object.values of it, which works for both.
   */
  getFilteredRealizations(status: string, missionFilter: Id, levelFilter: Id) {
    const params = { status, missionFilter, levelFilter }
    return Http.get<MissionRealization[] | Record<string, MissionRealization>>('/dashboard/mission/dr/realizations', {
      params,
    })
  }

  getAllLevelRealizations(status: string) {
    return Http.get('/dashboard/all/rm/realizations', { params: { status }, reads: list(missionShape) })
  }

  getFilteredMissions() {
    return Http.get('/dashboard/mission/dr/missions', { reads: list(filterMissionShape) })
  }

  getFilteredLevels() {
    return Http.get('/dashboard/mission/dr/levels', { reads: list(filterLevelShape) })
  }

  /**
   * The answer nests two maps, first by mission and then by store, even though one of each is
   * asked for.
   */
  getFullRealization(missionId: number, levelId: number) {
    return Http.get<FullRealization>(apiPath`/dashboard/mission/full/realization/${missionId}`, {
      params: { level: levelId },
      reads: shape({ realizations: maybe(mapById(mapById(missionShape))) }),
    })
  }

  /** The work of a store, as its reviewers see it. */
  async getRealization(missionId: number, levelId: number) {
    const { realizations } = await this.getFullRealization(missionId, levelId)
    // Numeric ids find the text keys, since JavaScript turns 12 into '12'. A missing map, mission
    // or store gives null instead of an error.
    return realizations?.[missionId]?.[levelId] ?? null
  }

  getRealizationForRm(missionId: number) {
    return Http.get(apiPath`/dashboard/mission/realization/rm/${missionId}`, { reads: missionShape })
  }

  /**
   * Without an argument, the figures cover the running campaigns only.
   */
  getDrStatistics(campaignsFilter: 'running' | 'timeout' = 'running') {
    return Http.get('/dashboard/dr/own/stats', { params: { campaignsFilter }, reads: reviewerStatisticsShape })
  }

  getPhotoLibrary(page = 1, order = 'DESC', levelId: Id = '', missionId: Id = '', stepIndex: Id = '') {
    // Defaults replace undefined but not null, so null is turned into an empty text here. With ??
    // the step index 0 survives; || would lose the filter for the first step.
    const filters = { levelFilter: levelId ?? '', missionFilter: missionId ?? '', stepIndexFilter: stepIndex ?? '' }
    return Http.get('/dashboard/photo/library', { params: { page, order, ...filters }, reads: photoLibraryPageShape })
  }

  getLevelsStatistics(startDate = '', endDate = '') {
    return Http.get<Record<string, StoreStatistics>>('/dashboard/levels/statistics', {
      params: { startDate, endDate },
      reads: mapById(storeStatisticsShape),
    })
  }

  getDeeplyLevelStats(levelId: number, startDate = '', endDate = '') {
    return Http.get('/dashboard/deeply/level/stats', {
      params: { levelId, startDate, endDate },
      reads: storeLevelDetailShape,
    })
  }

  /** The address of an archive with the photos. */
  downloadAllPhotoLibrary(userId: number, attachmentIds: number[] = []) {
    // User 7 with photos 3 and 5 gives userId=7&strAttachmentsIds=3,5. Without ids the parameter
    // is still there, but empty.
    const query = `userId=${userId}&strAttachmentsIds=${attachmentIds.join(',')}`
    return `${Config.staticUrl}dashboard/download/all/photo/library.json?${query}`
  }

  /** Creates a mission, or changes the one with its id. */
  postMissionCampaign(campaign: Partial<Campaign>) {
    // `doubles` is true only for a campaign without an id, that is when creating; a change to an
    // existing one sets it to false.
    return Http.post('/dashboard/missions/campaigns', campaign, { ...changeCampaigns, doubles: !campaign.id })
  }

  postMissionCampaignHistoryToReview(body: { missionId: number }) {
    const answer = Http.post<HistoryEntry>('/dashboard/missions/campaigns/histories/tos/reviews', body, {
      ...changeCampaigns,
      doubles: false,
    })
    // Gets the promise, not the awaited entry, along with the status that this request asks for.
    return savedRecord(answer, { status: 'WAITING_FOR_REVIEW' })
  }

  /**
   * A verdict on the whole realization. It takes its options from earnPoints where the store's own
   * request takes changeCampaigns, and the status handed to savedRecord is the reviewer's choice,
   * VALIDATED or TO_BE_IMPROVED.
   */
  postMissionCampaignHistoryToImproveOrValidate(body: RealizationVerdict, seen?: string) {
    const answer = Http.post<HistoryEntry>('/dashboard/missions/campaigns/histories/tos/improves/ors/validates', body, {
      ...earnPoints,
      doubles: false,
      seen,
    })
    return savedRecord(answer, { status: body.nextStatus })
  }
}

export const MissionCampaign = new MissionCampaignService()
