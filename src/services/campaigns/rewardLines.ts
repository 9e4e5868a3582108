/*
 * Turns a reward into the ordered lines of a thank-you message. Flags sort the reward into one of
 * three cases: still to come, shared, or earned now. A table then pairs a condition with a look
 * and a text, and the rows whose condition holds become lines in the order of the table.
 */
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import type { Campaign } from './records'

interface Reward {
  points: number
  socialNetworkPoints: number
  sharePoints: number
  clicks: number
  isFuture: boolean
  fromSharing: boolean
  campaign: Campaign | null
  workspace: { custom_reward_label?: string | null } | null
}

interface RewardLine {
  text: string
  look: 'headline' | 'plain' | 'bold'
}

/** The lines of the message that thanks somebody for taking part. */
export function getRewardLines(reward: Reward): RewardLine[] {
  const { points, socialNetworkPoints, sharePoints, clicks, isFuture, fromSharing, campaign, workspace } = reward
  // A future reward takes precedence: with isFuture and fromSharing both set, isEarned and
  // isShared are false and only the rows for the future or for the campaign's type can apply.
  const isEarned = !isFuture && !fromSharing
  const isShared = !isFuture && fromSharing
  const isPlain = isEarned && !campaign
  // Keeps the message itself instead of a boolean, since its row both tests it and puts it into
  // the text.
  const gift = campaign?.type === 'product' && campaign.reward_message
  // The texts are functions so that they run only for rows that are kept. Built at once, the row
  // that reads workspace! would throw when workspace is null.
  const rows: [condition: unknown, look: RewardLine['look'], text: () => string][] = [
    [isEarned && points > 0, 'headline', () => t('DISPLAY_REWARD_EARNED_POINTS', { points })],
    [isEarned && points === 0, 'headline', () => t('DISPLAY_REWARD_NO_POINT')],
    [isShared, 'headline', () => punctuate(t('THANKS_FOR_SHARING'), '!')],
    [isPlain && workspace, 'plain', () => workspace!.custom_reward_label || t('WORKSPACE_REWARD_LABEL')],
    [isPlain && !workspace && points > 0, 'plain', () => t('DISPLAY_REWARD_EARN_MORE_POINTS')],
    [campaign?.type === 'recruiting', 'plain', () => t('RECRUITING_EARN_MORE_BY_SHARING')],
    [gift, 'bold', () => t('PRODUCT_EARN_MORE_IF_LEAD_REALIZED', { gift })],
    [isShared && sharePoints > 0, 'plain', () => t('RECRUITING_CAMPAIGN_SHARE_POINTS', { points: sharePoints })],
    [
      isShared && socialNetworkPoints > 0,
      'plain',
      () => t('RECRUITING_CAMPAIGN_NEXT_CANDIDATES_POINTS', { points: socialNetworkPoints }),
    ],
    [isFuture, 'headline', () => t('DISPLAY_REWARD_WILL_EARN_POINTS', { points })],
    [
      isFuture && campaign?.type === 'social',
      'bold',
      () => t('DISPLAY_REWARD_WILL_EARN_POINTS_REASON', { clicks, points }),
    ],
    [
      isFuture && campaign?.type === 'product',
      'bold',
      () => t('DISPLAY_REWARD_WILL_EARN_POINTS_REASON_PRODUCT', { points }),
    ],
  ]
  // With 0 points, no campaign, a workspace and both flags false, two lines result: the headline
  // for no points, then the plain label of the workspace.
  return rows.flatMap(([condition, look, text]) => (condition ? [{ look, text: text() }] : []))
}
