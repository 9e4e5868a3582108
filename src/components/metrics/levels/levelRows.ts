import { onScopeDispose, reactive } from 'vue'
import { later } from '@/core/later'
import { sendRequest, type Request } from '@/core/request'
import { Metrics } from '@/services/metrics/metrics'
import type { LevelMetrics, PeriodQuery } from '@/services/metrics/records'

const limit = 50
/** Between two pages, so that many levels don't keep the server busy. */
const pause = 1000
/** Tells that the row leads to a chart. */
const marker = ' 📊'

const byName = ({ name: one }: LevelMetrics, { name: other }: LevelMetrics) => (one < other ? -1 : Number(one > other))

/** The levels of one dimension, page after page. The latest choice counts. */
class LevelRows {
  levelIndex: number | null = null
  data: LevelMetrics[] = []
  request: Request<LevelMetrics[]> | null = null
  private page = 0
  private period: PeriodQuery = { period: 'last_month' }
  private forget = () => {}

  show(levelIndex: number, period: PeriodQuery) {
    Object.assign(this, { levelIndex, period, page: 0, data: [] })
    return this.loadMore()
  }

  async loadMore(isRepeated = false) {
    this.forget()
    if (!isRepeated) this.page += 1
    const { period, levelIndex, page } = this
    const request = sendRequest(() => Metrics.getStatsByLevel({ ...period, levelIndex: levelIndex!, page, limit }))
    this.request = request
    await request.opening
    if (this.request !== request || !request.value) return
    const rows = request.value.map((row) => ({ ...row, name: row.name + marker }))
    this.data = [...this.data, ...rows].sort(byName)
    if (rows.length === limit) this.forget = later(() => void this.loadMore(), pause)
  }

  end() {
    this.forget()
    this.request = null
  }
}

export function useLevelRows() {
  const rows = reactive(new LevelRows())
  onScopeDispose(() => rows.end())
  return rows
}
