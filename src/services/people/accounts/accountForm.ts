import type { Employee, UserRecord } from '@/core/user/records'
import type { Level, LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import { toIndexedList } from '@/services/people/organisation/levels'
import type { Workspace } from '@/services/workspaces/records'

/** Roles that manage campaigns, each for an audience of its own. */
export const campaignRoles = ['ROLE_RS', 'ROLE_RECRUITING', 'ROLE_PRODUCT', 'ROLE_SURVEY'] as const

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

/** An account as administrators edit it. Roles and rights are lists here, so that two can change them side by side. */
export interface AccountForm extends Omit<
  Partial<UserRecord>,
  | 'employee'
  | 'restrictedLevelConfigs'
  | 'campaign_restricted_workspaces'
  | 'campaign_restricted_user_organizational_units'
> {
  enabled?: boolean
  /** Why it is off: a key of the catalogue. */
  disable_reason?: string
  password?: string
  activity_report_interval?: number
  company?: string
  api_key?: string | null
  employee?: (Employee & { levels?: Level[] }) | null
  employeeLevels?: Level[]
  /** The roles that are ticked. */
  held: string[]
  rights: WorkspaceRight[]
  restricted_level_configs?: LevelConfig[]
  campaign_restricted_workspaces?: ByRole<Ref<Workspace>[]>
  campaign_restricted_user_organizational_units?: ByRole<Ref<OrganizationalUnit>[]>
  missions_manager_levels?: (number | string | Pick<Level, 'id' | 'name'>)[]
  post_restricted_workspaces?: Workspace[]
  organizationalUnitsAlreadySelected?: OrganizationalUnit[]
  manualOrganizationalUnitsSelected?: OrganizationalUnit[]
  /** Those that may still be given by hand. */
  remainingOrganizationalUnits?: OrganizationalUnit[]
  to_copy?: { id: number; name?: string } | null
}

export const everyDay = 1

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
const idOf = (entry: unknown) => String(typeof entry === 'object' && entry ? (entry as { id: number }).id : entry)

/** The records behind the ids; one that isn't offered stays as it is. */
export const findRecords = <Kind extends { id: number }>(refs: Ref<Kind>[] = [], offered: Kind[]) =>
  refs.map((ref) => offered.find((each) => idOf(each) === idOf(ref)) ?? ref) as Kind[]

/** A listed account, made ready for the form. Its rights and units are loaded when that opens. */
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

/** One list of rights, from the workspaces that somebody manages and from their rules. */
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

/** One role or right more or less, with what follows from it. */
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

/** 40 characters that nobody can guess. Bytes beyond the last whole round would favour the first characters. */
export function createApiKey() {
  const limit = 256 - (256 % characters.length)
  let key = ''
  while (key.length < keyLength)
    for (const byte of crypto.getRandomValues(new Uint8Array(keyLength)))
      if (byte < limit && key.length < keyLength) key += characters[byte % characters.length]
  return key
}

/** Characters that nobody sees make two names out of one. */
export const hasInvisibleCharacter = (text?: unknown) => /[\u200b-\u200f\ufeff]/.test(String(text ?? ''))

/** Levels by their dimension, as the server reads those of mission managers. */
function groupLevels(chosen: AccountForm['missions_manager_levels'], levels: Level[]) {
  const groups: Record<number, Pick<Level, 'id' | 'name'>[]> = {}
  for (const { id, name, index } of findRecords(chosen as Ref<Level>[], levels))
    if (index) (groups[index] ??= []).push({ id, name })
  return toIndexedList(groups)
}

/** Roles and rights come once the account is there. */
export const toNewBody = ({ held: _held, rights: _rights, ...identity }: AccountForm) => identity

/** The body of a saving: the whole record, with lists where the server keeps things by number. */
export function toBody({ held, rights, employeeLevels, ...account }: AccountForm, levels: Level[]) {
  const targets = { ...account.campaign_restricted_targets }
  const keep = <Value>(lists: ByRole<Value[]> = {}, code: string) =>
    Object.fromEntries(campaignRoles.map((role) => [role, `${targets[role]}` === code ? (lists[role] ?? []) : []]))
  const known = new Set([...(account.roles ?? []), ...held])
  // The levels of a mission manager wait for the day when the role is given back.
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
    // An empty list says that somebody has taken away the last one; without it they stay as they are.
    employeeLevels: employeeLevels?.length || account.employee?.levels?.length ? employeeLevels : undefined,
    workspace_admin_rules: byId(({ is_admin }) => (is_admin === undefined ? null : { is_admin })),
    // Who only manages a workspace has no rule there.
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
