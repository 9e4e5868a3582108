import type { WorkspaceRule } from '@/core/user/records'

/** One value of a numbered dimension of the staff, such as a store of the dimension "stores". */
export interface Level {
  id: number
  /** Empty for values that nobody is to choose. */
  name: string
  /** The dimension, from 1. */
  index: number
  /** How many people have it; now and then as text. */
  users?: number | string
}

/** Names a dimension. One that nobody has named is "Level <index>". */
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
  /** People by level; a level that is missing has none. */
  level_employees_count?: { id: number; total: number }[]
}

/** A rule as its editor holds it. */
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

/** A named part of the staff that contents can be meant for. */
export interface OrganizationalUnit {
  id: number
  name: string
  position?: number
  /** Has settings of its own. */
  entity?: boolean
  for_externals?: boolean
  /** Campaigns may be meant for it. */
  targetable?: boolean
  readable_workspaces_target?: number[]
  writable_workspaces_target?: number[]
  levels_target?: number[]
  excluded_emails?: string[]
  manualUserEmails?: string[]
  /** Counted by hand. */
  staff_count?: string
}

/** A unit on its way to the server: whom it is made of are records then. */
export type OrganizationalUnitForm = Partial<Omit<OrganizationalUnit, `${string}_target`>> &
  Partial<Record<'readable_workspaces_target' | 'writable_workspaces_target' | 'levels_target', { id: number }[]>>

export interface OrganizationalUnitMembership {
  /** Through workspaces and levels. */
  linkedToUser: OrganizationalUnit[]
  remaining: OrganizationalUnit[]
  manual: OrganizationalUnit[]
}

/** Makes a group of each value of one dimension. */
export interface GroupConfig {
  id: number
  name: string
  description?: string
  level_index: number
  /** Values that make no group. */
  excluded_level_values: (number | string)[]
  /** The dimension whose chosen values administer the groups. */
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

/** A level that one click filters the directory by. */
export interface DirectoryLevel {
  id?: number
  level: Pick<Level, 'id'> & Partial<Level>
  directoryLabel: string
  directoryColor?: string
  directoryBorderColor?: string
  directoryBackgroundColor?: string
  directoryPosition?: number
  edit?: boolean
}

/** One piece of information on the cards of the directory. */
export interface DisplayConfig {
  type: 'userInfo' | 'userExtra' | 'levelConfig'
  name: string
  label?: string
  id?: number
  index?: number
}

/** How the directory looks to some of the people, or to all. */
export interface DirectoryConfig {
  id: number
  /** Also the label of the directory in the bars. */
  name: string
  enabled: boolean
  /** Nobody else may use the directory with it. */
  restrictedOrganizationalUnits: OrganizationalUnit[]
  directoryLevelConfigs: DirectoryLevel[]
  displayConfigs: DisplayConfig[]
}
