import { t } from '@/core/translations/translate'

/** "Question n°2": what stands at that place of a list, counted from 1. */
export const numbered = (key: string, number: number) => t('UI_NUMBERED', { name: t(key), number })
