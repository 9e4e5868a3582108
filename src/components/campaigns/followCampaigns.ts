import { Dispatcher } from '@/core/dispatcher'
import { Modal } from '@/core/modal/modal'
import { catchUp } from '@/core/turns'
import { Campaigns } from '@/services/campaigns/campaigns'
import { renewRecord } from '@/services/registry'
import { CampaignForm } from './campaignForm/campaignForm'

const getAnswered = () => (Modal.isOpen('campaign_form') ? CampaignForm.campaign : null)

// What managers change or end shows on open cards and forms. Some servers don't say which campaign it is.
Dispatcher.addListener('update_campaign', ({ campaignId }: { campaignId?: number }) => {
  const campaign = campaignId ? Campaigns.find(campaignId) : getAnswered()
  if (campaign) void renewRecord(campaign)
})

catchUp(() => {
  const campaign = getAnswered()
  if (campaign) void renewRecord(campaign)
})
