/*
 * Sends a candidate's application through its draft. The campaign's record changes only in
 * `settle`, once the server has answered: it is marked as answered and its total grows, before the
 * form closes and the points are celebrated.
 */
import type { SendOnce } from '@/components/campaigns/campaignForm/answerDrafts'
import { CampaignForm } from '@/components/campaigns/campaignForm/campaignForm'
import { celebrate } from '@/components/campaigns/displayReward/displayReward'
import { act } from '@/services/actions'
import { toApplication } from '@/services/campaigns/recruiting/candidate'
import type { Campaign } from '@/services/campaigns/records'
import { getEarnedNow } from '@/services/campaigns/status'
import { RecruitingCampaignSubmit } from '@/services/campaigns/recruiting/recruitingCampaignSubmit'
import type { Candidate } from '@/services/campaigns/submits'

/** Returns whether the application has arrived. */
export function sendApplication(campaign: Campaign, candidate: Candidate, sendOnce: SendOnce) {
  // Held before the request, so that `finish` closes this opening and not one that came later.
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    send: () =>
      sendOnce(toApplication(candidate, campaign), (application) =>
        RecruitingCampaignSubmit.postRecruitingCampaignSubmit(application),
      ),
    failed: 'Oups an error occured',
    settle(answer) {
      const points = getEarnedNow(answer, campaign.reward)
      campaign.user_already_answered = true
      // The total may be missing or a text: without `Number`, '20' and 10 would make '2010'
      // instead of 30.
      campaign.total_rewards = (Number(campaign.total_rewards) || 0) + points
      CampaignForm.finish(campaign, dialog)
      celebrate({ points, hideClose: true, nominateCandidate: campaign, campaign })
    },
  })
}
