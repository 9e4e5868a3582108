import type { CampaignType } from '../../src/services/campaigns/records'
import type { Server } from '../server'
import type { Submit } from './campaigns'
import type { Person } from './people'

/** Badges have the numbers below: both are read at one address. */
export const firstActivityId = 1_000_000

export const idOf = ({ id }: Submit) => firstActivityId + id
const isShown = ({ kind }: Submit) => kind !== 'quiz'

/** What people have handed in, as the campaigns' managers look through it. */
export class CampaignActivities {
  constructor(private readonly server: Server) {}

  private get reads() {
    return this.server.store.collection<{ id: string }>('activity_reads')
  }

  find(activityId: number) {
    return this.server.campaigns.submits.get(activityId - firstActivityId)
  }
  campaignOf({ campaignId }: Submit) {
    return this.server.campaigns.all.get(campaignId)
  }
  mayManage(submit: Submit, person: Person) {
    const campaign = this.campaignOf(submit)
    return Boolean(campaign && this.server.campaigns.mayManage(campaign, person))
  }

  /** The newest first; a survey stands there once, with its latest answers. */
  list(reader: Person, filter: { campaignId?: unknown; campaignType?: unknown }, showAll: boolean) {
    const surveys = new Set<number>()
    return this.server.campaigns.submits
      .filter((submit) => isShown(submit) && this.mayManage(submit, reader))
      .filter((submit) => {
        const { id, type, ownerId, assistantIds = [] } = this.campaignOf(submit)!
        const isOwn = showAll || [ownerId, ...assistantIds].includes(reader.id)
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
    return `${reader.id}/${kind === 'survey' ? `survey ${campaignId}` : id}`
  }

  record(submit: Submit, reader: Person) {
    const { campaigns, discussions, files, people } = this.server
    const campaign = this.campaignOf(submit)!
    const { id: campaignId, title, reward, has_coupon } = campaign
    const type = campaign.type as CampaignType
    const is_read = Boolean(this.reads.get(this.readKey(submit, reader)))
    const common = {
      type,
      created_at: submit.created_at,
      is_read,
      campaign: { id: campaignId, type, title, reward, has_coupon },
    }
    if (submit.kind === 'survey') {
      const all = campaigns.submitsOf(campaignId)
      return {
        ...common,
        ...{ id: campaignId, first_submit_id: idOf(submit), title, submits_count: all.length },
        ...{ total_rewards: campaigns.pointsOf(campaignId), last_submit_date: submit.created_at },
      }
    }
    const user = people.ref(submit.personId)
    const { first_name, last_name, email, phone, relation, zone, linkedin, ...more } = submit.application ?? {}
    const pairs = submit.form ?? []
    const answers = has_coupon ? Object.fromEntries(pairs.map(({ label, value }) => [label, value])) : pairs
    return {
      ...common,
      id: idOf(submit),
      comments: discussions.commentRecords(`${type}_activity`, idOf(submit), reader),
      submit: {
        ...{ user, first_name, last_name, answers, email: submit.emails?.join(', '), hasAuthorization: true },
        ...(submit.reward && { user_reward: { reward: submit.reward } }),
        row: {
          ...{ id: submit.id, status: submit.status, created_at: submit.created_at, user, first_name, last_name },
          ...{ email, phone, zone, relationship: relation, linked_in: linkedin },
          custom_inputs: (more as { custom_inputs?: unknown }).custom_inputs ?? [],
          attachments: files.records(submit.attachmentIds),
        },
      },
    }
  }
}
