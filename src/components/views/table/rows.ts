import { compareTexts } from '@/core/compareTexts'
import { toRaw } from 'vue'
import type { UserRef } from '@/core/user/records'
import { Posts } from '@/services/posts/posts'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'

/** A post by its columns: each value stands under the column's type. */
export interface TableRow {
  id: number
  post_status?: WorkspacePostStatus | null
  author?: Pick<UserRef, 'id' | 'first_name' | 'last_name'>
  status?: (Pick<WorkspacePostStatus, 'label' | 'color'> & { id?: number }) | null
  isStatusSetHere?: boolean
  [type: string]: unknown
}

export interface TableSorting {
  type: string
  isDescending: boolean
}

function getValue(row: TableRow, type: string) {
  if (type === 'author') return row.author?.last_name
  if (type === 'status') return row.status?.label
  return row[type]
}

const isMissing = (value: unknown) => value === undefined || value === null || value === ''

function compare(one: unknown, other: unknown) {
  const [first, second] = [Number(one), Number(other)]
  if (!Number.isNaN(first) && !Number.isNaN(second)) return first - second
  return compareTexts(String(one), String(other))
}

/** Rows without a value come last, or first in descending order. The column of managers can't be sorted. */
export function sortRows(rows: TableRow[], { type, isDescending }: TableSorting) {
  if (type === 'handled_by') return rows
  const valued = rows.map((row) => ({ row, value: getValue(toRaw(row), type) }))
  const direction = isDescending ? -1 : 1
  valued.sort((one, other) => {
    const [first, second] = [isMissing(one.value), isMissing(other.value)]
    return direction * (first || second ? Number(first) - Number(second) : compare(one.value, other.value))
  })
  return valued.map(({ row }) => row)
}

/** Whoever sets a status sees it in its row until they filter anew: the row stays also where it no longer fits. */
export const takeStatus = (row: TableRow, status: TableRow['status']) =>
  Object.assign(row, { status, post_status: status, isStatusSetHere: true })

/** A status may also have been set in the opened post. */
export function keepChanged(shown: TableRow[], fresh: TableRow[]) {
  const ids = new Set(fresh.map(({ id }) => id))
  const gone = shown.filter(({ id }) => !ids.has(id))
  for (const row of gone) {
    const status = 'status' in row && Posts.find(row.id)?.post_status
    if (status && status.label !== row.status?.label) takeStatus(row, status)
  }
  return [...fresh, ...gone.filter(({ id, isStatusSetHere }) => isStatusSetHere && !Posts.find(id)?.isDeleted)]
}

/** What a numeric column comes to, and what its rows have on average. */
export function summarize(rows: TableRow[], type: string) {
  const values = rows.map((row) => row[type]).filter((value) => !isMissing(value))
  const sum = values.reduce<number>((total, value) => total + (Number(value) || 0), 0)
  return { sum, average: values.length ? sum / values.length : 0 }
}
