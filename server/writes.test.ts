/*
 * Checks that a write with an id is carried out once, and who gets its kept answer. Ids have the
 * form `<person>.<letter>`, with a new letter for each new write. Most tests share one server, and
 * the one about refusals needs the answer that the first test left under `a`. The test of how long
 * answers last starts servers of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { toChecksum } from '../src/core/checksum'
import { day } from './dates'
import { checkSeen } from './requests'
import { startServer, type Visitor } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let employee: Visitor
/**
 * Write ids have to begin with the sender's own id, or the server refuses them with 409.
 */
let id: number
beforeAll(async () => {
  started = await startServer()
  employee = await started.visitor('employee@demo.test')
  id = (await employee.get('/user/information')).body.id
})
afterAll(() => started.server.close())

const add = (visitor: Visitor, write: string, name = 'Semis') => visitor.post(`/tags?write=${write}`, { name })
const countTags = async (name: string) =>
  (await employee.get('/user/tags')).body.filter((tag: { name: string }) => tag.name === name).length

test('a write that is sent again, even at the same time, is done once and gets the same answer', async () => {
  // Whichever of the two comes second waits for the first to end, then gets its kept answer. The
  // third, sent afterwards, finds that answer at once.
  const answers = await Promise.all([add(employee, `${id}.a`), add(employee, `${id}.a`)])
  answers.push(await add(employee, `${id}.a`))
  expect(new Set(answers.map(({ body }) => JSON.stringify(body))).size).toBe(1)
  expect(await countTags('Semis')).toBe(1)
  expect((await employee.get(`/writes/${id}.a`)).body).toEqual({ found: { status: 200, data: answers[0].body } })
  // The same name under a new id is a new write, hence a second tag.
  await add(employee, `${id}.b`)
  expect(await countTags('Semis')).toBe(2)
})

test('answers are known for as long as windows keep drafts, also after the server has started again', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'writes-'))
  let time = Date.now()
  const ids: number[] = []
  // The days add up to 0, 20, 40 and 72. Asking on day 20 renews the answer, so on day 40 it is
  // only 20 days old. By day 72 it has gone unasked for 32 days and is forgotten, so a new tag is
  // made.
  for (const days of [0, 20, 20, 32]) {
    time += days * day
    // Each round is a new server on the same directory: just what was stored there can be known
    // again.
    const { server, visitor } = await startServer({ dataDir, clock: () => time })
    ids.push((await add(await visitor('employee@demo.test'), `${id}.e`)).body.id)
    await server.close()
  }
  expect(ids.map((one) => one - ids[0])).toEqual([0, 0, 0, 1])
  rmSync(dataDir, { recursive: true })
})

test('a refusal is decided anew, and nobody gets the answers of others or writes in their name', async () => {
  expect((await employee.post(`/posts?write=${id}.c`, {})).status).toBeGreaterThanOrEqual(400)
  expect((await employee.get(`/writes/${id}.c`)).status).toBe(404)
  const manager = await started.visitor('manager@demo.test')
  // Answers are kept under the sender's id as well, so the manager's lookup of the same write
  // finds nothing.
  expect((await manager.get(`/writes/${id}.a`)).status).toBe(404)
  expect(await add(manager, `${id}.d`)).toMatchObject({ status: 409, body: { error: 'UI_OTHER_PERSON' } })
})

test('signing in is never answered from memory: the answer is worth nothing without its cookie', async () => {
  const visitor = await started.visitor()
  const body = { _username: 'employee@demo.test', _password: 'Quorvel-demo-1' }
  const signIn = async () => {
    // Emptied first, so that only a cookie set by this very answer can fill it. A remembered
    // answer would bring none and leave the text empty.
    visitor.cookie = ''
    await visitor.post('/login_check?write=0.a', body)
    return visitor.cookie
  }
  expect([await signIn(), await signIn()]).not.toContain('')
})

test('a decision holds for what its sender has seen', () => {
  // Returns a function, since `toThrow` has to make the call itself to catch the error.
  const check = (seen: string | undefined, state: unknown) => () => checkSeen({ seen }, state)
  expect(check(toChecksum(['free', null]), ['free', null])).not.toThrow()
  expect(check(undefined, 'anything')).not.toThrow() // from a client that doesn't tell
  expect(check(toChecksum(['free', null]), ['booked', 4])).toThrow('UI_CHANGED_MEANWHILE')
})
