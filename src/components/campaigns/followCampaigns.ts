import { Modal } from '@/core/modal/modal'
import { catchUp, stagger } from '@/core/stagger'
import { ofPerson } from '@/core/user/person'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { Dispatcher } from '@/services/notifications/topics'
import { renewRecord } from '@/services/registry'
import { CampaignForm } from './campaignForm/campaignForm'

const getAnswered = () => (Modal.isOpen('campaign_form') ? CampaignForm.campaign : null)

/** Their cards show the former state until it is this window's turn. */
const outdated = ofPerson(new Set<Campaign>())
const renewal = stagger(
  () => {
    for (const campaign of outdated) void renewRecord(campaign)
    outdated.clear()
  },
  { within: 10_000, rest: 10_000 },
)

// What managers change or end shows on open cards and forms. Some servers don't say which campaign it is.
Dispatcher.addListener('update_campaign', ({ campaignId }) => {
  const answered = getAnswered()
  const campaign = campaignId ? Campaigns.find(campaignId) : answered
  if (!campaign) return
  if (campaign.id === answered?.id) return void renewRecord(campaign)
  outdated.add(campaign)
  renewal.ask()
})

catchUp(() => {
  const campaign = getAnswered()
  if (campaign) void renewRecord(campaign)
})
