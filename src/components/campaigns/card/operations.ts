import { ask } from '@/core/alert/questions'
import { isPhoneShell } from '@/core/config/browser'
import { Modal } from '@/core/modal/modal'
import { runAction } from '@/core/navbar/actions'
import { RoleStore } from '@/core/roles'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { CampaignForm } from '@/components/campaigns/campaignForm/campaignForm'
import { DisplayPodium } from '@/components/campaigns/displayPodium/displayPodium'
import { celebrate, celebrateShare } from '@/components/campaigns/displayReward/displayReward'
import { DisplayRules } from '@/components/campaigns/displayRules/displayRules'
import { LiveFeedback } from '@/components/campaigns/surveyResults/liveFeedback'
import { celebrateSharing, openShareSheet, ShareCampaign } from '@/components/campaigns/shareCampaign/shareCampaign'
import { SingleCampaign } from '@/components/campaigns/singleCampaign/singleCampaign'
import { getOpportunityButtonLabel, type EntryAction } from '@/services/campaigns/entries'
import { campaignKinds, getKind } from '@/services/campaigns/kinds'
import type { Campaign } from '@/services/campaigns/records'
import { getShare } from '@/services/campaigns/social/share'
import { getEarned, hasOpportunity } from '@/services/campaigns/status'
import { findOwnSubmit } from '@/services/campaigns/survey/ownSubmit'

type FormOptions = Omit<Parameters<typeof CampaignForm.createPanel>[0], 'campaign'>

/** Opens the answer panel, or the composer for those who take part by writing a post: not everybody may write there. */
function openForm(campaign: Campaign, options: FormOptions) {
  const workspace = campaign.workspace_for_internal
  if (workspace && RoleStore.has(`${workspace.id}_WRITE`)) {
    const post = { attach_campaign: true, workspace, category: workspace.category, campaign }
    return runAction('openComposer', { post })
  }
  void ask(CampaignForm.createPanel({ campaign, ...options }))
}

/** With the phone's own share sheet. Browsers get the networks that the campaign's manager has chosen, and theirs beside them. */
async function share(campaign: Campaign) {
  if (!isPhoneShell()) return void ask(ShareCampaign.createPanel({ campaign }))
  if (await openShareSheet(getShare(campaign))) celebrateSharing(campaign)
}

function displayReward(campaign: Campaign) {
  const points = getEarned(campaign)
  if (campaign.type === 'social') celebrateShare(campaign)
  else if (campaign.type === 'product' && hasOpportunity(campaign)) celebrate({ points, hideClose: true, campaign })
  else celebrate({ points })
}

function editMyAnswers(campaign: Campaign) {
  const own = findOwnSubmit(campaign)
  if (own) openForm(campaign, { title: t('QV_POST_SURVEY_MY_ANSWERS_PANEL'), answers: own.answers })
}

/** The campaigns of its kind. Whoever doesn't manage that kind sees what has come in for this one. */
function showStatistics({ type, id }: Campaign) {
  if (User.hasRole(getKind(type).manager)) go('auth.dashboard.campaigns.feed', { type, status: 'running' })
  else go('auth.dashboard.activities.home', { campaignId: id })
}

/** What each entry of a card does. */
export const operations: Record<EntryAction, (campaign: Campaign) => unknown> = {
  showRules: (campaign) => {
    const rules = campaign.rule?.description
    if (rules) void ask(DisplayRules.createPanel({ campaign, rules }))
  },
  showReward: displayReward,
  answer: (campaign) => openForm(campaign, { title: t('QV_POST_SURVEY_ANSWER_PANEL') }),
  seeRightAnswers: (campaign) =>
    openForm(campaign, { title: t('QV_POST_PRODUCT_SEE_QUIZZ_ANSWERS'), showRightAnswers: true }),
  shareWithAFriend: (campaign) =>
    openForm(campaign, { title: getOpportunityButtonLabel(campaign), shareWithAFriend: true }),
  refer: (campaign) => openForm(campaign, { title: t('APPLICATION_OFFER') }),
  share,
  showPodium: ({ users: podium, totalUserClicks: myClicks = null }) =>
    void ask(DisplayPodium.createPanel({ podium, myClicks })),
  showResults: (campaign) => void ask(LiveFeedback.createPanel({ campaign })),
  editAnswers: editMyAnswers,
  showStatistics,
  joinLive: (campaign) => runAction('joinLive', campaign),
  presentLive: (campaign) => runAction('presentLive', campaign),
}

/** The campaign by itself: above the screen on a phone, else on its own page. Only known kinds have one. */
export function displaySingleCampaign(campaign: Campaign) {
  const { type, id } = campaign
  if (Viewport.is('xs') || !(type in campaignKinds))
    return void ask(SingleCampaign.createPanel({ campaign, user: User.getUserObject() }))
  Modal.close('preview-post')
  go('auth.campaigns.campaign', { type, id })
}
