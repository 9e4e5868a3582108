import { isEmail } from '../../src/core/addresses'
import type { Server } from '../server'
import { CampaignNews } from './campaignNews'
import type { StoredCampaign, Submit } from './campaigns'
import { Consents } from './consents'
import { allAnswers, writeAnswer } from './postAnswers'
import type { Post } from './posts'

/** Keeps what somebody has sent to a campaign, and gives them its points. */
export function keepSubmit(
  server: Server,
  campaign: StoredCampaign,
  personId: number,
  submit: Partial<Submit> & Pick<Submit, 'kind'>,
) {
  const { campaigns, now } = server
  const { reward = 0 } = submit
  campaigns.addPoints(campaign, personId, reward)
  const given = { campaignId: campaign.id, personId, created_at: now(), status: 1, ...submit, reward }
  const kept = campaigns.submits.insert(given)
  if (submit.kind !== 'quiz') new CampaignNews(server).submitted(campaign, kept)
  return kept
}

/** What the settings of a workspace call otherwise than an application does. */
const names: Record<string, string> = { presentation: 'informations', relationship: 'relation', linked_in: 'linkedin' }

/**
 * Colleagues may recommend somebody by a post, in the workspace that the campaign has for that. Its settings tell which
 * answer says what; whoever is named there with an address becomes a candidate of the campaign.
 */
export function referByPost(server: Server, post: Post) {
  const { campaigns, people, posts } = server
  const campaign = campaigns.all.get(Number(post.attached.campaign) || 0)
  if (!campaign || campaign.internalWorkspaceId !== post.workspaceId || !campaigns.isRunning(campaign)) return
  const application: Record<string, unknown> = {}
  const custom_inputs: Record<string, { label: string; value: string }> = {}
  const attachmentIds: number[] = []
  const matching = (posts.workspaceOf(post).recruiting_campaign_matching ?? []) as Record<string, string>[]
  for (const { type, name, match } of matching.filter((entry) => entry.match)) {
    const answers = allAnswers(post).filter(({ inputId }) => type === `input:${inputId}`)
    const value = answers.flatMap((answer) => writeAnswer(people, answer) || []).join(', ')
    const [, place] = /^custom_input_(\d+)$/.exec(match) ?? []
    if (match === 'attachments') attachmentIds.push(...answers.flatMap((answer) => answer.attachmentIds ?? []))
    else if (place) custom_inputs[place] = { label: name, value }
    else application[names[match] ?? match] = value
  }
  const email = String(application.email ?? '').toLowerCase()
  if (!isEmail(email) || campaigns.refusals.get(email)) return
  const known = campaigns.submitsOf(campaign.id).find((one) => one.application?.email?.toLowerCase() === email)
  if (known) return void campaigns.submits.update(known.id, { postIds: [...(known.postIds ?? []), post.id] })
  const submit = keepSubmit(server, campaign, post.userId, {
    kind: 'application',
    application: { ...application, custom_inputs } as Submit['application'],
    attachmentIds,
    postIds: [post.id],
    reward: Number(campaign.reward) || 0,
  })
  new Consents(server).ask(submit, campaign)
}
