/*
 * Builds the columns of a table with one row for each level: its name, which takes most of the
 * width, then the listed figures in their order. Names are translated at each call, not when the
 * module loads.
 */
import type { Column } from '@/components/ui/table/columns'
import { t } from '@/core/translations/translate'
import type { LevelMetrics } from '@/services/metrics/records'

/**
 * The third entry marks a rate, which gets two decimals, a percent suffix and its field as
 * `selectorName`. `averageUniqueConnections7j` has two decimals through its name alone, and
 * `deltaTotalActivations` has none.
 */
const figures: [name: string, field: keyof LevelMetrics, isRate?: boolean][] = [
  ['UI_AVERAGE_UNIQUE_SIGN_INS_7', 'averageUniqueConnections7j'],
  ['UI_AVERAGE_UNIQUE_SIGN_INS_30', 'averageUniqueConnections30j'],
  ['UI_AVERAGE_SIGN_RATE_7_DAYS', 'averageUtilisationRate7j', true],
  ['UI_AVERAGE_SIGN_RATE_30_DAYS', 'averageUtilisationRate30j', true],
  ['UI_CHANGE_ACTIVATIONS', 'deltaTotalActivations'],
  ['UI_ACTIVATION_RATE_LABEL', 'activation_rate', true],
  ['UI_AVERAGE_RETENTION_RATE_7_DAYS', 'averageRetentionRate7j', true],
  ['UI_AVERAGE_RETENTION_RATE_30_DAYS', 'averageRetentionRate30j', true],
  ['STAFF_COUNT', 'total_employees'],
]

/** Of the table, and of the file that is made of it. */
export const getColumns = (): Column<LevelMetrics>[] => [
  { name: t('UI_ENTITY'), selector: ({ name }) => name, sortable: true, grow: 5, minWidth: '160px' },
  ...figures.map(([name, field, isRate]) => ({
    name: t(name),
    selector: (row: LevelMetrics) => row[field],
    sortable: true,
    isNumber: true,
    decimals: isRate || field.startsWith('average') ? 2 : 0,
    ...(isRate && { percentSuffix: true, selectorName: field }),
  })),
]
