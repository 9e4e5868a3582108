/*
 * Lists the campaign dialogs by modal name and registers the two actions that celebrate a reward
 * or an achievement. Components and celebration code stand behind dynamic imports, so they are
 * fetched when needed and not along with this list. An action loads its module through loadPart,
 * then passes on what it was given.
 */
import { ask } from '@/core/alert/questions'
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'

const loadReward = () => import('./displayReward/displayReward')
const loadAchievement = () => import('./displayAchievement/displayAchievement')

export const dialogs: Dialog[] = [
  { modalName: 'campaign_form', component: () => import('./campaignForm/CampaignFormDialog.vue') },
  { modalName: 'single_campaign', component: () => import('./singleCampaign/SingleCampaignDialog.vue') },
  {
    modalName: 'display_reward',
    component: () => import('./displayReward/DisplayRewardDialog.vue'),
    instead: 'DISPLAY_REWARD_NO_POINT',
  },
  { modalName: 'share_campaign', component: () => import('./shareCampaign/ShareCampaignDialog.vue') },
  { modalName: 'display_podium', component: () => import('./displayPodium/DisplayPodiumDialog.vue') },
  {
    modalName: 'display_achievement',
    component: () => import('./displayAchievement/DisplayAchievementDialog.vue'),
    instead: '',
  },
  { modalName: 'display_rules', component: () => import('./displayRules/DisplayRulesDialog.vue') },
  { modalName: 'live_feedback', component: () => import('./surveyResults/LiveFeedbackDialog.vue') },
]

// A celebration whose code can't be loaded is left out without a word.
registerActions({
  // The empty handler is the second argument of then: it covers a failed load, but not an error
  // thrown by celebrate.
  showReward: (reward) =>
    void loadPart(loadReward).then(
      ({ celebrate }) => celebrate(reward),
      () => {},
    ),
  // Hands its promise back, unlike showReward, so a caller can wait for it.
  showAchievement: (achievement) =>
    loadPart(loadAchievement).then(
      ({ DisplayAchievement }) => ask(DisplayAchievement.createPanel({ achievement })),
      () => {},
    ),
})
