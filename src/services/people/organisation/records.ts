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

/** The name of a dimension. */
export interface LevelConfig {
  id: number
  index: number
  name: string
  show_in_directory?: boolean
  show_in_metrics?: boolean
}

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

/** A unit as it is sent: its workspaces and levels are records instead of ids. */
export type OrganizationalUnitForm = Partial<Omit<OrganizationalUnit, `${string}_target`>> &
  Partial<Record<'readable_workspaces_target' | 'writable_workspaces_target' | 'levels_target', { id: number }[]>>

export interface OrganizationalUnitMembership {
  /** Units that the person belongs to because of their workspaces and levels. */
  linkedToUser: OrganizationalUnit[]
  remaining: OrganizationalUnit[]
  manual: OrganizationalUnit[]
}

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
