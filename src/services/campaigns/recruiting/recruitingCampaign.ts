/*
 * Builds the requests for recruiting campaigns: reading, creating and changing them, deciding
 * about a referred candidate, and forging the address of an export. Reads go through shared
 * helpers, while writes call Http directly and spread shared options, those of earnPoints for the
 * decision that rewards somebody and those of changeCampaigns for the rest. Both decisions have
 * their answers read by the same shape.
 */
import { number, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { Campaigns, changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import { forgeExportUrl, listCampaigns } from '@/services/campaignManagement/management'
import type { Campaign, CampaignFilter } from '@/services/campaigns/records'

/** 1 is new, any greater status is processed. */
interface Decision {
  new_status: number
}

const decisionShape = shape<Decision>({ new_status: number })

/** Jobs for which people refer somebody. */
class RecruitingCampaignService {
  getRecruitingCampaign(id: number, fromCampaignDashboard = false) {
    return Campaigns.getCampaign('recruiting', id, fromCampaignDashboard)
  }

  getAllRecruitingCampaign(status: CampaignFilter, page: number, showAll = true) {
    return listCampaigns('/dashboard/recruitment/campaigns', status, page, { showAll })
  }

  postRecruitingCampaign(campaign: Partial<Campaign>) {
    return Http.post('/dashboard/recruitments/campaigns', campaign, { ...changeCampaigns, doubles: true })
  }

  putRecruitingCampaign(campaign: Partial<Campaign>) {
    // The path takes its id from the campaign itself. Partial lets it be absent without a type
    // error, so callers must pass a campaign that has one.
    return Http.put(apiPath`/dashboard/recruitments/${campaign.id}/campaign`, campaign, changeCampaigns)
  }

  /** The candidate is hired, and whoever referred them rewarded. */
  rewardCampaignRecruitingSubmit(activityId: number) {
    // There is no body, but undefined has to hold its place so that the options stay the third
    // argument.
    return Http.post(apiPath`/dashboard/recruitments/${activityId}/campaigns/submits/rewards`, undefined, {
      ...earnPoints,
      reads: decisionShape,
    })
  }

  /** The message goes to the candidate. */
  rejectCampaignRecruitingSubmit(activityId: number, body: { message?: string } = {}) {
    // Without a message the body is an empty object, as the parameter's default.
    return Http.post(apiPath`/dashboard/recruitments/${activityId}/campaigns/submits/rejects`, body, {
      ...changeCampaigns,
      doubles: true,
      reads: decisionShape,
    })
  }

  forgeDownloadCSVUrl(id: number, stamp: number) {
    return forgeExportUrl(apiPath`/dashboard/recruiting/${id}/campaign/download`, stamp)
  }
}

export const RecruitingCampaign = new RecruitingCampaignService()
