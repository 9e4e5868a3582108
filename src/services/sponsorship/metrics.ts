import { Http } from '@/core/http'
import { sponsorshipMetricsAnswerShape, type SponsorshipMetricsQuery } from './records'

const get = (path: string, { period, startDate, endDate, levelId }: SponsorshipMetricsQuery) =>
  Http.get(path, { params: { period, startDate, endDate, levelId }, reads: sponsorshipMetricsAnswerShape })

class SponsorshipMetricsService {
  /** The figures of each sector. */
  getMetrics({ levelId: _level, ...query }: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric', query)
  }
  /** The figures of each agency, in one sector or in all. */
  getLevelMetrics(query: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric/level', query)
  }
  /** The figures of each advisor, in one agency or in all. */
  getConsultantMetrics(query: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric/consultant', query)
  }
}

export const SponsorshipMetrics = new SponsorshipMetricsService()
