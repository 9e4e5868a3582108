import { Config } from '@/core/config/config'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { getKind } from '@/services/campaigns/kinds'
import type { CampaignKind, UserPosition } from './records'

/** In the order in which ranks are listed. */
export const rankedKinds: CampaignKind[] = ['product', 'social', 'recruiting', 'survey']

/** The two words of a module's name, without signs such as "&". */
export const getModuleWords = (kind: CampaignKind) =>
  t(getKind(kind).title)
    .split(/\s+/)
    .filter((word) => /[\p{L}\p{N}]/u.test(word))
    .slice(0, 2)

export const getPoints = ({ main }: UserPosition = {}) => Number(main?.clicks) || Number(main?.total) || 0

/** The raised letters after a rank, as in "1er" or "2ème". */
export const getRankSuffix = (rank: number) =>
  t(['FIRST_SHORT', 'SECOND_SHORT'][Number(rank) - 1] ?? 'OTHER_NUMBER_SHORT')

/** The period for which the platform counts points. */
export function getRankingPeriod() {
  const { global_rank_filter: filter, has_rank_current_custom_start_date: start } = Config
  if (filter !== 'CUSTOM') return t(`FILTER_${filter || 'ALL'}`)
  // An administrator may not have chosen its dates yet.
  if (!start) return t('FILTER_ALL')
  return t('FILTER_CUSTOM_WITH_DATE', { date: toMoment(start as string).format('DD/MM/YYYY') })
}
