import { dateText, day } from '../dates'
import { pictureOf } from './notices'
import type { Server } from '../server'
import { idOf, type StoredCampaign, type Submit } from './campaigns'
import type { Comment, Like, Subject } from './discussions'

/** Informs people about campaigns. */
export class CampaignNews {
  constructor(private readonly server: Server) {}

  /** Informs about likes and comments: the campaign's cards get events, and lists of campaigns get topics. */
  readonly subject: Pick<Subject, 'onLike' | 'onUnlike' | 'onComment' | 'onCommentRemoved'> = {
    onLike: (like) => {
      const given = this.server.discussions.likeRecord(like)
      this.show(like, `add_${like.kind}_like_${like.subjectId}`, { like: given }, 'add_like_campaign')
      this.tellFollowers(like, true)
    },
    onUnlike: (like) => {
      const members = { dislike_user_id: like.personId }
      this.show(like, `delete_${like.kind}_like_${like.subjectId}`, members, 'delete_like_campaign')
    },
    onComment: (comment, mentionIds) => {
      if (comment.waiting_for_review) return
      const { id, kind, subjectId, personId } = comment
      this.show(comment, `add_${kind}_comment_${subjectId}`, { id, comment_user_id: personId }, 'update_campaign')
      this.tellFollowers(comment, false, this.tellMentioned(comment, mentionIds))
    },
    onCommentRemoved: (comment) => {
      const { id, subjectId } = comment
      const members = { campaign_id: subjectId, id }
      this.show(comment, `delete_comment_campaign_${subjectId}`, members, 'delete_comment_campaigns')
    },
  }

  private show({ subjectId }: Like | Comment, event: string, members: object, topic: string) {
    const { campaigns, live } = this.server
    const campaign = campaigns.all.get(subjectId)!
    const readers = campaigns.readers(campaign)
    live.sendToUsers(readers, event, { campaign: { id: campaign.id }, ...members })
    live.notify(readers, topic, { type: campaign.type })
  }

  private subjectOf({ id, type }: StoredCampaign) {
    return { type, campaignId: id, campaignType: type }
  }

  /** Notifies colleagues whom a comment names, and returns their ids. */
  private tellMentioned({ subjectId, personId }: Comment, ids: number[]) {
    const { campaigns, notices, people } = this.server
    const campaign = campaigns.all.get(subjectId)!
    const by = people.ref(personId)
    const told = campaigns.readers(campaign).filter((id) => ids.includes(id) && id !== personId)
    notices.give(told, 'new_campaign_or_campaign_submit_comment', {
      ...this.subjectOf(campaign),
      type: 'comment_mention',
      title: `${by.full_name} vous a mentionné dans un commentaire`,
      image: by.image_profile_name ?? '',
    })
    return told
  }

  /** Those who run the campaign hear of comments; of likes, only who has asked for them. */
  private tellFollowers({ subjectId, personId }: Like | Comment, isLike = false, alreadyTold: number[] = []) {
    const { campaigns, notices, people } = this.server
    const campaign = campaigns.all.get(subjectId)!
    const by = people.ref(personId)
    const mayRead = (id: number) => {
      const person = people.all.get(id)
      return person && campaigns.mayRead(campaign, person)
    }
    const followers = campaigns.follows
      .filter((one) => one.campaignId === subjectId && (!isLike || one.type === 2) && Boolean(mayRead(one.personId)))
      .map((one) => one.personId)
    const told = new Set(isLike ? followers : [campaign.ownerId, ...(campaign.assistantIds ?? []), ...followers])
    for (const id of [personId, ...alreadyTold]) told.delete(id)
    notices.give(told, isLike ? 'new_like' : 'new_campaign_or_campaign_submit_comment', {
      ...this.subjectOf(campaign),
      campaignComment: isLike ? undefined : true, // leads to the comments
      title: `${by.full_name} ${isLike ? 'aime' : 'a commenté'} « ${campaign.title} »`,
      image: pictureOf(by),
    })
  }

  /** The dates at which campaigns have begun, once their audience has been notified. */
  private get starts() {
    return this.server.store.collection<Pick<StoredCampaign, 'id' | 'startDate'>>('campaign_starts')
  }

  /** Notifies the audience of a new campaign. */
  started(campaign: StoredCampaign) {
    const { campaigns, notices } = this.server
    this.starts.insert({ id: campaign.id, startDate: campaign.startDate })
    const told = campaigns.readers(campaign).filter((id) => id !== campaign.ownerId)
    const title = campaign.notificationText || `Une nouvelle campagne : ${campaign.title}`
    notices.give(told, 'new_campaign', { ...this.subjectOf(campaign), title })
  }

  /** Scheduled campaigns begin by themselves. One that has long been running is no news after an update. */
  announceScheduled() {
    const { campaigns, clock } = this.server
    const yesterday = dateText(new Date(clock() - day))
    const isNew = ({ id, status, startDate }: StoredCampaign) =>
      status === 1 && (startDate ?? '') > yesterday && this.starts.get(id)?.startDate !== startDate
    for (const campaign of campaigns.all.filter((one) => campaigns.isRunning(one) && isNew(one))) this.started(campaign)
  }

  /** Tells open pages that the campaign has started, ended or changed, also those of its former readers. */
  changed(campaign: StoredCampaign, former: number[] = []) {
    const readers = new Set([...former, ...this.server.campaigns.readers(campaign)])
    this.server.live.notify(readers, 'update_campaign', this.subjectOf(campaign))
  }

  /** Who answers a participant: those who run the campaign, or else whoever may manage it. */
  private decidersFor({ personId }: Submit, campaign: StoredCampaign) {
    const { campaigns, people } = this.server
    const own = [campaign.ownerId, ...(campaign.assistantIds ?? [])]
    const others = people.all.filter((person) => campaigns.mayManage(campaign, person)).map(({ id }) => id)
    const groups = [own, others].map((ids) => ids.filter((id) => id !== personId))
    return people.deciders(...groups).map(({ id }) => id)
  }

  /** Notifies the campaign's managers that somebody has taken part. */
  submitted(campaign: StoredCampaign, submit: Submit) {
    this.server.notices.give(this.decidersFor(submit, campaign), 'new_campaign_submit', {
      ...this.subjectOf(campaign),
      activity: { id: idOf(submit) },
      submitId: idOf(submit),
      title: `Une nouvelle participation à « ${campaign.title} »`,
    })
  }

  /** Notifies the managers or the participant of a comment on a submission. */
  discussed({ personId, subjectId }: Comment, submit: Submit) {
    const { campaigns, notices, people } = this.server
    const campaign = campaigns.all.get(submit.campaignId)!
    const by = people.ref(personId)
    const { id: campaignId, title } = campaign
    const news = {
      type: `${campaign.type}SubmitComment`,
      campaignId,
      campaignType: campaign.type,
      activity: { id: subjectId },
      submitId: subjectId,
      title: `${by.full_name} vous a écrit à propos de « ${title} »`,
      image: pictureOf(by),
    }
    const isOwn = personId === submit.personId
    const topic = 'new_campaign_or_campaign_submit_comment'
    if (isOwn) notices.give(this.decidersFor(submit, campaign), topic, news)
    else notices.give([submit.personId], topic, { ...news, user: { id: submit.personId } })
  }
}
