import { compareTexts } from '@/core/compareTexts'
import type { CSSProperties, VNodeChild } from 'vue'
import { figureFormat, percentFormat } from '@/core/translations/figures'

/** One column: what it shows of a row, and how. */
export interface Column<Row = Record<string, unknown>> {
  name: string
  /** The cell's value, by which the column is sorted too. */
  selector?: (row: Row) => unknown
  sortable?: boolean
  /** Names the row where it is a card, as on phones. Without it, the first column does. */
  isTitle?: boolean
  center?: boolean
  /** Figures are written in the reader's language, and line up on the right. */
  isNumber?: boolean
  /** How many decimals a figure has at least: those of a column line up when all have as many. */
  decimals?: number
  /** Width in proportion to the other columns. */
  grow?: number
  minWidth?: string
  style?: CSSProperties
  cell?: (row: Row) => VNodeChild
  /** The cell holds buttons: it stays as narrow as they are, and a press on it is not one on the row. */
  button?: boolean
  /** A field to show in parentheses after the value. */
  toCell?: string
  /** Shows a percentage: the field `selectorName`, or else the value. */
  percentSuffix?: boolean
  selectorName?: string
}

export function drawCell<Row>(column: Column<Row>, row: Row): VNodeChild {
  const value = column.selector?.(row)
  const fields = row as Record<string, unknown>
  if (column.percentSuffix)
    return percentFormat(column.selectorName ? fields[column.selectorName] : value, column.decimals)
  if (column.toCell) return `${figureFormat(value)} (${figureFormat(fields[column.toCell])})`
  if (column.cell) return column.cell(row)
  return column.isNumber ? figureFormat(value, column.decimals) : (value as VNodeChild)
}

export const isFigure = <Row>({ isNumber, percentSuffix }: Column<Row>) => Boolean(isNumber || percentSuffix)

export interface Sorting {
  column: number
  isDescending: boolean
}

function compare(one: unknown, other: unknown) {
  if (typeof one === 'number' && typeof other === 'number') return one - other
  return compareTexts(String(one), String(other))
}

const isMissing = (value: unknown) => value === undefined || value === null || value === ''

/** By a column's value; rows without one come last, whichever way one sorts. */
export function sortRows<Row>(rows: Row[], columns: Column<Row>[], sorting: Sorting | null): Row[] {
  const select = sorting && columns[sorting.column]?.selector
  if (!select) return rows
  const direction = sorting.isDescending ? -1 : 1
  const valued = rows.map((row) => ({ row, value: select(row) }))
  valued.sort((one, other) => {
    const missing = Number(isMissing(one.value)) - Number(isMissing(other.value))
    return missing || (isMissing(one.value) ? 0 : direction * compare(one.value, other.value))
  })
  return valued.map(({ row }) => row)
}

export function toAriaSort(sorting: Sorting | null, column: number) {
  if (sorting?.column !== column) return 'none'
  return sorting.isDescending ? 'descending' : 'ascending'
}

/** Widths in proportion, where a column asks for one; the browser finds them otherwise. */
export function getWidths(columns: { grow?: number; button?: boolean }[]): (string | undefined)[] {
  const total = columns.reduce((sum, { grow = 1, button }) => sum + (button ? 0 : grow), 0)
  const hasWidths = columns.some(({ grow }) => grow)
  return columns.map(({ grow = 1, button }) => (hasWidths && !button ? `${(100 * grow) / total}%` : undefined))
}
