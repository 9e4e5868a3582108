/*
 * Sends writes through `Http` to a stubbed `fetch` and checks how often they leave, under which
 * id, and what their sender is told. `Connection.check` and `untilBack` are replaced, so that a
 * failed request counts as a single failure on a working line and no pause takes time; tests that
 * need a cut line set `isCut` themselves. `RoleStore` decides whether the server knows ids of
 * writes, which changes what may go out twice.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from './connection'
import { isServing } from './delivery'
import { Broadcast } from '@/core/dispatcher'
import { getSentMessage, Http, isClaimed, type ErrorBody } from '@/core/http'
import { readAnew } from './readAnew'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { sendFresh } from './writes'

const failures: ErrorBody[] = []
/**
 * What people would get to read: claimed failures are left out, and one with status 0 shows its
 * message instead, which may be undefined.
 */
const getTold = () =>
  failures.filter((failure) => !isClaimed(failure)).map((failure) => failure.status || getSentMessage(failure))
/**
 * A proxy's page with status 200. It isn't JSON, so `readFate` takes it for no answer and the
 * question stays open.
 */
const page = new Response('<!doctype html><title>Wi-Fi</title>', { headers: { 'content-type': 'text/html' } })
const cut = () => {
  throw new TypeError('Failed to fetch')
}

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['HAS_WRITE_IDS'])
  User.user = { id: 1 } as UserRecord
  User.setIsLoggedIn(true)
  Connection.isCut = false
  // False means that the server can be reached, so each lost request counts towards `mostRefusals`
  // instead of waiting for the line.
  vi.spyOn(Connection, 'check').mockResolvedValue(false)
  vi.spyOn(Connection, 'untilBack').mockResolvedValue()
  failures.length = 0
  Http.handleFailures((failure) => failures.push(failure))
})

/** Of a platform that keeps its answers, and has none. */
const never = refuse(404, { found: null })

/** Answers in turn, the last one again and again; to questions about a write, too. */
function answerInTurn(answers: unknown[], fates: unknown[] = [never]) {
  // A list shrinks until one answer is left, which then stays. Functions are called for each
  // request, so `cut` throws anew every time.
  const next = (list: unknown[]) => () => {
    const answer = list.length > 1 ? list.shift() : list[0]
    return typeof answer === 'function' ? answer() : answer
  }
  const requests = answerRequests({ 'POST /tags': next(answers), 'POST /token/refresh': refuse(401) })
  const answer = globalThis.fetch
  const ask = next(fates)
  // Questions about a write are answered here and never reach `requests`, so the counts below are
  // of the write alone.
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    if (!address.includes('/writes/')) return answer(address, options)
    const fate = await ask()
    // The body of a response can be read only once, and the last fate may be given many times.
    return fate instanceof Response ? fate.clone() : refuse(200, fate)
  })
  // Bound rather than called: each call filters the list as it is at that moment.
  return requests.filter.bind(requests, ({ name }) => name === 'POST /tags') as () => typeof requests
}
const send = () =>
  Http.post('/tags', { name: 'a' }, { doubles: true }).catch(({ status, mayBeDone }) => ({ status, mayBeDone }))

const stored = { id: 5 }
const found = { found: { status: 200, data: stored } }
// The columns are the answers to the write, the answers to questions about it, what the sender
// gets, and how often the write leaves. A 500 comes from the platform itself and isn't tried
// again, while a 502 is, once the write is known not to have arrived. A bare 404 without `found`
// comes from a machine that keeps no answers, so the write stays at one attempt and may have been
// done.
test.each<[string, unknown[], unknown[], unknown, number]>([
  ['what has arrived', [cut], [found], stored, 1],
  ['what has never arrived', [cut, stored], [never], stored, 2],
  ['what only the platform knows', [cut, stored], [cut, page, refuse(500), refuse(503), never], stored, 2],
  ['what a proxy had nobody for', [refuse(502), stored], [never], stored, 2],
  ['what the platform has failed at', [refuse(500)], [never], { status: 500 }, 1],
  ['what never gets through', [cut], [never], { status: 0 }, 3],
  ['what a machine without ids may have', [cut], [refuse(404)], { status: 0, mayBeDone: 'UI_MAY_BE_DONE' }, 1],
])('%s', async (_case, answers, fates, answer, count) => {
  const getSent = answerInTurn(answers, fates)
  expect(await send()).toEqual(answer)
  expect(getSent()).toHaveLength(count)
  // Repeats carry the id of the first attempt, by which the server can tell that they are the same
  // write.
  expect(new Set(getSent().map(({ url }) => url.searchParams.get('write'))).size).toBe(1)
})

// An empty list of fates marks the case in which the line is cut before the write leaves. Then the
// first reading is never sent: `deliver` finds itself late, reports the write as outdated, and
// `readAnew` starts over with the second.
test.each<[string, unknown[], unknown[], unknown, string[]]>([
  ['has waited for the line', [stored], [], stored, ['reading 2']],
  ['has got lost', [cut, stored], [never], stored, ['reading 1', 'reading 2']],
  ['has arrived, though its answer got lost', [cut], [found], stored, ['reading 1']],
  ['never gets through', [cut], [never], { status: 0 }, ['reading 1', 'reading 2', 'reading 3']],
])('what rests on a stored record and %s', async (_case, answers, fates, answer, bodies) => {
  const getSent = answerInTurn(answers, fates)
  let readings = 0
  const saving = readAnew(async () => {
    const body = `reading ${++readings}`
    // The line goes after the record was read and before the write leaves, in the first round
    // alone.
    Connection.isCut = !fates.length && readings === 1
    return sendFresh(() => Http.post('/tags', body, { doubles: true }))
  }).catch(({ status }) => ({ status }))
  if (!fates.length) {
    await vi.waitFor(() => expect(Connection.waiting).toBe(1))
    // The same order as in `noteAnswer`: whoever wakes by the broadcast has to find the line back
    // already, or would wait again.
    Connection.isCut = false
    Broadcast.dispatch('connection:back')
  }
  expect(await saving).toEqual(answer)
  expect(getSent().map(({ body }) => body)).toEqual(bodies)
  // However many readings were in vain, a failure is told once; it has status 0 and no message of
  // its own, hence the undefined.
  expect(getTold()).toEqual(answer === stored ? [] : [undefined])
})

test('what reads a record within something that does so, too, gives up as soon as that alone', async () => {
  const getSent = answerInTurn([cut], [never])
  const save = () => readAnew(async () => sendFresh(() => Http.post('/tags', 'a', { doubles: false })))
  await expect(readAnew(save)).rejects.toMatchObject({ status: 0 })
  // Three attempts in all: if the outer one repeated the inner one, there would be nine.
  expect(getSent()).toHaveLength(3)
})

test('a server without ids gets nothing twice, and people look first where once more would double it', async () => {
  RoleStore.replace([])
  const getSent = answerInTurn([cut])
  expect(await send()).toEqual({ status: 0, mayBeDone: 'UI_MAY_BE_DONE' })
  // Without the role no id goes along, and a single request shows that nothing was repeated.
  expect(getSent().map(({ url }) => url.search)).toEqual([''])
  for (const answer of [cut, refuse(500)]) {
    answerRequests({ 'POST /tags': answer, 'PUT /tags': answer })
    // After a lost answer and a 500 alike, `doubles` decides what the sender hears: nothing where
    // once more does no harm, or the given text in place of the usual one.
    for (const [call, mayBeDone] of [
      [() => Http.post('/tags', { id: 5 }, { doubles: false }), undefined],
      [() => Http.put('/tags', {}), undefined],
      [() => Http.put('/tags', {}, { doubles: 'UI_MAY_BE_NOTIFIED' }), 'UI_MAY_BE_NOTIFIED'],
    ] as const)
      await expect(call()).rejects.toMatchObject({ mayBeDone })
  }
})

test('where the first address never answers, the second one tells that the platform is there', async () => {
  // Shortens the 5000 ms of `isServing` to 10 ms. Each call gets a controller of its own, so the
  // second address doesn't start with a signal that has already ended.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => {
    const control = new AbortController()
    setTimeout(() => control.abort(), 10)
    return control.signal
  })
  vi.stubGlobal('fetch', async (address: string, { signal }: { signal: AbortSignal }) => {
    if (address.endsWith('/sso_configs')) await new Promise((resolve) => signal.addEventListener('abort', resolve))
    signal.throwIfAborted()
    return refuse(401)
  })
  // A 401 is enough here, as the platform itself has to be there to say that nobody is signed in.
  expect(await isServing()).toBe(true)
})

test('a deletion goes out until it is answered, also to a server without ids: what is gone stays gone', async () => {
  RoleStore.replace([])
  // Two answers leave open whether the deletion has arrived, so it goes out again; the 404 is a
  // clear one and ends the loop.
  const answers = [cut, refuse(502), refuse(404)]
  const requests = answerRequests({
    'DELETE /tags/5'() {
      const answer = answers.shift()
      return typeof answer === 'function' ? answer() : answer
    },
  })
  await expect(Http.delete('/tags/5')).rejects.toMatchObject({ status: 404 })
  expect(requests).toHaveLength(3)
  // What others have done meanwhile is read first.
  answers.push(cut)
  // Without ids the server can't compare `seen`, so the deletion leaves only once. In the second
  // round it is late, and comes back as outdated instead of being sent.
  await expect(Http.delete('/tags/5', { seen: 'a' })).rejects.toMatchObject({ isOutdated: true })
})

test('what is pressed without a line leaves when it is back, unless its writer has withdrawn it or has left', async () => {
  let control: AbortController
  // The functions read `control` when they are called, so they abort the one of their own round.
  // Nothing in the loop signs anybody in again after `User.forget`, which comes last.
  for (const change of [null, () => control.abort(), () => User.forget()]) {
    control = new AbortController()
    const getSent = answerInTurn([stored])
    Connection.isCut = true
    const answer = Http.post('/tags', {}, { doubles: true, signal: control.signal }).catch(({ message }) => message)
    await vi.waitFor(() => expect(Connection.waiting).toBe(1))
    expect(getSent()).toHaveLength(0)
    change?.()
    // A withdrawn write stops waiting at once, while the line is still cut.
    if (control.signal.aborted) await vi.waitFor(() => expect(Connection.waiting).toBe(0))
    Connection.isCut = false
    Broadcast.dispatch('connection:back')
    // Somebody who has left is noticed only when the line is back: `deliver` compares the person
    // after the wait and before anything leaves.
    expect([await answer, getSent().length]).toEqual(change ? ['closed', 0] : [stored, 1])
    await vi.waitFor(() => expect(Connection.waiting).toBe(0))
  }
})

test('a session that has run out is renewed once for all, and a closed address signs nobody out', async () => {
  let isOver = true
  const answer = () => (isOver ? refuse(401) : stored)
  const requests = answerRequests({
    'GET /user/information': { id: 1 },
    'GET /posts': answer,
    'POST /tags': answer,
    'PUT /seen': answer,
    'GET /closed': refuse(401),
    'POST /token/refresh': () => void (isOver = false),
  })
  const count = (name: string) => requests.filter((request) => request.name === name).length
  const note = Http.put('/seen', undefined, { mayRepeat: true })
  // All three are refused at about the same time and share the one promise in `renewSession`; each
  // is then sent again by itself.
  expect(await Promise.all([Http.get('/posts'), send(), note])).toEqual([stored, stored, stored])
  expect(count('POST /token/refresh')).toBe(1)
  // The renewal succeeds and the address still answers 401, so `goOn` turns that into 403, which
  // concerns this address and not the session.
  await expect(Http.get('/closed')).rejects.toMatchObject({ status: 403 })
  expect(getTold()).toEqual([403])

  // The person leaves during the renewal, so the refused write must not go out a second time.
  const sent = answerRequests({ 'POST /tags': refuse(401), 'POST /token/refresh': () => User.forget() })
  await expect(Http.post('/tags', {}, { doubles: true })).rejects.toMatchObject({ message: 'closed' })
  expect(sent.filter(({ name }) => name === 'POST /tags')).toHaveLength(1)

  // The case above has signed the person out, and this one needs somebody whom the next one can
  // replace.
  User.user = { id: 1 } as UserRecord
  User.setIsLoggedIn(true)
  const next = answerRequests({
    'POST /tags'() {
      User.forget()
      User.user = { id: 2 } as UserRecord
      User.setIsLoggedIn(true)
      return refuse(401)
    },
    'POST /token/refresh': null,
    'GET /user/information': { id: 2 },
  })
  await expect(Http.post('/tags', {}, { doubles: true })).rejects.toMatchObject({ message: 'closed', isDone: false })
  expect(next.map(({ name }) => name)).toEqual(['POST /tags']) // never in the next one's name
})

// The numbers are the status of the renewal, that of the question who is signed in, and what the
// request ends with. The second one decides, unless the renewal wasn't heard at all: after a 500
// the 401 counts, after a 503 nobody asks further. A 503 leaves open whether the session goes on,
// so it must not look like its end.
test.each([
  ['a session that has ended', 401, 401, 401],
  ['a server that renews for anybody', 200, 401, 401],
  ['a server that fails to renew for nobody', 500, 401, 401],
  ['a service under maintenance', 503, 401, 503],
  ['a service whose maintenance begins just now', 200, 503, 503],
])('%s (%i, %i) ends a request with %i', async (_case, renewal, who, expected) => {
  answerRequests({
    'GET /posts': refuse(401),
    'POST /token/refresh': refuse(renewal),
    'GET /user/information': refuse(who),
  })
  await expect(Http.get('/posts', { isOptional: true })).rejects.toMatchObject({ status: expected })
})

// The second row is empty, so `roles` is empty, too: a server without ids. The write may be
// repeated there as well, because a 401 proves that nothing has been done.
test.each([['HAS_WRITE_IDS'], []])(
  'what meets a lost session without a line leaves when it is back',
  async (...roles) => {
    RoleStore.replace(roles)
    const isOver = vi.fn(() => true)
    const answer = () => (isOver() ? refuse(401) : stored)
    const requests = answerRequests({
      'POST /tags': answer,
      'GET /user/information': { id: 1 },
      'POST /token/refresh': () => {
        // Each round that fails calls `check` once, so the renewal is cut twice and works in the
        // third round.
        if (vi.mocked(Connection.check).mock.calls.length < 2) return cut()
        isOver.mockReturnValue(false)
      },
    })
    expect(await send()).toEqual(stored)
    // Refused in each of three rounds, and sent once more after the renewal in the last of them.
    expect(requests.filter(({ name }) => name === 'POST /tags')).toHaveLength(4)
    expect(getTold()).toEqual([])
  },
)
