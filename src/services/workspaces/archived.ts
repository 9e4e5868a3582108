interface Archivable {
  archived_at?: string | null
  category?: Archivable | null
  parent?: Archivable | null
}

/** Whether a workspace or category has left the menus. A category takes along what it holds, at any depth. */
export const isArchived = ({ archived_at, category, parent }: Archivable): boolean =>
  Boolean(archived_at) || [category, parent].some((holder) => holder && isArchived(holder))
