/*
 * Describes the records about people that the server sends or the sign-in forms fill. The
 * interfaces exist for the compiler alone, while the shapes beside them are values built when the
 * module loads. `userShape` puts the smaller ones together, so `ruleShape` and
 * `notificationRecordShape` must be defined above it. An interface and its shape are written
 * separately: a field added to one has to be considered for the other.
 */
import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  number,
  records,
  shape,
  staff,
  text,
} from '@/core/answerShapes'

/** An organisational dimension's value that a person has, such as a store or a region. */
export interface UserLevel {
  id?: number
  index: number | string
  name: string
}

export const levelShape = shape<UserLevel>({
  id: number,
  index: number,
})

export interface Badge {
  id?: number
  name: string
  description?: string
  shape: 'octagram' | 'hexagon'
  icon: string
  color: string
}

export const badgeShape = shape<Badge>({ name: text })

/** The short record of a person inside posts, comments, likes, messages and search results. */
export interface UserRef {
  id: number
  first_name?: string
  last_name?: string
  full_name?: string
  name?: string
  /**
   * `User.getAvatar` takes this name first and turns to `image_profile` if it is absent, null or
   * empty.
   */
  image_profile_name?: string | null
  image_profile?: string | null
  image?: string | null
  email?: string
  company?: string
  job?: string
  phone_number?: string
  employee?: { levels?: UserLevel[] }
  user_achievement?: { id?: number; achievement: Badge } | null
}

/**
 * What one person may do in one workspace. Checks look for at least one matching rule, so if two
 * rules name the same workspace, the one that grants the right wins. No matching rule means no
 * right.
 */
export interface WorkspaceRule {
  id: number
  workspace_id: number
  is_readable: boolean
  is_half_readable: boolean
  is_writable: boolean
  is_admin: boolean
}

/**
 * Rights are looked up with `rule.workspace_id === workspaceId`, where the text '4' would not
 * equal the number 4. The id therefore needs its entry here.
 */
const ruleShape = shape<WorkspaceRule>({
  workspace_id: id,
})

export interface NotificationRecord {
  id: number
  type: string
  title: string
  subtitle?: string
  read: boolean
  created: string
  /**
   * Further fields are let through as `unknown`, so code has to check their type before using
   * them.
   */
  [key: string]: unknown
}

export const notificationRecordShape = shape<NotificationRecord>({
  id,
  read: flag,
})

/** An answer to one of the platform's own profile fields. */
export interface ProfileAnswer {
  profile_content: { id: number; field_name: string; type?: string }
  value?: string | number | null
}

export const profileAnswerShape = shape<ProfileAnswer>({ profile_content: shape({ id }) })

/**
 * The full record of an account. During assistance `User` holds two of them, the administrator's
 * and the assisted person's, so code that reads a field must choose between `User.user` and
 * `User.getUserObject()`. Unlike in `UserRef`, `email` is required.
 */
export interface UserRecord extends UserRef {
  securedId?: string
  username: string
  email: string
  /**
   * If it is absent or empty, `User.getLang` uses the language of `Config`.
   */
  lang?: string
  city?: string
  /** Whether the account is open. */
  enabled?: boolean
  mobile_phone_number?: string
  phone_number_other?: string
  birth_date?: string
  show_email_in_directory?: boolean
  /**
   * These add to the roles in `RoleStore`, but count only while nobody is being assisted.
   */
  roles: string[]
  workspaces_rules?: WorkspaceRule[]
  /** Type 1 follows the comments, type 2 the likes as well. */
  campaign_subscriptions?: { campaign_id: number; type: number }[]
  /** For each role that runs campaigns: the people whom its campaigns may address. */
  campaign_restricted_targets?: Record<string, string | number>
  campaign_restricted_workspaces?: Record<string, (number | string)[]>
  campaign_restricted_user_organizational_units?: Record<string, (number | string)[]>
  /**
   * One entry is enough to make the person a reviewer; an empty list is the same as none.
   */
  missions_manager_levels_ids?: number[]
  restrictedLevelConfigs?: unknown[]
  /**
   * One of these three flags is enough for `canSeeSlots`, which reads them from the assisted
   * person during assistance.
   */
  isTrackContrib?: boolean
  isTrackAdmin?: boolean
  isTrackModerator?: boolean
  hasAccessReviews?: boolean
  organizational_units?: { id: number; name: string }[]
  user_informations?: { show?: string }
  user_profile_contents?: ProfileAnswer[]
  unread_notifications: number
  notificationsData: NotificationRecord[]
  last_notification_id_viewed_from_panel?: number | null
  unread_comments: number[]
  unread_posts?: number[]
  own_unread_posts?: number[]
  users_reported?: number[]
  bottom_line_date?: { date: string } | null
  default_subscription_type?: number
  allow_sponsorship?: boolean
  latest_version?: number
  /**
   * The push id that the server knows. If the device itself has none, `tellDevice` uses this one
   * to remove the old registration.
   */
  playerId?: string | null
}

/**
 * Required lists such as `roles` use `list`, and optional ones mostly `listIfSent`, in step with
 * the `?` in `UserRecord`. For `campaign_subscriptions` just `type` is named, so the checks in
 * `UserPermissions` turn `campaign_id` into a number themselves.
 */
export const userShape = shape<UserRecord>({
  employee: staff,
  user_profile_contents: records,
  show_email_in_directory: flag,
  enabled: flag,
  roles: list(text),
  workspaces_rules: listIfSent(ruleShape),
  campaign_subscriptions: listIfSent(shape({ type: number })),
  campaign_restricted_targets: maybe(mapById(number)),
  campaign_restricted_workspaces: maybe(mapById(list(number))),
  campaign_restricted_user_organizational_units: maybe(mapById(list(number))),
  missions_manager_levels_ids: listIfSent(number),
  organizational_units: listIfSent(shape({ id })),
  unread_notifications: count,
  notificationsData: list(notificationRecordShape),
  last_notification_id_viewed_from_panel: number,
  unread_comments: list(number),
  unread_posts: listIfSent(number),
  own_unread_posts: listIfSent(number),
  users_reported: listIfSent(number),
  default_subscription_type: number,
  latest_version: number,
  id: id,
})

/** What the forms of the sign-in page fill and send. */
export interface LoginFormRecord {
  email: string
  password: string
  password_new: string
  password_check: string
  email_check: string
  first_name: string
  last_name: string
  registration_number: string
  registration_number_suffix: string
  /**
   * The forms hold the date of birth as three separate texts, so whoever needs one date has to
   * join them.
   */
  birth_date_day: string
  birth_date_month: string
  birth_date_year: string
  registration_type?: string
  employee?: Employee
  employee_id?: number
  email_validation_needed?: boolean
}

/** A person in the list of employees. */
export interface Employee {
  /**
   * An entry may come without an id, so it can't be relied on as a key.
   */
  id?: number
  first_name?: string
  last_name?: string
  [key: string]: unknown
}
