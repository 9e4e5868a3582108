/*
 * Describes the ranking as a table: a cell with the person, through which points can be adjusted,
 * then one column for each entry of `userFigures`. Cells are drawn by type of value, and the group
 * of a figure gives its colour. A column can be sorted only if its figure has a `code`, the number
 * that `getNextSorting` puts into the address.
 */
import { h } from 'vue'
import type { Column } from '@/components/ui/table/columns'
import { figureFormat } from '@/core/translations/figures'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { capitalize } from '@/presentation/text'
import { userFigures, type UserFigure } from '@/services/metrics/userFigures'
import type { UsersRankingRow } from '@/services/metrics/records'
import PersonCell from './PersonCell.vue'

const colors: Record<NonNullable<UserFigure['group']>, string> = {
  social: 'var(--social-ink)',
  recruiting: 'var(--recruiting-ink)',
  products: 'var(--product-ink)',
  survey: 'var(--survey-ink)',
  other: 'inherit',
}

/**
 * One line for each network, its name capitalised and followed by count and legend. Missing or
 * empty counts give a single "0" with the legend.
 */
function drawNetworks({ social_more_details: clicks }: UsersRankingRow, legend = '') {
  const lines = Object.entries(clicks ?? {}).map(([network, count]) =>
    punctuate(capitalize(network), ':', `${figureFormat(count)} ${legend}`),
  )
  return lines.length ? lines.map((line) => h('div', line)) : `0 ${legend}`
}

/**
 * Booleans read as yes or no. With a legend the value is formatted as a number and a missing one
 * is 0; without a legend it is shown as it is, and a missing one stays blank.
 */
function drawValue(value: unknown, legend?: string) {
  if (typeof value === 'boolean') return t(value ? 'DIALOG_YES' : 'DIALOG_NO')
  return legend ? `${figureFormat(value ?? 0)} ${legend}` : String(value ?? '')
}

/** The person, and what they have done and earned. */
export const getColumns = (adjust: (row: UsersRankingRow) => void): Column<UsersRankingRow>[] => [
  {
    name: t('STATS_USERS_TABLE_USERS'),
    minWidth: '260px',
    cell: (row) => h(PersonCell, { row, onAdjust: () => adjust(row) }),
  },
  ...userFigures.map(({ title, field, legend, group, code }) => ({
    name: t(title),
    sortable: Boolean(code),
    minWidth: '130px',
    isNumber: Boolean(legend),
    style: { whiteSpace: 'nowrap', ...(group && { color: colors[group] }) },
    cell: (row: UsersRankingRow) =>
      field === 'social_more_details' ? drawNetworks(row, t(legend ?? '')) : drawValue(row[field], t(legend ?? '')),
  })),
]
