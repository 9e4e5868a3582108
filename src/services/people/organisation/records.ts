import { count, flag, id, list, listIfSent, number, shape, text } from '@/core/answerShapes'
import type { WorkspaceRule } from '@/core/user/records'

/** One value of a numbered dimension of the staff, such as a store of the dimension "stores". */
export interface Level {
  id: number
  /** Empty for values that can't be chosen. */
  name: string
  /** The dimension, from 1. */
  index: number
  /** How many people have it. Some servers send text. */
  users?: number | string
}

export const organisationLevelShape = shape<Level>({ id, name: text, index: number, users: number })

/** The name of a dimension. */
export interface LevelConfig {
  id: number
  index: number
  name: string
  show_in_directory?: boolean
  show_in_metrics?: boolean
}

export const levelConfigShape = shape<LevelConfig>({
  id,
  index: number,
  name: text,
  show_in_directory: flag,
  show_in_metrics: flag,
})

export type WorkspaceRights = Pick<WorkspaceRule, 'is_readable' | 'is_half_readable' | 'is_writable' | 'is_admin'>

/** Gives everybody who has one of the levels rights on workspaces. */
export interface LevelRight {
  id: number
  name: string
  enable: boolean
  /** The ids of the levels, as numbers or as texts. */
  levels: (number | string)[]
  level_right_workspaces: (Partial<WorkspaceRights> & { workspace: { id: number; name: string } })[]
  total_employees_affected?: { total: number }
  /** The number of people by level. Missing levels have none. */
  level_employees_count?: { id: number; total: number }[]
}

export const levelRightShape = shape<LevelRight>({
  id,
  name: text,
  enable: flag,
  levels: list(number),
  level_right_workspaces: list(shape({ workspace: shape({ id, name: text }) })),
  total_employees_affected: shape({ total: count }),
  level_employees_count: listIfSent(shape({ id, total: count })),
})

/** A rule in its form. */
export type LevelRightForm = Partial<LevelRight> & {
  /** The chosen levels, by dimension. */
  levelsId?: Record<number, Pick<Level, 'id' | 'name'>[]>
  /** By workspace. */
  level_rights_update?: Record<number, WorkspaceRights>
}

export interface LevelStatsRow {
  id: number
  name: string
  index: number
  levelConfigName: string
  usersCount: number
  rulesCount: number
  createdAt: string
}

export const levelStatsRowShape = shape<LevelStatsRow>({
  id,
  name: text,
  index: number,
  usersCount: count,
  rulesCount: count,
})

/** A part of the staff that can be chosen as an audience. */
export interface OrganizationalUnit {
  id: number
  name: string
  position?: number
  /** It has its own settings. */
  entity?: boolean
  for_externals?: boolean
  /** Campaigns may be meant for it. */
  targetable?: boolean
  readable_workspaces_target?: number[]
  writable_workspaces_target?: number[]
  levels_target?: number[]
  excluded_emails?: string[]
  manualUserEmails?: string[]
  /** A number typed by an administrator. */
  staff_count?: string
}

export const organizationalUnitShape = shape<OrganizationalUnit>({
  id,
  name: text,
  position: number,
  entity: flag,
  for_externals: flag,
  targetable: flag,
  readable_workspaces_target: listIfSent(number),
  writable_workspaces_target: listIfSent(number),
  levels_target: listIfSent(number),
  excluded_emails: listIfSent(text),
  manualUserEmails: listIfSent(text),
})

/** A unit as it is sent: its workspaces and levels are records instead of ids. */
export type OrganizationalUnitForm = Partial<Omit<OrganizationalUnit, `${string}_target`>> &
  Partial<Record<'readable_workspaces_target' | 'writable_workspaces_target' | 'levels_target', { id: number }[]>>

interface OrganizationalUnitMembership {
  /** Units that the person belongs to because of their workspaces and levels. */
  linkedToUser: OrganizationalUnit[]
  remaining: OrganizationalUnit[]
  manual: OrganizationalUnit[]
}

export const organizationalUnitMembershipShape = shape<OrganizationalUnitMembership>({
  linkedToUser: list(organizationalUnitShape),
  remaining: list(organizationalUnitShape),
  manual: list(organizationalUnitShape),
})

/** Creates a group for each value of a dimension. */
export interface GroupConfig {
  id: number
  name: string
  description?: string
  level_index: number
  /** Values for which no group is created. */
  excluded_level_values: (number | string)[]
  /** People with the chosen values of this dimension administer the groups. */
  admin_level_index?: number | null
  admin_level_values: (number | string)[]
  total_groups?: number
}

export const groupConfigShape = shape<GroupConfig>({
  id,
  name: text,
  level_index: number,
  excluded_level_values: list(text),
  admin_level_index: number,
  admin_level_values: list(text),
  total_groups: number,
})

export type GroupConfigForm = Partial<GroupConfig> & {
  levelIndex?: string
  adminLevelIndex?: string
  excludedLevelValues: (number | string)[]
  adminLevelValues: (number | string)[]
}

export interface Group {
  id: number
  name: string
}

export const groupShape = shape<Group>({ id, name: text })

/** A level offered as a quick filter of the directory. */
export interface DirectoryLevel {
  id?: number
  /** Empty until an administrator has chosen it. */
  level: (Pick<Level, 'id'> & Partial<Level>) | null
  directoryLabel: string
  directoryColor?: string
  directoryBorderColor?: string
  directoryBackgroundColor?: string
  directoryPosition?: number
  edit?: boolean
}

/** A piece of information shown on the cards of the directory. */
export interface DisplayConfig {
  type: 'userInfo' | 'userExtra' | 'levelConfig'
  name: string
  label?: string
  id?: number
  index?: number
}

/** Settings of the directory for some groups of people, or for everybody. */
export interface DirectoryConfig {
  id: number
  /** Also the label of the directory in the bars. */
  name: string
  enabled: boolean
  /** If there are any, only they may use the directory with these settings. */
  restrictedOrganizationalUnits: OrganizationalUnit[]
  directoryLevelConfigs: DirectoryLevel[]
  displayConfigs: DisplayConfig[]
}
