import { reactive } from 'vue'
import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { list, mapById, maybe, number, savedRecord, type Shape } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Attachment } from '@/services/files/attachment/attachment'
import { Registry } from '@/services/registry'
import { activityPageShape, campaignActivityShape } from './activities/records'
import { getCampaignTypes, getKind } from './kinds'
import {
  campaignPageShape,
  campaignShape,
  type Campaign,
  type CampaignQuestion,
  type CampaignType,
  type UserReward,
} from './records'
import { CampaignStatuses } from './statuses'

const cache = getCache('campaigns')
cache.removeAll()
export const changeCampaigns = { changes: ['campaigns'] } satisfies RequestOptions
/** Points move people in the ranking. */
export const earnPoints = {
  changes: ['campaigns', 'achievements', 'stats'],
  doubles: true,
} satisfies RequestOptions

/** Where one campaign is read. Missions have a service of their own. */
const addresses: Partial<Record<CampaignType, (id: number) => string>> = {
  product: (id) => apiPath`/dashboard/products/${id}/campaign`,
  recruiting: (id) => apiPath`/dashboard/recruitments/${id}/campaign`,
  social: (id) => apiPath`/dashboard/socials/${id}`,
  survey: (id) => apiPath`/dashboard/surveys/${id}/campaign`,
}

/** Each campaign is one shared object, whichever screens show it. */
const known: Registry<Campaign> = new Registry<Campaign>({
  load: async ({ type, id }) => type in addresses && Campaigns.getCampaign(type, id),
  // Gone, or no longer meant for the reader: its card invites nobody.
  drop: (campaign) => Object.assign(campaign, { status: CampaignStatuses.closed, canParticipate: false }),
  own: ['statistics'],
  lists: ['comments'],
})

type WithId = { id: number }
type Person = Pick<UserRef, 'id'>

export const FollowTypes = { comments: 1, commentsAndLikes: 2 } as const
export type FollowType = (typeof FollowTypes)[keyof typeof FollowTypes]

/** Some servers don't name the reader's own like apart. */
function complete(campaign: Campaign) {
  campaign.alreadyLiked ??= campaign.likes?.find(({ user }) => User.isMe(user.id))?.id ?? null
  return campaign
}

/** Campaigns, and what people have done for them. */
class CampaignsService {
  /** The number of running campaigns, as last counted for the tiles. */
  campaignsLength = 0

  get campaignTypes() {
    return getCampaignTypes()
  }

  getCampaignType({ type }: Pick<Campaign, 'type'>) {
    return t(getKind(type).title)
  }

  getCampaignTypeIcon({ type }: Pick<Campaign, 'type'>) {
    return getKind(type).icon
  }

  getCampaignImage({ link, image }: Campaign): string | null {
    if (link) return link.picture_url ?? null
    return Attachment.forgeAttachmentPoster(image ?? null) ?? Attachment.forgeAttachmentUrl(image ?? null) ?? null
  }

  resetCache() {
    cache.removeAll()
  }

  /** For editing it is a separate object, so that no other screen shows unsaved changes. */
  async getCampaign(type: CampaignType, id: number, fromCampaignDashboard = false) {
    const address = addresses[type]?.(id)
    if (!address) throw { status: 404 } // somebody has typed another kind
    const answer = Http.get(address, { params: { fromCampaignDashboard }, reads: campaignShape })
    return fromCampaignDashboard ? answer : this.keepOne(answer)
  }

  /** The server expects the text "null" for all workspaces. With `limit` false, it sends all campaigns at once. */
  async getAllRunning(page = 1, type: CampaignType | 'all' = 'all', limit = true, workspaceId: number | null = null) {
    const params = { page, type, limit, workspaceId: String(workspaceId) }
    const answer = Http.get('/campaign/running', { params, cache, reads: campaignPageShape })
    const campaigns = await this.keep(answer.then((found) => found.campaigns))
    return { ...(await answer), campaigns }
  }

  getCountRunning(showAll: boolean) {
    return Http.get<Record<CampaignType, number>>('/campaign/count/running', {
      params: { showAll },
      reads: mapById(number),
    })
  }

  /** The campaigns that are shown between the posts of the feed. */
  findAvailablePushedCampaign(limit: number) {
    return this.keep(Http.get('/campaign/pushed', { params: { limit }, cache, reads: list(campaignShape) }))
  }

  /** Surveys that are being presented right now. */
  getLiveCampaigns() {
    return this.keep(Http.get('/campaign/live/running', { reads: list(campaignShape) }))
  }

  /** Returns the whole answer: with status 200 it holds the campaign that the person has joined, otherwise none. */
  async getJoinedLiveCampaigns() {
    const { status, data } = await Http.getAnswer<Campaign | null>('/campaign/live/joined', {
      reads: maybe(campaignShape),
    })
    return { status, data: status === 200 && data ? await this.keepOne(Promise.resolve(data)) : null }
  }

  postJoinLiveCampaign(campaignId: number, participationCode: number | string) {
    return Http.post(
      apiPath`/campaign/live/join/${campaignId}`,
      { participationCode },
      { ...changeCampaigns, doubles: false },
    )
  }

  putAnswerLiveCampaign(campaignId: number, question: CampaignQuestion) {
    return Http.post(apiPath`/campaign/live/answer/${campaignId}`, { question }, { ...changeCampaigns, doubles: false })
  }

  deleteJoinedLiveCampaign(campaignId: number) {
    return Http.delete(apiPath`/campaign/live/joined/${campaignId}`, { ...changeCampaigns, mayRepeat: true })
  }

  /** The first question has the index 0. */
  getLiveCampaignQuestionResults<Results>(campaignId: number, questionIndex: number, reads: Shape<Results>) {
    return Http.get(apiPath`/campaign/live/result/${campaignId}/${questionIndex}`, { reads })
  }

  getAdminActivities(
    page: number,
    { campaignId, campaignType }: { campaignId?: number | null; campaignType?: CampaignType | null },
    showAll: boolean,
  ) {
    const filter = { ...(campaignId && { campaignId }), ...(campaignType && { campaignType }) }
    return Http.get('/campaign/activities', { params: { page, filter, showAll }, reads: list(campaignActivityShape) })
  }

  getActivityById(id: number) {
    return Http.get(apiPath`/campaign/activity/${id}`, { reads: campaignActivityShape })
  }

  /** The server expects the text "null" when no person is meant. */
  getAllActivitiesWithTrophies(page: number, user: number | null = null, lightData = false) {
    const params = { page, user: String(user), lightData }
    return Http.get('/campaign/all/activities/with/trophies', { params, reads: activityPageShape })
  }

  putCampaignStatus({ id, status }: Pick<Campaign, 'id' | 'status'>, seen?: string) {
    return Http.put(apiPath`/campaign/${id}/status`, { id, status }, { ...changeCampaigns, seen })
  }

  postCloneCampaign({ id }: WithId) {
    return Http.post<Pick<Campaign, 'id' | 'type'>>(
      apiPath`/campaign/${id}/clone`,
      { id },
      { ...changeCampaigns, doubles: true },
    )
  }

  deleteCampaign({ id }: WithId, seen?: string) {
    return Http.delete(apiPath`/campaign/${id}`, { ...changeCampaigns, seen })
  }

  /** Credits the points that a manager has typed. */
  postRewardUser(
    reward: number | string,
    campaign: Pick<Campaign, 'id' | 'type'>,
    userId: number,
    rowId: number | null,
  ) {
    const body = { reward, campaignId: campaign.id, userId, rowId }
    return savedRecord(Http.post<UserReward>(apiPath`/dashboard/users/rewards/${campaign.type}`, body, earnPoints), {
      reward: Number(reward),
    })
  }

  putSubmitRewardUser(reward: number | string, userId: number, rowId: number) {
    const answer = Http.put<UserReward>('/dashboard/users/rewards/submit', { reward, userId, rowId }, earnPoints)
    return savedRecord(answer, { reward: Number(reward) })
  }

  /** Adds to the person's points; a negative number takes some away. */
  postAdjustRewardUser(reward: number | string, userId: number) {
    return Http.post(
      '/dashboard/users/rewards/adjust',
      { reward, userId },
      { ...earnPoints, doubles: 'UI_MAY_BE_REWARDED' },
    )
  }

  addCampaignUserSubscription(campaign: WithId, user: Person, type: FollowType) {
    return Http.post(
      apiPath`/campaign/campaigns/${campaign.id}/users/${user.id}/subscriptions`,
      { type },
      { ...changeCampaigns, doubles: false },
    )
  }

  removeCampaignUserSubscription(campaign: WithId, user: Person) {
    return Http.delete(apiPath`/campaign/campaigns/${campaign.id}/users/${user.id}/subscription`, changeCampaigns)
  }

  getCampaignSocialExport({ id }: WithId) {
    return Config.openUrl(`${Config.apiUrl}/campaign/campaigns/${id}/social/export`)
  }

  /** A campaign that has already been loaded. */
  find(id: number | string) {
    return known.find(id)
  }

  /** Turns campaigns from other requests into the shared objects that all cards and panels show. */
  keep(answer: Promise<Campaign[]>) {
    return known.keep(answer.then((campaigns) => campaigns.map(complete)))
  }

  async keepOne(answer: Promise<Campaign>) {
    return (await this.keep(answer.then((campaign) => [campaign])))[0]
  }
}

export const Campaigns = reactive(new CampaignsService()) as CampaignsService
