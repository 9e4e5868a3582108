import { reactive } from 'vue'
import type { Cache } from './cache'
import { Config } from './config/config'
import { encodeText } from './encoders'
import { parseRecords } from './records'
import { readWhole, takeAnswer, type WholeAnswer } from './start/ahead'
import { person } from './user/person'

export interface Answer<Data> {
  status: number
  data: Data
  isCached?: boolean
}

/** What every failed call rejects with; status 0 when no readable answer came. */
export interface ErrorBody {
  status: number
  data?: { message?: string; error?: string; [key: string]: unknown } | string | null
}

export interface RequestOptions {
  cache?: Cache | false
  params?: Record<string, unknown>
  /** Writes list keys with "[]" and object members as "key[member]". */
  paramSerializer?: 'brackets'
  /** The caller deals with every failure itself, a lost session included. */
  ignoreInterceptor?: boolean
  /** An object goes as it is, for the few addresses that can't unwrap it. */
  isPlain?: boolean
  signal?: AbortSignal
  /** The browser sends it even if the page is closed meanwhile. */
  keepalive?: boolean
}

type Method = 'GET' | 'DELETE' | 'POST' | 'PUT' | 'PATCH'
type FailureHandler = (failure: ErrorBody) => void

/** The server's own word for a failure: a key of the catalogue, or what a program has answered. */
export const getSentMessage = ({ data }: ErrorBody) => (data as { message?: string } | null)?.message

/** Failures that somebody tells in words of their own, or that nobody need know of. */
const claimed = new WeakSet<object>()
export const isClaimed = (failure: ErrorBody) => claimed.has(failure)

/**
 * For callers that deal with a failure themselves, or with some; all others are told by the request layer. Wrap the
 * call, so that it is known before the answer: `quietly(Posts.delete(id))`.
 */
export function quietly<Value>(answer: Promise<Value>, isExpected = (_failure: ErrorBody) => true) {
  answer.catch((failure) => {
    if (failure && typeof failure === 'object' && isExpected(failure)) claimed.add(failure)
  })
  return answer
}

/** The reader may not, or no longer, see what was asked for. */
export const isRefused = (failure: ErrorBody | null) => [403, 404].includes(failure?.status ?? 0)

const isMissing = (value: unknown) => value === undefined || value === null

export function serializeParams(params: Record<string, unknown> = {}, style?: 'brackets') {
  const query = new URLSearchParams()
  const add = (key: string, value: unknown) => {
    if (isMissing(value)) return
    if (value instanceof Date) query.append(key, value.toISOString())
    else query.append(key, typeof value === 'object' ? toJson(value)! : String(value))
  }
  for (const [key, value] of Object.entries(params)) {
    if (Array.isArray(value)) value.forEach((each) => add(style ? `${key}[]` : key, each))
    else if (style && value && typeof value === 'object' && !(value instanceof Date))
      Object.entries(value).forEach(([member, each]) => add(`${key}[${member}]`, each))
    else add(key, value)
  }
  return query.toString()
}

/** Members whose names begin with "$$" belong to the client. */
export const toJson = (value: unknown): string | undefined =>
  JSON.stringify(value, (key, member) => (key.startsWith('$$') ? undefined : member))

const isRaw = (body: unknown): body is BodyInit =>
  typeof body !== 'object' || body instanceof Blob || body instanceof FormData || body instanceof ArrayBuffer

export function resolveAddress(address: string, { params, paramSerializer }: RequestOptions = {}) {
  const base = address.startsWith('/') ? Config.apiUrl + address : address
  const query = serializeParams(params, paramSerializer)
  return query ? `${base}${base.includes('?') ? '&' : '?'}${query}` : base
}

function toData({ text, isJson, isOk }: WholeAnswer) {
  if (!isJson) return text
  try {
    return text ? parseRecords(text) : null
  } catch (error) {
    if (isOk) throw error
    return null // the status alone says enough
  }
}

class HttpService {
  /** Requests sent and not yet answered; the loading bars show it. */
  pendingCount = 0
  /** Also told of failed uploads. */
  onFailure: FailureHandler = () => {}

  async get<Data>(address: string, options: RequestOptions = {}) {
    return (await this.getAnswer<Data>(address, options)).data
  }

  /** For the few who need to know where the answer came from. */
  getAnswer<Data>(address: string, options: RequestOptions = {}): Promise<Answer<Data>> {
    const target = resolveAddress(address, options)
    const ask = () => this.send<Data>('GET', target, undefined, options)
    return options.cache ? options.cache.get(target, ask) : ask()
  }

  async delete<Data>(address: string, options: RequestOptions = {}) {
    return (await this.send<Data>('DELETE', resolveAddress(address, options), undefined, options)).data
  }

  post<Data>(address: string, body?: unknown, options: RequestOptions = {}) {
    return this.write<Data>('POST', address, body, options)
  }

  put<Data>(address: string, body?: unknown, options: RequestOptions = {}) {
    return this.write<Data>('PUT', address, body, options)
  }

  patch<Data>(address: string, body?: unknown, options: RequestOptions = {}) {
    return this.write<Data>('PATCH', address, body, options)
  }

  /** What happens to failures that their callers don't deal with alone; whoever tells them asks `isClaimed` first. */
  handleFailures(handler: FailureHandler) {
    this.onFailure = handler
  }

  /** What names the sender beside the cookie; uploads with progress send it too. */
  getSenderHeaders(address: string): Record<string, string> {
    const { switch: assisted } = person
    return assisted && address.startsWith(Config.apiUrl) ? { 'X-Switch-User': encodeURIComponent(assisted) } : {}
  }

  /** Counts a request in flight; the result ends it. */
  countRequest() {
    this.pendingCount++
    return () => {
      this.pendingCount--
    }
  }

  private async write<Data>(method: Method, address: string, body: unknown, options: RequestOptions) {
    const isPlain = options.isPlain || person.hasRole('HAS_DISABLE_DATA_OBFUSCATION')
    const wrap = (value: object) => (isPlain ? value : { obfuscated_data: encodeText(toJson(value)!) })
    const payload = isMissing(body) || isRaw(body) ? (body as BodyInit) : toJson(wrap(body as object))
    const isJson = !isRaw(body) && !isMissing(body)
    return (await this.send<Data>(method, resolveAddress(address, options), payload, options, isJson)).data
  }

  private async send<Data>(
    method: Method,
    address: string,
    body: BodyInit | null | undefined,
    options: RequestOptions,
    isJson = false,
  ): Promise<Answer<Data>> {
    const end = this.countRequest()
    const { generation } = person
    const headers = { ...(isJson && { 'Content-Type': 'application/json' }), ...this.getSenderHeaders(address) }
    try {
      const { signal, keepalive } = options
      const request = { method, body, headers, credentials: 'include', signal, keepalive } as const
      const whole = await (takeAnswer(method, address) ?? fetch(address, request).then(readWhole))
      const answer = { status: whole.status, data: toData(whole) }
      if (whole.isOk) return answer
      throw answer
    } catch (error) {
      const isAnswer = error !== null && typeof error === 'object' && 'status' in error
      const failure = isAnswer ? (error as ErrorBody) : { status: 0, data: null }
      // What failed for the person before doesn't concern who is at the screen now.
      const isWanted = !options.signal?.aborted && generation === person.generation
      if (isWanted && !options.ignoreInterceptor) this.onFailure(failure)
      throw failure
    } finally {
      end()
    }
  }
}

export const Http = reactive(new HttpService()) as HttpService
