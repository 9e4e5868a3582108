import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { t, tHtml } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { UsersRankingRow } from '@/services/metrics/records'
import { Stats } from '@/services/metrics/stats'

/** Gives somebody points or takes them. What was typed stays until the server agrees or the question is closed. */
export async function adjustReward(row: UsersRankingRow) {
  const { first_name: name } = row
  let reward: string | undefined
  do {
    reward = await ask(
      Alert.showPrompt({
        title: t('Modifier les points de {{ name }}', { name }),
        text: tHtml('Combien de points voulez-vous ajouter ou supprimer à {{ name }} ?', { name }),
        placeholder: t('QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
        defaultValue: reward,
        isWholeNumber: true,
        button: { label: t('EDIT_USER_REWARD'), classes: ['green', 'bold'] },
      }),
    )
    if (!reward) return
  } while (!(await credit(row, reward)) && User.isLoggedIn())
}

/** The number changes once the server has agreed. */
const credit = (row: UsersRankingRow, reward: string) =>
  act(row, 'reward', {
    send: () => Campaigns.postAdjustRewardUser(reward, row.id),
    settle() {
      Stats.resetCache()
      row.total_points = (Number(row.total_points) || 0) + parseInt(reward, 10)
    },
  })
