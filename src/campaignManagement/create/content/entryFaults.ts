import { t } from '@/core/translations/translate'

const keys = ['UI_QUIZ_WITHOUT_ANSWER', 'UI_ANSWERS_NEED_WORDS', 'UI_ANSWERS_NEED_TEXT', 'UI_RANGE_NEEDS_ROOM']

/** What is to be said above all entries. Other faults stand beside the entry that has them. */
export const getCommonFault = (error?: string) => (keys.some((key) => t(key) === error) ? undefined : error)
