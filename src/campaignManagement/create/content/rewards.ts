/*
 * Supplies the point fields and the box that does without points, for several kinds of campaign.
 * Both read the same model, so ticking the box hides the numbers.
 */
import { number, tick } from '@/components/ui/form/fields'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { getDefaultRewardValues, isLocked, onChangeNoPoints } from '@/services/campaignManagement/create/rewards'
import { t } from '@/core/translations/translate'

/**
 * Each name doubles as the model's member and as the field's name.
 */
type PointsField = 'reward' | 'reward_share' | 'reward_by_opportunity'

/**
 * Whether the points can't be changed: somebody has earned some already, or the platform fixes them. Points for which
 * the platform names no number can still be changed.
 */
function isFixed(model: CampaignModel, name: PointsField) {
  // A default of 0 or none leaves the number open; reward_share counts as named regardless.
  const isNamed = name === 'reward_share' || Boolean(getDefaultRewardValues(model.type)[name])
  return isLocked(model) || (Boolean(model.forceDefaultRewardValues) && isNamed)
}

export const points = (name: PointsField, label: string) =>
  number<CampaignModel>(name, label, {
    required: name !== 'reward_share',
    // Hides the number, not its value.
    isShown: ({ noPoints }) => !noPoints,
    props: (model: CampaignModel) => ({
      min: 0,
      placeholder: t('QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
      disabled: isFixed(model, name),
      hint:
        name === 'reward' && !model.forceDefaultRewardValues && !isLocked(model)
          ? t('UI_NUMBER_OR_TICK_BOX')
          : undefined,
    }),
  })

export const noPoints = tick<CampaignModel>('noPoints', 'QV_CREATE_CAMPAIGN_NO_POINTS', {
  // Fixed rewards leave no choice to go without.
  isShown: ({ forceDefaultRewardValues }) => !forceDefaultRewardValues,
  props: (model: CampaignModel) => ({ disabled: isLocked(model) }),
  // Other members are adjusted by the service, not here.
  onChange: (_, model) => onChangeNoPoints(model),
})
