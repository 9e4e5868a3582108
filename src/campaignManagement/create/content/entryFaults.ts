import { t } from '@/core/translations/translate'

const keys = [
  'UI_QUIZ_WITHOUT_ANSWER',
  'UI_ANSWERS_NEED_WORDS',
  'UI_ANSWERS_NEED_TEXT',
  'UI_RANGE_NEEDS_ROOM',
  'UI_SHARING_NEEDS_POINTS',
  'UI_CONDITION_NEEDS_ANSWER',
]

/** Said of a list that is empty, or of a nameless entry in it. */
const nameless = ['CAMPAIGN_NO_QUESTIONS', 'CAMPAIGN_NO_STEPS', 'CAMPAIGN_NO_OPPORTUNITY_QUESTIONS']

/** What is to be said above all entries. Other faults stand beside the entry that has them. */
export const getCommonFault = (error?: string, entries?: unknown[] | null) =>
  [...keys, ...(entries?.length ? nameless : [])].some((key) => t(key) === error) ? undefined : error

/** What stands beside the empty name of an entry, once the campaign was refused. */
export const getNameFault = (error?: unknown, name?: string | null) =>
  error && !name?.trim() ? t('UI_FILL_IN') : undefined
