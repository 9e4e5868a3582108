import { Config } from '@/core/config/config'
import type { CampaignType } from '@/services/campaigns/records'
import type { CampaignModel } from './records'

/** The points that the platform suggests or fixes for a new campaign of this kind. */
export function getDefaultRewardValues(type: CampaignType): Partial<CampaignModel> {
  const { reward, reward_message, reward_by_opportunity, force_default_values } =
    Config.rewards_management?.[type] ?? {}
  return {
    forceDefaultRewardValues: force_default_values === true,
    ...(reward && { reward, ...(reward_by_opportunity !== undefined && { reward_by_opportunity }) }),
    ...(reward_message && { reward_message }),
  }
}

/** Without points, all are set to 0; otherwise they must be typed again. */
export function onChangeNoPoints(model: CampaignModel) {
  const points = model.noPoints ? 0 : null
  const cleared = { reward: points, reward_share: points, social_network_reward: points, reward_by_opportunity: points }
  Object.assign(model, { ...cleared, reward_message: model.noPoints ? '' : null, hasDistinguishReward: false })
}

/** Whether somebody has taken part: questions and points can then no longer be changed. */
export const isLocked = ({ id, total_rewards, submits_count }: CampaignModel) =>
  Boolean(id) && (Number(total_rewards) > 0 || Number(submits_count) > 0)
