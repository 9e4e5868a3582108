/*
 * Asks a fresh server for a list of statistics as an administrator, and prints each status,
 * duration in milliseconds and the beginning of the body.
 */
import { startServer } from './testing'
const { server, visitor } = await startServer()
const admin = await visitor('admin@demo.test')
for (const path of ['/metrics?period=last_month','/metrics?organizational_unit=2','/level/metrics?levelIndex=1&limit=50&page=1','/level/metrics?levelIndex=2&limit=50&page=1','/level/metrics/deeply?levelId=104&startDate=2026-11-25&endDate=2026-12-25','/metrics/workspace','/metrics/tags','/blog/admin/stats','/stats/users/ranking?sortBy=17:desc','/stats/users/ranking?sortBy=13:desc']) {
  // The time includes reading and parsing the answer.
  const t = performance.now()
  const { status, body } = await admin.get(path)
  console.log(path, status, Math.round(performance.now()-t), JSON.stringify(body).slice(0, 1100))
}
await server.close()
