import type { Column } from '@/components/ui/table/columns'
import { t } from '@/core/translations/translate'
import type { LevelMetrics } from '@/services/metrics/records'

const figures: [name: string, field: keyof LevelMetrics, isRate?: boolean][] = [
  ['Moyenne des connexions uniques 7j', 'averageUniqueConnections7j'],
  ['Moyenne des connexions uniques 30j', 'averageUniqueConnections30j'],
  ['Moyenne des tx connexion 7j', 'averageUtilisationRate7j', true],
  ['Moyenne des tx connexion 30j', 'averageUtilisationRate30j', true],
  ["Delta nb d'activations", 'deltaTotalActivations'],
  ["Tx d'activation", 'activation_rate', true],
  ['Moyenne tx de rétention 7j', 'averageRetentionRate7j', true],
  ['Moyenne tx de rétention 30j', 'averageRetentionRate30j', true],
  ['STAFF_COUNT', 'total_employees'],
]

/** Of the table, and of the file that is made of it. */
export const getColumns = (): Column<LevelMetrics>[] => [
  { name: t('Entité'), selector: ({ name }) => name, sortable: true, grow: 5, minWidth: '160px' },
  ...figures.map(([name, field, isRate]) => ({
    name: t(name),
    selector: (row: LevelMetrics) => row[field],
    sortable: true,
    isNumber: true,
    decimals: isRate || field.startsWith('average') ? 2 : 0,
    ...(isRate && { percentSuffix: true, selectorName: field }),
  })),
]
