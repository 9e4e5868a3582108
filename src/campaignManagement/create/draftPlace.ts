import type { CampaignType } from '@/services/campaigns/records'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import * as places from '@/services/drafts/places'
import { getFirstKind } from './kinds'

export const openDrafts = () => new ChangeDrafts('campaign.drafts')
export const getNewId = (type: CampaignType, place: number) => places.getNewId(`new ${type}`, place)

/** Each window with a new campaign has a place of its own for its draft. */
export const findDraftPlace = (wanted: CampaignType) =>
  places.findDraftPlace('campaign', openDrafts(), getNewId(getFirstKind(wanted), 1))
