import { t } from '@/core/translations/translate'
import type { LevelConfig } from './records'

/** The name of a dimension, or "Level <index>" if it has none. */
export const getLevelName = (configs: LevelConfig[], index: number | string) =>
  configs.find((config) => Number(config.index) === Number(index))?.name || `${t('Level')} ${index}`
