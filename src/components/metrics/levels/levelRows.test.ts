/*
 * Checks how the list of levels loads: a late answer for a former dimension is dropped, pages
 * follow each other after a pause, and `loadAll` fetches the rest without one. Fake timers stand
 * in for the pause, and each request waits until the test answers it.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { Metrics } from '@/services/metrics/metrics'
import type { LevelMetrics } from '@/services/metrics/records'
import { useLevelRows } from './levelRows'

let id = 0
const rowsNamed = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: id++, name: `${name} ${index}` }) as LevelMetrics)

it('loads page after page, and never mixes two dimensions', async () => {
  vi.useFakeTimers()
  // One entry for each request, in the order of asking, so `answers[1]` belongs to the second
  // `show`.
  const answers: ((rows: LevelMetrics[]) => void)[] = []
  const ask = vi.spyOn(Metrics, 'getStatsByLevel').mockImplementation(() => new Promise((give) => answers.push(give)))
  const scope = effectScope()
  const rows = scope.run(useLevelRows)!
  const settle = () => vi.advanceTimersByTimeAsync(0)

  rows.show(1, { period: 'last_month' })
  rows.show(2, { period: 'last_week' })
  // The latest choice is answered first; the late rows of dimension 1 must not replace or join it.
  answers[1](rowsNamed('Magasin', 50))
  answers[0](rowsNamed('Région', 50))
  await settle()
  expect(rows.data).toHaveLength(50)
  expect(rows.data[0].name).toBe('Magasin 0 📊')
  expect(ask).toHaveBeenCalledTimes(2)

  await vi.advanceTimersByTimeAsync(1000)
  expect(ask).toHaveBeenLastCalledWith({ levelIndex: 2, period: 'last_week', page: 2, limit: 50 })
  // Three rows are fewer than the limit of 50, so this page is the last: five more seconds bring
  // no fourth request.
  answers[2](rowsNamed('Atelier', 3))
  await vi.advanceTimersByTimeAsync(5000)
  expect(rows.data.map(({ name }) => name).slice(0, 4)).toEqual([
    'Atelier 0 📊',
    'Atelier 1 📊',
    'Atelier 2 📊',
    'Magasin 0 📊',
  ])
  expect(ask).toHaveBeenCalledTimes(3)

  rows.show(3, { period: 'last_month' })
  const all = rows.loadAll()
  // Requests 0 to 2 are spent, hence `3 + page`. Settling lets `loadAll` ask for the next page
  // before it is answered.
  for (const [page, count] of [50, 50, 1].entries()) {
    answers[3 + page](rowsNamed('Rayon', count))
    await settle()
  }
  expect([await all, rows.data.length]).toEqual([true, 101])
  scope.stop()
  vi.useRealTimers()
})
