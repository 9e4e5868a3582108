import type { CampaignType } from '@/services/campaigns/records'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import * as places from '@/services/drafts/places'
import { getFirstKind } from './kinds'

export const openDrafts = () => new ChangeDrafts('campaign.drafts')
export const getNewId = (type: CampaignType, place: number) => places.getNewId(`new ${type}`, place)

/** Each window with a new campaign has a place of its own for its draft. One that has arrived is none any more. */
export async function findDraftPlace(wanted: CampaignType) {
  const drafts = openDrafts()
  const kind = getFirstKind(wanted)
  const place = await places.findDraftPlace('campaign', drafts, getNewId(kind, 1))
  await drafts.dropArrived(getNewId(kind, place))
  return place
}
