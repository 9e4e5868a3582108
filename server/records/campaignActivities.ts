/*
 * Builds the views of what people submit to campaigns: the list and records for managers, and the
 * timeline of one person. `list` picks the submissions, `record` turns each into what the manager
 * sees, and `details` adds the parts that `own` also shows to the person who submitted. Surveys
 * are summed up by campaign, which is why they have their own branch nearly everywhere. The only
 * thing stored here is which reader has seen what.
 */
import type { CampaignType } from '../../src/services/campaigns/records'
import type { Server } from '../server'
import { firstActivityId, idOf, type Share, type StoredCampaign, type Submit } from './campaigns'
import type { Person } from './people'

const toRef = ({ id, type, title, reward, has_coupon }: StoredCampaign) => ({ id, type, title, reward, has_coupon })
/**
 * Quiz answers stay out of the managers' list. The timeline has its own rule for them.
 */
const isShown = ({ kind }: Submit) => kind !== 'quiz'

/** The submissions to campaigns, as their managers see them. */
export class CampaignActivities {
  constructor(private readonly server: Server) {}

  private get reads() {
    return this.server.store.collection<{ id: string }>('activity_reads')
  }

  /** The id is that of the activity, or of the submission itself. */
  find(id: number) {
    // Activity ids are submission ids moved up by `firstActivityId`: that number plus 12 stands
    // for submission 12. This works as long as submission ids themselves don't rise above it.
    return this.server.campaigns.submits.get(id > firstActivityId ? id - firstActivityId : id)
  }
  campaignOf({ campaignId }: Submit) {
    return this.server.campaigns.all.get(campaignId)
  }
  mayManage(submit: Submit, person: Person) {
    const campaign = this.campaignOf(submit)
    // False when the campaign no longer exists. `list` relies on this when it reads the campaign
    // afterwards without a check.
    return Boolean(campaign && this.server.campaigns.mayManage(campaign, person))
  }

  /** Newest first. A survey appears only once for each person, with their latest answers. */
  list(reader: Person, filter: { campaignId?: unknown; campaignType?: unknown }, showAll: boolean) {
    // Campaigns whose survey is already in the list. The filter that fills this set must run after
    // the sorting, so that the newest submission is the one that stays.
    const surveys = new Set<number>()
    return this.server.campaigns.submits
      .filter((submit) => isShown(submit) && this.mayManage(submit, reader))
      .filter((submit) => {
        const { id, type, ownerId, assistantIds = [] } = this.campaignOf(submit)!
        // Without `showAll`, only campaigns that the reader owns or assists with count, even if
        // they may manage more.
        const isOwn = showAll || [ownerId, ...assistantIds].includes(reader.id)
        // The campaign id may come as text or as a number, so "12" and 12 both match campaign 12.
        // A filter that is undefined or null lets everything through.
        return (
          isOwn &&
          [undefined, null, `${id}`, id].includes(filter.campaignId as never) &&
          (filter.campaignType ?? type) === type
        )
      })
      .sort((one, other) => other.created_at.localeCompare(one.created_at) || other.id - one.id)
      .filter(({ kind, campaignId }) => kind !== 'survey' || (!surveys.has(campaignId) && surveys.add(campaignId)))
  }

  noteRead(submit: Submit, reader: Person) {
    this.reads.insert({ id: this.readKey(submit, reader) })
  }
  private readKey({ id, kind, campaignId }: Submit, reader: Person) {
    // Reader 5 gets "5/31" for submission 31, but "5/survey 12" for any answer to the survey of
    // campaign 12, so reading one marks the whole survey as read. The word keeps campaign 12 apart
    // from submission 12.
    return `${reader.id}/${kind === 'survey' ? `survey ${campaignId}` : id}`
  }

  record(submit: Submit, reader: Person) {
    const { campaigns } = this.server
    const campaign = this.campaignOf(submit)!
    const { id: campaignId, title } = campaign
    const type = campaign.type as CampaignType
    const is_read = Boolean(this.reads.get(this.readKey(submit, reader)))
    const common = {
      type,
      created_at: submit.created_at,
      is_read,
      campaign: toRef(campaign),
    }
    if (submit.kind === 'survey') {
      // A survey is summed up over all its submissions, and its record carries the id of the
      // campaign. The dates are sorted as text to find the latest.
      const all = campaigns.submitsOf(campaignId)
      const dates = all.map(({ created_at }) => created_at).sort()
      return {
        ...common,
        id: campaignId,
        first_submit_id: idOf(all[0]),
        title,
        submits_count: all.length,
        total_rewards: campaigns.pointsOf(campaignId),
        last_submit_date: dates.at(-1),
      }
    }
    return { ...common, id: idOf(submit), ...this.details(submit, campaign, reader) }
  }

  /** The person who submitted it also sees its details, and may be asked for a rating. */
  private details(submit: Submit, { type, ...campaign }: StoredCampaign, reader: Person) {
    const { discussions, files, people } = this.server
    const { kind, status, created_at, reward, isCorrected, isAwaited, isFromSocial, rating, emails } = submit
    const user = people.ref(submit.personId)
    // Without an application, the empty object lets the lines below run, and their fields are
    // undefined.
    const application: Partial<NonNullable<Submit['application']>> = submit.application ?? {}
    const { first_name, last_name, email, phone, region, city, jobs, ...more } = application
    const { relation, zone, linkedin, custom_inputs } = more
    const pairs = submit.form ?? []
    // With a coupon, the answers become one object with the labels as keys, so of two equal labels
    // the last one wins. Otherwise they stay a list of pairs.
    const answers = campaign.has_coupon ? Object.fromEntries(pairs.map(({ label, value }) => [label, value])) : pairs
    // Renames the fields for the client. A zone of "-1" is sent as an empty text, and the custom
    // inputs lose their keys.
    const candidate = {
      first_name,
      last_name,
      email,
      phone,
      region,
      city,
      jobs,
      zone: zone === '-1' ? '' : zone,
      relationship: relation,
      linked_in: linkedin,
      custom_inputs: Object.values(custom_inputs ?? {}),
      attachments: files.records(submit.attachmentIds),
    }
    // While the submission is awaited, the names, answers, email and candidate are left out, and
    // `hasAuthorization` is false. A spread of a false condition adds nothing, so those keys are
    // absent instead of null. A reward of 0 is shown only for a lead or after correction.
    return {
      comments: discussions.commentRecords(`${type}_activity`, idOf(submit), reader),
      submit: {
        user,
        hasAuthorization: !isAwaited,
        from_social: isFromSocial,
        rewards: reward,
        // An opportunity is worth nothing until a manager gives points for it.
        ...((reward || isCorrected || kind === 'lead') && { user_reward: { reward } }),
        ...(rating && { rating }),
        ...(kind === 'lead' && { show_comment: true, reward_by_opportunity: Number(campaign.reward_by_opportunity) }),
        ...(!isAwaited && { first_name, last_name, answers, email: emails?.join(', ') }),
        row: { id: submit.id, status, created_at, user, ...(!isAwaited && kind === 'application' && candidate) },
      },
    }
  }

  /** A person's activities in campaigns. Other people only see a summary, and only of campaigns that they can read. */
  timeline(person: Person, reader: Person) {
    const { campaigns } = this.server
    // True when somebody else is looking, which cuts the records down to a summary.
    const light = person.id !== reader.id
    const isTold = ({ campaignId }: { campaignId: number }) =>
      !light || campaigns.mayRead(campaigns.all.get(campaignId)!, reader)
    // Only correct quiz answers count as an activity.
    const submits = campaigns.submits
      .filter(({ personId, kind, correct }) => personId === person.id && (kind !== 'quiz' || Boolean(correct)))
      .filter(isTold)
      .filter((submit) => campaigns.isNamed(submit, person.id) || campaigns.isOwn(submit, reader))
      .map((submit) => ({ created_at: submit.created_at, record: () => this.own(submit, reader) }))
    const shares = campaigns.shares
      .filter((share) => share.personId === person.id && isTold(share))
      .map((share) => ({ created_at: share.created_at, record: () => this.share(share, light) }))
    // Submissions come before shares here. The joined list isn't sorted by date.
    return [...submits, ...shares]
  }

  /** A submission as its author sees it. */
  own(submit: Submit, reader: Person) {
    const campaign = this.campaignOf(submit)!
    const { created_at, reward: rewards } = submit
    const common = { id: idOf(submit), type: campaign.type, created_at, campaign: toRef(campaign) }
    // Must stay ahead of the other returns: other readers get only the date and the campaign,
    // never the answers or the reward.
    if (submit.personId !== reader.id) return { ...common, light: true, submit: { row: { created_at } } }
    // The author of a survey answer sees its reward and date, but not the details.
    if (submit.kind === 'survey') return { ...common, submit: { rewards, row: { created_at } } }
    return { ...common, ...this.details(submit, campaign, reader) }
  }

  private share(share: Share, light: boolean) {
    const { campaignId, created_at, clicks } = share
    const campaign = this.server.campaigns.all.get(campaignId)!
    // Clicks of { a: 3 } become [{ name: 'a', clicks: 3 }]. Like the rewards, they are sent only
    // to the person who shared.
    const networks = Object.entries(clicks).map(([name, number]) => ({ name, clicks: number }))
    const rewards = this.server.campaigns.rewardOf(share, campaign)
    return {
      id: campaignId,
      created_at,
      light,
      campaign: toRef(campaign),
      type: campaign.type === 'recruiting' ? 'recruiting_share' : 'social',
      submit: { created_at, ...(!light && { networks, rewards }) },
    }
  }
}
