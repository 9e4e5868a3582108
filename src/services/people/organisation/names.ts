import { t } from '@/core/translations/translate'
import type { LevelConfig } from './records'

/** What a dimension is called, also before anybody has named it. */
export const getLevelName = (configs: LevelConfig[], index: number | string) =>
  configs.find((config) => Number(config.index) === Number(index))?.name || `${t('Level')} ${index}`
