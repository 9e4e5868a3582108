import { t } from '@/core/translations/translate'
import type { DisplayConfig, LevelConfig } from '@/services/people/organisation/records'
import type { ProfileContent } from '@/services/people/profile/records'

const userInfos = {
  firstName: 'ADMIN_USERS_DIALOG_FIRSTNAME_LABEL',
  lastName: 'ADMIN_USERS_DIALOG_NAME_LABEL',
  job: 'JOB',
  company: 'COMPANY',
  city: 'CITY',
  email: 'EMAIL_SHORT',
  mobilePhoneNumber: 'MOBILE_PHONE_NUMBER',
  phoneNumber: 'PHONE_NUMBER',
  birthdate: 'LOGIN_BIRTH_DATE_PLACEHOLDER',
}

/** What a directory can tell of people: their own details, the platform's fields, and the dimensions of the staff. */
export const getDisplayFields = (contents: ProfileContent[], configs: LevelConfig[]): DisplayConfig[] => [
  ...Object.entries(userInfos).map(([name, label]) => ({ type: 'userInfo' as const, name, label: t(label) })),
  ...contents.map(({ id, field_name: name }) => ({ type: 'userExtra' as const, name, label: name, id })),
  ...configs.map(({ id, index, name }) => ({ type: 'levelConfig' as const, name, label: name, id, index })),
]

/** Fields of different kinds can have the same id. */
export const keyOfField = ({ type, id, name }: DisplayConfig) => `${type} ${id ?? name}`
export const nameOfField = ({ label, name }: DisplayConfig) =>
  label || t((userInfos as Record<string, string>)[name] ?? name)
