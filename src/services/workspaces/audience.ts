import { number, records, shape } from '@/core/answerShapes'
import { quietly } from '@/core/http'
import { Levels } from '@/services/people/organisation/levels'
import type { Level } from '@/services/people/organisation/records'
import { WorkspaceAdministration } from './administration'
import { WorkspaceLists } from './lists'
import type { Workspace } from './records'
import { Workspaces } from './workspaces'

type Ids = (number | string)[]

/** The audience of an article, a home screen or an event. */
export interface AudienceTargeting {
  /** "0" everybody, "1" the staff, "2" people from outside, "3" readers of workspaces, "4" holders of levels. */
  target?: string | number
  /** The server expects records, but sends ids. */
  workspaces_target?: (Partial<Workspace> | number | string)[]
  workspaces_total_readers?: number
  levels_target_index?: string | number | null
  levels_target?: (Partial<Level> | number | string)[]
  levels_total_users?: number
  workspaces_target_selected?: Ids
  levels_target_selected?: Ids
}

export const audienceTargetingShape = shape<AudienceTargeting>({
  workspaces_target: records,
  workspaces_total_readers: number,
  levels_target: records,
  levels_total_users: number,
})

export const createAudience = (): AudienceTargeting => ({
  target: '1',
  workspaces_target: [],
  workspaces_total_readers: 0,
  levels_target: [],
  levels_total_users: 0,
})

const idOf = (entry: unknown) =>
  String(typeof entry === 'object' && entry ? (entry as { id: number }).id : (entry as number))

/** The records of what was chosen. What has been deleted since is chosen no longer. */
export function findChosen<Row extends { id: number }>(entries: unknown[] | null | undefined, listed: Row[]) {
  const byId = new Map(listed.map((row) => [String(row.id), row]))
  return (entries ?? []).flatMap((entry) => byId.get(idOf(entry)) ?? [])
}

/** What stays of a chosen workspace: the rest, its form above all, is large. */
export const toTarget = ({ id, name, icon_name, icon_color, category, reader }: Workspace) =>
  ({ id, name, icon_name, icon_color, reader, category: { id: category?.id, name: category?.name } }) as Workspace

/** What is offered, with those of the chosen entries that aren't, as long as they exist. */
export async function addChosen<Row extends { id: number }>(
  offered: Row[],
  chosen: unknown[] | null | undefined,
  findOthers: (entries: unknown[]) => Promise<Row[]>,
) {
  const ids = new Set(offered.map(idOf))
  const others = (chosen ?? []).filter((entry) => !ids.has(idOf(entry)))
  return others.length ? [...offered, ...(await findOthers(others))] : offered
}

/** Those that can't be chosen any more, such as secret ones. Only administrators may ask for them. */
export const findUnlisted = async (entries: unknown[]) =>
  findChosen(entries, await WorkspaceAdministration.getAllWorkspaces()).map(toTarget)

/** The workspaces that can be chosen, and those of the chosen ones that no longer can. */
export const loadWorkspaces = async (chosen?: unknown[] | null) =>
  addChosen(await WorkspaceLists.getAllPublicWorkspaces([]), chosen, findUnlisted)

/** The server sends ids and expects records. */
const toRecords = (entries?: unknown[] | null) =>
  (entries ?? []).map((entry) => (typeof entry === 'object' && entry ? entry : { id: Number(entry) }))

/** Prepares a stored record for its form: the target becomes a text, and the chosen ids are stored separately. */
export const toAudience = (record: AudienceTargeting): AudienceTargeting => ({
  ...record,
  target: String(record.target ?? '1'),
  workspaces_target: toRecords(record.workspaces_target),
  levels_target: toRecords(record.levels_target),
  workspaces_target_selected: (record.workspaces_target ?? []).map((entry) => idOf(entry)).map(Number),
  levels_target_selected: (record.levels_target ?? []).map((entry) => idOf(entry)).map(Number),
})

export const countUsers = (levels: Partial<Level>[]) =>
  levels.reduce((sum, { users }) => sum + (Math.trunc(Number(users)) || 0), 0)

/** How many people read at least one of the workspaces. */
export const countReaders = (workspaces: unknown[]) =>
  quietly(
    Workspaces.getWorkspacesDistinctContributorsCount({
      workspaces: JSON.stringify(workspaces.map((each) => Number(idOf(each)))),
    }),
  )

/** Without an answer, nobody knows what has been deleted. */
async function findIn<Row extends { id: number }>(load: () => Promise<Row[]>, chosen?: unknown[] | null) {
  const listed = chosen?.length ? await quietly(load()).catch(() => []) : []
  return listed.length || !chosen?.length ? findChosen(chosen, listed) : null
}

/** Those of the chosen ones that have been deleted since, by their ids. */
async function findGone(load: () => Promise<{ id: number }[]>, chosen: unknown[]) {
  const there = await findIn(load, chosen)
  const ids = new Set(there?.map(({ id }) => String(id)))
  return new Set(there ? chosen.map(idOf).filter((id) => !ids.has(id)) : [])
}

/** Returns a function that tells which of these records are for data feeds or levels of which none is there any more. */
export async function findUnaddressed(records: AudienceTargeting[]) {
  const getChosen = ({ target, workspaces_target, levels_target }: AudienceTargeting): unknown[] | undefined =>
    ({ 3: workspaces_target, 4: levels_target })[Number(target)]
  const chosenBy = (code: number) =>
    records.filter(({ target }) => Number(target) === code).flatMap((record) => getChosen(record) ?? [])
  const [feeds, levels] = [3, 4].map(chosenBy)
  const gone: Record<number, Set<string>> = {
    3: await findGone(() => loadWorkspaces(feeds), feeds),
    4: await findGone(() => Levels.getLevels(), levels),
  }
  return (record: AudienceTargeting) =>
    Boolean(getChosen(record)?.every((entry) => gone[Number(record.target)].has(idOf(entry))))
}

/** The record with what is chosen, and with the numbers of people that it reaches by now. What can't be loaded stays as it was. */
export async function completeAudience<Kind extends AudienceTargeting>(record: Kind): Promise<Kind> {
  const { workspaces_target, levels_target, workspaces_total_readers, levels_total_users } = record
  const [foundWorkspaces, levels] = await Promise.all([
    findIn(() => loadWorkspaces(workspaces_target), workspaces_target),
    findIn(() => Levels.getLevelsDetails(), levels_target),
  ])
  const workspaces = foundWorkspaces ?? workspaces_target!
  return {
    ...record,
    workspaces_target: workspaces,
    workspaces_total_readers: workspaces.length
      ? await countReaders(workspaces).catch(() => workspaces_total_readers)
      : 0,
    levels_target: levels ?? levels_target,
    levels_total_users: levels ? countUsers(levels) : levels_total_users,
    ...(levels?.length && { levels_target_index: String(levels.at(-1)!.index) }),
  }
}
