import { quietly } from '@/core/http'
import { simplify } from '@/core/simplify'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { refuseAloud } from '@/services/actions'
import { campaignKinds } from '@/services/campaigns/kinds'
import type { Campaign, CampaignType } from '@/services/campaigns/records'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { Level, LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import { addChosen, findChosen, findUnlisted } from '@/services/workspaces/audience'
import { WorkspaceLists } from '@/services/workspaces/lists'
import type { Workspace } from '@/services/workspaces/records'
import type { CampaignModel, TargetCode } from './records'

/** Everything that can be chosen as an audience. */
export interface Offered {
  workspaces: Workspace[]
  levels: Level[]
  levelConfigs: LevelConfig[]
  organizationalUnits: OrganizationalUnit[]
}

type WithId = { id: number | string }
type Stored = Pick<
  Campaign,
  'workspaces_target_selected' | 'levels_target_selected' | 'user_organizational_units_target_selected'
>

/** What administrators allow the signed-in manager for campaigns of a kind. */
function getRestriction(type: CampaignType) {
  const user = User.getUserObject()
  const role = campaignKinds[type].manager
  return {
    code: String(user?.campaign_restricted_targets?.[role] ?? '0') as TargetCode,
    workspaces: (user?.campaign_restricted_workspaces?.[role] ?? []).map(String),
    units: (user?.campaign_restricted_user_organizational_units?.[role] ?? []).map(String),
  }
}

const allowedFor: Record<TargetCode, string> = { 0: '0', 1: '01', 2: '02', 3: '013', 4: '01', 5: '015' }

export const hasPermissionToTarget = (code: TargetCode, type: CampaignType, levels: Level[]) =>
  allowedFor[code].includes(getRestriction(type).code) && (code !== '4' || levels.length > 0)

/** A manager can't change a stored audience that they couldn't have chosen themselves. */
export const canChangeTarget = ({ id, target, type }: CampaignModel, levels: Level[]) =>
  !id || hasPermissionToTarget(target, type, levels)

/** The audience of a new campaign. Missions are always for levels. */
export function getFirstTarget(type: CampaignType, levels: Level[]): TargetCode {
  if (type === 'mission') return '4'
  return hasPermissionToTarget('1', type, levels) ? '1' : getRestriction(type).code
}

/** A manager restricted to some workspaces or units can't change a choice that goes beyond them. */
function canChangeStored({ id }: CampaignModel, stored: (number | string)[] = [], allowed: string[]) {
  if (!id || !stored.length) return true
  return stored.length <= allowed.length && stored.every((each) => allowed.includes(String(each)))
}
export function canChangeTargetWorkspaces(model: CampaignModel) {
  const { code, workspaces } = getRestriction(model.type)
  if (code === '2') return false
  return code !== '3' || canChangeStored(model, model.workspaces_target_selected, workspaces)
}
export function canChangeTargetUserOrganizationalUnits(model: CampaignModel) {
  const { code, units } = getRestriction(model.type)
  if (code === '2') return false
  return code !== '5' || canChangeStored(model, model.user_organizational_units_target_selected, units)
}

/** What this manager may choose from. */
export function restrict(model: CampaignModel, offered: Offered): Offered {
  const { code, workspaces, units } = getRestriction(model.type)
  const keep = <Entry extends WithId>(entries: Entry[], allowed: string[], isConfined: boolean) =>
    isConfined && allowed.length ? entries.filter(({ id }) => allowed.includes(String(id))) : entries
  return {
    ...offered,
    workspaces: keep(offered.workspaces, workspaces, code === '3' && canChangeTargetWorkspaces(model)),
    organizationalUnits: keep(
      offered.organizationalUnits,
      units,
      code === '5' && canChangeTargetUserOrganizationalUnits(model),
    ),
  }
}

const getNames = (stores: Level[]) => new Map(stores.map(({ name }) => [simplify(name), name]))

/** The lines that no store has for its name. Without a list of stores, nobody knows. */
export function findUnknownStores(lines: string[] = [], stores: Level[]) {
  const wanted = lines.filter((line) => line.trim())
  if (!wanted.length || !stores.length) return []
  const names = getNames(stores)
  return wanted.filter((line) => !names.has(simplify(line)))
}

/** The lines in the words of the stores themselves. */
export function nameStores(lines: string[], stores: Level[]) {
  const names = getNames(stores)
  const isExact = (line: string) => stores.some(({ name }) => name === line)
  return lines.map((line) => (isExact(line) ? line : (names.get(simplify(line)) ?? line)))
}

export const countUsers = (levels: Level[]) => levels.reduce((sum, { users }) => sum + (Number(users) || 0), 0)

/** Turns the stored ids into the records that the form's fields need. */
export function readAudience(campaign: Stored, { workspaces, levels, organizationalUnits }: Offered) {
  const chosen = findChosen(campaign.levels_target_selected, levels)
  const last = chosen.at(-1)
  return {
    workspaces_target: findChosen(campaign.workspaces_target_selected, workspaces),
    levels_target: chosen,
    levels_target_index: last ? String(last.index) : null,
    levels_total_users: countUsers(chosen),
    user_organizational_units_target: findChosen(
      campaign.user_organizational_units_target_selected,
      organizationalUnits,
    ),
  }
}

type Meant = Stored & { type: CampaignType; target?: number | string | null }

/** Only administrators learn which secret data feeds there are. For others, a chosen one has its number for a name. */
const findSecret = async (ids: unknown[]) =>
  User.isAdmin() ? findUnlisted(ids) : ids.map((id) => ({ id, name: t('UI_DATA_FEED_NOT_VISIBLE', { id }) }))
const findUntargetable = async (entries: unknown[]) => findChosen(entries, await OrganizationalUnits.getAll())

/**
 * By the code of an audience: the list that it is chosen from, the members that hold the choice, and where to find what
 * was chosen once and is no longer offered. Missions have two.
 */
const kinds = [
  {
    code: '3',
    name: 'workspaces',
    member: 'workspaces_target',
    load: () => WorkspaceLists.getAllPublicWorkspaces(),
    findOthers: findSecret,
  },
  {
    code: '4',
    name: 'levels',
    member: 'levels_target',
    load: () => Levels.getLevelsDetails(),
    findOthers: async () => [],
  },
  {
    code: '5',
    name: 'organizationalUnits',
    member: 'user_organizational_units_target',
    load: () => OrganizationalUnits.getOnlyTargetable(),
    findOthers: findUntargetable,
  },
] as const
const getKinds = ({ type, target }: Meant) =>
  kinds.filter(({ code }) => (type === 'mission' ? code !== '3' : code === String(target)))

type Find = (entries: unknown[]) => Promise<{ id: number }[]>

export async function loadOffered(): Promise<Offered> {
  const [levelConfigs, ...lists] = await Promise.all([Levels.getLevelConfigs(), ...kinds.map(({ load }) => load())])
  return { levelConfigs, ...Object.fromEntries(kinds.map(({ name }, index) => [name, lists[index]])) } as Offered
}

/** Beside what this manager may choose, what a colleague has chosen for these campaigns: untouched, it stays. */
export async function addStored<Lists extends Omit<Offered, 'levelConfigs'>>(
  offered: Lists,
  campaigns: Stored[],
): Promise<Lists> {
  const lists = kinds.map(async ({ name, member, findOthers }) => {
    const chosen = [...new Set(campaigns.flatMap((campaign) => campaign[`${member}_selected`] ?? []))]
    return [name, await addChosen<{ id: number }>(offered[name], chosen, findOthers as Find)]
  })
  return { ...offered, ...Object.fromEntries(await Promise.all(lists)) }
}

/** What can be chosen by now, of the kinds that these campaigns are for. What can't be loaded is as it was. */
export async function renewOffered(before: Offered, campaigns: Meant[]): Promise<Offered> {
  const loaded = [...new Set(campaigns.flatMap(getKinds))].map(async ({ name, load }) => [
    name,
    await quietly<WithId[]>(load()).catch(() => before[name]),
  ])
  const renewed = { ...before, ...Object.fromEntries(await Promise.all(loaded)) }
  return quietly(addStored(renewed, campaigns)).catch(() => joinOffered(before, renewed))
}

/** All that could be chosen then or can be now: a stored choice may be older or newer than the form. */
export function joinOffered(before: Offered, now: Offered): Offered {
  const join = ({ name }: (typeof kinds)[number]) => {
    const ids = new Set(before[name].map(({ id }) => id))
    return [name, [...before[name], ...now[name].filter(({ id }) => !ids.has(id))]]
  }
  return { ...now, ...Object.fromEntries(kinds.map(join)) }
}

/** Sends no campaign to whom nobody can choose any more: it might reach nobody, without a word. */
export function checkOffered(model: CampaignModel, offered: Offered) {
  for (const { name, member } of getKinds(model)) {
    const ids = new Set(offered[name].map(({ id }) => id))
    const gone = (model[member] ?? []).filter(({ id }) => !ids.has(id)).map((each) => each.name)
    if (gone.length) throw refuseAloud('UI_NO_LONGER_OFFERED_X', { names: gone.join(', ') }, member)
  }
}
