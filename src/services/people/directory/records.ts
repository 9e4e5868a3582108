import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  needed,
  number,
  records,
  shape,
  staff,
  text,
} from '@/core/answerShapes'
import {
  levelShape,
  profileAnswerShape,
  type ProfileAnswer,
  type UserLevel,
  type UserRecord,
} from '@/core/user/records'
import type { AccountForm } from '@/services/people/accounts/accountForm'
import { levelConfigShape, type LevelConfig } from '@/services/people/organisation/records'

/** A page of the accounts, from A to Z. */
export interface UserListPage {
  users: Partial<UserRecord>[]
  /** The letters with which at least one name begins. */
  letters: { letter: string }[]
  letter?: string | null
  paging: { nb_pages: number; total: number }
  levelConfigs?: LevelConfig[]
}

/** In the directory, or as an account that administrators change. */
export const listedUserShape = shape<Partial<UserRecord & AccountForm>>({
  id,
  employee: staff,
  user_profile_contents: records,
  enabled: flag,
  activity_report_interval: number,
  roles: listIfSent(text),
  restricted_level_configs: records,
  campaign_restricted_targets: maybe(mapById(text)),
  campaign_restricted_workspaces: maybe(mapById(records)),
  campaign_restricted_user_organizational_units: maybe(mapById(records)),
  missions_manager_levels_ids: records,
  post_restricted_workspaces: records,
})

export const userListPageShape = shape<UserListPage>({
  users: needed(list(listedUserShape)),
  letters: list(shape({ letter: text })),
  paging: shape({ nb_pages: count, total: count }),
  levelConfigs: listIfSent(levelConfigShape),
})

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

export const employeeShape = shape<Employee>({
  id,
  first_name: text,
  last_name: text,
  levels: listIfSent(levelShape),
  employee: shape({ levels: listIfSent(levelShape) }),
  show_email_in_directory: flag,
  user_profile_contents: listIfSent(profileAnswerShape),
})

/** A card as the server builds it from the directory's settings. */
export interface EmployeeV2 {
  key: string | number
  /** "user" if `id` is that of an account. Others needn't have any. */
  type: string
  id: number
  first_name: string
  last_name: string
  image_profile_name?: string | null
  image_profile?: string | null
  levels?: { id?: number; label?: string; style?: Record<string, string> }[]
  fields?: { name: string; label: string; value?: string | number | null }[]
}

export const employeeV2Shape = shape<EmployeeV2>({
  id: count,
  first_name: text,
  last_name: text,
  levels: listIfSent(shape({ style: maybe(mapById(text)) })),
  fields: listIfSent(shape({ name: text, label: text })),
})
