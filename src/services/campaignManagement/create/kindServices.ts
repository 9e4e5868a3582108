import type { ErrorBody } from '@/core/http'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import type { Campaign, CampaignFilter, CampaignPage, CampaignType } from '@/services/campaigns/records'
import { ProductCampaign } from '@/services/campaigns/product/productCampaign'
import { RecruitingCampaign } from '@/services/campaigns/recruiting/recruitingCampaign'
import { SocialCampaign } from '@/services/campaigns/social/socialCampaign'
import { SurveyCampaign } from '@/services/campaigns/survey/surveyCampaign'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import type { CampaignModel } from './records'

interface Store {
  load: (id: number) => Promise<Campaign>
  list: (status: CampaignFilter, page: number) => Promise<CampaignPage>
  add: (campaign: Campaign) => Promise<unknown>
  change: (campaign: Campaign) => Promise<unknown>
}

/** Where campaigns of each kind are read and stored for those who manage them. */
export const kindServices: Record<CampaignType, Store> = {
  product: {
    load: (id) => ProductCampaign.getProductCampaign(id, true),
    list: (status, page) => ProductCampaign.getAllProductCampaign(status, page),
    add: (campaign) => ProductCampaign.postProductCampaign(campaign),
    change: (campaign) => ProductCampaign.putProductCampaign(campaign),
  },
  social: {
    load: (id) => SocialCampaign.getSocialNetworkCampaign(id, true),
    list: (status, page) => SocialCampaign.getAllSocialNetworkCampaign(status, page),
    add: (campaign) => SocialCampaign.postSocialNetworkCampaign(campaign),
    change: (campaign) => SocialCampaign.putSocialNetworkCampaign(campaign),
  },
  recruiting: {
    load: (id) => RecruitingCampaign.getRecruitingCampaign(id, true),
    list: (status, page) => RecruitingCampaign.getAllRecruitingCampaign(status, page),
    add: (campaign) => RecruitingCampaign.postRecruitingCampaign(campaign),
    change: (campaign) => RecruitingCampaign.putRecruitingCampaign(campaign),
  },
  survey: {
    load: (id) => SurveyCampaign.getSurveyCampaign(id, true),
    list: (status, page) => SurveyCampaign.getAllSurveyCampaign(status, page),
    add: (campaign) => SurveyCampaign.postSurveyCampaign(campaign),
    change: (campaign) => SurveyCampaign.putSurveyCampaign(campaign),
  },
  mission: {
    load: (id) => MissionCampaign.getMissionCampaign(id),
    list: (status, page) => MissionCampaign.getAllDashboardMissionCampaign(status, page),
    add: (campaign) => MissionCampaign.postMissionCampaign(campaign),
    change: (campaign) => MissionCampaign.postMissionCampaign(campaign),
  },
}

/** How far the server's clock may differ from this one, in ms. */
const tolerance = 600_000

/** Finds the campaign if an earlier request has stored it although its answer was lost. */
async function findArrived({ type, unanswered }: CampaignModel) {
  if (!unanswered) return null
  const statuses = ['draft', 'running', 'coming'] as const
  const lists = await Promise.all(statuses.map((status) => kindServices[type].list(status, 1)))
  const found = lists
    .flatMap(({ campaigns }) => campaigns)
    .find(
      ({ title, owner, created_at }) =>
        title === unanswered.title.trim() &&
        User.isMe(owner?.id) &&
        toMoment(created_at).valueOf() > unanswered.at - tolerance,
    )
  return found ? kindServices[type].load(found.id) : null
}

type Members = Record<string, unknown>

/** Replaces uploaded files by the records that the server has made of them. */
function takeStoredFiles<Value>(value: Value, stored: object): Value {
  const files = new Map<unknown, object>()
  const visit = (each: unknown) => {
    if (!each || typeof each !== 'object') return
    const { id, hard_name } = each as Members
    if (id && hard_name) files.set(hard_name, each)
    Object.values(each).forEach(visit)
  }
  visit(stored)
  const replace = (each: unknown): unknown => {
    if (Array.isArray(each)) return each.map(replace)
    if (!each || Object.getPrototypeOf(each) !== Object.prototype) return each
    const { id, hard_name } = each as Members
    if (!id && files.has(hard_name)) return files.get(hard_name)
    return Object.fromEntries(Object.entries(each).map(([name, member]) => [name, replace(member)]))
  }
  return replace(value) as Value
}

/**
 * Stores a new campaign. If the answer to an earlier try was lost, it changes the stored campaign instead of adding a
 * second one.
 */
export async function addOnce(model: CampaignModel, toBody: (model: CampaignModel) => Campaign) {
  const { add, change } = kindServices[model.type]
  const arrived = await findArrived(model)
  if (arrived) return change(toBody({ ...takeStoredFiles({ ...model }, arrived), id: arrived.id }))
  const at = Date.now()
  try {
    return await add(toBody(model))
  } catch (failure) {
    const { status } = failure as ErrorBody
    if (!status || status >= 500) model.unanswered ??= { at, title: model.title ?? '' }
    throw failure
  }
}
