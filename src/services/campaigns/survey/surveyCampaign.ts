/*
 * Gathers the requests for managing survey campaigns: loading, listing, creating, changing,
 * statistics and export. Its methods keep no state and hand their work to the shared campaign
 * helpers or to Http.
 */
import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { Campaigns, changeCampaigns } from '@/services/campaigns/campaigns'
import { forgeExportUrl, listCampaigns } from '@/services/campaignManagement/management'
import { surveyQuestionStatsShape, type Campaign, type CampaignFilter } from '@/services/campaigns/records'

class SurveyCampaignService {
  getSurveyCampaign(id: number, fromCampaignDashboard = false) {
    return Campaigns.getCampaign('survey', id, fromCampaignDashboard)
  }

  getAllSurveyCampaign(status: CampaignFilter, page: number, showAll = true) {
    return listCampaigns('/dashboard/survey/campaigns', status, page, { showAll })
  }

  /**
   * Unlike the change below, creating adds "doubles" to the shared options.
   */
  postSurveyCampaign(campaign: Partial<Campaign>) {
    return Http.post('/dashboard/surveys/campaigns', campaign, { ...changeCampaigns, doubles: true })
  }

  /**
   * The path is built from the campaign's own id, which Partial leaves optional: callers must
   * include it.
   */
  putSurveyCampaign(campaign: Partial<Campaign>) {
    return Http.put(apiPath`/dashboard/surveys/${campaign.id}/campaign`, campaign, changeCampaigns)
  }

  /**
   * The answer is read as a list, one entry of statistics at a time.
   */
  getSurveyStats(id: number) {
    return Http.get(apiPath`/dashboard/surveys/${id}/stats`, { reads: list(surveyQuestionStatsShape) })
  }

  forgeDownloadCSVUrl(id: number, stamp: number) {
    return forgeExportUrl(apiPath`/dashboard/surveys/${id}/campaign/download`, stamp)
  }
}

export const SurveyCampaign = new SurveyCampaignService()
