import { User } from '@/core/user/user'
import { getKind } from './kinds'
import type { Campaign, Earned } from './records'
import { CampaignStatuses } from './statuses'

/** Questions about the state of a campaign and what its reader has done. */

export const hasQuiz = ({ questions }: Campaign) => Boolean(questions?.length)

/** A product campaign without a quiz leads straight to its form, so it counts as answered. */
export const isAnswered = (campaign: Campaign) =>
  Boolean(campaign.user_already_answered) || (campaign.type === 'product' && !hasQuiz(campaign))

export const isCampaignLive = ({ status }: Pick<Campaign, 'status'>) => status === CampaignStatuses.running

/** Whether it starts later. The dates are texts that sort by time. */
export const isCampaignProgrammed = ({ status, startDate }: Campaign, now: string) =>
  status === CampaignStatuses.draft && Boolean(startDate) && now < startDate!

/** What an action has brought. Where the server doesn't say, it is what the campaign promises. */
export const getEarnedNow = (answer: Earned | null | undefined, promised: number | null | undefined) =>
  Number(answer?.totalRewards ?? promised) || 0

/**
 * What the reader has earned here so far. Where the server doesn't say, taking part has brought the points; a share does
 * so once enough people have followed it.
 */
export function getEarned({ type, rewards, reward, totalUserClicks = 0, share_limit = 0 }: Campaign) {
  const isThere = type !== 'social' || totalUserClicks >= share_limit
  return Number(rewards ?? (isThere ? reward : 0)) || 0
}

export const hasOpportunity = ({ opportunity, email_opportunity }: Campaign) =>
  Boolean(opportunity || email_opportunity)

export const totalShares = ({ networks = [] }: Campaign) =>
  networks.reduce((total, { shares }) => total + (Number(shares) || 0), 0)

export const canSeeStats = ({ owner, is_assistant, type }: Campaign) =>
  Boolean(owner && User.isMe(owner.id)) ||
  User.hasRole('ROLE_SUPER_ADMIN') ||
  Boolean(is_assistant) ||
  User.hasRole(getKind(type).supervisor)

/** Campaigns on social networks have no like button here, unless the platform wants it. */
export const hasLikeButton = ({ type }: Campaign) =>
  type !== 'social' || User.userHasRole('ENABLE_LIKE_ON_SOCIAL_CAMPAIGNS')
