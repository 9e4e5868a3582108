import { number } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { Campaigns, changeCampaigns } from '@/services/campaigns/campaigns'
import { linkShape, type Link } from '@/services/files/links/records'
import { listCampaigns } from '@/services/campaignManagement/management'
import type { Campaign, CampaignFilter } from '@/services/campaigns/records'

/** Contents that people share on social networks. */
class SocialCampaignService {
  getSocialNetworkCampaign(id: number, fromCampaignDashboard = false) {
    return Campaigns.getCampaign('social', id, fromCampaignDashboard)
  }

  getAllSocialNetworkCampaign(status: CampaignFilter, page: number, showAll = true) {
    return listCampaigns('/dashboard/socials', status, page, { showAll })
  }

  postSocialNetworkCampaign(campaign: Partial<Campaign>) {
    return Http.post('/dashboard/socials', campaign, { ...changeCampaigns, doubles: true })
  }

  putSocialNetworkCampaign(campaign: Partial<Campaign>) {
    return Http.put(apiPath`/dashboard/socials/${campaign.id}`, campaign, changeCampaigns)
  }

  /** The server reads the page and returns its title, text and pictures. */
  postSocialNetworkLink(url: string) {
    return Http.post('/dashboard/links/socials/campaigns', { url }, { reads: linkShape, mayRepeat: true })
  }

  /** The server stores a copy of the picture. Returns the copy's id. */
  copyLinkSharedPicture(link: Link) {
    return Http.post('/dashboard/copies/links/shareds/pictures', { link }, { reads: number, mayRepeat: true })
  }
}

export const SocialCampaign = new SocialCampaignService()
