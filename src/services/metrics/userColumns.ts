/*
 * Lists the fields of a ranking row that are told of a user, each with a title, a legend, a group
 * and a sorting number. Short tuples go through a helper that completes the title and adds the
 * group, and the spreads join the blocks into one flat array. The order of the lines is thus the
 * order of the columns, and the sorting numbers have no part in it.
 */
import type { UsersRankingRow } from './records'

export interface UserColumn {
  title: string
  /**
   * Has to be a member of UsersRankingRow, so a renamed member there fails to compile here. It
   * also identifies a column, which the title doesn't: two recruiting columns share one.
   */
  field: keyof UsersRankingRow
  /** Explains what the column counts. */
  legend?: string
  group?: 'social' | 'recruiting' | 'products' | 'survey' | 'other'
  /** The server's number for sorting by this column. */
  code?: number
}

/**
 * The code comes before the legend, so a column with a legend but no code needs an explicit
 * undefined, as SOCIAL_DETAILS has.
 */
type Line = [title: string, field: UserColumn['field'], code?: number, legend?: string]

/**
 * In the group 'survey', the title SURVEY_TOTAL_POINTS becomes
 * STATS_USERS_TABLE_SURVEY_TOTAL_POINTS, with code 18 and the legend 'point(s)'.
 */
const toColumns = (group: UserColumn['group'], lines: Line[]): UserColumn[] =>
  lines.map(([title, field, code, legend]) => ({ title: `STATS_USERS_TABLE_${title}`, field, code, legend, group }))

/** What is told of each user, in this order. */
export const userColumns: UserColumn[] = [
  ...toColumns(undefined, [
    ['FIRST_LOGIN', 'first_connection', 11],
    ['TOTAL_POINTS', 'total_points', 17, 'point(s)'],
  ]),
  ...toColumns('social', [
    ['SOCIAL_TOTAL_POINTS', 'social_total_points', 30, 'point(s)'],
    ['SOCIAL_TOTAL_SHARES', 'social_total_shares', 31, 'partage(s)'],
    ['SOCIAL_TOTAL_CLICKS', 'social_total_clicks', 32, 'clic(s)'],
    ['SOCIAL_DETAILS', 'social_more_details', undefined, 'clic(s)'],
  ]),
  ...toColumns('recruiting', [
    ['RECRUITING_TOTAL_POINTS', 'recruiting_total_points', 22, 'point(s)'],
    ['RECRUITING_TOTAL_APPLICATIONS', 'recruiting_total_applications', 23, 'candidature(s)'],
    ['RECRUITING_TOTAL_SUCCESSFUL_COOPTIONS', 'recruiting_total_successful_cooptions', 25, 'recrutement(s)'],
    ['RECRUITING_TOTAL_SHARES', 'recruiting_social_total_shares', 27, 'partage(s)'],
    ['RECRUITING_TOTAL_CLICKS', 'recruiting_social_total_clicks', 28, 'clic(s)'],
    ['RECRUITING_TOTAL_SHARES', 'recruiting_social_total_points_shares', 29, 'point(s)'],
  ]),
  ...toColumns('products', [
    ['PRODUCT_TOTAL_POINTS', 'product_total_points', 20, 'point(s)'],
    ['PRODUCT_TOTAL_OPPORTUNITIES', 'product_total_opportunities', 21, 'opportunité(s)'],
  ]),
  ...toColumns('survey', [
    ['SURVEY_TOTAL_POINTS', 'survey_total_points', 18, 'point(s)'],
    ['SURVEY_TOTAL_PARTICIPATIONS', 'survey_total_participations', 19, 'participation(s)'],
  ]),
  ...toColumns('other', [
    ['POSTS_TOTAL_POINTS', 'posts_points', 34, 'point(s)'],
    ['SPONSORSHIP_TOTAL', 'sponsorship_count', 35, 'parrainage(s)'],
    ['SPONSORSHIP_TOTAL_POINTS', 'sponsorship_points', 36, 'point(s)'],
    ['POST_STATUS_POINTS', 'post_status_total_points', 38, 'point(s)'],
    ['OTHER_POINTS', 'other_points', 37, 'point(s)'],
    ['CONNECTED_OVER', 'is_active', 12],
    ['CONNECTIONS_NUMBER', 'total_connection', 13, 'connexion(s)'],
    ['POSTS_NUMBER', 'total_posts', 14, 'actualité(s)'],
    ['COMMENTS_NUMBER', 'total_comments', 15, 'commentaire(s)'],
    ['LIKES_NUMBER', 'total_likes', 16, 'like(s)'],
  ]),
]
