import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import { promisify } from 'node:util'
import cookie from '@fastify/cookie'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { day, hour, minute } from './dates'
import { type People, type Person, asAssisted, hasRole } from './records/people'
import { refuse } from './answers'
import type { Collection, Store } from './store'

declare module 'fastify' {
  interface FastifyRequest {
    /** The signed-in person, or the one whom they assist. Without a session, the request is refused with 401. */
    user: Person
    /** The same person, or null for a visitor. */
    visitor: Person | null
    /** The person who signed in, even while they assist somebody. */
    sender: Person | null
    session: Session | null
  }
  interface FastifyContextConfig {
    open?: boolean
    roles?: string[]
    download?: boolean
  }
}

interface Session {
  id: string
  personId: number
  expiresAt: number
  /** The person signed in with a link from an e-mail, so they can set a password without the old one. */
  byLink?: boolean
}

/** A start of the client. */
export interface Connection {
  id: number
  personId: number
  at: string
  is_mobile: boolean
  application_version?: string
  mobile_os?: string
}

interface Token {
  id: string
  kind: TokenKind
  personId: number
  expiresAt: number
  /** In which somebody got it: signing out there ends it. */
  sessionId?: string
}

const lifetimes = {
  identity: 5 * minute,
  connection: hour,
  reset: hour,
  validation: 3 * day,
  refresh: 60 * day,
  download: 7 * day,
}
type TokenKind = keyof typeof lifetimes

interface Credentials {
  id: number
  hash: string
  /** Of the passwords before, the latest first. */
  earlier?: string[]
  setAt?: number
  /** The person must choose a new password before they can sign in. */
  expired?: boolean
}

/** To prove that one is somebody, such as by a password. */
interface Attempts {
  wrong: number
  /** When the wrong ones are forgotten. */
  until: number
  open: Set<Promise<boolean>>
}

const sessionLifetime = 30 * day
const pause = 30 * minute
export const cookieName = 'quorvel_session'
const digest = (secret: string) => createHash('sha256').update(secret).digest('base64url')
const secret = () => randomBytes(32).toString('base64url')
const derive = promisify<string, Buffer, number, Buffer>(scrypt)

export async function hashPassword(password: string) {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${(await derive(password, salt, 32)).toString('base64url')}`
}

async function verify(password: string, hash: string) {
  const [salt, key] = hash.split('.').map((part) => Buffer.from(part, 'base64url'))
  return timingSafeEqual(await derive(password, salt, 32), key)
}

/** Sessions, passwords, and the tokens in e-mails. Only hashes of cookies and tokens are stored. */
export class Sessions {
  private readonly sessions: Collection<Session>
  private readonly tokens: Collection<Token>
  private readonly credentials: Collection<Credentials>
  private readonly attempts = new Map<string, Attempts>()

  constructor(
    store: Store,
    private readonly people: People,
    private readonly clock: () => number,
  ) {
    this.sessions = store.collection('sessions')
    this.tokens = store.collection('tokens')
    this.credentials = store.collection('credentials')
    this.whenEnded((id) => this.tokens.removeWhere(({ kind, sessionId }) => kind === 'download' && sessionId === id))
  }

  start(reply: FastifyReply, person: Person, byLink = false) {
    if (isEmbedded(reply.request) || isFromOtherPage(reply.request.headers)) refuse(403)
    // Without its cookie, the same answer is worth nothing.
    if (reply.request.write) reply.request.write.isKept = false
    const { key, session } = this.open(person, byLink)
    reply.request.session = session
    reply.setCookie(cookieName, key, { ...cookieOptions, maxAge: sessionLifetime / 1000 })
  }

  /** Whoever has the key in their cookie is signed in as this person. */
  open(person: Person, byLink = false) {
    const key = secret()
    this.sessions.removeWhere((session) => session.expiresAt < this.clock())
    const expiresAt = this.clock() + sessionLifetime
    return { key, session: this.sessions.insert({ id: digest(key), personId: person.id, expiresAt, byLink }) }
  }

  /** The session of whoever asks goes on. Returns false if there is none. */
  renew({ session, cookies, sender }: FastifyRequest, reply: FastifyReply) {
    if (!session || !sender) return false
    this.sessions.update(session.id, { expiresAt: this.clock() + sessionLifetime })
    reply.setCookie(cookieName, cookies[cookieName]!, { ...cookieOptions, maxAge: sessionLifetime / 1000 })
    return true
  }

  end(request: FastifyRequest, reply: FastifyReply) {
    const { id } = request.session ?? {}
    if (id) this.sessions.remove(id)
    this.tokens.removeWhere(({ sessionId }) => Boolean(id) && sessionId === id)
    this.dropCookie(reply)
  }

  /** The browser also forgets the files that it has kept: going back in its history would show them without asking. */
  dropCookie(reply: FastifyReply) {
    reply.clearCookie(cookieName, cookieOptions).header('clear-site-data', '"cache"')
  }

  /** Calls the listener with the id of each session that ends, for whatever reason. */
  whenEnded(hear: (id: string) => void) {
    this.sessions.follow((id) => id && !this.sessions.get(String(id)) && hear(String(id)))
  }

  /** Ends all sessions and links of a person, except the given session. */
  endAll(personId: number, except?: Session | null) {
    this.sessions.removeWhere((session) => session.personId === personId && session.id !== except?.id)
    this.tokens.removeWhere((token) => token.personId === personId)
  }

  hasCookie(request: FastifyRequest) {
    return Boolean(request.cookies[cookieName])
  }

  ofCookies(cookies: Record<string, string | undefined>): Session | null {
    const key = cookies[cookieName]
    const session = key ? this.sessions.get(digest(key)) : undefined
    return session && session.expiresAt > this.clock() ? session : null
  }

  owner(holder: { personId: number } | null | undefined): Person | null {
    const person = this.people.all.get(holder?.personId)
    return person?.enabled ? person : null
  }

  createToken(kind: TokenKind, person: Person, session?: Session | null) {
    const key = secret()
    this.tokens.removeWhere((token) => token.expiresAt < this.clock() - day)
    this.tokens.insert({
      id: digest(key),
      kind,
      personId: person.id,
      expiresAt: this.clock() + lifetimes[kind],
      sessionId: session?.id,
    })
    return key
  }

  findToken(kind: TokenKind, key: unknown): { personId: number; expired: boolean } | null {
    const token = typeof key === 'string' ? this.tokens.get(digest(key)) : undefined
    return token?.kind === kind ? { personId: token.personId, expired: token.expiresAt < this.clock() } : null
  }

  /** The person whom a download token stands for, as long as whoever got it may still act for them. */
  downloader(key: unknown): Person | null {
    const token = typeof key === 'string' ? this.tokens.get(digest(key)) : undefined
    const isValid = token?.kind === 'download' && token.expiresAt > this.clock()
    const person = isValid ? this.owner(token) : null
    const sender = this.owner(this.sessions.get(token?.sessionId))
    return person && actFor(sender, person)
  }

  /** Returns the person to whom the token belongs. Each token has one purpose, and can be used once. */
  useToken(kind: TokenKind, key: unknown): Person | null {
    const token = this.findToken(kind, key)
    if (!token) return null
    this.tokens.remove(digest(key as string))
    return token.expired ? null : (this.people.all.get(token.personId) ?? null)
  }

  /** Sets a new password and signs the person out everywhere else. */
  async setPassword(person: Person, password: string, current?: Session | null) {
    const { hash, earlier = [] } = this.credentials.get(person.id) ?? {}
    const before = hash ? [hash, ...earlier].slice(0, mostRemembered) : []
    const chosen = { hash: await hashPassword(password), earlier: before, setAt: this.clock() }
    this.credentials.insert({ id: person.id, ...chosen })
    this.endAll(person.id, current)
    if (current) this.sessions.update(current.id, { byLink: false })
  }

  setCredentials(credentials: Credentials) {
    this.credentials.insert(credentials)
  }

  /** `validDays` is 0 where passwords last for ever. */
  mustChangePassword(person: Person, validDays: number) {
    const { expired, setAt = Infinity } = this.credentials.get(person.id) ?? {}
    return Boolean(expired || (validDays && setAt + validDays * day < this.clock()))
  }

  /** Whether it is one of the person's latest passwords. */
  async hasUsed({ id }: Person, password: string, count: number) {
    const { hash, earlier = [] } = this.credentials.get(id) ?? {}
    const latest = hash ? [hash, ...earlier].slice(0, count) : []
    return (await Promise.all(latest.map((one) => verify(password, one)))).includes(true)
  }

  /**
   * The person with this name and password. After too many wrong ones, all are refused for half an hour, whether or not
   * somebody has that name.
   */
  async findByPassword(name: string, password: unknown, mostRefusals: number): Promise<Person | null> {
    const key = name.trim().toLowerCase()
    const person = this.people.byName(key)
    return (await this.tryOnce(key, mostRefusals, () => this.isPassword(person, password))) ? person! : null
  }

  /** Whether somebody knows what only one person does: guessing ends with too many wrong answers, by that person's key. */
  async tryOnce(key: string, mostRefusals: number, isRight: () => Promise<boolean>) {
    if (this.attempts.size > 10_000) this.attempts.clear()
    const attempts = this.attempts.get(key) ?? { wrong: 0, until: 0, open: new Set() }
    this.attempts.set(key, attempts)
    const countWrong = () => (attempts.until > this.clock() ? attempts.wrong : 0)
    // Those that are being checked could all be wrong. Whoever is one too many waits to know.
    while (attempts.open.size && countWrong() + attempts.open.size >= mostRefusals) await Promise.race(attempts.open)
    if (countWrong() >= mostRefusals) refuse(403, { error: 'REFUSED_ATTEMPTS' })
    const settle = (isRight: boolean) => {
      attempts.open.delete(check)
      Object.assign(attempts, isRight ? { wrong: 0 } : { wrong: countWrong() + 1, until: this.clock() + pause })
      return isRight
    }
    const check: Promise<boolean> = isRight().then(settle)
    attempts.open.add(check)
    return check
  }

  async isPassword(person: Person | undefined, password: unknown): Promise<boolean> {
    const hash = person && this.credentials.get(person.id)?.hash
    const matches = await verify(String(password ?? ''), hash ?? unusedHash)
    return Boolean(hash) && matches
  }
}

/**
 * Whether a page loads the address as a picture, a frame or a style, or somebody opens it. The client itself asks with
 * its code. Older browsers only say which files they want.
 */
function isEmbedded({ headers }: FastifyRequest) {
  const destination = headers['sec-fetch-dest']
  return destination ? destination !== 'empty' : /^(image|video|audio|text)\//.test(headers.accept ?? '')
}

/** Whether somebody has opened an address: a page that shows it as a picture doesn't count as a visit. */
export const isVisit = ({ headers }: FastifyRequest) => (headers['sec-fetch-dest'] ?? 'document') === 'document'

/**
 * Whether another site has sent a request, or a page on another port of this machine, with the cookie of whoever looks
 * at it. Browsers tell; other programs say nothing.
 */
export function isFromOtherPage({ 'sec-fetch-site': site, origin, host }: IncomingHttpHeaders) {
  if (site) return site !== 'same-origin' && site !== 'none'
  return origin !== undefined && !(URL.canParse(origin) && new URL(origin).host === host)
}

/** Other pages may lead here, but do nothing in the reader's name. */
export function closeToOtherPages(app: FastifyInstance) {
  app.addHook('onRequest', async ({ method, headers }) => {
    if (!['GET', 'HEAD'].includes(method) && isFromOtherPage(headers)) refuse(403)
  })
}

const mostRemembered = 24
const cookieOptions = { path: '/', httpOnly: true, sameSite: 'lax' } as const
/** With this hash, refusing an unknown name takes as long as refusing a wrong password. */
const unusedHash = `${'A'.repeat(22)}.${'A'.repeat(43)}`

/** Adds the signed-in person to each request. */
export async function identifySenders(app: FastifyInstance, sessions: Sessions, people: People) {
  await app.register(cookie)
  app.decorateRequest('visitor', null)
  app.decorateRequest('sender', null)
  app.decorateRequest('session', null)
  app.decorateRequest('user', {
    getter(this: FastifyRequest) {
      return this.visitor ?? refuse(401)
    },
  })

  app.addHook('onRequest', async (request) => {
    const { download } = request.routeOptions.config
    request.session = sessions.ofCookies(request.cookies)
    request.sender = sessions.owner(request.session)
    if (!request.sender && download) {
      request.sender = sessions.downloader((request.query as { token?: unknown }).token)
    }
    request.visitor = actor(request, people)
  })
}

/** Refuses requests of people who may not use a route. By default, all signed-in people may. */
export function closeToStrangers(app: FastifyInstance) {
  app.addHook('onRequest', async (request) => {
    const { open, roles } = request.routeOptions.config
    if (!open && !request.visitor && !request.is404) refuse(401)
    if (roles && !hasRole(request.visitor, ...roles)) refuse(403)
  })
}

export const mayAssist = (sender: Person | null, person: Person | undefined): person is Person =>
  hasRole(sender, 'ROLE_SUPER_ADMIN') || (hasRole(sender, 'ROLE_ADMIN') && !hasRole(person, 'ROLE_SUPER_ADMIN'))
    ? Boolean(person)
    : false

/** The person as whom the sender reads and writes, or null if they may not. Others than themself, they only assist. */
export const actFor = (sender: Person | null, person: Person | undefined) =>
  sender && sender === person ? person : mayAssist(sender, person) ? asAssisted(person) : null

/** Decodes a name from a header: headers can't contain accents, so the client encodes it. */
function unescape(name: string) {
  try {
    return decodeURIComponent(name)
  } catch {
    return refuse(400)
  }
}

function actor(request: FastifyRequest, people: People) {
  const assisted = request.headers['x-switch-user']
  if (!assisted || !request.sender) return request.sender
  return actFor(request.sender, people.byName(unescape(String(assisted)))) ?? refuse(403)
}
