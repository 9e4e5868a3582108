import '@/components/campaigns/followCampaigns'
import { noteChanges } from '@/core/changes'
import { LiveEvents } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { expectMove } from '@/core/page/presses'
import { catchUp } from '@/core/stagger'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { Comments } from '@/services/posts/comments/comments'
import { addComment, removeComment } from '@/services/posts/comments/lists'
import { addLike, removeLike } from '@/services/reactions/likes'
import type { UserLike } from '@/services/reactions/records'
import { ignoreOlderAnswers } from '@/services/registry'

interface CampaignEvent {
  campaign?: { id: number | string }
  campaign_id?: number | string
  /** Of a comment. */
  id: number
  like: UserLike
  dislike_user_id: number | string
}

async function fetchComment(campaign: Campaign, id: number) {
  if (await Comments.isAnswered(id)) return
  const comment = await quietly(Comments.get(id)).catch(() => null) // deleted again
  if (!comment) return
  expectMove()
  addComment(campaign, comment)
}

const kind = '(?:social|product|recruiting|survey)'

// The reader's own likes and comments arrive here too, perhaps from another window. None is added twice.
const handlers: [name: RegExp, change: (campaign: Campaign, event: CampaignEvent) => unknown][] = [
  [new RegExp(`^add_${kind}_like_(\\d+)$`), (campaign, { like }) => addLike(campaign, like)],
  [new RegExp(`^delete_${kind}_like_(\\d+)$`), (campaign, { dislike_user_id: id }) => removeLike(campaign, Number(id))],
  [new RegExp(`^add_${kind}_comment_(\\d+)$`), (campaign, { id }) => fetchComment(campaign, Number(id))],
  [/^delete_comment_campaign_(\d+)$/, (campaign, { id }) => removeComment(campaign, id)],
]

// However many cards there are, the page listens once.
LiveEvents.hearAll((event: CampaignEvent, name) => {
  for (const [pattern, change] of handlers) {
    const id = pattern.exec(name)?.[1]
    const campaign = id && Campaigns.find(id)
    if (!campaign) continue
    noteChanges(['campaigns'])
    if (Number(event.campaign?.id ?? event.campaign_id) !== Number(id)) continue
    change(campaign, event)
    ignoreOlderAnswers(campaign)
  }
})

// Events are lost during a disconnection, so the campaigns are loaded again, into the records that the cards show.
catchUp(() => {
  noteChanges(['campaigns'])
  quietly(Campaigns.getAllRunning(1, 'all', false)).catch(() => {})
})
