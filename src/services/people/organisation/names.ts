import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import type { LevelConfig } from './records'

/** The name of a dimension, or "Level <index>" if it has none. */
export const getLevelName = (configs: LevelConfig[], index: number | string) =>
  configs.find((config) => Number(config.index) === Number(index))?.name || `${t('UI_LEVEL')} ${index}`

/** "3 utilisateurs" */
export const nameUsers = (count?: number | string | null) =>
  `${figureFormat(Number(count) || 0)} ${t(Number(count) > 1 ? 'QV_CREATE_CAMPAIGN_LEVEL_USERS' : 'QV_CREATE_CAMPAIGN_LEVEL_USER')}`
