import { isEmail } from '@/core/addresses'
import { Config } from '@/core/config/config'
import { hasState } from '@/core/router/states'
import { isTelephone, toDialled } from '@/core/telephone'
import { typedFormat } from '@/core/translations/figures'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { LevelConfig } from '@/services/people/organisation/records'
import type { Employee } from './records'

/** An account, or an entry of the staff register. */
export type Person = Partial<Omit<UserRecord, 'id'>> & Partial<Omit<Employee, 'id'>> & { id: number }

export interface Line {
  label: string
  value: string | number
  /** Where a press on it leads. */
  address?: string
}

/** The person's value in a dimension; the last one when there are several. */
export const getLevel = ({ employee }: Person, index: number | string) =>
  employee?.levels?.findLast((level) => Number(level.index) === Number(index))

/** The person's levels, such as their store or trade, if the directory shows them. */
export const getLevelLines = (person: Person, configs: LevelConfig[] = []): Line[] =>
  configs.flatMap(({ index, name, show_in_directory }) => {
    const value = show_in_directory && getLevel(person, index)?.name
    return value ? { label: name, value } : []
  })

/** The person's answers to the platform's own profile fields. */
export const getAnswerLines = ({ user_profile_contents = [] }: Person): Line[] =>
  user_profile_contents.flatMap(({ profile_content: { field_name, type }, value }) =>
    value == null || value === '' ? [] : { label: field_name, value: type === 'numeric' ? typedFormat(value) : value },
  )

export const getPlaceLines = ({ job, company, city }: Person) =>
  [!Config.hide_job && job, !Config.hide_company && company, !Config.hide_city && city].filter(Boolean) as string[]

/** A link for a phone number or e-mail address in any field. */
export function findAddress(name: string, value: string | number) {
  if (isEmail(`${value}`)) return `mailto:${value}`
  return /phone|mobile/i.test(name) && isTelephone(`${value}`) ? `tel:${toDialled(`${value}`)}` : undefined
}

interface Contact {
  icon: string
  text: string
  address: string
}

/** The phone numbers and addresses that the person and the platform allow to be shown. */
export function getContacts(person: Person): Contact[] {
  const { email, show_email_in_directory, phone_number, phone_number_other, mobile_phone_number } = person
  const contacts: Contact[] = []
  if (email && show_email_in_directory && !Config.hide_email)
    contacts.push({ icon: 'email', text: email, address: `mailto:${email}` })
  if (Config.hide_phone) return contacts
  const add = (icon: string, number?: string) =>
    number && contacts.push({ icon, text: number, address: `tel:${toDialled(number)}` })
  add('phone', phone_number)
  add('phone', phone_number_other)
  add('smartphone', mobile_phone_number)
  return contacts
}

/** The id of the person's account. Entries of the staff register may have none. */
export const getAccountId = (person: Person, isEmployee = 'user_id' in person) =>
  isEmployee ? person.user_id : person.id

/**
 * The person's account, as their picture and name take it. The staff register has ids of its own, and one of them is that of
 * the reader's account. Without an account, nothing links to a profile.
 */
export const toAccount = (person: Person, accountId?: number | null) => ({
  ...person,
  id: accountId ?? 0,
  image_profile_name: person.image_profile_name ?? person.image_name,
})

/** Whether the viewer may begin a chat with them. */
export const canChatWith = (accountId?: number | null) =>
  Boolean(accountId) &&
  hasState('auth.chat.channel') &&
  User.hasRole(['ROLE_INTERNAL', 'HAS_CHANNELS']) &&
  !User.isMe(accountId)
