/*
 * Checks, against one running server, which raw queries an administrator may send and what the
 * logs hold. The tests share that server and its signed-in `admin`, so the log tests also see
 * entries of earlier requests. They expect the newest entry first, and read it right after causing
 * it.
 */
import { existsSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { encodeText } from '../src/core/encoders'
import { demoPassword } from './demo/people'
import { startServer, type Visitor } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
})
afterAll(() => started.server.close())

/**
 * Gives back the status alone: a refusal is an ordinary result here, as fetch doesn't reject for
 * one.
 */
const ask = (query: string) =>
  admin.post('/super-admin/request', { query: encodeText(query), secret: demoPassword }).then(({ status }) => status)

it('answers queries that read, and lets none write a file or see what signs people in', async () => {
  const file = join(tmpdir(), `query-${process.pid}.db`)
  expect(await ask('SELECT id FROM people LIMIT 1')).toBe(200)
  for (const query of [`ATTACH '${file}' AS other`, `VACUUM INTO '${file}'`, 'DELETE FROM people'])
    expect(await ask(query)).toBe(400)
  // Looked up before the clean-up but expected after it, so that a failing test leaves no file
  // behind.
  const isWritten = existsSync(file)
  rmSync(file, { force: true })
  expect(isWritten).toBe(false)
  for (const name of ['credentials', 'tokens', 'mails', 'sponsored_clients'])
    expect(await ask(`SELECT * FROM ${name}`)).toBe(400)
})

it('stops a query that never ends, and answers others meanwhile', async () => {
  // Not awaited, as the query has to be running while the next request is made.
  const endless = ask('WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT count(*) FROM n')
  expect((await admin.get('/super-admin/parameters')).status).toBe(200)
  // A plain value counts as settled at once, so the text wins unless `endless`, which stands
  // first, has its answer already.
  expect(await Promise.race([endless, 'still running'])).toBe('still running')
  expect(await endless).toBe(400)
}, 30_000)

it('logs what goes wrong, and nobody who merely isn’t signed in', async () => {
  const stranger = await started.visitor()
  await admin.get('/nothing')
  // This refusal must leave no entry: the 404 from before it is still expected at the top.
  expect((await stranger.post('/users/login/history', {})).status).toBe(418)
  expect((await admin.get('/super-admin/logs')).body[0]).toMatch(/404 GET \/api\/nothing admin/)
})

it('keeps the keys in public addresses out of the logs', async () => {
  const stranger = await started.visitor()
  await stranger.put('/sponsorship/public/client/a-secret-key', {})
  const { body } = await admin.get('/super-admin/logs')
  expect(body[0]).toContain('PUT /api/sponsorship/public/client/:id')
  expect(body.join()).not.toContain('a-secret-key')
})
