/*
 * Pairs the types of the statistics answers with shapes, the values that a request takes as
 * `reads`. Types are gone at run time, so the shapes are what is left to read an answer by. Small
 * shapes nest in larger ones, and the one for post figures also serves as a base for workspaces
 * and tags. A shape may leave out members of its type, so a member added to an interface compiles
 * without a reader; keep the two in step.
 */
import { count, curve, id, list, listIfSent, mapById, maybe, needed, number, shape, text } from '@/core/answerShapes'

/**
 * The two spellings of three months are distinct values, one letter apart. Swapping them still
 * compiles, since both belong to the union.
 */
export type MetricsPeriod =
  | 'last_day'
  | 'last_week'
  | 'last_month'
  | 'last_three_monthes'
  /** The last 90 days, in the statistics of the blog. */
  | 'last_three_months'
  | 'custom'

/**
 * The compiler doesn't tie the dates to the period: { period: 'custom' } alone is accepted, so
 * whoever fills this in has to add the dates.
 */
export interface PeriodQuery {
  period: MetricsPeriod
  /** "YYYY-MM-DD", for "custom" only. */
  startDate?: string | null
  endDate?: string | null
}

/**
 * Used twice in MetricsData, for the two ways of counting, so a member added here appears in both.
 */
interface ConnectionCounts {
  total_connections: number
  desktop_connections: number
  mobile_connections: number
}

/** How the platform, or one group of users, is used. Rates are percentages. */
export interface MetricsData {
  exploitation: {
    total_unique_connections: number
    utilisation_rate_current_period: number
    /** Empty or missing when the server has no data. */
    sockets_data?: {
      connections?: ConnectionCounts
      /** All connections; in `connections`, each person counts once. */
      brut_connections?: ConnectionCounts
      /** [hours, minutes, seconds]; leading zeros may be missing. */
      average_socket_duration?: number[]
    } | null
  }
  activation: {
    total_users: number
    total_activations: number
    activation_rate: number
    activations_for_period: number
  }
  activity: { total_posts: number; total_likes: number; total_comments: number }
  business_day_ratio: number
  retention_rate: number
}

/**
 * The total of connections is read with `count`, but its desktop and mobile parts with `number`.
 * These are two different readers, chosen member by member, so don't exchange them for the sake of
 * uniformity.
 */
export const metricsDataShape = shape<MetricsData>({
  exploitation: shape({
    total_unique_connections: count,
    utilisation_rate_current_period: count,
    sockets_data: shape({
      connections: shape({ total_connections: count, desktop_connections: number, mobile_connections: number }),
      brut_connections: shape({ total_connections: count, desktop_connections: number, mobile_connections: number }),
      average_socket_duration: listIfSent(number),
    }),
  }),
  activation: shape({
    total_users: count,
    total_activations: count,
    activation_rate: count,
    activations_for_period: number,
  }),
  activity: shape({ total_posts: count, total_likes: count, total_comments: count }),
  business_day_ratio: count,
  retention_rate: count,
})

/** One level over a period. */
export interface LevelMetrics {
  id: number
  name: string
  averageUniqueConnections7j: number
  averageUniqueConnections30j: number
  averageUtilisationRate7j: number
  averageUtilisationRate30j: number
  deltaTotalActivations: number
  activation_rate: number
  averageRetentionRate7j: number
  averageRetentionRate30j: number
  total_employees: number
}

/**
 * Lists every member of LevelMetrics; the compiler would not complain if one were missing, as
 * levelDayShape shows.
 */
export const levelMetricsShape = shape<LevelMetrics>({
  id,
  name: text,
  averageUniqueConnections7j: number,
  averageUniqueConnections30j: number,
  averageUtilisationRate7j: number,
  averageUtilisationRate30j: number,
  deltaTotalActivations: number,
  activation_rate: number,
  averageRetentionRate7j: number,
  averageRetentionRate30j: number,
  total_employees: number,
})

/** One level on one day. Some servers write the counts as texts. */
export interface LevelDay {
  createdAt: string
  /**
   * The type keeps the text variant for this and the next four members, although levelDayShape
   * reads them with `number`. Code that gets a day in another way has to convert before adding,
   * since '3' + 4 gives '34'.
   */
  uniqueConnections: number | string
  lastPastWeekConnections: number | string
  lastPastMonthConnections: number | string
  employeeWithUserCount: number | string
  employeeWithoutUserCount: number | string
  utilisationRates?: number
  lastPassWeekBusinessDaysRatio?: number
  lastMonthBusinessDaysRatio?: number
  lastPassWeekBusinessDaysRatioWithSaturday?: number
  lastMonthBusinessDaysRatioWithSaturday?: number
  /** JSON of `SharedTagViews[]`. */
  sharedTagsPastWeekViews?: string | null
  /**
   * Neither JSON text has a reader in levelDayShape, so parsing is left to the user of the record.
   * Test for null, missing and empty first: JSON.parse throws on undefined and on an empty text.
   */
  sharedTagsPastMonthViews?: string | null
}

/**
 * Leaves out createdAt and the two JSON texts; the numeric members are all here, including those
 * that the type marks as optional.
 */
export const levelDayShape = shape<LevelDay>({
  uniqueConnections: number,
  lastPastWeekConnections: number,
  lastPastMonthConnections: number,
  employeeWithUserCount: number,
  employeeWithoutUserCount: number,
  utilisationRates: number,
  lastPassWeekBusinessDaysRatio: number,
  lastMonthBusinessDaysRatio: number,
  lastPassWeekBusinessDaysRatioWithSaturday: number,
  lastMonthBusinessDaysRatioWithSaturday: number,
})

interface Reach {
  /** The share of feeds that contain the posts, in percent. */
  reach: number
  /** The share of people who have read the posts, in percent. */
  strictReach: number
}

/**
 * Each period is optional by itself. A tag with figures for the month only is valid, so check
 * `week` before reading its reach.
 */
export interface SharedTagViews {
  id: number
  name: string
  color: string
  week?: Reach
  month?: Reach
}

/**
 * Partial makes the two rates optional one by one: having `reach` doesn't promise `strictReach`,
 * and 0 is a figure while undefined is none.
 */
interface PostFigures extends Partial<Reach> {
  name: string
  numberPosts: number
  numberLikes: number
  likesAverage: number
  numberComments: number
  commentsAverage: number
}

/**
 * Read on its own for a category, and passed as the second argument for workspaces and tags. A
 * change here therefore touches all three kinds of figures.
 */
const postFiguresShape = shape<PostFigures>({
  name: text,
  numberPosts: number,
  numberLikes: number,
  likesAverage: number,
  numberComments: number,
  commentsAverage: number,
  reach: number,
  strictReach: number,
})

export interface WorkspaceMetrics extends PostFigures {
  color: string
  consultationsAverage: number
  numberFollowers: number
  postStrictConsultationsByWorkspace: number
}

export interface CategoryMetrics {
  category: PostFigures
  workspaces: WorkspaceMetrics[]
}

/**
 * A workspace adds three figures of its own to the common ones. Its `color` is in the type but has
 * no reader here.
 */
export const categoryMetricsShape = shape<CategoryMetrics>({
  category: needed(postFiguresShape),
  workspaces: list(
    shape<WorkspaceMetrics>(
      { consultationsAverage: number, numberFollowers: number, postStrictConsultationsByWorkspace: number },
      postFiguresShape,
    ),
  ),
})

export interface TagMetrics extends PostFigures {
  id: number
}

export const tagMetricsShape = shape<TagMetrics>({ id }, postFiguresShape)

/**
 * Both series and the arrays in them are optional, so a chart has to cope with a missing series as
 * well as with a series without data. Only the first series declares labels.
 */
interface BlogReadStats {
  total_read_by_user?: { labels?: string[]; data?: number[] }
  total_read_anonymously?: { data?: number[] }
}

export const blogReadStatsShape = shape<BlogReadStats>({
  total_read_by_user: shape({ labels: curve(text), data: curve(count) }),
  total_read_anonymously: shape({ data: curve(count) }),
})

/** What one person has done and earned. */
export interface UsersRankingRow {
  id: number
  first_name: string
  last_name: string
  image_name: string
  city?: string
  job?: string
  first_connection?: string
  total_points: number
  social_total_points: number
  social_total_shares: number
  social_total_clicks: number
  /** Clicks by network. */
  social_more_details?: Record<string, number> | null
  recruiting_total_points: number
  recruiting_total_applications: number
  recruiting_total_successful_cooptions: number
  recruiting_social_total_shares: number
  recruiting_social_total_clicks: number
  recruiting_social_total_points_shares: number
  product_total_points: number
  product_total_opportunities: number
  survey_total_points: number
  survey_total_participations: number
  posts_points: number
  sponsorship_count: number
  sponsorship_points: number
  post_status_total_points: number
  other_points: number
  /**
   * A non-empty text is truthy in JavaScript, even 'false', so don't use this member as a
   * condition before ruling out the text variant.
   */
  is_active: boolean | string
  total_connection: number
  total_posts: number
  total_comments: number
  total_likes: number
}

/**
 * The points and totals are read with `count`. No reader is given for image_name, city, job,
 * first_connection and is_active, though the type has them. The clicks by network are the only
 * nested value: a map of numbers that may be null or missing.
 */
const usersRankingRowShape = shape<UsersRankingRow>({
  id,
  first_name: text,
  last_name: text,
  total_points: count,
  social_total_points: count,
  social_total_shares: count,
  social_total_clicks: count,
  social_more_details: maybe(mapById(number)),
  recruiting_total_points: count,
  recruiting_total_applications: count,
  recruiting_total_successful_cooptions: count,
  recruiting_social_total_shares: count,
  recruiting_social_total_clicks: count,
  recruiting_social_total_points_shares: count,
  product_total_points: count,
  product_total_opportunities: count,
  survey_total_points: count,
  survey_total_participations: count,
  posts_points: count,
  sponsorship_count: count,
  sponsorship_points: count,
  post_status_total_points: count,
  other_points: count,
  total_connection: count,
  total_posts: count,
  total_comments: count,
  total_likes: count,
})

/**
 * `total` is not the length of `users`. With 20 rows to a page and a total of 130, `users` holds
 * 20 entries and there are 7 pages, so count pages from `total`.
 */
export interface UsersRanking {
  users: UsersRankingRow[]
  /** On all pages. */
  total: number
}

export const usersRankingShape = shape<UsersRanking>({ users: needed(list(usersRankingRowShape)), total: count })
