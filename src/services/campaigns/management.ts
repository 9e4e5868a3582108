import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { withLists } from '@/core/records'
import { Campaigns } from './campaigns'
import type { Campaign, CampaignFilter, CampaignPage } from './records'

/** Loads one campaign. For editing it is a separate object, so that no other screen shows unsaved changes. */
export function readCampaign(address: string, fromCampaignDashboard: boolean) {
  const answer = Http.get<Campaign>(address, { params: { fromCampaignDashboard } })
  return fromCampaignDashboard ? answer : Campaigns.keepOne(answer)
}

/** A page of campaigns for their managers. */
export const listCampaigns = (address: string, status: CampaignFilter, page: number, more: object) =>
  withLists(Http.get<CampaignPage>(address, { params: { status, page, ...more } }), 'campaigns')

/**
 * `stamp` is the time at which the screen opened: it makes the address new, so that the browser doesn't use an old
 * file.
 */
export const forgeExportUrl = (path: string, stamp: number) => `${Config.apiUrl}${path}?nocache=${stamp}`
