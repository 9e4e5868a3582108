import type { UserRecord, UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'

type Person = Partial<UserRef>

/**
 * People write their own names, which stand beside everything of theirs. None fills a page, or reaches over other lines
 * with heaps of accents.
 */
const tame = (name?: string | null) => (name ?? '').replace(/(?<=\p{M}{4})\p{M}+/gu, '').replace(/^(.{100}).+/su, '$1…')

/** People from outside see only the first letter of a last name. Who no longer exists has none. */
export function getUserName(user: Person) {
  const lastName = tame(user.last_name)
  if (!lastName && !user.first_name) return ''
  return `${tame(user.first_name)}\u00a0${lastName && User.isInternal() ? lastName : `${lastName.charAt(0)}.`}`
}

/**
 * Where a name that is too long for its line may go on in the next one: before the last name, if it would do so within a
 * first name such as "Marie-Laure" otherwise.
 */
export const findLineEnd = (name: string) => (/^\S+[- ]/.test(name) ? name.indexOf('\u00a0') + 1 : 0)

const informations: Record<string, (user: Person) => string | undefined> = {
  company: ({ company }) => company,
  job: ({ job }) => job,
  phone: ({ phone_number }) => phone_number,
  email: ({ email }) => email,
}

/** What the platform shows behind a name, such as the job or the store. Only its own people see it. */
export function getUserInformation(user: Person, viewer: UserRecord | null = User.getUserObject()) {
  const show = viewer?.user_informations?.show
  if (!show || !User.isInternal()) return ''
  if (!show.includes('level')) return informations[show]?.(user) ?? ''
  const index = parseInt(show.slice(show.lastIndexOf('_') + 1))
  return user.employee?.levels?.find((level) => Number(level.index) === index)?.name ?? ''
}

/** One or two letters that stand for somebody without a picture. */
export const getInitials = ({ first_name, last_name, name }: Person) =>
  [first_name || name, last_name]
    .map((part) => [...(part ?? '').trim()][0] ?? '')
    .join('')
    .toUpperCase()
