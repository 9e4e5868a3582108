import { Alert } from '@/core/alert/alert'
import { t, tHtml } from '@/core/translations/translate'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { UsersRankingRow } from '@/services/metrics/records'
import { Stats } from '@/services/metrics/stats'

/** Gives somebody points or takes them. The number changes once the server has agreed. */
export async function adjustReward(row: UsersRankingRow) {
  const { first_name: name } = row
  try {
    const reward = await Alert.showPrompt({
      title: t('Modifier les points de {{ name }}', { name }),
      text: tHtml('Combien de points voulez-vous ajouter ou supprimer à {{ name }} ?', { name }),
      placeholder: t('QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
      button: { label: t('EDIT_USER_REWARD'), classes: ['green', 'bold'] },
    })
    await Campaigns.postAdjustRewardUser(reward, row.id)
    Stats.resetCache()
    row.total_points = (Number(row.total_points) || 0) + (parseInt(reward, 10) || 0)
  } catch {
    // They changed their mind, or the request layer has said why it failed.
  }
}
