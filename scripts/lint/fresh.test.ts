/*
 * Lints one-line programs with `freshAtOnce` and compares the number of reports with the one
 * beside each program.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { freshAtOnce } from './fresh.mjs'

const lint = (code: string) =>
  new Linter().verify(code, {
    plugins: { quorvel: { rules: { fresh: freshAtOnce } } },
    rules: { 'quorvel/fresh': 'error' },
  })

// Only what comes before the first request counts: `store(tag)` is followed to its `Http.put`, so
// the `wait(1)` after it does no harm. `Http.get` is no sending, so awaiting it first is reported.
// A `service` that can't be found gives no report. For `kinds[type]`, one row that waits is
// enough.
test.each([
  ['sendFresh(async () => { const text = await read(); return Http.put("/a", text) })', 1],
  ['const store = async (tag) => { await wait(1); return Http.put("/a", tag) }; sendFresh(() => store(tag))', 1],
  ['new EditPanel({ save: async (tag) => { const tags = await Http.get("/tags"); return Http.put("/a", tags) } })', 1],
  ['new EditPanel({ save: async (tag) => { await wait(1); return sendFresh(() => Http.put("/a", tag)) } })', 0],
  [
    'const store = (tag) => Http.put("/a", tag); sendFresh(async () => { const saved = await store(tag); await wait(1) })',
    0,
  ],
  ['sendFresh(() => service.store(tag))', 0],
  ['useSavedForm({ save: async (tag) => { await wait(1); return Http.put("/a", tag) } })', 1],
  [
    'const kinds = { a: { save: (tag) => Http.put("/a", tag) }, b: { save: async (tag) => { await wait(1); return Http.put("/b", tag) } } }; sendFresh(() => kinds[type].save(tag))',
    1,
  ],
])('%s', (code, count) => {
  expect(lint(code)).toHaveLength(count)
})
