/*
 * Builds a whole server from its options: the Fastify instance, the store, the records that work
 * on it, the routes under /api and the client beside them. The records reach each other through
 * their constructors, and route modules get them all in one `server` object. Bodies are parsed and
 * cleaned before validation, and a failure in a request becomes an answer in a single error
 * handler. Hooks and parsers hold for what is registered after them or below them, so the order of
 * calls in `createServer` matters. It listens only once routes and demo data are in place.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import multipart from '@fastify/multipart'
import Fastify, { type FastifyError, type FastifyInstance } from 'fastify'
import { decodeText } from '../src/core/encoders'
import { dropKeys } from '../src/core/fileAddress'
import { checkDepth, largestUpload } from './limits'
import { builtClient } from './client'
import { compress } from './compress'
import { dateText } from './dates'
import { fillWithDemoData } from './demo/fill'
import { findActivities } from './records/activities'
import { Badges } from './records/badges'
import { Blog } from './records/blog'
import { Campaigns } from './records/campaigns'
import { Chat } from './records/chat'
import { Discussions } from './records/discussions'
import { Files } from './records/files'
import { Links } from './records/links'
import { Live } from './live'
import { Mails } from './records/mailbox'
import { Missions } from './records/missions'
import { Notices } from './records/notices'
import { Organisation } from './records/organisation'
import { People } from './records/people'
import { Posts } from './records/posts'
import { Profiles } from './records/profiles'
import { addTestRoutes } from './testRoutes'
import { Refusal, type Routes } from './requests'
import { addResources } from './resources'
import { checkRights } from './rights'
import type { Server } from './server'
import { Sessions, closeToOtherPages, closeToStrangers, identifySenders } from './session'
import { Settings } from './records/settings'
import { SharedDocuments } from './records/resources'
import { Slots } from './records/slots'
import { Store } from './store'
import { Workspaces } from './records/workspaces'
import { compileLate } from './validators'
import { answerOnce } from './writes'

export interface ServerOptions {
  /** 0 takes any free port. */
  port?: number
  /**
   * Unless this is set, only programs on the same machine can connect.
   */
  host?: string
  /** The address under which others reach the server, if it isn't its own. */
  address?: string
  /** Without a folder everything is kept in memory, for one run. */
  dataDir?: string
  /** The built client, served beside the interface. */
  distDir?: string
  /** Serves the client in another way, for development. */
  client?: (pages: FastifyInstance) => void | Promise<void>
  /** Called before anything is served. Tests change answers with it. */
  prepare?: (pages: FastifyInstance) => void
  /** The current time in milliseconds since 1970. Tests set it forward. */
  clock?: () => number
}

export async function createServer(options: ServerOptions = {}) {
  const { port = 0, host = '127.0.0.1', dataDir, distDir, clock = Date.now } = options
  const now = () => dateText(new Date(clock()))
  // Uploaded files need a real folder even when the rest is kept in memory. This one lasts until
  // `close`.
  const temporary = dataDir ? null : mkdtempSync(join(tmpdir(), 'quorvel-'))

  const pages = Fastify({
    bodyLimit: 100 * 1024 * 1024, // photos can be part of texts; uploads have a limit of their own
    forceCloseConnections: true,
    routerOptions: { maxParamLength: 1000, ignoreTrailingSlash: true },
  })
  // Browsers then keep to the content type that is stated and don't guess another from the
  // content.
  pages.addHook('onRequest', async (_request, reply) => void reply.header('x-content-type-options', 'nosniff'))
  pages.setValidatorCompiler(compileLate)
  // Hooks run in the order in which they are added: an `onSend` hook from here still sees the
  // plain text, before `compress` packs it.
  options.prepare?.(pages)
  compress(pages)
  readBodies(pages)
  answerFailures(pages)
  await pages.register(multipart, { limits: { fileSize: largestUpload } })

  // Each record class takes those it needs in its constructor, so the order of these lines follows
  // their dependencies.
  const store = new Store(dataDir)
  const people = new People(store, now)
  const sessions = new Sessions(store, people, clock)
  const live = new Live(pages.server, sessions, people)
  const settings = new Settings(store)
  const notices = new Notices(store, settings, live, now)
  notices.joinRecords(people)
  const files = new Files(store, join(dataDir ?? temporary!, 'files'), now)
  const links = new Links(store)
  const workspaces = new Workspaces(store, people, now)
  const discussions = new Discussions(store, people, workspaces, files, links)
  const organisation = new Organisation(store, people, workspaces)
  const campaigns = new Campaigns(store, people, workspaces, discussions, files, links, now)
  const posts = new Posts(store, people, workspaces, discussions, files, links, settings, clock)
  const activities = findActivities({ posts, discussions, store })
  const mails = new Mails(store, now)
  const shared = { store, people, settings, files, workspaces, organisation, campaigns, discussions, now }
  const server: Server = {
    api: pages,
    pages,
    store,
    people,
    activities,
    sessions,
    settings,
    live,
    notices,
    mails,
    files,
    links,
    workspaces,
    organisation,
    profiles: new Profiles(store, people, settings),
    badges: new Badges(store, people, settings, activities, now),
    blog: new Blog(store, people, settings, organisation, discussions, files, now),
    campaigns,
    missions: new Missions(shared),
    sharedDocuments: new SharedDocuments(shared),
    chat: new Chat(store, people, files, links, live.inPrivate, notices, now),
    discussions,
    posts,
    slots: new Slots({ ...shared, posts, notices, mails, clock }),
    clock,
    now,
  }

  if (process.env.QUORVEL_TEST === '1') addTestRoutes(pages, server)
  closeToOtherPages(pages)
  await identifySenders(pages, sessions, people)
  // Imported out here, the modules don't use up the time that Fastify gives a plugin to load.
  const routes = await loadRoutes()
  await pages.register(
    async (api) => {
      // This handler belongs to the prefix, so an unknown address under /api gets JSON and not the
      // client's page.
      api.setNotFoundHandler((_request, reply) => reply.code(404).send({ message: 'Not found' }))
      // Until now `api` was the root instance. Resources and route modules read it from `server`,
      // so it must be replaced before they run, or their routes would lack the prefix and the
      // hooks added here.
      server.api = api
      // Files say otherwise. The rest is one person's, and out of date with the next change.
      api.addHook('onRequest', async (_request, reply) => void reply.header('cache-control', 'no-store'))
      closeToStrangers(api)
      answerOnce(api, store, clock)
      const findForgotten = checkRights(api, server)
      addResources(server)
      for (const add of routes) await add(server)
      // Asked after the last module, when all their routes exist. A single entry keeps the server
      // from starting.
      const forgotten = findForgotten()
      if (forgotten.length)
        throw new Error(`These routes name a record, but don't say what they need of it:\n${forgotten.join('\n')}`)
    },
    { prefix: '/api' },
  )
  // Comes before `listen`, so that no request meets a store that is half filled.
  await fillWithDemoData(server)
  // `client` wins over `distDir`.
  if (options.client) await options.client(pages)
  else if (distDir) builtClient(pages, distDir)
  await pages.listen({ port, host })
  // With port 0 the system picks one, which is known only after `listen`. The origin for campaigns
  // has to wait for it too, unless `address` is given.
  const url = `http://localhost:${(pages.server.address() as AddressInfo).port}`
  // Never what a request calls it: whoever sends one would choose where the links of others lead.
  campaigns.origin = new URL(options.address ?? url).origin

  // The copy is made after the plugin has run, so its `api` is the instance with the prefix.
  return {
    ...server,
    url,
    async close() {
      // Together: the live channel waits for all connections, which browsers keep until the pages' side ends them.
      await Promise.all([live.close(), pages.close()])
      // Requests may use the store until their connections are gone, so it closes after them.
      store.close()
      // A `dataDir` that was given is never removed.
      if (temporary) rmSync(temporary, { recursive: true, force: true })
    },
  }
}

export type RunningServer = Awaited<ReturnType<typeof createServer>>

/** Loads every file in routes/. */
async function loadRoutes() {
  const folder = join(import.meta.dirname, 'routes')
  // Test files stay out, since importing one would call Vitest's functions outside a test run.
  const names = readdirSync(folder).filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
  // Sorting makes the order of registration the same on every system, and `Promise.all` keeps it.
  // `import` needs a file URL because a Windows path with its drive letter isn't a valid
  // specifier.
  const modules = await Promise.all(names.sort().map((name) => import(pathToFileURL(join(folder, name)).href)))
  // Each module in the folder must have a function as its default export: it is called with the
  // server.
  return modules.map((module) => module.default as Routes)
}

/** JSON, either plain or encoded as {obfuscated_data}. A missing body becomes an empty record. */
function readBodies(app: FastifyInstance) {
  // This removes every parser there is, so multipart has to be registered later. A type without a
  // parser fails with 415, which `answerFailures` sends as 400.
  app.removeAllContentTypeParsers()
  app.addContentTypeParser('application/json', { parseAs: 'string' }, ({ headers }, text, done) => {
    // Whoever pastes the address of a file doesn't mean to hand out the key to all of theirs.
    const isOwn = ({ host, pathname }: URL) => host === headers.host && pathname.startsWith('/api/')
    // `JSON.parse` calls this for each value at any depth, so texts in nested records and lists
    // are cleaned too.
    const clean = (_: string, value: unknown) =>
      typeof value === 'string' ? dropKeys(value, isOwn, `http://${headers.host}`) : value
    try {
      const body = text ? JSON.parse(text as string, clean) : {}
      // Addresses within a wrapped body show only once it is decoded, so the second parse needs
      // `clean` as well. A body of `null` becomes an empty record either way.
      const wrapped = body?.obfuscated_data
      done(null, checkDepth((typeof wrapped === 'string' ? JSON.parse(decodeText(wrapped), clean) : body) ?? {}))
    } catch (failure) {
      done(failure instanceof Refusal ? failure : new Refusal(400, { message: 'The body cannot be read' }))
    }
  })
  app.addHook('preValidation', async (request) => {
    // No parser runs for a request without a body, so it gets its empty record here, before the
    // schema is checked.
    request.body ??= {}
    // Handlers get ids as numbers: `id` or `postId` with "12" becomes 12. A value with anything
    // but digits, such as "-1" or "abc", stays text.
    const params = request.params as Record<string, unknown>
    for (const name in params)
      if (/(^i|I)d$/.test(name) && /^\d+$/.test(`${params[name]}`)) params[name] = Number(params[name])
  })
  // Runs as each route is registered, so `readBodies` must be called before the first one.
  app.addHook('onRoute', (route) => {
    const { handler } = route
    // If a handler returns nothing, the answer is "ok".
    route.handler = async function (request, reply) {
      const answer = await handler.call(this, request, reply)
      // `null` counts as an answer. A handler that has sent its own reply and returns nothing must
      // not cause a second one.
      return answer === undefined && !reply.sent ? {} : answer
    }
  })
}

function answerFailures(app: FastifyInstance) {
  app.setErrorHandler((failure: FastifyError | Refusal, request, reply) => {
    if (failure instanceof Refusal) return reply.code(failure.status).send(failure.body)
    // Errors without a status come from code that failed unexpectedly, so they count as 500.
    const status = failure.statusCode ?? 500
    const [fault] = failure.validation ?? []
    if (status === 413) return reply.code(status).send({ error: 'REFUSED_TOO_LONG' })
    // Only the first fault decides. A failure that isn't from validation has no keyword, finds
    // nothing here and goes on below.
    const reason = { pattern: 'REFUSED_COLOR', maxLength: 'REFUSED_TOO_LONG' }[fault?.keyword ?? '']
    if (reason) {
      // The path `/user_modify/job` becomes `user_modify.job`.
      const name = fault.instancePath.slice(1).replaceAll('/', '.')
      return reply.code(status).send({ error: reason, errors: { [name]: [reason] } })
    }
    if (status < 500) return reply.code(status === 415 ? 400 : status).send({ message: failure.message })
    // The details go to the log alone, and the client gets a general key.
    console.error(`${request.method} ${request.url}`, failure)
    return reply.code(500).send({ error: 'ERROR_UNEXPECTED_CAUGHT' })
  })
}
