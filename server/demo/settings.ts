/*
 * Writes the platform settings of the demo: flags to switch on, flags to switch off, other values,
 * custom translations and the list of languages. The tables are plain data, and the callback at
 * the end stores them in that order. The translation files are read when the module loads, before
 * the callback runs.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { defineDemo } from './fill'

const on = [
  'HAS_CHANNELS',
  'HAS_SPRINGBOARD',
  'HAS_ACTIVITY_REPORT',
  'HAS_ACTIVITY_REPORT_BY_EMAIL',
  'HAS_TROPHIES',
  'SHOW_TROPHIES_IN_FEED',
  'HAS_QV',
  'HAS_EMAIL_OPPORTUNITY',
  'HAS_EMAIL_COUPON',
  'HAS_LIKES',
  'HAS_COMMENT_LIKES',
  'HAS_REPORT_FOR_ALL_USERS',
  'HAS_ACTIVITY_REPORT',
  'HAS_ACTIVITY_REPORT_BY_EMAIL',
  'HAS_EMPLOYEE_ACCOUNT',
  'ALLOW_IMPORT_EMPLOYEES',
  'SHOW_TAGS',
  'HAS_ADMIN_TAGS',
  'SHOW_VIEWER',
  'HAS_STATS',
  'HAS_RIGHT_SIDE_CONTENTS',
  'HAS_HELPDESK',
  'HAS_EMPLOYEE_DIRECTORY',
  'HAS_LETTER_FILTER_IN_EMPLOYEE_DIRECTORY',
  'ALLOW_SPONSORSHIP',
  'HAS_LETTERS_AS_WORKSPACE_IMAGE',
  'ALLOW_MENTION_POST_COMMENT',
  'HAS_LIVE_VOTING',
  'HAS_SUBSCRIPTIONS_MANAGEMENT_BY_USER',
  'HAS_MISSIONS',
  'HAS_TRACKS',
  'HAS_FEATURE_MANAGE_FUTURE_POSTS',
  'ENABLE_LIKE_ON_SOCIAL_CAMPAIGNS',
  'HAS_RESOURCES_SPACE',
  'HAS_RESOURCES_SECURED',
  'HAS_QV_CAMPAIGN_EXPORT',
  'HAS_WORKSPACE_EXPORT_PDF',
  'NEED_EMAIL_VALIDATION',
  'HAS_BLOG',
  'HAS_NEW_SEARCH',
  'HAS_SPONSORSHIP_CLIENT',
  'HAS_STACKED_VIEW',
  'HAS_AUTO_MEDIA_THUMBNAIL_STACKED_VIEW',
  'HAS_ESSENTIAL_VIEW',
  'HAS_METRICS',
  'HAS_DASHBOARD_METRICS',
  'DISPLAY_REACH_METRICS',
]

/**
 * Written after `on`, so a name that appears in both lists ends up false.
 */
const off = [
  'HAS_DYNAMIC_NAV',
  'HAS_STACKED_VIEW_DEFAULT',
  'HAS_ESSENTIAL_VIEW_DEFAULT',
  'HAS_EMPLOYEE_DIRECTORY_V2',
  'HAS_DISABLE_DATA_OBFUSCATION',
  'MAX_CONNEXION_ATTEMPTS_ACTIVE',
  'MANAGE_PASSWORD_RULES_FROM_ADMIN',
  'ASK_TERMS_ON_LOGIN',
  'IS_CLOSED_FOR_EXTERNAL',
  'NEW_NOTIFICATIONS_FORMAT',
  'ENABLE_LESS_XHR_MODE',
]

/**
 * Each key is the name of a setting. Values may be strings, numbers or objects and go to `setText`
 * as they are, without being turned into strings here.
 */
const texts = {
  POST_LIMIT_IN_FEED: 10,
  MAX_CONNEXION_ATTEMPTS: 5,
  MAX_BOTTOM_LINE_DAYS: 10,
  STACKED_VIEW_PREVIEW_MAX_LINES: 2,
  GLOBAL_RANK_FILTER: 'ALL',
  HOMESCREEN_CONFIRMATION_BUTTON_TEXT: 'HOMESCREEN_READ_ACCEPT_BUTTON_LABEL',
  MISSION_LEVEL_TEXT: 2,
  MISSIONS_CUSTOM_FORM: 3,
  SPONSORSHIP_POINTS: 50,
  ACTIVATION_ACCOUNT_POINTS: 20,
  PASSWORD_LIMIT: 5,
  PASSWORD_DELAY: 180,
  FORBIDDEN_WORDS_FOR_POST_UPDATE: 'bonjour\nmerci',
  RGPD_FORM: {
    name: 'Orival Jardin et Maison SAS',
    address: '12 quai de la Fosse, 44000 Nantes',
    email: 'donnees@orival.test',
    link: 'https://www.orival.test/confidentialite',
  },
  SUGGEST_CAMPAIGNS_POINTS: { product: 10, social: 10, recruiting: 30, survey: 5 },
  EMPLOYEE_CONFIGS: {
    email_only: 'J’ai une adresse e-mail professionnelle',
    matricule: 'J’ai un numéro de matricule',
    birthdate: 'J’ai reçu un code unique',
  },
}

/**
 * The path starts from this module's folder, so the working directory doesn't matter. Reading is
 * synchronous and happens on import: a missing file or invalid JSON stops the module from loading.
 * The cast to `object` checks nothing at run time.
 */
const readTexts = (name: string) =>
  JSON.parse(readFileSync(join(import.meta.dirname, 'texts', `${name}.json`), 'utf8')) as object

/** Texts that the product only has in French, translated by the platform's administrators. */
const customTranslations = { en: readTexts('english'), dech: readTexts('german') }

/** Code and name. */
const languages: [string, string][] = [
  ['fr', 'Français'],
  ['en', 'English'],
  ['es', 'Español'],
  ['it', 'Italiano'],
  ['de', 'Deutsch'],
  ['pt', 'Português'],
  ['cs', '中文 Chinese'],
  ['dech', 'Deutsch (Schweiz)'],
  ['nl-be', 'Nederlands (België)'],
  ['bu', 'Български'],
]

export default defineDemo(10, ({ settings }) => {
  for (const name of on) settings.setFlag(name, true)
  for (const name of off) settings.setFlag(name, false)
  for (const [name, value] of Object.entries(texts)) settings.setText(name, value)
  settings.setText('CUSTOM_TRANSLATIONS', customTranslations)
  // The code doubles as the id, so it must be unique. Codes don't always follow ISO 639: 'cs' is
  // Chinese here, and 'dech' has to match the key in `customTranslations`.
  for (const [code, name] of languages) settings.languages.insert({ id: code, code, name, enabled: true })
})
