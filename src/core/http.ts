/**
 * How to call the server: `Http.get`, `post`, `put`, `patch` and `delete` return the data. A failure rejects with
 * `{ status, data }`, and is told once, by the request layer. Whoever shows it in another way, never a service, wraps
 * the call in `quietly`. What a refusal means stands in `./refusals`.
 *
 * - Say what the client relies on in an answer: `Http.get('/posts/all', { reads: feedShape })` (`./answerShapes`). One
 *   that can't be read fails like a cut line.
 * - Keep answers: `{ cache: getCache(subject) }`. A write names what it makes stale: `{ changes: ['posts'] }`
 *   (`./changes`).
 * - A write counts once, and gets there (`./sending/delivery`): its promise stays open, and its form waits, until somebody knows
 *   what became of it. Where nobody can find out, `doubles` decides whether people look first or just press again.
 *   `mayRepeat` is for writes that nobody waits for.
 * - What was joined with a stored record goes out by `sendFresh` (`./sending/writes`), or it would undo others' changes.
 * - A write is its writer's own: whatever a request or a file still waits for ends when somebody else signs in, here or
 *   in another window. What waits for anything else (a timer, a queue, several records in a row) asks `watchPerson()`
 *   (`./user/person`) before it writes. Open questions go by themselves.
 */
import { reactive } from 'vue'
import { withoutKeys } from './addressKeys'
import { askWithRetries } from './sending/busy'
import type { Cache } from './cache'
import { checkStored } from './sending/checkStored'
import { noteChanges, type Subject } from './changes'
import { Config } from './config/config'
import { Connection } from './sending/connection'
import { encodeText } from './encoders'
import { runAll, wait } from './later'
import { parseRecords, readAs, withUnread, type Shape } from './answerShapes'
import { closed, type Outdated } from './sending/outcomes'
import { loadPart } from './parts'
import { readWhole, takeAnswer, type WholeAnswer } from './start/answersAhead'
import { person, watchPerson } from './user/person'
import { getSending, nameWrite } from './sending/writes'

export interface Answer<Data> {
  status: number
  data: Data
  isCached?: boolean
  /** As it came: what a cache keeps, so that nobody writes large answers anew. */
  json?: string
}

/** What has become of a request. The status is 0 when no readable answer came. */
export interface Outcome<Data> extends Answer<Data>, Partial<Outdated> {
  isOk: boolean
  isUndone?: boolean
  mayBeDone?: string
  kind?: ErrorBody['kind']
}

/** What every failed call rejects with. The status is 0 when no readable answer came. */
export interface ErrorBody {
  status: number
  data?: { message?: string; error?: string; [key: string]: unknown } | string | null
  /**
   * Something new may have been stored all the same, and nobody can find out: the key of a text that says where to look
   * before one tries again.
   */
  mayBeDone?: string
  /** What was refused: the same status means something else for each. Absent for what was read or added. */
  kind?: 'change' | 'deletion'
}

export interface RequestOptions {
  cache?: Cache | false
  params?: Record<string, unknown>
  /** Writes list keys with "[]" and object members as "key[member]". */
  paramSerializer?: 'brackets'
  /** The caller handles every failure itself, also a lost session. */
  ignoreInterceptor?: boolean
  /** Sends the body without encoding it, for the few addresses that can't decode it. */
  isPlain?: boolean
  /** Nobody waits for an answer any more. A write that has not left, or not arrived, is withdrawn. */
  signal?: AbortSignal
  /** The status alone says whether it has worked: the answer may be anything, also an account of errors. */
  trustsStatus?: boolean
  /** A read shows right after whether it has worked: any answer will do, also a page, or a redirect to one. */
  isProven?: boolean
  /** Nothing waits for it while the server is busy, nor to learn who has refused it. */
  isOptional?: boolean
  /** Asked with each letter that somebody types: while the server is busy, only the newest is asked again. */
  isTyped?: boolean
  /** What a write makes stale. */
  changes?: Subject[]
  /** The browser sends it even if the page is closed meanwhile. */
  keepalive?: boolean
  /** Sent twice, it does no harm: nobody waits to learn whether it has arrived. */
  mayRepeat?: boolean
  /**
   * Done once more, it would be there twice: a new record, a message to somebody, points. Nobody may press again then
   * before they have looked. A key says where, if that isn't plain (`mayBeDone`).
   */
  doubles?: boolean | string
  /** Its sender keeps it in the browser: it goes out from the next page if this one is closed. */
  isKept?: boolean
  /** What a decision rests on: `see` (`services/decisions`). The server refuses it if the record has changed since. */
  seen?: string
}

export interface ReadOptions<Data> extends RequestOptions {
  /** What the client relies on in the answer (`core/answerShapes`). */
  reads?: Shape<Data>
}

/** Some add a record, others set a state: only who writes the call knows. */
type PostOptions<Data> = ReadOptions<Data> & ({ doubles: boolean | string } | { mayRepeat: true })

interface SendOptions<Data> extends ReadOptions<Data> {
  body?: BodyInit | null
  isJson?: boolean
  /** The id of a write, for servers that know ids (`./sending/writes`). */
  write?: string
}

/** Nobody presses anything before the first screen. */
const loadDelivery = () => import('./sending/delivery')

export type Method = 'GET' | 'DELETE' | 'POST' | 'PUT' | 'PATCH'
type FailureHandler = (failure: ErrorBody) => void

/** The server's message for a failure: a key of the catalogue, or a text from another program. */
export const getSentMessage = ({ data }: ErrorBody) => (data as { message?: string } | null)?.message

/** Failures that the caller handles: no general message is shown for them. */
const claimed = new WeakSet<object>()
export const isClaimed = (failure: ErrorBody) => claimed.has(failure)

/**
 * Marks failures that the caller handles itself, so that no general message is shown. `isExpected` limits this to some
 * of them. Wrap the call at once, before its answer comes: `quietly(Posts.delete(id))`.
 */
export function quietly<Value>(answer: Promise<Value>, isExpected = (_failure: ErrorBody) => true) {
  answer.catch((failure) => {
    if (failure && typeof failure === 'object' && isExpected(failure)) claimed.add(failure)
  })
  return answer
}

/** The person may not see what was asked for, or it no longer exists. */
export const isRefused = (failure: { status: number } | null) => [403, 404, 410].includes(failure?.status ?? 0)

/**
 * An address of the server that holds values: apiPath`/posts/${id}`. Each value stays one part of the path, whatever is
 * in it: it may come from a link that somebody else has written.
 */
export function apiPath({ raw }: TemplateStringsArray, ...values: unknown[]) {
  let address = raw[0]
  values.forEach((value, index) => {
    const text = String(value)
    // Browsers resolve "." and "..", also when they are encoded.
    const part = /^\.{1,2}$/.test(text) ? `/${text}` : text
    address += (address.includes('?') ? text : encodeURIComponent(part)) + raw[index + 1]
  })
  return address
}

const isMissing = (value: unknown) => value === undefined || value === null

export function serializeParams(params: Record<string, unknown> = {}, style?: 'brackets') {
  const query = new URLSearchParams()
  const add = (key: string, value: unknown) => {
    if (isMissing(value)) return
    if (value instanceof Date) query.append(key, value.toISOString())
    else query.append(key, typeof value === 'object' ? toJson(value)! : withoutKeys(String(value)))
  }
  for (const [key, value] of Object.entries(params)) {
    if (Array.isArray(value)) value.forEach((each) => add(style ? `${key}[]` : key, each))
    else if (style && value && typeof value === 'object' && !(value instanceof Date))
      Object.entries(value).forEach(([member, each]) => add(`${key}[${member}]`, each))
    else add(key, value)
  }
  return query.toString()
}

/**
 * Leaves out members whose names begin with "$$", as only the client uses them, and the keys to people's files from all
 * texts.
 */
export const toJson = (value: unknown): string | undefined =>
  JSON.stringify(value, (key, member) => {
    if (key.startsWith('$$')) return undefined
    return typeof member === 'string' ? withoutKeys(member) : withUnread(member)
  })

const isRaw = (body: unknown): body is BodyInit =>
  typeof body !== 'object' || body instanceof Blob || body instanceof FormData || body instanceof ArrayBuffer

const addQuery = (address: string, query: string) =>
  query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address

export const resolveAddress = (address: string, { params, paramSerializer }: RequestOptions = {}) =>
  addQuery(address.startsWith('/') ? Config.apiUrl + address : address, serializeParams(params, paramSerializer))

const isMarkup = (text: string) => /^\s*</.test(text)

const parse = (text: string) => (text ? parseRecords(text) : null)

const readText = <Data>(text: string, { reads }: ReadOptions<Data>): Data =>
  reads ? readAs(reads, parse(text)) : parse(text)

/** Fails for what is no answer. */
export function toData<Data>(
  { status, text, isJson, isOk }: WholeAnswer,
  options: SendOptions<Data> = {},
  method: Method = 'POST',
) {
  if (status === 413 && options.body instanceof FormData) return { error: 'REFUSED_FILE_SIZE' }
  if (options.isProven && isMarkup(text)) return undefined
  if (isOk && method !== 'GET' && !options.trustsStatus) checkStored(text)
  if (isOk && method === 'GET' && (isJson || options.reads)) return readText(text, options)
  if (!isJson) return text
  try {
    const data = parse(text)
    // What answers a write has been stored, whatever it says.
    return isOk ? (options.reads?.read(data) ?? data) : data
  } catch (error) {
    if (isOk) throw error
    return null // the status alone says enough
  }
}

class HttpService {
  /** Requests sent and not yet answered; the loading bars show it. */
  pendingCount = 0
  /** Of a request without a readable answer, also of an upload: see `./page/gateway`. */
  findReason = async <Failed extends { status: number }>(failed: Failed, _address: string, _isByItself = false) =>
    failed
  /** Also called for failed uploads. */
  onFailure: FailureHandler = () => {}

  async get<Data>(address: string, options: ReadOptions<Data> = {}) {
    return (await this.getAnswer<Data>(address, options)).data
  }

  /** Returns the status with the data. */
  getAnswer<Data>(address: string, options: ReadOptions<Data> = {}): Promise<Answer<Data>> {
    const target = resolveAddress(address, options)
    const ask = () => this.send<Data>('GET', target, options)
    return options.cache ? options.cache.get(target, ask, (json) => readText(json, options)) : ask()
  }

  delete<Data>(address: string, options: ReadOptions<Data> = {}) {
    return this.write<Data>('DELETE', address, undefined, options)
  }

  post<Data>(address: string, body: unknown, options: PostOptions<Data>) {
    return this.write<Data>('POST', address, body, options)
  }

  put<Data>(address: string, body?: unknown, options: ReadOptions<Data> = {}) {
    return this.write<Data>('PUT', address, body, options)
  }

  patch<Data>(address: string, body?: unknown, options: ReadOptions<Data> = {}) {
    return this.write<Data>('PATCH', address, body, options)
  }

  /** Sets what happens to every failed request. The handler checks `isClaimed` before it shows a message. */
  handleFailures(handler: FailureHandler) {
    this.onFailure = handler
  }

  /** Headers that name the assisted person; uploads with progress send them too. */
  getSenderHeaders(address: string): Record<string, string> {
    const { switch: assisted } = person
    return assisted && address.startsWith(Config.apiUrl) ? { 'X-Switch-User': encodeURIComponent(assisted) } : {}
  }

  /** Counts a request as under way until the returned function is called. */
  countRequest() {
    this.pendingCount++
    return () => {
      this.pendingCount--
    }
  }

  /**
   * What the server has answered to a write: null if that has never arrived, undefined if nothing proves that. This waits
   * for the platform itself.
   */
  async findAnswer<Data>(write: string) {
    return (await loadPart(loadDelivery)).findAnswer<Data>(this, write)
  }

  /** For what finds out how a request has ended, or a session. */
  ask(path: string) {
    const address = resolveAddress(path)
    const headers = this.getSenderHeaders(address)
    return this.hear(() => this.fetchWhole(address, { credentials: 'include', headers }))
  }

  /**
   * What comes from a proxy in place of the platform means the same as its 502: `checkOwn` (`./sending/delivery`). A single
   * refusal that isn't JSON may be one, too: it counts once the same request brings it again.
   */
  async hear(
    ask: () => Promise<WholeAnswer>,
    { isProven, isOptional, signal }: RequestOptions = {},
    isBelieved = false,
  ): Promise<WholeAnswer> {
    const isSame = watchPerson()
    const whole = await ask()
    const mayBeForeign = whole.isOk ? !isProven && isMarkup(whole.text) : !isOptional && isRefused(whole)
    if (mayBeForeign) await (await loadPart(loadDelivery)).checkOwn(whole)
    if (!mayBeForeign || whole.isOk || whole.isJson || isBelieved) return whole
    await wait(2000)
    return isSame() && !signal?.aborted ? this.hear(ask, { isProven, signal }, true) : whole
  }

  private async fetchWhole(address: string, request: RequestInit) {
    // Whatever the server allows: what the browser has kept is out of date, or another person's.
    const { losses } = Connection
    const answer = await fetch(address, { cache: 'no-store', ...request })
    if (address.startsWith(Config.apiUrl)) Connection.noteAnswer(losses)
    return readWhole(answer)
  }

  private async write<Data>(method: Method, address: string, body: unknown, options: ReadOptions<Data>) {
    const isPlain = options.isPlain || person.hasRole('HAS_DISABLE_DATA_OBFUSCATION')
    const wrap = (value: object) => (isPlain ? value : { obfuscated_data: encodeText(toJson(value)!) })
    const isJson = !isRaw(body) && !isMissing(body)
    const payload = isJson
      ? toJson(wrap(body as object))
      : typeof body === 'string'
        ? withoutKeys(body)
        : (body as BodyInit)
    const target = resolveAddress(address, options)
    const request = { ...options, body: payload, isJson }
    if (!target.startsWith(Config.apiUrl)) return (await this.send<Data>(method, target, request)).data
    if (!person.isStillHere()) throw closed

    return (await this.send<Data>(method, target, { ...request, write: nameWrite(body) })).data
  }

  private async send<Data>(method: Method, address: string, options: SendOptions<Data>): Promise<Answer<Data>> {
    const isSame = watchPerson()
    const isSignedIn = Boolean(person.getUserObject())
    const { signal, changes, reads } = options
    const { isOk, ...answer } = await this.settle<Data>(method, address, options)
    // What somebody else has deleted or decided is stale here too, and so is what may have been changed.
    if (changes && (isOk || answer.mayBeDone || [403, 404, 409, 410].includes(answer.status))) noteChanges(changes)
    // Another person may have signed in since: neither its failure nor what its sender wanted next concerns them.
    if (isSignedIn && !isSame()) throw { ...closed, isDone: isOk && method !== 'GET' }
    if (isOk) return method === 'GET' || !reads ? answer : { ...answer, data: reads.read(answer.data) ?? answer.data }
    if (!signal?.aborted && isSame() && !options.ignoreInterceptor) runAll([() => this.onFailure(answer as ErrorBody)])
    throw answer
  }

  private async settle<Data>(method: Method, address: string, options: SendOptions<Data>): Promise<Outcome<Data>> {
    const isOwn = method !== 'GET' && address.startsWith(Config.apiUrl)
    const sending = { ...getSending(), ...options, method } // asked before this waits for anything
    const attempt = () => this.attempt<Data>(method, address, options)
    const isFollowed = isOwn && !options.mayRepeat && !options.keepalive
    const delivery = isFollowed && (await loadPart(loadDelivery).catch(() => null))
    return delivery ? delivery.deliver(this, attempt, sending) : attempt()
  }

  private async attempt<Data>(method: Method, address: string, options: SendOptions<Data>): Promise<Outcome<Data>> {
    const end = this.countRequest()
    const { signal, keepalive, body, isJson, write, seen, isProven, mayRepeat } = options
    const headers = { ...(isJson && { 'Content-Type': 'application/json' }), ...this.getSenderHeaders(address) }
    const redirect = isProven ? 'manual' : 'follow'
    const request = { method, body, headers, credentials: 'include', keepalive, redirect } as const
    // In the address: a server on another origin would have to consent to a header of our own.
    const target = write ? addQuery(address, serializeParams({ write, seen })) : address
    // A write that has left may arrive, whatever its sender wants by now.
    const ask = () =>
      this.hear(
        async () =>
          takeAnswer(method, address) ?? this.fetchWhole(target, method === 'GET' ? { ...request, signal } : request),
        options,
        !write && !['GET', 'DELETE'].includes(method), // it may have been stored, and would be twice
      )
    const askInSession = async () => {
      const isSame = watchPerson()
      const answer = await ask()
      // Signing in, out and on are what `Session` does itself. Nothing is written in the next one's name.
      const mayGoOn = method === 'GET' || (isSame() && !options.ignoreInterceptor)
      const isOver = answer.status === 401 && person.isLoggedIn() && mayGoOn
      return isOver && address.startsWith(Config.apiUrl)
        ? (await loadPart(loadDelivery)).goOn(this, ask, answer)
        : answer
    }
    try {
      const whole = await askWithRetries(askInSession, method, address, options)
      const { status, isOk, isUndone, isJson, text } = whole
      const data = toData<Data>(whole, options, method) as Data
      return { status, isOk, isUndone, data, ...(isOk && isJson && { json: text }) }
    } catch (error) {
      const { status = 0, data = null } = Object(error) as Partial<ErrorBody>
      const outcome = { isOk: false, status, data: data as Data }
      return signal?.aborted ? outcome : this.findReason(outcome, address, method === 'GET' || mayRepeat)
    } finally {
      end()
    }
  }
}

export const Http = reactive(new HttpService()) as HttpService
