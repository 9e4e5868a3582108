import { number, records, shape } from '@/core/answerShapes'
import { quietly } from '@/core/http'
import { Levels } from '@/services/people/organisation/levels'
import type { Level } from '@/services/people/organisation/records'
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

/** Finds the record for each id. Entries that are no longer in the list stay as they are. */
export function restoreTargets<Row extends { id: number }>(entries: unknown[] | null | undefined, listed: Row[]) {
  const byId = new Map(listed.map((row) => [String(row.id), row]))
  return (entries ?? []).map((entry) => byId.get(idOf(entry)) ?? (entry as Row))
}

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

const countHolders = async (levels: unknown[]) =>
  countUsers(restoreTargets(levels, await quietly(Levels.getLevelsDetails())))

/** The record with the numbers of people that it reaches by now. What can't be counted stays as it was. */
export async function withTotals<Kind extends AudienceTargeting>(record: Kind): Promise<Kind> {
  const { workspaces_target: workspaces, workspaces_total_readers, levels_target: levels, levels_total_users } = record
  return {
    ...record,
    workspaces_total_readers: workspaces?.length
      ? await countReaders(workspaces).catch(() => workspaces_total_readers)
      : 0,
    levels_total_users: levels?.length ? await countHolders(levels).catch(() => levels_total_users) : 0,
  }
}
