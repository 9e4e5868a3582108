import { askForPoints } from '@/components/campaigns/askForPoints'
import { t, tHtml } from '@/core/translations/translate'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { UsersRankingRow } from '@/services/metrics/records'

/** Gives somebody points or takes them. The number changes once the server has agreed. */
export function adjustReward(row: UsersRankingRow) {
  const { first_name: name } = row
  const question = {
    title: t('UI_CHANGE_X_POINTS', { name }),
    text: tHtml('UI_HOW_MANY_POINTS_GIVE_TAKE', { name }),
  }
  return askForPoints(row, question, async (reward) => {
    await Campaigns.postAdjustRewardUser(reward, row.id)
    row.total_points = (Number(row.total_points) || 0) + parseInt(reward, 10)
  })
}
