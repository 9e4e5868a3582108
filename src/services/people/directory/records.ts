import type { ProfileAnswer, UserLevel, UserRecord } from '@/core/user/records'
import type { LevelConfig } from '@/services/people/organisation/records'

/** A page of the accounts, from A to Z. */
export interface UserListPage {
  users: Partial<UserRecord>[]
  /** The letters with which at least one name begins. */
  letters: { letter: string }[]
  letter?: string | null
  paging: { nb_pages: number; total: number }
  levelConfigs?: LevelConfig[]
}

/** A person in the staff register, with or without an account. */
export interface Employee {
  /** The id of the entry, not of the account. */
  id: number
  /** The id of the account. */
  user_id?: number | null
  first_name: string
  last_name: string
  levels?: UserLevel[]
  employee?: { levels?: UserLevel[] }
  job?: string
  company?: string
  city?: string
  email?: string
  show_email_in_directory?: boolean
  phone_number?: string
  phone_number_other?: string
  mobile_phone_number?: string
  image_profile_name?: string | null
  image_name?: string | null
  user_profile_contents?: ProfileAnswer[]
}

/** A card as the server builds it from the directory's settings. */
export interface EmployeeV2 {
  key: string | number
  /** "user" if `id` is that of an account. */
  type: string
  id: number
  first_name: string
  last_name: string
  image_profile_name?: string | null
  image_profile?: string | null
  levels?: { id: number; label?: string; style?: Record<string, string> }[]
  fields?: { name: string; label: string; value?: string | number | null }[]
}
