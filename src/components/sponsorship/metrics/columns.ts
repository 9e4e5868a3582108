/*
 * Builds the columns of a metrics table: the row's name first, then a numeric column for each
 * entry of `figures`. An entry pairs the field that holds a total with the one that holds its
 * parts, so a new figure needs only a new entry. The total is what the cell shows, and the parts
 * become its tooltip.
 */
import { h } from 'vue'
import type { Column } from '@/components/ui/table/columns'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import type { SponsorshipMetricsRow } from '@/services/sponsorship/records'

type Row = SponsorshipMetricsRow
/** A figure, its parts by programme, and what it is called. */
type Figure = [keyof Row, keyof Row, string]

// The catalogue calls the leads in progress "NEW", and those to contact "IN_PROGRESS".
const figures: Figure[] = [
  ['numberLeads', 'programs', 'PALVOREN_METRICS_NUMBER_LEADS_LABEL'],
  ['numberLeadsOpen', 'programsOpened', 'PALVOREN_METRICS_NUMBER_LEADS_OPENED_LABEL'],
  ['numberLeadsAccepted', 'programsAccepted', 'PALVOREN_METRICS_NUMBER_LEADS_ACCEPTED_LABEL'],
  ['leadInProgress', 'leadProgramsInProgress', 'PALVOREN_METRICS_NUMBER_LEADS_NEW_LABEL'],
  ['leadNew', 'leadProgramsNew', 'PALVOREN_METRICS_NUMBER_LEADS_IN_PROGRESS_LABEL'],
  ['leadNeedsNews', 'leadProgramsNeedsNews', 'PALVOREN_METRICS_NUMBER_LEADS_NEEDS_NEWS_LABEL'],
  ['leadLost', 'leadProgramsLost', 'PALVOREN_METRICS_NUMBER_LEADS_LOST_LABEL'],
  ['leadWon', 'leadProgramsWon', 'PALVOREN_METRICS_NUMBER_LEADS_WON_LABEL'],
]

/**
 * Puts each programme on a line of its own: { A: 2, B: 1 } becomes "A: 2\nB: 1\n". Without parts
 * the text is empty.
 */
const listParts = (parts: unknown) =>
  Object.entries((parts ?? {}) as Record<string, number>)
    .map(([program, count]) => `${program}: ${count}\n`)
    .join('')

/** With `opens`, a row leads to those within it. */
export const getColumns = (opens: boolean): Column<Row>[] => [
  {
    name: t('SEARCH_TABLE_HEADER_NAME'),
    selector: ({ name }) => name,
    isTitle: true,
    minWidth: '200px',
    // Where `opens` is false, Vue draws nothing in place of the icon. The icon is hidden from
    // screen readers, which get the name alone.
    cell: ({ name }) =>
      h('span', { title: name }, [
        opens && h('i', { class: 'icon-arrow-right-1-arrows-diagrams', 'aria-hidden': true }),
        ` ${name}`,
      ]),
  },
  ...figures.map(([total, parts, label]): Column<Row> => ({
    name: t(label),
    // The selector gives the figure as it came; only the cell formats it.
    selector: (row) => row[total],
    isNumber: true,
    cell: (row) => h('span', { title: listParts(row[parts]) }, figureFormat(row[total])),
  })),
]
