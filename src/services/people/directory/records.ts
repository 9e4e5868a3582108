import type { ProfileAnswer, UserLevel, UserRecord } from '@/core/user/records'
import type { LevelConfig } from '@/services/people/organisation/records'

/** A page of the accounts, from A to Z. */
export interface UserListPage {
  users: Partial<UserRecord>[]
  /** Those under which there is somebody. */
  letters: { letter: string }[]
  letter?: string | null
  paging: { nb_pages: number; total: number }
  levelConfigs?: LevelConfig[]
}

/** Somebody of the staff register, with or without an account. */
export interface Employee {
  /** Not that of an account. */
  id: number
  /** The account. */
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

/** A card that the server has made as the directory's configurations say. */
export interface EmployeeV2 {
  key: string | number
  /** "user" for an account, which `id` then names. */
  type: string
  id: number
  first_name: string
  last_name: string
  image_profile_name?: string | null
  image_profile?: string | null
  levels?: { id: number; label?: string; style?: Record<string, string> }[]
  fields?: { name: string; label: string; value?: string | number | null }[]
}
