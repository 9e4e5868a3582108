import type { Employee, UserRecord } from '@/core/user/records'
import type { Level, LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import { toIndexedList } from '@/services/people/organisation/levels'
import { findChosen } from '@/services/workspaces/audience'
import type { Workspace } from '@/services/workspaces/records'

/** Roles for managing campaigns. Each can be limited to an audience. */
const campaignRoles = ['ROLE_RS', 'ROLE_RECRUITING', 'ROLE_PRODUCT', 'ROLE_SURVEY'] as const

/** What one person may do in a workspace. The id is the workspace's. */
export interface WorkspaceRight {
  id: number
  is_admin?: boolean
  is_half_readable?: boolean
  is_readable?: boolean
  is_writable?: boolean
}

type ByRole<Value> = Record<string, Value>
type Ref<Kind extends { id: number }> = Kind | number | string

/** An account in its form. Roles and rights are lists here, so that changes of two administrators can be merged. */
export interface AccountForm extends Omit<
  Partial<UserRecord>,
  | 'employee'
  | 'restrictedLevelConfigs'
  | 'campaign_restricted_workspaces'
  | 'campaign_restricted_user_organizational_units'
> {
  enabled?: boolean
  /** Why the account is disabled: a key of the catalogue. */
  disable_reason?: string
  password?: string
  activity_report_interval?: number
  company?: string
  api_key?: string | null
  employee?: (Employee & { levels?: Level[] }) | null
  employeeLevels?: Level[]
  /** The selected roles. */
  held: string[]
  rights: WorkspaceRight[]
  restricted_level_configs?: LevelConfig[]
  campaign_restricted_workspaces?: ByRole<Ref<Workspace>[]>
  campaign_restricted_user_organizational_units?: ByRole<Ref<OrganizationalUnit>[]>
  missions_manager_levels?: (number | string | Pick<Level, 'id' | 'name'>)[]
  post_restricted_workspaces?: Workspace[]
  organizationalUnitsAlreadySelected?: OrganizationalUnit[]
  manualOrganizationalUnitsSelected?: OrganizationalUnit[]
  /** Groups that can still be added by hand. */
  remainingOrganizationalUnits?: OrganizationalUnit[]
  to_copy?: { id: number; name?: string } | null
}

const everyDay = 1

export const createAccount = (): AccountForm => ({
  first_name: '',
  last_name: '',
  email: '',
  activity_report_interval: everyDay,
  held: [],
  rights: [],
})

const isEmpty = (value?: object | null) => !value || !Object.keys(value).length
const forEachRole = <Value>(make: () => Value) => Object.fromEntries(campaignRoles.map((role) => [role, make()]))

/** Converts an account of the list for the form. Rights and groups are loaded when the form opens. */
export function toAccountForm(listed: Partial<UserRecord> | Partial<AccountForm>): AccountForm {
  const user = listed as Partial<AccountForm>
  const maps = {
    campaign_restricted_targets: user.campaign_restricted_targets,
    campaign_restricted_workspaces: user.campaign_restricted_workspaces,
    campaign_restricted_user_organizational_units: user.campaign_restricted_user_organizational_units,
  }
  return {
    ...user,
    held: [...(user.roles ?? [])],
    rights: [],
    activity_report_interval: user.activity_report_interval ?? everyDay,
    employeeLevels: user.employee?.levels ?? [],
    missions_manager_levels: user.missions_manager_levels ?? user.missions_manager_levels_ids ?? [],
    campaign_restricted_targets: isEmpty(maps.campaign_restricted_targets)
      ? forEachRole(() => '0')
      : Object.fromEntries(Object.entries(maps.campaign_restricted_targets!).map(([role, code]) => [role, `${code}`])),
    campaign_restricted_workspaces: { ...forEachRole(() => []), ...maps.campaign_restricted_workspaces },
    campaign_restricted_user_organizational_units: {
      ...forEachRole(() => []),
      ...maps.campaign_restricted_user_organizational_units,
    },
  }
}

/** Combines the rights from managed workspaces with those from rules. */
export function toRights(
  managed: { workspace: { id: number } }[],
  rules: (Omit<WorkspaceRight, 'id'> & { workspace: { id: number } })[],
): WorkspaceRight[] {
  const rights = new Map<number, WorkspaceRight>()
  const get = (id: number) => rights.get(id) ?? rights.set(id, { id }).get(id)!
  for (const { workspace, is_readable, is_half_readable, is_writable } of rules)
    Object.assign(get(Number(workspace.id)), { is_readable, is_half_readable, is_writable })
  for (const { workspace } of managed) get(Number(workspace.id)).is_admin = true
  return [...rights.values()].sort((one, other) => one.id - other.id)
}

/** Adds or removes a role, with its consequences: a super role also gives the normal one, and ROLE_API needs a key. */
export function tickRole(account: AccountForm, role: string, isTicked: boolean) {
  const base = role.replace('SUPER_', '')
  const added = role !== base && (campaignRoles as readonly string[]).includes(base) ? [role, base] : [role]
  const others = account.held.filter((each) => each !== role)
  account.held = isTicked ? [...new Set([...others, ...added])] : others
  if (role === 'ROLE_API' && isTicked && !account.api_key) account.api_key = createApiKey()
}

export function tickRight(account: AccountForm, id: number, name: keyof Omit<WorkspaceRight, 'id'>) {
  const known = account.rights.find((right) => right.id === id)
  const right = known ?? { id }
  if (name === 'is_half_readable' && !right.is_half_readable) right.is_readable = true
  if (name === 'is_readable' && right.is_half_readable) right.is_half_readable = false
  right[name] = !right[name]
  if (!known) account.rights.push(right)
}

const characters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'
const keyLength = 40

/**
 * A random key of 40 characters. Bytes above the last full multiple are skipped, as they would make the first
 * characters more frequent.
 */
export function createApiKey() {
  const limit = 256 - (256 % characters.length)
  let key = ''
  while (key.length < keyLength)
    for (const byte of crypto.getRandomValues(new Uint8Array(keyLength)))
      if (byte < limit && key.length < keyLength) key += characters[byte % characters.length]
  return key
}

/** With invisible characters, two names that look the same would be different. */
export const hasInvisibleCharacter = (text?: unknown) => /[\u200b-\u200f\ufeff]/.test(String(text ?? ''))

/** Groups the levels of a mission manager by dimension, as the server expects. */
function groupLevels(chosen: AccountForm['missions_manager_levels'], levels: Level[]) {
  const groups: Record<number, Pick<Level, 'id' | 'name'>[]> = {}
  for (const { id, name, index } of findChosen(chosen, levels)) if (index) (groups[index] ??= []).push({ id, name })
  return toIndexedList(groups)
}

/** Without roles and rights: these are sent once the account exists. */
export const toNewBody = ({ held: _held, rights: _rights, ...identity }: AccountForm) => identity

/** The whole account as it is sent. Values by id become lists. */
export function toBody({ held, rights, employeeLevels, ...account }: AccountForm, levels: Level[]) {
  const targets = { ...account.campaign_restricted_targets }
  const keep = <Value>(lists: ByRole<Value[]> = {}, code: string) =>
    Object.fromEntries(campaignRoles.map((role) => [role, `${targets[role]}` === code ? (lists[role] ?? []) : []]))
  const known = new Set([...(account.roles ?? []), ...held])
  // The levels of a mission manager are kept when the role is taken away, for when they get it back.
  const hasMissionLevels = known.has('ROLE_MISSION') && `${targets.ROLE_MISSION}` === '4'
  if (!held.includes('ROLE_MISSION') && !hasMissionLevels) delete targets.ROLE_MISSION
  const byId = <Value>(pick: (right: WorkspaceRight) => Value) =>
    toIndexedList(Object.fromEntries(rights.map((right) => [right.id, pick(right)])))
  return {
    ...account,
    remainingOrganizationalUnits: undefined,
    update_roles: Object.fromEntries([...known].map((role) => [role, held.includes(role)])),
    campaign_restricted_targets: targets,
    campaign_restricted_workspaces: keep(account.campaign_restricted_workspaces, '3'),
    campaign_restricted_user_organizational_units: keep(account.campaign_restricted_user_organizational_units, '5'),
    missions_manager_levels: hasMissionLevels ? groupLevels(account.missions_manager_levels, levels) : [],
    // An empty list removes all levels; undefined leaves them unchanged.
    employeeLevels: employeeLevels?.length || account.employee?.levels?.length ? employeeLevels : undefined,
    workspace_admin_rules: byId(({ is_admin }) => (is_admin === undefined ? null : { is_admin })),
    // People who only manage the workspace have no such rule.
    workspace_rules: byId(({ is_readable, is_half_readable, is_writable }) =>
      [is_readable, is_half_readable, is_writable].every((right) => right === undefined)
        ? null
        : {
            is_readable: Boolean(is_readable),
            is_half_readable: Boolean(is_half_readable),
            is_writable: Boolean(is_writable),
          },
    ),
  }
}
