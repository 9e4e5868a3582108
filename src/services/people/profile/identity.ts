/*
 * Derives the texts that describe a person: one short line below the name, and the labelled lines
 * of the profile. Both read the user record, but only the profile lines obey the platform's
 * `hide_` switches. Empty values produce no profile line, and an empty string below the name.
 */
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { getAnswerLines, getLevel, type Line, type Person } from '@/services/people/directory/card'
import type { LevelConfig } from '@/services/people/organisation/records'

/** The text that the platform shows below a name: one of the person's fields, or one of their levels. */
export function getInformation(user: UserRecord) {
  const show = user.user_informations?.show ?? ''
  // The part after the last underscore is the dimension: "level_2" looks up the level of "2".
  if (show.includes('level')) return getLevel(user, show.slice(show.lastIndexOf('_') + 1))?.name ?? ''
  if (show === 'email') return (user.show_email_in_directory && user.email) || '' // only if the person shows it
  if (show === 'phone') return user.phone_number ?? ''
  return (show === 'company' || show === 'job' ? user[show] : '') ?? ''
}

/** The lines about a person on their profile, in their order. */
export function getIdentityLines(user: UserRecord, levelConfigs: LevelConfig[] = []): Line[] {
  const { hide_job, hide_company, hide_city, hide_email, hide_phone } = Config
  // The third item hides a line; one phone switch covers all three numbers.
  const fields: [key: string, value: string | undefined, isHidden: unknown][] = [
    ['JOB', user.job, hide_job],
    ['COMPANY', user.company, hide_company],
    ['CITY', user.city, hide_city],
    ['EMAIL_SHORT', user.email, hide_email || !user.show_email_in_directory],
    ['PHONE_NUMBER', user.phone_number, hide_phone],
    ['PHONE_NUMBER_OTHER', user.phone_number_other, hide_phone],
    ['MOBILE_PHONE_NUMBER', user.mobile_phone_number, hide_phone],
  ]
  const levels = (user.employee?.levels ?? []).flatMap(({ index, name }) => {
    // Indexes may be text or numbers, hence the conversion. A level whose dimension has no config
    // is left out.
    const config = levelConfigs.find((each) => Number(each.index) === Number(index))
    return config?.show_in_directory && name ? { label: config.name, value: name } : []
  })
  return [
    ...fields.flatMap(([key, value, isHidden]) => (value && !isHidden ? { label: t(key), value } : [])),
    ...levels,
    ...getAnswerLines(user as Person),
  ]
}
