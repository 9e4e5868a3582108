import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import type { GroupTable } from './records'

const confirmations = ['', '_2', '_3', '_4', '_5'].map((number) => {
  const key = `HOMESCREEN_READ_ACCEPT_BUTTON_LABEL${number}`
  return { label: key, value: key }
})

const rankingPeriods = [
  { value: 'ALL', label: 'Depuis le début' },
  { value: 'YEAR', label: "Sur l'année courante" },
  { value: 'QUARTER', label: 'Sur le trimestre courant' },
  { value: 'MONTH', label: 'Sur le mois courant' },
  { value: 'CUSTOM', label: 'Sur la période personnalisée' },
]

export const rules: GroupTable[] = [
  {
    title: 'Paramètrage des règles de mot de passe',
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
        'Personnalisation du texte de confirmation',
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
        'Message pour le niveau Alerte',
        { type: 'long_text', value: () => t('DOWNLOAD_SECURE_PROMPT_ALERT') },
      ],
      [
        'DOWNLOAD_SECURE_PROMPT_TRACKING',
        'Message pour le niveau Tracking',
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
        'Liste des mots innapropriés (1 par ligne)',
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
    title: 'Filtres du classement',
    needed: 'HAS_QV',
    rows: [
      ['HAS_RANK_ALL', 'Activer le classement depuis le début'],
      ['HAS_RANK_CURRENT_MONTH', 'Activer le classement sur le mois courant'],
      ['HAS_RANK_CURRENT_QUARTER', 'Activer le classement sur le trimestre courant'],
      ['HAS_RANK_CURRENT_YEAR', "Activer le classement sur l'année courante"],
      ['HAS_RANK_CURRENT_CUSTOM', 'Activer le classement sur une période personnalisée'],
      [
        'HAS_RANK_CURRENT_CUSTOM_START_DATE',
        'Date de début',
        { type: 'datetime', value: null, needed: 'HAS_RANK_CURRENT_CUSTOM' },
      ],
      [
        'HAS_RANK_CURRENT_CUSTOM_END_DATE',
        'Date de fin',
        { type: 'datetime', value: null, needed: 'HAS_RANK_CURRENT_CUSTOM' },
      ],
      [
        'GLOBAL_RANK_FILTER',
        'Personnalisation de la période du classement global',
        { type: 'select', value: 'ALL', choices: rankingPeriods },
      ],
    ],
  },
]
