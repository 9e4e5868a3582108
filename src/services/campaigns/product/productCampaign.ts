import { apiPath, Http } from '@/core/http'
import { Campaigns, changeCampaigns, earnPoints } from '@/services/campaigns/campaigns'
import { forgeExportUrl, listCampaigns } from '@/services/campaignManagement/management'
import type { Campaign, CampaignFilter, UserReward } from '@/services/campaigns/records'

/** Campaigns about a product: people answer a quiz, then name acquaintances who may like it. */
class ProductCampaignService {
  getProductCampaign(id: number, fromCampaignDashboard = false) {
    return Campaigns.getCampaign('product', id, fromCampaignDashboard)
  }

  /** The server expects the text "null" for campaigns with and without opportunities. */
  getAllProductCampaign(status: CampaignFilter, page: number, opportunity: boolean | null = null, showAll = true) {
    return listCampaigns('/dashboard/product/campaigns', status, page, { opportunity: String(opportunity), showAll })
  }

  postProductCampaign(campaign: Partial<Campaign>) {
    return Http.post('/dashboard/products/campaigns', campaign, { ...changeCampaigns, doubles: true })
  }

  putProductCampaign(campaign: Partial<Campaign>) {
    return Http.put(apiPath`/dashboard/products/${campaign.id}/campaign`, campaign, changeCampaigns)
  }

  /** `correct` says whether every answer of the quiz was right. */
  postAnswerResult(id: number, correct: boolean) {
    return Http.post(
      apiPath`/dashboard/products/${id}/campaigns/answers`,
      { correct },
      { ...changeCampaigns, doubles: false },
    )
  }

  /** Claims the points of the quiz; 0 gives them up. */
  postRewardProduct(id: number, reward: number | null = null) {
    return Http.post<UserReward>('/dashboard/users/rewards/product', { id, reward }, earnPoints)
  }

  forgeDownloadCSVUrl(id: number, stamp: number) {
    return forgeExportUrl(apiPath`/dashboard/products/${id}/campaign/download`, stamp)
  }

  forgeDownloadRespondentsCSVUrl(id: number, stamp: number) {
    return forgeExportUrl(apiPath`/dashboard/products/respondents/${id}/campaign/download`, stamp)
  }
}

export const ProductCampaign = new ProductCampaignService()
