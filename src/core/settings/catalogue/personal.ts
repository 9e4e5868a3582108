/*
 * Declares the settings that a person finds in their own preferences, as one table of rows in the
 * order name, label, marks. Rows without a `type` are switches, and the two selects draw on one
 * list of periods. Some rows hang on another: `HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE` is offered only
 * while `HAS_DO_NOT_DISTURB` is on.
 */
import type { GroupTable } from './records'

/**
 * Both report rows share this list, and their defaults, `DAY` and `NEVER`, must stay among its
 * values.
 */
const reportPeriods = [
  { value: 'NEVER', label: 'NEVER' },
  { value: 'DAY', label: 'UI_EVERY_DAY' },
  { value: 'WEEK', label: 'UI_EVERY_WEEK' },
]

/** Offered in each user's preferences only. */
export const personal: GroupTable = {
  title: 'UI_USER_OPTIONS',
  manageableOnly: true,
  rows: [
    ['HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS', 'APP_PARAMETERS_HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS', { value: 1 }],
    [
      'HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS_ON_MY_POSTS',
      'APP_PARAMETERS_HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS_ON_MY_POSTS',
      { value: 1 },
    ],
    [
      'HAS_ALLOW_NOTIFICATIONS_ON_LIKES_ON_MY_POSTS',
      'APP_PARAMETERS_HAS_ALLOW_NOTIFICATIONS_ON_LIKES_ON_MY_POSTS',
      { value: 1 },
    ],
    [
      'ACTIVITY_REPORT_BY_NOTIFICATION_PERIOD',
      'APP_PARAMETERS_ACTIVITY_REPORT_BY_NOTIFICATION_PERIOD',
      { type: 'select', value: 'DAY', choices: reportPeriods, needed: 'HAS_ACTIVITY_REPORT' },
    ],
    [
      'ACTIVITY_REPORT_BY_EMAIL_PERIOD',
      'APP_PARAMETERS_ACTIVITY_REPORT_BY_EMAIL_PERIOD',
      { type: 'select', value: 'NEVER', choices: reportPeriods, needed: 'HAS_ACTIVITY_REPORT_BY_EMAIL' },
    ],
    ['HAS_DO_NOT_DISTURB', 'APP_PARAMETERS_HAS_DO_NOT_DISTURB'],
    [
      'HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE',
      'APP_PARAMETERS_HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE',
      { conditionalDisplay: 'HAS_DO_NOT_DISTURB' },
    ],
    ['HAS_AUTO_HIDE_EDITOR_OPTIONS', 'APP_PARAMETERS_AUTO_HIDE_EDITOR_OPTIONS'],
  ],
}
