import type {
  Campaign,
  CampaignQuestion,
  CampaignType,
  NetworkName,
  SurveyQuestionStats,
} from '../../src/services/campaigns/records'
import type { RecruitingRating } from '../../src/services/campaigns/activities/records'
import type { MissionStep } from '../../src/services/missions/records'
import type { RgpdCampaignConfig } from '../../src/services/campaigns/recruiting/rgpd'
import type { Application } from '../../src/services/campaigns/submits'
import type { Entity, Store } from '../store'
import { type Audience, findMembers, isInAudience, mayReach, toTargetIds } from './audience'
import type { Discussions } from './discussions'
import { findFixed } from '../../src/services/campaigns/begun'
import { areSameQuestions } from '../../src/services/campaigns/survey/sameQuestions'
import { refuse } from '../answers'
import type { Files } from './files'
import type { Links } from './links'
import { type People, type Person, hasRole } from './people'
import type { Workspaces } from './workspaces'

/** A step of a mission. */
export interface StoredStep extends Pick<
  MissionStep,
  | 'title'
  | 'description'
  | 'answers'
  | 'canAddFileToStep'
  | 'mandatoryFile'
  | 'allowCommentSystem'
  | 'selectedExtensions'
> {
  attachmentIds?: number[]
}

/** Members that are stored as they are sent. The others are computed for each reader. */
type Fields = Omit<
  Campaign,
  | 'owner'
  | 'assistants'
  | 'is_assistant'
  | 'image'
  | 'documents'
  | 'social_medias'
  | 'email_attachments'
  | 'coworkerPicture'
  | 'link'
  | 'workspace_for_internal'
  | 'likes'
  | 'likers'
  | 'comments'
  | 'submits'
  | 'users'
  | 'networks'
  | 'steps'
>

export interface StoredCampaign extends Fields, Entity {
  id: number
  created_at: string
  ownerId: number
  assistantIds?: number[]
  imageId?: number | null
  documentIds?: number[]
  socialMediaIds?: number[]
  emailAttachmentIds?: number[]
  coworkerPictureId?: number | null
  /** Ids of the link's picture and of pictures used as answers. */
  pictureIds?: number[]
  linkId?: number | null
  internalWorkspaceId?: number | null
  networkNames?: NetworkName[]
  /** Only for missions. */
  steps?: StoredStep[]
}

/** A person's submission to a campaign. */
export interface Submit extends Entity {
  id: number
  campaignId: number
  personId: number
  kind: 'quiz' | 'lead' | 'emails' | 'coupon' | 'application' | 'survey'
  created_at: string
  /** 1 new, 2 processed. */
  status: number
  /** What a manager has decided about a candidate. */
  isHired?: boolean
  /** Points credited for it. */
  reward: number
  /** A manager has changed the points, perhaps to 0. */
  isCorrected?: boolean
  /** For a quiz: whether it was answered correctly, and whether the points have been claimed or given up. */
  correct?: boolean
  isSettled?: boolean
  /** How often the quiz was answered with a mistake. */
  faults?: number
  /** The form about an acquaintance. */
  form?: { label: string; value: string }[]
  /** The addresses of acquaintances. */
  emails?: string[]
  phone?: string
  application?: Omit<Application, 'files' | 'recruitmentCampaignId'>
  /** Whether the candidate applied through the referrer's link, and how the referrer rates them. */
  isFromSocial?: boolean
  rating?: RecruitingRating
  /** The candidate hasn't given their consent yet, so nothing about them is shown. */
  isAwaited?: boolean
  /** Of the link by which they answer. */
  consentKey?: string
  /** The posts that recommend them. */
  postIds?: number[]
  /** They have refused, or not answered in time: nothing is kept of them. */
  isForgotten?: boolean
  attachmentIds?: number[]
  answers?: CampaignQuestion[]
  isAnonymous?: boolean
  /** An anonymous answer has come out, together with others. */
  isShown?: boolean
}

/** The clicks on a person's link, by network. */
export interface Share extends Entity {
  id: string
  campaignId: number
  personId: number
  created_at: string
  clicks: Partial<Record<NetworkName, number>>
  isRewarded?: boolean
  /** Set if a manager has changed the points. */
  reward?: number
}

export type Protection = Omit<RgpdCampaignConfig, 'id'> & { id: string }

/** Smaller ids belong to badges: the client reads both at the same address. */
export const firstActivityId = 1_000_000
export const idOf = ({ id }: Pick<Submit, 'id'>) => firstActivityId + id

const supervisors: Record<string, [manager: string, supervisor: string]> = {
  social: ['ROLE_RS', 'ROLE_SUPER_RS'],
  product: ['ROLE_PRODUCT', 'ROLE_SUPER_PRODUCT'],
  recruiting: ['ROLE_RECRUITING', 'ROLE_SUPER_RECRUITING'],
  survey: ['ROLE_SURVEY', 'ROLE_SUPER_SURVEY'],
  mission: ['ROLE_SUPER_MISSION', 'ROLE_SUPER_MISSION'],
}

const delegateRoles: Record<CampaignType, string> = {
  social: 'ROLE_DELEGATE_RS',
  product: 'ROLE_DELEGATE_PRODUCT',
  recruiting: 'ROLE_DELEGATE_RECRUITING',
  survey: 'ROLE_DELEGATE_SURVEY',
  mission: 'ROLE_DELEGATE_MISSION',
}

/** Whether the person manages campaigns of this kind, either their own or all. */
export const isManager = (person: Person, type: string) => hasRole(person, 'ROLE_SUPER_ADMIN', ...supervisors[type])

const shareAddresses: Partial<Record<NetworkName, string>> = {
  facebook: 'https://www.facebook.com/sharer/sharer.php?u=',
  twitter: 'https://twitter.com/intent/tweet?text=',
  linkedin: 'https://www.linkedin.com/sharing/share-offsite/?url=',
}

export const filesOf = (campaign: StoredCampaign) => {
  const { imageId, coworkerPictureId, pictureIds, documentIds, socialMediaIds, emailAttachmentIds, steps } = campaign
  const single = [imageId, coworkerPictureId].flatMap((id) => id ?? [])
  const lists = [pictureIds, documentIds, socialMediaIds, emailAttachmentIds]
  return [...single, ...lists.flatMap((ids) => ids ?? []), ...(steps ?? []).flatMap((step) => step.attachmentIds ?? [])]
}

/** Fewer anonymous answers would tell who has chosen what. */
export const smallestGroup = 5
/** Who is there for a question of a live survey is known to all: what only a few have answered stays hidden. */
function withoutRare(submits: Submit[]): Submit[] {
  const isGiven = ({ answers }: Submit, index: number) => answers?.[index]?.answer != null
  const isRare = (index: number) => submits.filter((submit) => isGiven(submit, index)).length < smallestGroup
  const hide = (answer: CampaignQuestion, index: number) => (isRare(index) ? { ...answer, answer: null } : answer)
  return submits.map((submit) => ({ ...submit, answers: submit.answers?.map(hide) }))
}
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** Where somebody has shared a campaign: each network counts as one share. */
export const networksOf = (clicks: Share['clicks']) =>
  Object.entries(clicks).flatMap(([name, count]) => (count ? [{ name: name as NetworkName, count }] : []))

/** If a campaign has no picture of its own, the managers' lists show its first file that is one. */
export const withPicture = <Shown extends Pick<Campaign, 'image' | 'documents'>>(campaign: Shown): Shown => ({
  ...campaign,
  image: campaign.image ?? campaign.documents?.find(({ type, poster }) => type.startsWith('image/') || poster) ?? null,
})

/** Campaigns, submissions to them, and clicks on shared links. */
export class Campaigns {
  /** The address under which others reach this server, for links that people share. */
  origin = ''
  private readonly submitsBy: (campaignId: number) => Submit[]
  private readonly sharesBy: (campaignId: number) => Share[]

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly workspaces: Workspaces,
    private readonly discussions: Discussions,
    private readonly files: Files,
    private readonly links: Links,
    private readonly now: () => string,
  ) {
    this.submitsBy = this.submits.groupedBy(({ campaignId }) => campaignId)
    this.sharesBy = this.shares.groupedBy(({ campaignId }) => campaignId)
    links.allow(this.all, (campaign, person) => this.mayRead(campaign, person))
    people.describe((person) => ({
      campaign_subscriptions: this.follows
        .filter(({ personId }) => personId === person.id)
        .map(({ campaignId, type }) => ({ campaign_id: campaignId, type })),
      roles: [...person.roles, ...this.delegateRolesOf(person)],
    }))
  }

  /** Whoever is in charge of a campaign's activities finds them in the menu, without managing campaigns otherwise. */
  private delegateRolesOf({ id }: Person) {
    const types = this.all.filter(({ assistantIds }) => assistantIds?.includes(id) === true).map(({ type }) => type)
    return [...new Set(types)].map((type) => delegateRoles[type])
  }

  get all() {
    return this.store.collection<StoredCampaign>('campaigns')
  }
  get submits() {
    return this.store.collection<Submit>('campaign_submits')
  }
  get shares() {
    return this.store.collection<Share>('campaign_shares')
  }
  get follows() {
    return this.store.collection<{ id: string; campaignId: number; personId: number; type: number }>('campaign_follows')
  }
  /** E-mail addresses whose owners refuse e-mails. */
  get refusals() {
    return this.store.collection<{ id: string }>('email_refusals')
  }

  get protections() {
    return this.store.collection<Protection>('data_protection')
  }
  /** How candidates' data is protected in campaigns of this kind, if that is switched on. */
  protectionOf(kind: string) {
    const found = this.protections.get(kind)
    return found?.active ? found : null
  }

  submitsOf(campaignId: number) {
    return this.submitsBy(campaignId)
  }

  /** A campaign with dates starts and ends automatically. */
  statusOf({ status, startDate, endDate }: Pick<StoredCampaign, 'status' | 'startDate' | 'endDate'>) {
    const now = this.now()
    if (status === 3 || (endDate && endDate <= now)) return 3
    return status === 2 || (startDate && startDate <= now) ? 2 : 1
  }
  isRunning(campaign: StoredCampaign) {
    return this.statusOf(campaign) === 2
  }

  /** Whether somebody may read it as their own. Who assists its author learns no answer that bears no name. */
  isOwn({ personId, isAnonymous }: Submit, reader: Person) {
    return personId === reader.id && !(isAnonymous && reader.isAssisted)
  }

  /** Whether others may know that it is this person's: trying one after the other would find out whose it is. */
  isNamed({ personId, isAnonymous }: Submit, id: number) {
    return personId === id && !isAnonymous
  }

  /** Whether somebody may store this audience: one that a campaign has already can stay. */
  mayReach(person: Person, type: string, audience: Audience, known?: StoredCampaign) {
    const toText = ({ target, workspaces_target, levels_target, user_organizational_units_target }: Audience) =>
      JSON.stringify([
        Number(target) || 0,
        ...[workspaces_target, levels_target, user_organizational_units_target].map((list) => toTargetIds(list ?? [])),
      ])
    const isConfined = !hasRole(person, 'ROLE_SUPER_ADMIN') && !mayReach(person, supervisors[type][0], audience)
    return !isConfined || Boolean(known && toText(known) === toText(audience))
  }

  mayManage(campaign: StoredCampaign, person: Person) {
    const isOwn = campaign.ownerId === person.id || campaign.assistantIds?.includes(person.id)
    return isOwn || hasRole(person, 'ROLE_SUPER_ADMIN', supervisors[campaign.type][1])
  }
  isMeantFor(campaign: StoredCampaign, person: Person) {
    return isInAudience(this.people, person, campaign)
  }
  mayRead(campaign: StoredCampaign, person: Person) {
    return this.mayManage(campaign, person) || (this.statusOf(campaign) > 1 && this.isMeantFor(campaign, person))
  }
  readers(campaign: StoredCampaign) {
    const isMeant = this.statusOf(campaign) > 1 ? findMembers(this.people, campaign) : () => false
    return this.people.all
      .filter((person) => person.enabled && (this.mayManage(campaign, person) || isMeant(person)))
      .map(({ id }) => id)
  }

  /** The newest first. */
  runningFor(person: Person) {
    const dateOf = ({ startDate, created_at }: StoredCampaign) => startDate || created_at
    return this.all
      .filter((campaign) => this.isRunning(campaign) && this.mayRead(campaign, person))
      .sort((one, other) => dateOf(other).localeCompare(dateOf(one)) || other.id - one.id)
  }

  addPoints(campaign: StoredCampaign, personId: number, reward: number) {
    if (!reward) return
    const created_at = this.now()
    this.store
      .collection<Entity & { userId: number; reward: number; created_at: string; campaignId: number }>('rewards')
      .insert({ userId: personId, reward, created_at, campaignId: campaign.id })
  }
  pointsOf(campaignId: number) {
    return sum(this.submitsBy(campaignId).map(({ reward }) => reward))
  }

  /** Whether people are being asked live: then the same must be asked of everybody. */
  private isLive({ id }: StoredCampaign) {
    return this.store.collection<{ id: number; index?: number }>('live_sessions').get(id)?.index !== undefined
  }

  /** Refuses what can't change any more, since somebody has taken part under it. */
  checkFixed(campaign: StoredCampaign, changes: Parameters<typeof findFixed>[1], hasParticipants?: boolean) {
    const { id, type, networkNames = [] } = campaign
    const { startDate, endDate } = changes
    if (startDate && endDate && endDate < startDate) refuse(400, { error: 'CAMPAIGN_NO_VALID_DATES' })
    const socialNetworks = networkNames.map((name) => ({ name, checked: true }))
    const now = { ...campaign, socialNetworks, status: this.statusOf(campaign) } as typeof changes
    const isAnswered = type === 'survey' && this.submitsBy(id).length > 0
    const error = findFixed(now, changes, hasParticipants ?? (isAnswered || this.pointsOf(id) > 0))
    const isOther = changes.questions !== undefined && !areSameQuestions(campaign.questions, changes.questions)
    if (error || (isOther && this.isLive(campaign))) refuse(409, { error: error ?? 'UI_QUESTIONS_ANSWERED' })
  }

  clicksOf({ clicks }: Share) {
    return sum(Object.values(clicks))
  }

  /** What the share has brought to the person. A shared job has points of its own. */
  rewardOf({ reward, isRewarded }: Share, campaign: StoredCampaign) {
    const usual = campaign.type === 'recruiting' ? campaign.reward_share : campaign.reward
    return reward ?? (isRewarded ? Number(usual) || 0 : 0)
  }

  /** Counts a click on a person's shared link. */
  countClick(campaign: StoredCampaign, personId: number, network: NetworkName) {
    const id = `${campaign.id}/${personId}`
    const share =
      this.shares.get(id) ??
      this.shares.insert({ id, campaignId: campaign.id, personId, created_at: this.now(), clicks: {} })
    share.clicks[network] = (share.clicks[network] ?? 0) + 1
    const isSettled = share.isRewarded || share.reward !== undefined
    const isEarned = !isSettled && this.clicksOf(share) >= (campaign.share_limit ?? 0)
    this.shares.update(id, { isRewarded: share.isRewarded || isEarned })
    if (isEarned) this.addPoints(campaign, personId, this.rewardOf(share, campaign))
  }

  /** The campaign as one person sees it. */
  record(campaign: StoredCampaign, person: Person): Campaign {
    const { ownerId, assistantIds = [], imageId, documentIds, socialMediaIds, emailAttachmentIds, ...more } = campaign
    const { linkId, internalWorkspaceId, networkNames, coworkerPictureId, pictureIds: _, ...fields } = more
    const idsOf = (targets: (number | { id: number })[] = []) =>
      targets.map((target) => (typeof target === 'number' ? target : target.id))
    const workspace = this.workspaces.all.get(internalWorkspaceId)
    return {
      ...fields,
      // The audience reads the code from the screen, once the event has begun.
      participation_code: this.mayManage(campaign, person) ? campaign.participation_code : undefined,
      status: this.statusOf(campaign),
      target: Number(campaign.target ?? 1) as Campaign['target'],
      owner: this.people.ref(ownerId),
      assistants: assistantIds.map((id) => this.people.ref(id)),
      is_assistant: assistantIds.includes(person.id),
      image: this.files.records(imageId ? [imageId] : [])[0] ?? null,
      documents: this.files.records(documentIds),
      workspaces_target_selected: idsOf(campaign.workspaces_target),
      levels_target_selected: idsOf(campaign.levels_target),
      user_organizational_units_target_selected: idsOf(campaign.user_organizational_units_target),
      coworkerPicture: this.files.records(coworkerPictureId ? [coworkerPictureId] : [])[0] ?? null,
      social_medias: this.files.records(socialMediaIds),
      email_attachments: this.files.records(emailAttachmentIds),
      link: this.links.record(linkId),
      workspace_for_internal: workspace ? this.workspaces.record(workspace, person) : null,
      canParticipate: this.isRunning(campaign) && this.isMeantFor(campaign, person),
      total_rewards: this.pointsOf(campaign.id),
      ...this.discussions.likeMembers(campaign.type, campaign.id, person),
      comments: this.discussions.commentRecords(campaign.type, campaign.id, person),
      ...(campaign.type === 'recruiting' && { rgpdConfig: this.noticeOf(campaign) }),
      ...this.participation(campaign, person),
      ...(networkNames && this.sharing(campaign, person, networkNames)),
    } as Campaign
  }

  /** What the form for recommendations says of data protection. */
  private noticeOf({ type }: StoredCampaign): Campaign['rgpdConfig'] {
    const protection = this.protectionOf(type)
    return protection && { mention_coopt: protection.mention_coopt ?? '' }
  }

  /** What the person has submitted and, for managers, what everybody has. */
  private participation(campaign: StoredCampaign, person: Person): Partial<Campaign> {
    const all = this.submitsBy(campaign.id)
    const own = all.filter(({ personId }) => personId === person.id)
    const rewards = sum(own.map(({ reward }) => reward))
    const manages = this.mayManage(campaign, person)
    switch (campaign.type) {
      case 'product':
        return {
          rewards,
          user_already_answered: own.some(({ isSettled }) => isSettled),
          ...(manages && this.quizResults(all)),
        }
      case 'recruiting':
        return {
          rewards,
          user_already_answered: own.length > 0,
          ...(manages && this.applications(campaign, all)),
        }
      case 'survey':
        return {
          rewards,
          user_already_answered: own.length > 0,
          submits_count: all.length,
          ...(own[0] && this.isOwn(own[0], person) && { answer_anonymously: Boolean(own[0].isAnonymous) }),
          submits: (manages ? all : own)
            .map((submit) => this.surveySubmit(submit, person))
            .sort((one, other) => Number(!one.user) - Number(!other.user)),
        }
      default:
        return {}
    }
  }

  private participant(submit: Submit) {
    return { id: submit.id, reward: submit.reward, user: this.people.ref(submit.personId) }
  }

  private quizResults(all: Submit[]): Partial<Campaign> {
    const quizzes = all.filter(({ kind }) => kind === 'quiz')
    return {
      total_unique_answers: quizzes.length,
      total_answers_correct: quizzes.filter(({ correct }) => correct).length,
      total_answers_incorrect: sum(quizzes.map(({ correct, faults = correct ? 0 : 1 }) => faults)),
      // Whoever has lost their points by mistake can get them back.
      participants: all
        .filter(({ reward, isCorrected }) => reward > 0 || isCorrected)
        .map((one) => this.participant(one)),
      submits: all
        .filter(({ kind }) => kind !== 'quiz')
        .map((submit) => ({ ...this.participant(submit), id: idOf(submit) })),
    }
  }

  private applications(campaign: StoredCampaign, all: Submit[]): Partial<Campaign> {
    const shared = all.filter(({ isFromSocial }) => isFromSocial)
    const sharers = [...new Set(shared.map(({ personId }) => personId))]
    return {
      total_clicks: this.totalClicks(campaign.id),
      total_direct_cooptation: all.length - shared.length,
      direct_cooptations_count: shared.length,
      total_share_rewards: sum(this.sharesBy(campaign.id).map((share) => this.rewardOf(share, campaign))),
      applications: all.map((submit) => ({ ...this.participant(submit), id: idOf(submit) })),
      sharers: sharers.map((id) => ({
        user: this.people.ref(id),
        applications_count: shared.filter(({ personId }) => personId === id).length,
      })),
    }
  }

  /**
   * The answers of others are used for statistics. Their names are only included if they haven't answered anonymously,
   * and so are the numbers, which tell the order.
   */
  surveySubmit(submit: Submit, reader: Person) {
    const { id, personId, answers, isAnonymous, reward } = submit
    if (this.isOwn(submit, reader)) return { id, reward, user: { ...this.people.ref(personId) }, answers }
    return isAnonymous ? { reward } : { id, reward, user: this.people.ref(personId) }
  }

  private totalClicks(campaignId: number) {
    return sum(this.sharesBy(campaignId).map((share) => this.clicksOf(share)))
  }

  private sharing(campaign: StoredCampaign, person: Person, names: NetworkName[]): Partial<Campaign> {
    const shares = this.sharesBy(campaign.id)
    const own = shares.find(({ personId }) => personId === person.id)
    const toEntry = (share: Share) => {
      const { id, first_name, last_name, job, image_profile_name } = this.people.ref(share.personId)
      const networks = Object.entries(share.clicks).map(([name, clicks]) => ({ name: name as NetworkName, clicks }))
      const shown = { id, first_name, last_name, job, image_name: image_profile_name }
      return { ...shown, sumClicks: this.clicksOf(share), networks, reward: this.rewardOf(share, campaign) }
    }
    /** Also on networks that the campaign doesn't offer: all clicks together are its total. */
    const groupOf = (name: NetworkName) => (names.includes(name) ? name : 'autre')
    const everywhere = shares.flatMap(({ clicks }) => networksOf(clicks))
    const address = `${this.origin}/partage/${campaign.id}/${person.id}`
    const isSocial = campaign.type === 'social'
    return {
      ...(isSocial
        ? {
            user_link: address,
            user_already_answered: Boolean(own),
            rewards: own ? this.rewardOf(own, campaign) : 0,
          }
        : { user_link: `${this.origin}/partage/${campaign.id}`, share_link: address }),
      networks: [...new Set<NetworkName>([...names, 'autre'])]
        .map((name) => {
          const counts = everywhere.flatMap((each) => (groupOf(each.name) === name ? each.count : []))
          return { name, shares: counts.length, views: sum(counts), url_share: shareAddresses[name] }
        })
        .filter(({ name, views }) => names.includes(name) || views),
      users: shares.map(toEntry).sort((one, other) => other.sumClicks - one.sumClicks),
      ...(isSocial && { total_rewards: sum(shares.map((share) => toEntry(share).reward)) }),
      totalUserClicks: own ? this.clicksOf(own) : 0,
      totalPodiumClicks: this.totalClicks(campaign.id),
    }
  }

  /**
   * The answers to a survey as they may leave the server, also counted. Points tell who takes part and when, so
   * anonymous ones come out at least five at a time: nobody can tell whose is new. The last ones wait for the end,
   * and so do all of a live survey, where people answer one after the other. Fewer than five never come out.
   */
  answersToShow(campaign: StoredCampaign) {
    const all = this.submitsOf(campaign.id)
    const anonymous = all.filter(({ isAnonymous }) => isAnonymous)
    const hidden = anonymous.filter(({ isShown }) => !isShown)
    const groups = Math.floor(hidden.length / smallestGroup)
    const isLast = this.statusOf(campaign) === 3 && groups > 0
    const early = campaign.is_event ? 0 : Math.max(0, groups - 1) * smallestGroup
    const next = hidden.slice(0, isLast ? hidden.length : early)
    for (const { id } of next) this.submits.update(id, { isShown: true })
    const shown = anonymous.filter(({ isShown }) => isShown)
    return {
      named: all.filter(({ isAnonymous }) => !isAnonymous),
      anonymous: campaign.is_event ? withoutRare(shown) : shown,
      waiting: hidden.length - next.length,
    }
  }

  /** How often each answer of a survey was chosen. People always find their own among them. */
  statistics(campaign: StoredCampaign, reader: Person): SurveyQuestionStats[] {
    const { named, anonymous, waiting } = this.answersToShow(campaign)
    const own = this.submitsOf(campaign.id).filter((submit) => this.isOwn(submit, reader))
    const shown = new Map([...named, ...anonymous].map((submit) => [submit.id, submit]))
    const ownWaiting = own.filter(({ id }) => !shown.has(id)).length
    for (const submit of own) shown.set(submit.id, submit)
    const given = [...shown.values()].flatMap(({ answers }) => (answers ? [answers] : []))
    return (campaign.questions ?? []).map((question, index) => {
      const values = given.map((answers) => answers[index]?.answer).filter((answer) => answer != null)
      const isChosen = (value: CampaignQuestion['answer'], position: number) =>
        typeof value === 'object' ? value?.[position] === true : Number(value) === position
      const answers = (question.answers ?? []).map((answer, position) => ({
        ...answer,
        total_checked: values.filter((value) => isChosen(value, position)).length,
        total: values.length,
      }))
      const numbers = values.map(Number).filter(Number.isFinite)
      return {
        title: question.title,
        type: question.type,
        answers,
        waiting: waiting - ownWaiting,
        max_checked: Math.max(0, ...answers.map(({ total_checked }) => total_checked)),
        ...(question.type?.type === 'range' &&
          numbers.length > 0 && { average: Math.round((10 * sum(numbers)) / numbers.length) / 10 }),
      }
    })
  }

  /** Deletes the campaign with all comments, likes and submissions. */
  remove(campaign: StoredCampaign) {
    const { id, type } = campaign
    this.discussions.removeFrom(type, id)
    this.submits.removeWhere(({ campaignId }) => campaignId === id)
    this.shares.removeWhere(({ campaignId }) => campaignId === id)
    this.follows.removeWhere(({ campaignId }) => campaignId === id)
    this.all.remove(id)
    const copied = new Set(this.all.all().flatMap(filesOf)) // a copy of a campaign has the same files
    this.files.removeAll(filesOf(campaign).filter((file) => !copied.has(file)))
  }
}
