import { Http } from '@/core/http'
import type { SponsorshipMetricsAnswer, SponsorshipMetricsQuery } from './records'

const get = (path: string, { period, startDate, endDate, levelId }: SponsorshipMetricsQuery) =>
  Http.get<SponsorshipMetricsAnswer>(path, { params: { period, startDate, endDate, levelId } })

class SponsorshipMetricsService {
  /** By sector. */
  getMetrics({ levelId: _level, ...query }: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric', query)
  }
  /** By agency, of one sector or all. */
  getLevelMetrics(query: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric/level', query)
  }
  /** By advisor, of one agency or all. */
  getConsultantMetrics(query: SponsorshipMetricsQuery) {
    return get('/sponsorship/metric/consultant', query)
  }
}

export const SponsorshipMetrics = new SponsorshipMetricsService()
