/*
 * Passes the list's two loads on to Campaigns: a single campaign, or one page.
 */
import { Campaigns } from '@/services/campaigns/campaigns'
import type { CampaignType } from '@/services/campaigns/records'

export const getCampaign = (type: CampaignType, id: number) => Campaigns.getCampaign(type, id)

export const getCampaigns = (page: number, type: CampaignType | 'all') => Campaigns.getAllRunning(page, type)
