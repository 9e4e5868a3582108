/*
 * Sends requests through `Http` to answers that `answerRequests` lays out by method and path, then
 * compares what callers receive with what went out. The cases follow a request on its way:
 * encoding of body and address, judging an answer or a refusal, telling failures, and keeping
 * answers. Roles, caches, the signed-in person and the failure handler are shared by the whole
 * module, so each test starts from a reset and some change the person in the middle of a request.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { clearCaches, getCache } from './cache'
import { followChanges } from './changes'
import { Config } from './config/config'
import { setUpPlatform } from './config/setup'
import { decodeText, encodeText } from './encoders'
import { announceFirstScreen, firstScreen } from './firstScreen'
import { apiPath, Http, isClaimed, quietly, serializeParams } from './http'
import { later } from './later'
import { RoleStore } from './roles'
import { toKey } from './start/answersAhead'
import { answerRequests, refuse } from './testing'
import { Session } from '@/core/user/session'
import { User } from './user/user'

// `hear` pauses 2000 ms before it repeats a doubtful refusal; here the second request follows at
// once. The rest of the module stays real, as one test below needs the true `later`.
vi.mock('./later', async (load) => ({ ...(await load<object>()), wait: async () => {} }))

beforeAll(() => {
  announceFirstScreen()
  return firstScreen
})

// A role or a kept answer would otherwise reach the next test: the role set below turns off the
// wrapping of every later body.
beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  clearCaches()
})

// Plain Base64 would fail the pattern with its "+", "/" and "=". The joined emoji and the escaped
// line break show that nothing is lost on the way back.
test('encoded texts come back as they were and are safe in an address', () => {
  const text = '{"text":"Été à 100 % 👩‍🚀 ~?&=+/","lines":"a\\nb"}'
  expect(decodeText(encodeText(text))).toBe(text)
  expect(encodeText(text)).toMatch(/^[\w-]+$/)
})

test('objects and lists are wrapped unless the platform says otherwise; everything else is sent as it is', async () => {
  const requests = answerRequests({ 'POST /posts': {} })
  const send = async (body?: unknown) => {
    await Http.post('/posts', body, { doubles: true })
    return requests.at(-1)!.body
  }
  // Undoes `wrap` from the inside out: the body is JSON, its one member is encoded text, and that
  // text is JSON again.
  const unwrap = (body: unknown) => JSON.parse(decodeText(JSON.parse(body as string).obfuscated_data))

  // `toJson` drops `$$hashKey` because of its "$$", while the date becomes a string in
  // `JSON.stringify`.
  expect(unwrap(await send([1, { $$hashKey: 7, on: new Date(0) }]))).toEqual([1, { on: '1970-01-01T00:00:00.000Z' }])
  expect(await send()).toBeUndefined()
  const form = new FormData()
  // The very same object must arrive: turned into JSON, a form would lose its files.
  expect(await send(form)).toBe(form)
  // `write` asks for the role at each call, so the next body is already plain.
  RoleStore.replace(['HAS_DISABLE_DATA_OBFUSCATION'])
  expect(await send({ text: 'é' })).toBe('{"text":"é"}')
})

// Null and undefined vanish, but false is a value and stays. Without a style a list repeats its
// key as written and an object becomes JSON; with "brackets" the keys gain "[]" or "[city]".
test.each([
  [{ page: 1, query: undefined, ou: null, isOpen: false }, undefined, 'page=1&isOpen=false'],
  [{ 'levels[]': [1, 2], where: { city: 'Lyon' } }, undefined, 'levels[]=1&levels[]=2&where={"city":"Lyon"}'],
  [{ query: ['a', 'b'], where: { city: 'Lyon' } }, 'brackets', 'query[]=a&query[]=b&where[city]=Lyon'],
] as const)('parameters %j (%s) become %s', (params, style, expected) => {
  expect(decodeURIComponent(serializeParams(params, style))).toBe(expected)
})

test('a failure rejects with its status, also when its answer cannot be read', async () => {
  // Claims to be JSON but breaks off after its first character, so parsing throws.
  const broken = (status: number) => new Response('{', { status, headers: { 'content-type': 'application/json' } })
  answerRequests({
    'GET /refused': refuse(409, { message: 'TAKEN' }),
    'GET /bad': broken(502),
    'GET /half': broken(200),
  })
  await expect(Http.get('/refused')).rejects.toEqual({ status: 409, data: { message: 'TAKEN' } })
  // With a failed status `toData` gives null for the unreadable body and keeps the 502. With
  // status 200 it throws instead, and `attempt` falls back to status 0, as if no answer had come.
  await expect(Http.get('/bad')).rejects.toEqual({ status: 502, data: null })
  await expect(Http.get('/half')).rejects.toEqual({ status: 0, data: null })
  await expect(Http.get('/offline')).rejects.toEqual({ status: 0, data: null })
  // `attempt` counts down in `finally`; a failure that skipped this would leave the loading bars
  // running.
  expect(Http.pendingCount).toBe(0)
})

// A page in place of an answer proves no save, even with status 200, and white space or a comment
// before its first tag doesn't hide it. Plain words, an empty body and JSON sent as text/html do
// count.
test.each([
  ['<!DOCTYPE html>\n<html><title>Maintenance</title>', false],
  ['\n<!-- proxy -->\n<html lang="fr">', false],
  ['ok', true],
  ['', true],
  ['{"id":5}', true],
])('a save that is answered with %j', async (body, isStored) => {
  const changed = vi.fn()
  followChanges(['posts'], changed)
  const answer = () => new Response(body, { headers: { 'content-type': 'text/html' } })
  answerRequests({ 'PUT /posts/5': answer, 'GET /posts/5': answer })
  const saving = Http.put('/posts/5', {}, { changes: ['posts'] })
  if (isStored) await saving
  else await expect(saving).rejects.toMatchObject({ status: 502, data: null })
  // `send` notes changes after a success or a few refusals such as 404 and 409; 502 isn't among
  // them.
  expect(changed).toHaveBeenCalledTimes(isStored ? 1 : 0)
})

test.each([
  ['a page where the platform is there', '<!DOCTYPE html><title>404</title>', true, 403],
  ['a page where it is not', '<!DOCTYPE html><title>404</title>', false, 502],
  ['a few words, or none, where the platform is there', 'No slot', true, 403],
  ['a few words, or none, where it is not', '404 page not found', false, 502],
  ['JSON where it is not', '{"message":"no Route matched with those values"}', false, 502],
])('a refusal with %s', async (_case, body, isThere, status) => {
  const headers = { 'content-type': body.startsWith('{') ? 'application/json' : 'text/plain' }
  const answer = () => new Response(body, { status: 403, headers })
  const answers = { 'GET /posts/5': answer, 'DELETE /posts/5': answer }
  // The 403 stands if neither address answers, or if the second one refuses with 401. It turns
  // into 502 once both bring the same foreign answer as the request itself.
  const signs = isThere
    ? [{}, { 'GET /sso_configs': answer, 'GET /user/information': refuse(401) }]
    : [{ 'GET /sso_configs': answer, 'GET /user/information': answer }]
  for (const sign of signs) {
    answerRequests({ ...answers, ...sign })
    await expect(Http.get('/posts/5')).rejects.toMatchObject({ status })
    await expect(Http.delete('/posts/5')).rejects.toMatchObject({ status })
  }
})

test('a single page that refuses is not believed, unless it comes again or nobody waits for it', async () => {
  const page = new Response('<!DOCTYPE html><title>404</title>', { status: 404 })
  const answers: unknown[] = []
  const next = () => {
    const answer = answers.shift()
    return typeof answer === 'function' ? answer() : answer
  }
  const requests = answerRequests({ 'DELETE /posts/5': next, 'GET /posts/5': next, 'POST /posts': next })
  // Each call meets the page first and the record on its second try, which makes four requests.
  answers.push(page, { id: 5 }, page, { id: 5 })
  expect([await Http.get('/posts/5'), await Http.delete('/posts/5')]).toEqual([{ id: 5 }, { id: 5 }])
  // A second refusal counts whether it is the page again or JSON: two more requests per round,
  // eight so far.
  for (const last of [page, refuse(404)]) {
    answers.push(page, last)
    await expect(Http.delete('/posts/5')).rejects.toMatchObject({ status: 404 })
  }
  expect(requests).toHaveLength(8)
  answers.push(page)
  await expect(Http.post('/posts', {}, { doubles: true })).rejects.toMatchObject({ status: 404 }) // it may be stored all the same
  // The person changes while the request is under way, so `hear` doesn't repeat it: a deletion
  // must not go out in the next one's name.
  answers.push(() => (User.setIsLoggedIn(!User.isLoggedIn()), page))
  await Http.delete('/posts/5').catch(() => {})
  answers.push(page, { id: 5 })
  await expect(Http.get('/posts/5', { isOptional: true })).rejects.toMatchObject({ status: 404 })
  // Eight, and one each for the post, the deletion and the optional read. The last `{ id: 5 }` is
  // never fetched.
  expect(requests).toHaveLength(11)
})

// An `error` beside an `id` belongs to the record, an empty one says nothing, and numbers are
// counts: none of these is a refusal.
test.each([
  [{ error: 'TAKEN' }, true],
  [{ success: false, message: 'Non', data: [] }, true],
  [{ error: true, translate: 'TAKEN', totalRewards: 0 }, true],
  [{ status: 'error', message: 'Ce titre est déjà pris.' }, true],
  [{ status: 'VALIDATED', message: 'Envoyée' }, false],
  [{ id: 5, status: 'error', message: 'Un envoi qui a échoué' }, false],
  [{ error: '', success: true }, false],
  [{ id: 5, title: 'Fours', error: 'Le texte des erreurs' }, false],
  [{ success: 12, error: 2 }, false],
])('a write that is answered with %j and status 200', async (data, isRefused) => {
  answerRequests({ 'POST /posts': data, 'GET /posts': data })
  const read = expect(Http.post('/posts', {}, { doubles: true }))
  await (isRefused ? read.rejects.toEqual({ status: 400, data }) : read.resolves.toEqual(data))
  // `trustsStatus` skips `checkStored`, and reads never go through it, so both return the same
  // data untouched.
  expect(await Http.post('/posts', {}, { doubles: true, trustsStatus: true })).toEqual(data)
  expect(await Http.get('/posts')).toEqual(data)
})

test('failures reach the common handler, but not those of a person who has left', async () => {
  const told = vi.fn()
  Http.handleFailures(told)
  // Signing in or out before the answer makes `isSame()` false in `send`, which then throws
  // without calling the handler.
  answerRequests({ 'GET /slow': () => (User.setIsLoggedIn(!User.isLoggedIn()), refuse(401)) })
  await Http.get('/offline', { ignoreInterceptor: true }).catch(() => {})
  await Http.get('/slow').catch(() => {})
  expect(told).not.toHaveBeenCalled()
  // Proves that the handler is in place; otherwise the silence above would mean nothing.
  await Http.get('/offline').catch(() => {})
  expect(told).toHaveBeenCalledOnce()
})

test('a failure is told unless its caller has words of its own, through however many calls', async () => {
  vi.useFakeTimers()
  const told: string[] = []
  // `send` calls the handler before it throws, so `quietly` hasn't marked the failure yet. Only a
  // check put off by `later` sees the mark.
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(`${failure.status}`)))
  answerRequests({ 'GET /told': refuse(500), 'PUT /own': refuse(409) })
  // Lets the failure pass through as the same object. A wrapper that threw a new error would lose
  // the claim, which hangs on the object's identity.
  const save = async () => {
    await Http.put('/own')
    return 'saved'
  }
  await Promise.allSettled([Http.get('/told'), quietly(save()).catch(() => 'own words')])
  vi.runAllTimers()
  expect(told).toEqual(['500'])
  vi.useRealTimers()
})

test('requests name the assisted person, to the platform only', async () => {
  const requests = answerRequests({ 'GET /posts': [], 'GET /elsewhere': [] })
  User.switch = 'lea@demo.test'
  await Http.get('/posts')
  await Http.get('https://other.test/elsewhere')
  User.switch = null
  expect(requests.map(({ url, headers }) => [url.origin, headers['X-Switch-User']])).toEqual([
    [new URL(Config.apiUrl).origin, 'lea%40demo.test'],
    ['https://other.test', undefined],
  ])
})

test('what the page has asked for ahead answers once, and never the next person', async () => {
  const requests = answerRequests({ 'GET /posts': 'new' })
  // The text is still JSON, quotes included; `toData` parses it like an answer from the network.
  const ahead = () => Promise.resolve({ status: 200, isOk: true, isJson: true, text: '"ahead"' })
  const read = async () => await Http.get('/posts')
  vi.spyOn(performance, 'now').mockReturnValue(500) // answers sent ahead count for ten seconds only
  window.answersAhead = new Map([[toKey('GET', `${Config.apiUrl}/posts`), ahead()]])
  // The first read uses up the answer sent ahead, so only the second one reaches the server.
  expect([await read(), await read(), requests.length]).toEqual(['ahead', 'new', 1])
  window.answersAhead.set(toKey('GET', `${Config.apiUrl}/posts`), ahead())
  await Session.softLogout()
  expect(await read()).toBe('new')
})

const cache = getCache('posts')
const cached = (page: number) => Http.get<number>('/posts', { cache, params: { page } })

test('cached answers are shared, expire after ten minutes, and the least recently used gives way', async () => {
  vi.useFakeTimers()
  const requests = answerRequests({ 'GET /posts': ({ url }: { url: URL }) => Number(url.searchParams.get('page')) })
  // The second call comes before the first is answered and joins it: one request for two callers.
  const [one, same] = await Promise.all([cached(1), cached(1)])
  expect([one, same, requests.length]).toEqual([1, 1, 1])

  for (let page = 2; page <= 30; page++) await cached(page)
  // Using page 1 again makes it the newest of thirty entries, which leaves page 2 to give way.
  // Requests so far: 1 + 29, and page 31 makes 31.
  await cached(1)
  await cached(31) // the oldest entry, page 2, is dropped
  expect(requests).toHaveLength(31)
  await cached(1)
  expect(requests).toHaveLength(31)
  await cached(2)
  expect(requests).toHaveLength(32)

  vi.advanceTimersByTime(600000)
  await cached(1)
  expect(requests).toHaveLength(33)
  vi.useRealTimers()
})

test('an answer that was asked for before the cache was emptied is not kept, nor is a failure', async () => {
  const release: ((answer: unknown) => void)[] = []
  answerRequests({ 'GET /posts': () => new Promise((resolve) => release.push(resolve)) })
  const early = cached(1)
  clearCaches()
  const late = cached(1)
  // Requests leave only after some asynchronous steps, so the resolvers aren't there at once. They
  // stand in the order of the calls.
  await vi.waitFor(() => expect(release).toHaveLength(2))
  release[1]('new')
  expect(await late).toBe('new')
  // The older answer comes last, the order in which it could overwrite the newer one. Its own
  // caller still gets it.
  release[0]('old')
  expect(await early).toBe('old')
  expect(await cached(1)).toBe('new')

  const failing = answerRequests({ 'GET /posts': refuse(500) })
  await cached(2).catch(() => {})
  await cached(2).catch(() => {})
  expect(failing).toHaveLength(2)
})

test('a value stays one part of the path, whoever wrote it', () => {
  const addresses = [7, 'a b', '../../user/information?token=x#', '..', '.'].map(
    (id) => apiPath`/categories/${id}/posts`,
  )
  // "/categories/7/posts" splits into four, counting the empty part before the first slash. A bare
  // ".." would be resolved away and leave two; `apiPath` puts a slash before it, and encoded as
  // "%2F.." it stays one part.
  const paths = addresses.map((address) => new URL(address, 'https://a.example').pathname.split('/').length)
  expect(addresses.slice(0, 2)).toEqual(['/categories/7/posts', '/categories/a%20b/posts'])
  expect(paths).toEqual([4, 4, 4, 4, 4])
  // Behind the "?" values go in as they are: encoded again, "%2C" would become "%252C".
  expect(apiPath`/posts/table/${7}?filters=${'a%2Cb'}`).toBe('/posts/table/7?filters=a%2Cb')
})
