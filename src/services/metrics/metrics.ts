/*
 * Fetches the usage figures of the platform and builds the addresses of its export files. The
 * methods that fetch drop empty parameters first and have the answer read by a shape; the export
 * methods send nothing and return an address as text.
 */
import { reactive } from 'vue'
import { list, type Shape } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { getStamp } from './links'
import {
  blogReadStatsShape,
  categoryMetricsShape,
  levelDayShape,
  levelMetricsShape,
  metricsDataShape,
  tagMetricsShape,
  type PeriodQuery,
} from './records'

interface PostsExport {
  period: string
  /** "YYYY-MM-DD" */
  startDate?: string | null
  endDate?: string | null
  /** Joined by ",". */
  tagIds?: number | string
}

interface LevelExport {
  levelId: number | string
  startDate: string
  endDate: string
}

/**
 * Takes no period, and all but the level may be left out.
 */
interface DaysQuery extends Partial<Omit<PeriodQuery, 'period'>> {
  levelId: number | string
}

/** Leaves out empty parameters. */
const given = <Query extends object>(query: Query) =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => value !== '' && value != null))

/**
 * For answers that are lists, where `entry` describes one element.
 */
const getList = <Entry>(path: string, query: object, entry: Shape<Entry>) =>
  Http.get(path, { params: given(query), reads: list(entry) })

/** How the platform is used. */
class MetricsService {
  /** True while the figures of a group or a level are loading. */
  loading = false

  /** For everybody, or for one group of users. */
  getMetricsData(query: Partial<PeriodQuery> & { organizational_unit?: number | string } = {}) {
    return Http.get('/metrics', { params: given(query), reads: metricsDataShape })
  }

  getBlogData(query: PeriodQuery) {
    return Http.get('/blog/admin/stats', { params: given(query), reads: blogReadStatsShape })
  }

  getStatsByLevel(query: PeriodQuery & { levelIndex: number; page: number; limit: number }) {
    return getList('/level/metrics', query, levelMetricsShape)
  }

  getDeeplyStatsByLevel(query: DaysQuery) {
    // `frequence` comes after the spread, so it wins over one in the query: the figures are always
    // asked for by day.
    return getList('/level/metrics/deeply', { ...query, frequence: 'daily' }, levelDayShape)
  }

  getWsStats(query: PeriodQuery) {
    return getList('/metrics/workspace', query, categoryMetricsShape)
  }

  getTagsStats(query: PeriodQuery) {
    return getList('/metrics/tags', query, tagMetricsShape)
  }

  exportLevel(wanted: LevelExport) {
    // Goes through `this`, so the method must be called on the object and not passed around on its
    // own.
    return this.forgeLevelExport('level', wanted)
  }

  exportLevelUsers(wanted: LevelExport) {
    return this.forgeLevelExport('level/users', wanted)
  }

  /** The address of a file with the posts. */
  forgeDownloadAllPosts({ period, startDate, endDate, tagIds }: PostsExport) {
    // Filters without a value must not appear, or the address would carry the text "null" or
    // "undefined". With only a start of "2026-05-01", the address ends in `&start=2026-05-01`.
    const filters = Object.entries(given({ start: startDate, end: endDate, tagIds }))
    const query = filters.map(([name, value]) => `&${name}=${value}`).join('')
    // The stamp changes about every 17 milliseconds, so practically each call gives a new address.
    // Build it when it is needed, not ahead of time.
    return `${Config.staticUrl}all/posts/download.json?period=${period}&nocache=${getStamp()}${query}`
  }

  /**
   * Here the level and both dates are required, so nothing is filtered out.
   */
  private forgeLevelExport(kind: string, { levelId, startDate, endDate }: LevelExport) {
    return `${Config.staticUrl}export/metrics/${kind}?level=${levelId}&startDate=${startDate}&endDate=${endDate}`
  }
}

/**
 * One object shared by all who import it. Changes to `loading` are noticed by Vue only when made
 * through this reactive wrapper.
 */
export const Metrics = reactive(new MetricsService()) as MetricsService
