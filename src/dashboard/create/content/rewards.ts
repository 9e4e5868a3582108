/*
 * Builds the reward inputs of a campaign form. Two flags of the model decide which inputs show,
 * and the lock decides, with the forced defaults, which still accept changes.
 */
import { number, tick } from '@/components/ui/form/fields'
import type { CampaignModel } from '@/services/campaigns/creation/records'
import { isLocked, onChangeNoPoints } from '@/services/campaigns/creation/rewards'
import { t } from '@/core/translations/translate'

/** The platform fixes the points of this kind, or somebody has earned some already. */
export const areRewardsFixed = (model: CampaignModel) => Boolean(model.forceDefaultRewardValues) || isLocked(model)

type PointsField = 'reward' | 'reward_share' | 'reward_by_opportunity'
export const points = (name: PointsField, label: string) =>
  number<CampaignModel>(name, label, {
    // Ticking noPoints hides the number field altogether, whereas fixed rewards leave it visible
    // but disabled.
    isShown: ({ noPoints }) => !noPoints,
    props: (model: CampaignModel) => ({
      placeholder: t('QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
      disabled: areRewardsFixed(model),
    }),
  })

export const noPoints = tick<CampaignModel>('noPoints', 'QV_CREATE_CAMPAIGN_NO_POINTS', {
  isShown: ({ forceDefaultRewardValues }) => !forceDefaultRewardValues,
  // Forced defaults hide this tick already, so only the lock has to disable it.
  props: (model: CampaignModel) => ({ disabled: isLocked(model) }),
  onChange: (_, model) => onChangeNoPoints(model),
})
