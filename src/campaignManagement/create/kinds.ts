import { User } from '@/core/user/user'
import { campaignKinds } from '@/services/campaigns/kinds'
import type { CampaignType } from '@/services/campaigns/records'

/** In the order of their buttons. */
export const kinds: CampaignType[] = ['product', 'social', 'recruiting', 'survey', 'mission']
export const mayCreate = (type: CampaignType) => User.hasRole(campaignKinds[type].manager)

/** Where a new campaign begins: with the kind that was asked for, or the first that somebody may create. */
export const getFirstKind = (type: CampaignType) => (mayCreate(type) ? type : (kinds.find(mayCreate) ?? type))
