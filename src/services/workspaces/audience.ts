import type { Level } from '@/services/people/organisation/records'
import type { Workspace } from './records'

type Ids = (number | string)[]

/** Whom an article, a home screen or an event is meant for. */
export interface AudienceTargeting {
  /** "0" everybody, "1" the staff, "2" people from outside, "3" readers of workspaces, "4" holders of levels. */
  target?: string | number
  /** Records when sent, ids when received. */
  workspaces_target?: (Partial<Workspace> | number | string)[]
  workspaces_total_readers?: number
  levels_target_index?: string | number | null
  levels_target?: (Partial<Level> | number | string)[]
  levels_total_users?: number
  workspaces_target_selected?: Ids
  levels_target_selected?: Ids
}

export const createAudience = (): AudienceTargeting => ({
  target: '1',
  workspaces_target: [],
  workspaces_total_readers: 0,
  levels_target: [],
  levels_total_users: 0,
})

const idOf = (entry: unknown) =>
  String(typeof entry === 'object' && entry ? (entry as { id: number }).id : (entry as number))

/** The records behind the ids; an entry that isn't listed any more is kept as it was received. */
export function restoreTargets<Row extends { id: number }>(entries: unknown[] | null | undefined, listed: Row[]) {
  const byId = new Map(listed.map((row) => [String(row.id), row]))
  return (entries ?? []).map((entry) => byId.get(idOf(entry)) ?? (entry as Row))
}

/** Servers give ids and take records. */
const toRecords = (entries?: unknown[] | null) =>
  (entries ?? []).map((entry) => (typeof entry === 'object' && entry ? entry : { id: Number(entry) }))

/** What a record opened for editing holds: the target as text, and the ids that came with it. */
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
