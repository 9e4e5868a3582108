/*
 * Builds a list with the same fields, groups, sorting numbers and order as userColumns.ts, but
 * with legends such as UI_POINT in place of French words. Tuples are grouped in blocks, completed
 * by a helper and spread into one array. Neither list is derived from the other, so a new field or
 * a changed number has to be entered in both to keep them equal.
 */
import type { UsersRankingRow } from './records'

export interface UserFigure {
  title: string
  field: keyof UsersRankingRow
  /** Explains what the column counts. */
  legend?: string
  /**
   * Missing for the first login and the total of points, which stand before the groups. Code that
   * splits the list by group has to expect undefined.
   */
  group?: 'social' | 'recruiting' | 'products' | 'survey' | 'other'
  /** The server's number for sorting by this column. */
  code?: number
}

/**
 * The last two places may be left off. FIRST_LOGIN and CONNECTED_OVER stop after the code, so
 * their legend is undefined.
 */
type Line = [title: string, field: UserFigure['field'], code?: number, legend?: string]

/**
 * The tuple ['LIKES_NUMBER', 'total_likes', 16, 'UI_LIKE'] in the group 'other' becomes a figure
 * titled STATS_USERS_TABLE_LIKES_NUMBER. Write titles without the prefix, or it appears twice.
 */
const toFigures = (group: UserFigure['group'], lines: Line[]): UserFigure[] =>
  lines.map(([title, field, code, legend]) => ({ title: `STATS_USERS_TABLE_${title}`, field, code, legend, group }))

/** What is told of each user, in this order. */
export const userFigures: UserFigure[] = [
  ...toFigures(undefined, [
    ['FIRST_LOGIN', 'first_connection', 11],
    ['TOTAL_POINTS', 'total_points', 17, 'UI_POINT'],
  ]),
  ...toFigures('social', [
    ['SOCIAL_TOTAL_POINTS', 'social_total_points', 30, 'UI_POINT'],
    ['SOCIAL_TOTAL_SHARES', 'social_total_shares', 31, 'UI_SHARE'],
    ['SOCIAL_TOTAL_CLICKS', 'social_total_clicks', 32, 'UI_CLICK'],
    ['SOCIAL_DETAILS', 'social_more_details', undefined, 'UI_CLICK'],
  ]),
  ...toFigures('recruiting', [
    ['RECRUITING_TOTAL_POINTS', 'recruiting_total_points', 22, 'UI_POINT'],
    ['RECRUITING_TOTAL_APPLICATIONS', 'recruiting_total_applications', 23, 'UI_APPLICATION'],
    ['RECRUITING_TOTAL_SUCCESSFUL_COOPTIONS', 'recruiting_total_successful_cooptions', 25, 'UI_HIRE'],
    ['RECRUITING_TOTAL_SHARES', 'recruiting_social_total_shares', 27, 'UI_SHARE'],
    ['RECRUITING_TOTAL_CLICKS', 'recruiting_social_total_clicks', 28, 'UI_CLICK'],
    ['RECRUITING_TOTAL_SHARES', 'recruiting_social_total_points_shares', 29, 'UI_POINT'],
  ]),
  ...toFigures('products', [
    ['PRODUCT_TOTAL_POINTS', 'product_total_points', 20, 'UI_POINT'],
    ['PRODUCT_TOTAL_OPPORTUNITIES', 'product_total_opportunities', 21, 'UI_OPPORTUNITY_IES'],
  ]),
  ...toFigures('survey', [
    ['SURVEY_TOTAL_POINTS', 'survey_total_points', 18, 'UI_POINT'],
    ['SURVEY_TOTAL_PARTICIPATIONS', 'survey_total_participations', 19, 'UI_RESPONSE'],
  ]),
  ...toFigures('other', [
    ['POSTS_TOTAL_POINTS', 'posts_points', 34, 'UI_POINT'],
    ['SPONSORSHIP_TOTAL', 'sponsorship_count', 35, 'UI_SPONSORSHIP'],
    ['SPONSORSHIP_TOTAL_POINTS', 'sponsorship_points', 36, 'UI_POINT'],
    ['POST_STATUS_POINTS', 'post_status_total_points', 38, 'UI_POINT'],
    ['OTHER_POINTS', 'other_points', 37, 'UI_POINT'],
    ['CONNECTED_OVER', 'is_active', 12],
    ['CONNECTIONS_NUMBER', 'total_connection', 13, 'UI_SIGN'],
    ['POSTS_NUMBER', 'total_posts', 14, 'UI_POST'],
    ['COMMENTS_NUMBER', 'total_comments', 15, 'UI_COMMENT'],
    ['LIKES_NUMBER', 'total_likes', 16, 'UI_LIKE'],
  ]),
]
