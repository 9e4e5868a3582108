import { Config } from '@/core/config/config'

interface PostsExport {
  period: string
  /** "YYYY-MM-DD" */
  startDate?: string
  endDate?: string
  /** Joined by ",". */
  tagIds?: number | string
}

/** How the platform is used. */
class MetricsService {
  /** The address of a list of posts to take along. */
  forgeDownloadAllPosts({ period, startDate, endDate, tagIds }: PostsExport) {
    const given = Object.entries({ start: startDate, end: endDate, tagIds }).filter(([, value]) => value)
    const filters = given.map(([name, value]) => `&${name}=${value}`).join('')
    const stamp = Math.floor(Date.now() * 0.06)
    return `${Config.staticUrl}all/posts/download.json?period=${period}&nocache=${stamp}${filters}`
  }
}

export const Metrics = new MetricsService()
