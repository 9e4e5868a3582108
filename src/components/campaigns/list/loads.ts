import { Campaigns } from '@/services/campaigns/campaigns'
import { ProductCampaign } from '@/services/campaigns/productCampaign'
import { RecruitingCampaign } from '@/services/campaigns/recruitingCampaign'
import type { Campaign, CampaignType } from '@/services/campaigns/records'
import { SocialCampaign } from '@/services/campaigns/socialCampaign'
import { SurveyCampaign } from '@/services/campaigns/surveyCampaign'

const readers: Partial<Record<CampaignType, (id: number) => Promise<Campaign>>> = {
  product: (id) => ProductCampaign.getProductCampaign(id),
  social: (id) => SocialCampaign.getSocialNetworkCampaign(id),
  recruiting: (id) => RecruitingCampaign.getRecruitingCampaign(id),
  survey: (id) => SurveyCampaign.getSurveyCampaign(id),
}

/** An address with another kind leads to nothing. */
export async function getCampaign(type: CampaignType, id: number) {
  const read = readers[type]
  if (!read) throw { status: 404 }
  return read(id)
}

export const getCampaigns = (page: number, type: CampaignType | 'all') => Campaigns.getAllRunning(page, type)
