/*
 * Builds the columns of a table about posts that are grouped by category or tag: a bold, sortable
 * title first, then one sortable column for each figure. The caller's `select` finds the figures
 * in a row of whatever shape, so the same list serves several tables. The caller decides on the
 * reach column, the reader's role on the strict one, and the field's name on how its number is
 * written.
 */
import type { Column } from '@/components/ui/table/columns'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { TagMetrics } from '@/services/metrics/records'

type Figures = Omit<TagMetrics, 'id'>

const figures: [name: string, field: keyof Figures, grow?: number][] = [
  ['UI_POSTS_LINE', 'numberPosts'],
  ['UI_LIKES_REACTIONS', 'numberLikes', 2],
  ['UI_LIKES_REACTIONS_AVERAGE', 'likesAverage', 2],
  ['UI_COMMENTS_LABEL', 'numberComments', 2],
  ['UI_COMMENTS_AVERAGE', 'commentsAverage', 2],
]

/** Averages and shares have two decimals. */
export const getLook = (field: string) => ({
  isNumber: true,
  decimals: field.startsWith('number') ? 0 : 2,
  percentSuffix: /reach/i.test(field),
})

/** What posts have brought about: of categories, or of tags. */
export function getFigureColumns<Row>(
  title: { name: string; grow: number },
  select: (row: Row) => Figures,
  reach: { isShown: boolean; strictName: string },
): Column<Row>[] {
  // Decimals and suffix follow from the field: `numberLikes` gets 0 decimals, `likesAverage` 2,
  // and `strictReach` 2 and a percent suffix, since the pattern ignores case.
  const shown = [
    ...figures,
    ...(reach.isShown ? ([['UI_REACH_LABEL', 'reach']] as const) : []),
    ...(User.hasRole('DISPLAY_STRICT_REACH_METRICS') ? ([[reach.strictName, 'strictReach']] as const) : []),
  ]
  return [
    {
      ...title,
      name: t(title.name),
      selector: (row) => select(row).name,
      sortable: true,
      style: { fontWeight: 700 },
      minWidth: '140px',
    },
    ...shown.map(([name, field, grow]) => ({
      name: t(name),
      selector: (row: Row) => select(row)[field],
      sortable: true,
      ...getLook(field),
      grow,
    })),
  ]
}
