/*
 * Gives the campaigns of each kind one common set of calls, and stores a new campaign so that a
 * repeated attempt doesn't make a second one. addOnce hands sendNew the ways to send, to read the
 * id from an answer, and to search for a campaign that an earlier attempt may have stored. That
 * search goes through kindServices, as does the change that follows when an id is known.
 */
import { toChecksum } from '@/core/checksum'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import type { Campaign, CampaignFilter, CampaignPage, CampaignType } from '@/services/campaigns/records'
import { ProductCampaign } from '@/services/campaigns/product/productCampaign'
import { RecruitingCampaign } from '@/services/campaigns/recruiting/recruitingCampaign'
import { SocialCampaign } from '@/services/campaigns/social/socialCampaign'
import { SurveyCampaign } from '@/services/campaigns/survey/surveyCampaign'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import { toText } from '@/services/differences'
import { sendNew } from '@/services/drafts/sendNew'
import { isAsSent } from './asSent'
import type { CampaignModel } from './records'

/**
 * The answers to `add` and `change` are left unknown, so whoever needs an id from them has to look
 * for it, as `toId` does below.
 */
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
    // Missions are added and changed by the same call; for a change, addOnce builds the body from
    // a model that has an id.
    change: (campaign) => MissionCampaign.postMissionCampaign(campaign),
  },
}

/** How far the server's clock may differ from this one, in ms. */
const tolerance = 600_000

/** For servers that don't keep their answers: the campaign, if all that comes back of it is as it was sent. */
async function findStored({ type, ...sent }: Campaign, at: number) {
  // If it was sent at 12:00, a campaign created at 11:51 still counts, one of 11:49 doesn't. The
  // title is trimmed before it is compared.
  const isMeant = ({ title, owner, created_at }: Campaign) =>
    title === sent.title?.trim() && User.isMe(owner?.id) && toMoment(created_at).valueOf() > at - tolerance
  for (const status of ['draft', 'running', 'coming'] as const) {
    const { campaigns } = await kindServices[type].list(status, 1)
    // Title, owner and time only narrow the list down. Each candidate is loaded in full, because
    // the comparison needs all that was sent.
    for (const { id } of campaigns.filter(isMeant)) {
      const stored = await kindServices[type].load(id)
      if (isAsSent(sent, stored)) return stored
    }
  }
}

type Members = Record<string, unknown>

/** Replaces uploaded files by the records that the server has made of them. */
function takeStoredFiles<Value>(value: Value, stored: object): Value {
  // Stored records by their `hard_name`, which is what an upload and its record have in common.
  const files = new Map<unknown, object>()
  const visit = (each: unknown) => {
    if (!each || typeof each !== 'object') return
    const { id, hard_name } = each as Members
    // Only entries with both members are records of files; if a name comes twice, the later one
    // wins.
    if (id && hard_name) files.set(hard_name, each)
    Object.values(each).forEach(visit)
  }
  visit(stored)
  const replace = (each: unknown): unknown => {
    if (Array.isArray(each)) return each.map(replace)
    // Only plain objects are rebuilt. Dates, files and other instances would lose their prototype,
    // so they are passed on as they are, like text and numbers.
    if (!each || Object.getPrototypeOf(each) !== Object.prototype) return each
    const { id, hard_name } = each as Members
    // What has an id is a record already. An entry without a `hard_name` is never found, as no
    // empty name gets into the map.
    if (!id && files.has(hard_name)) return files.get(hard_name)
    return Object.fromEntries(Object.entries(each).map(([name, member]) => [name, replace(member)]))
  }
  return replace(value) as Value
}

/**
 * Stores a new campaign, once. `draft` is the name of its draft, and `chosen` what its manager has written: the form draws
 * codes and counts people anew each time.
 */
export function addOnce(
  draft: string,
  model: CampaignModel,
  toBody: (model: CampaignModel) => Campaign,
  chosen: unknown,
) {
  const { add, change, load } = kindServices[model.type]
  // Built once for each call, so the codes that are sent are also those that the search compares.
  const body = toBody(model)
  // Equal choices give equal marks, even if the body differs. The search below looks only for an
  // attempt with this same mark.
  const mark = toChecksum(toText(chosen))
  return sendNew({
    draft,
    mark,
    // With an id the campaign exists already, so it is changed instead of added. It is loaded
    // first, so that files it has stored aren't sent as new ones. The spread makes the top level a
    // plain object, which takeStoredFiles needs to go into it.
    async send({ id, ...press }) {
      if (!id) return add({ ...body, ...press })
      return change(toBody({ ...takeStoredFiles({ ...model }, await load(id)), id }))
    },
    // An answer that is null or has no id gives undefined.
    toId: (stored) => (stored as Partial<Campaign> | null)?.id,
    search: { after: 0, find: async (sent) => (sent.mark === mark ? findStored(body, sent.at) : null) },
  })
}
