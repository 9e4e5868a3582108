import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { withLists } from '@/core/records'
import { Campaigns } from './campaigns'
import type { Campaign, CampaignFilter, CampaignPage } from './records'

/**
 * One campaign of a kind. To be edited it comes as a record of its own, so that nobody sees the changes before they are
 * saved.
 */
export function readCampaign(address: string, fromCampaignDashboard: boolean) {
  const answer = Http.get<Campaign>(address, { params: { fromCampaignDashboard } })
  return fromCampaignDashboard ? answer : Campaigns.keepOne(answer)
}

/** As the management lists them. */
export const listCampaigns = (address: string, status: CampaignFilter, page: number, more: object) =>
  withLists(Http.get<CampaignPage>(address, { params: { status, page, ...more } }), 'campaigns')

/** The stamp is the time at which a screen opened, so that each opening brings a fresh file. */
export const forgeExportUrl = (path: string, stamp: number) => `${Config.apiUrl}${path}?nocache=${stamp}`
