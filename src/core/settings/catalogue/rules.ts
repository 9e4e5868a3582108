/*
 * Declares groups of platform settings as plain tables: password rules, the confirmation text,
 * download messages, word filters and ranking periods. Each row gives a name, a label and optional
 * marks, and a row without a `type` is a switch. Nothing is saved or checked here; the tables only
 * say what is offered, under which switch and with which default. Defaults taken from `Config` or
 * from translations are functions, so they are read when called and not while this module loads.
 */
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import type { GroupTable } from './records'

/**
 * Each suffix makes one choice: `_2` gives `HOMESCREEN_READ_ACCEPT_BUTTON_LABEL_2`. The order
 * matters, because the select further down takes `confirmations[0]` as its default.
 */
const confirmations = ['', '_2', '_3', '_4', '_5'].map((number) => {
  const key = `HOMESCREEN_READ_ACCEPT_BUTTON_LABEL${number}`
  // The translation key is both what is shown and what is chosen, so a renamed key no longer
  // matches a value stored under the old one.
  return { label: key, value: key }
})

/**
 * `GLOBAL_RANK_FILTER` starts on `ALL`, so that value has to stay in this list.
 */
const rankingPeriods = [
  { value: 'ALL', label: 'UI_TILE_PERIOD_START' },
  { value: 'YEAR', label: 'UI_YEAR' },
  { value: 'QUARTER', label: 'UI_QUARTER' },
  { value: 'MONTH', label: 'UI_MONTH' },
  { value: 'CUSTOM', label: 'UI_CUSTOM_PERIOD' },
]

/**
 * `needed` works on two levels: on a group it covers the whole section, on a row that row alone. A
 * row may depend on a switch of its own group: `PASSWORD_UPPERCASE_MIN_LENGTH` needs
 * `PASSWORD_AT_LEAST_AN_UPPERCASE` and then starts at 1. Renaming such a switch means changing the
 * `needed` of its dependants too. The two ranking dates start as `null`, which stands for no date
 * chosen.
 */
export const rules: GroupTable[] = [
  {
    title: 'UI_PASSWORD_RULES',
    needed: 'MANAGE_PASSWORD_RULES_FROM_ADMIN',
    rows: [
      [
        'PASSWORD_MIN_LENGTH',
        'PASSWORD_MIN_LENGTH',
        { type: 'integer', value: () => Config.minimum_password_characters },
      ],
      ['PASSWORD_AT_LEAST_AN_UPPERCASE', 'PASSWORD_AT_LEAST_AN_UPPERCASE'],
      [
        'PASSWORD_UPPERCASE_MIN_LENGTH',
        'PASSWORD_UPPERCASE_MIN_LENGTH',
        { type: 'integer', value: 1, needed: 'PASSWORD_AT_LEAST_AN_UPPERCASE' },
      ],
      ['PASSWORD_AT_LEAST_A_LOWERCASE', 'PASSWORD_AT_LEAST_A_LOWERCASE'],
      [
        'PASSWORD_LOWERCASE_MIN_LENGTH',
        'PASSWORD_LOWERCASE_MIN_LENGTH',
        { type: 'integer', value: 1, needed: 'PASSWORD_AT_LEAST_A_LOWERCASE' },
      ],
      ['PASSWORD_AT_LEAST_A_DIGIT', 'PASSWORD_AT_LEAST_A_DIGIT'],
      [
        'PASSWORD_DIGIT_MIN_LENGTH',
        'PASSWORD_DIGIT_MIN_LENGTH',
        { type: 'integer', value: 1, needed: 'PASSWORD_AT_LEAST_A_DIGIT' },
      ],
      ['PASSWORD_AT_LEAST_A_SPECIAL_CHAR', 'PASSWORD_AT_LEAST_A_SPECIAL_CHAR'],
      [
        'PASSWORD_SPECIAL_CHAR_MIN_LENGTH',
        'PASSWORD_SPECIAL_CHAR_MIN_LENGTH',
        { type: 'integer', value: 1, needed: 'PASSWORD_AT_LEAST_A_SPECIAL_CHAR' },
      ],
      ['PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR', 'PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR'],
    ],
  },
  {
    title: 'ADMIN_MENU_HELPDESK_HOMESCREENS_LABEL',
    rows: [
      [
        'HOMESCREEN_CONFIRMATION_BUTTON_TEXT',
        'UI_CONFIRMATION_TEXT',
        { type: 'select', value: confirmations[0].value, choices: confirmations },
      ],
    ],
  },
  {
    title: 'ADMIN_SECURE_WORKSPACE_MESSAGES',
    needed: 'HAS_PDF_TRACING',
    rows: [
      [
        'DOWNLOAD_SECURE_PROMPT_ALERT',
        'UI_MESSAGE_ALERT_LEVEL',
        { type: 'long_text', value: () => t('DOWNLOAD_SECURE_PROMPT_ALERT') },
      ],
      [
        'DOWNLOAD_SECURE_PROMPT_TRACKING',
        'UI_MESSAGE_TRACKING_LEVEL',
        { type: 'long_text', value: () => t('DOWNLOAD_SECURE_PROMPT_TRACKING') },
      ],
    ],
  },
  {
    title: 'ADMIN_WORD_FILTER_FOR_EXTERNALS',
    needed: 'HAS_WORD_FILTER_FOR_EXTERNALS',
    rows: [
      [
        'FORBIDDEN_WORDS_FOR_EXTERNALS',
        'UI_LIST_INAPPROPRIATE_WORDS_1_PER',
        { type: 'long_text', value: () => t('ADMIN_FORBIDDEN_WORDS_FOR_EXTERNALS') },
      ],
    ],
  },
  {
    title: 'ADMIN_WORD_FILTER_FOR_POST_UPDATE',
    needed: 'HAS_WORD_FILTER_FOR_POST_UPDATE',
    rows: [
      [
        'FORBIDDEN_WORDS_FOR_POST_UPDATE',
        'ADMIN_WORD_FILTER_FOR_POST_UPDATE_LABEL',
        { type: 'long_text', value: () => t('ADMIN_FORBIDDEN_WORDS_FOR_POST_UPDATE') },
      ],
    ],
  },
  {
    title: 'UI_FILTERS_RANKING',
    needed: 'HAS_QV',
    rows: [
      ['HAS_RANK_ALL', 'UI_OFFER_RANKING_SINCE_BEGINNING'],
      ['HAS_RANK_CURRENT_MONTH', 'UI_OFFER_RANKING_MONTH'],
      ['HAS_RANK_CURRENT_QUARTER', 'UI_OFFER_RANKING_QUARTER'],
      ['HAS_RANK_CURRENT_YEAR', 'UI_OFFER_RANKING_YEAR'],
      ['HAS_RANK_CURRENT_CUSTOM', 'UI_OFFER_RANKING_CUSTOM_PERIOD'],
      [
        'HAS_RANK_CURRENT_CUSTOM_START_DATE',
        'UI_START_DATE_LABEL',
        { type: 'datetime', value: null, needed: 'HAS_RANK_CURRENT_CUSTOM' },
      ],
      [
        'HAS_RANK_CURRENT_CUSTOM_END_DATE',
        'UI_END_DATE',
        { type: 'datetime', value: null, needed: 'HAS_RANK_CURRENT_CUSTOM' },
      ],
      ['GLOBAL_RANK_FILTER', 'UI_PERIOD_GLOBAL_RANKING', { type: 'select', value: 'ALL', choices: rankingPeriods }],
    ],
  },
]
