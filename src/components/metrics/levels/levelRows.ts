import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { countSent } from '@/core/answerShapes'
import { createGrowingList, type GrowingList } from '@/core/growingList'
import { quietly } from '@/core/http'
import { later } from '@/core/later'
import { Metrics } from '@/services/metrics/metrics'
import type { LevelMetrics, PeriodQuery } from '@/services/metrics/records'

const limit = 50
/** Between two pages, so that many levels don't keep the server busy. */
const pause = 1000
/** Tells that the row leads to a chart. */
const marker = ' 📊'

const byName = ({ name: one }: LevelMetrics, { name: other }: LevelMetrics) => (one < other ? -1 : Number(one > other))

/** The levels of one dimension, page after page. The latest choice counts. */
export function useLevelRows() {
  const levelIndex = ref<number | null>(null)
  const list = shallowRef<GrowingList<LevelMetrics> | null>(null)
  const data = computed(() => [...(list.value?.items ?? [])].sort(byName))
  let forget = () => {}
  /** The page that was asked for last. */
  let asked: Promise<unknown> | undefined

  function show(index: number, period: PeriodQuery) {
    levelIndex.value = index
    list.value = createGrowingList<LevelMetrics>({
      page: 0,
      isFixed: true,
      async load(page) {
        const rows = await quietly(Metrics.getStatsByLevel({ ...period, levelIndex: index, page, limit }))
        return { items: rows.map((row) => ({ ...row, name: row.name + marker })), hasMore: countSent(rows) === limit }
      },
    })
    return loadOn()
  }

  /** Page after page, up to the last one or to one that fails. */
  async function loadOn() {
    forget()
    const latest = list.value!
    await (asked = latest.loadMore())
    if (list.value === latest && latest.hasMore && !latest.hasFailed) forget = later(() => void loadOn(), pause)
  }

  /** For whoever takes the figures along: returns whether all of them are there. */
  async function loadAll() {
    const latest = list.value!
    await asked
    forget()
    while (list.value === latest && latest.hasMore && !latest.hasFailed) await (asked = latest.loadMore())
    return list.value === latest && !latest.hasFailed
  }

  onScopeDispose(() => {
    forget()
    list.value = null
  })
  return reactive({ levelIndex, list, data, show, loadOn, loadAll })
}
