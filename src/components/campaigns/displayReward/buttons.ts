/*
 * Builds the row of buttons for a reward from the reward's own fields. The podium or a plain close
 * comes first, then whatever the campaign's type still allows. Buttons that lead on open their
 * panel through ask and don't wait for its answer.
 */
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { CampaignForm } from '@/components/campaigns/campaignForm/campaignForm'
import { DisplayPodium } from '@/components/campaigns/displayPodium/displayPodium'
import { ShareCampaign } from '@/components/campaigns/shareCampaign/shareCampaign'
import { getOpportunityButtonLabel } from '@/services/campaigns/entries'
import { hasOpportunity } from '@/services/campaigns/status'
import type { Reward } from './displayReward'

interface Button {
  label: string
  /**
   * Absent on the plain close button, which has nothing further to do.
   */
  run?: () => void
}

/** How one goes on from a reward. Each of them closes the panel, too. */
export function getRewardButtons({ myClicks, hideClose, podium, nominateCandidate, campaign }: Reward): Button[] {
  const buttons: Button[] = []
  // Compared with null because 0 clicks must lead to the podium as well.
  if (myClicks !== null)
    buttons.push({
      label: t('DISPLAY_REWARD_SHOW_PODIUM'),
      run: () => void ask(DisplayPodium.createPanel({ podium, myClicks })),
    })
  else if (!hideClose) buttons.push({ label: t('POST_DIALOG_CLOSE') })
  // The rest needs a campaign. With hideClose set and myClicks null, the list may be empty here.
  if (!campaign) return buttons

  if (nominateCandidate) {
    const opening = { campaign, title: t('APPLICATION_OFFER') }
    buttons.push({
      label: t('QV_POST_RECRUITING_SEND_SUBMIT'),
      run: () => void ask(CampaignForm.createPanel(opening)),
    })
  }
  // Independent of nominateCandidate, so a recruiting campaign can get both buttons.
  if (campaign.type === 'recruiting')
    buttons.push({ label: t('QV_POST_SHARE_OFFER'), run: () => void ask(ShareCampaign.createPanel({ campaign })) })
  if (campaign.type === 'product' && hasOpportunity(campaign)) {
    const title = getOpportunityButtonLabel(campaign)
    // The title is worked out once, so that the button and the panel it opens agree.
    const opening = { campaign, shareWithAFriend: true, title }
    buttons.push({ label: title, run: () => void ask(CampaignForm.createPanel(opening)) })
  }
  return buttons
}
