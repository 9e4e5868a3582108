import type { CampaignType } from '@/services/campaigns/records'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { takeNumber, toNumbered } from '@/services/drafts/numbers'
import { getFirstKind } from './kinds'

export const openDrafts = () => new ChangeDrafts('campaign.drafts')
export const toDraftId = (type: CampaignType, number: number) => toNumbered(`new ${type}`, number)

/** Of the draft in which this window writes a new campaign. One that has arrived is none any more. */
export async function takeDraftNumber(wanted: CampaignType) {
  const drafts = openDrafts()
  const kind = getFirstKind(wanted)
  const number = await takeNumber('campaign', drafts, toDraftId(kind, 1))
  await drafts.dropArrived(toDraftId(kind, number))
  return number
}
