import { idsOf } from '@/services/comparedState'
import type { Folder } from './folders/records'

/** What the deletion of a folder rests on: its name, and the folders in it. */
export const toFolderState = ({ name, folders = [] }: Pick<Folder, 'name' | 'folders'>) => [name, idsOf(folders)]

interface TreeRecord {
  name: string
  archived_at?: string | null
}

/**
 * What a decision about a category or a workspace rests on. `losses` counts what goes along, by its kind: only whether
 * there is any counts, as a workspace in use gets posts by the minute.
 */
export const toTreeState = ({ name, archived_at }: TreeRecord, losses: Record<string, number> = {}) => [
  name,
  Boolean(archived_at),
  Object.values(losses).map(Boolean),
]
