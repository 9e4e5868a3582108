import { Config } from '@/core/config/config'
import { toMoment } from '@/core/moments'
import { t, Translate } from '@/core/translations/translate'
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

const endings: Record<number, string> = { 1: 'FIRST_SHORT', 2: 'SECOND_SHORT' }
/** Only languages that have such endings hold a text for them. */
const rareEndings: Record<number, string> = { 3: 'UI_THIRD_SHORT', 7: 'UI_SEVENTH_SHORT', 8: 'UI_SEVENTH_SHORT' }
/** English and Bulgarian go by the last digit: "21st", but "11th". */
const languagesByDigit = ['en', 'bu']

/** The raised letters after a rank, as in "1er" or "2ème". */
export function getRankSuffix(rank: number) {
  const isByDigit = languagesByDigit.includes(Translate.language) && Math.floor((rank % 100) / 10) !== 1
  const number = isByDigit ? rank % 10 : Number(rank)
  return (rareEndings[number] && t(rareEndings[number])) || t(endings[number] ?? 'OTHER_NUMBER_SHORT')
}

/** The period for which the platform counts points. */
export function getRankingPeriod() {
  const { global_rank_filter: filter, has_rank_current_custom_start_date: start } = Config
  if (filter !== 'CUSTOM') return t(`FILTER_${filter || 'ALL'}`)
  // An administrator may not have chosen its dates yet.
  if (!start) return t('FILTER_ALL')
  return t('FILTER_CUSTOM_WITH_DATE', { date: toMoment(start as string).format('DD/MM/YYYY') })
}
