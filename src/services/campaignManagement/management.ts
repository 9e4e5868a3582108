import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { campaignPageShape, type CampaignFilter } from '@/services/campaigns/records'

/** A page of campaigns for their managers. */
export const listCampaigns = (address: string, status: CampaignFilter, page: number, more: object) =>
  Http.get(address, { params: { status, page, ...more }, reads: campaignPageShape })

/**
 * `stamp` is the time at which the screen opened: it makes the address new, so that the browser doesn't use an old
 * file.
 */
export const forgeExportUrl = (path: string, stamp: number) => `${Config.apiUrl}${path}?nocache=${stamp}`
