/*
 * Gives super-administrators logs, the state of the server, queries on the stored collections and
 * a few fixed commands, and lets administrators import the tracking of missions. Failed requests
 * are collected in memory by a response hook and read by the log routes. A query runs in a child
 * process that gets copies of the tables as JSON and sends rows back, so it works on a snapshot
 * and not on the live store.
 */
import { execFile } from 'node:child_process'
import { readFileSync, statfsSync } from 'node:fs'
import { availableParallelism, loadavg } from 'node:os'
import { join } from 'node:path'
import { Fields, Html, Text } from '../bodies'
import { decodeText } from '../../src/core/encoders'
import { demoPassword } from '../demo/people'
import { sendFile } from '../exports'
import { File } from '../forms'
import { followStores } from '../records/missionTracking'
import { defineRoutes, only, refuse, takes } from '../requests'
import { readSpreadsheet } from '../spreadsheets'

const superAdmins = only('ROLE_SUPER_ADMIN')
/** The password of the page for queries. It can be set with QUORVEL_QUERY_KEY. */
const queryKey = process.env.QUORVEL_QUERY_KEY ?? demoPassword

/** The disk on which the server is installed. */
function readDisk() {
  // Sizes are in decimal gigabytes: 25,000,000 blocks of 4096 bytes give `102,4 Go`. `bfree` also
  // counts blocks reserved for the system, `bavail` only those an ordinary process can use. With
  // 100 blocks, 30 free and 20 available, 70 are used, and the usage is 70 of 90, or 78 %.
  const { bsize, blocks, bfree, bavail } = statfsSync(import.meta.dirname)
  const write = (count: number) => `${((count * bsize) / 1e9).toFixed(1).replace('.', ',')} Go`
  const used = blocks - bfree
  return {
    total: write(blocks),
    used: write(used),
    available: write(bavail),
    usage: Math.round((100 * used) / (used + bavail)),
  }
}

const trackingHead = ['mission', 'magasin', 'statut']

/**
 * The process is killed after ten seconds or once its output passes 50 MB. SIGKILL can't be caught
 * or put off, so it also ends a process that is busy computing.
 */
const queryLimits = { timeout: 10_000, maxBuffer: 50 * 1024 * 1024, killSignal: 'SIGKILL' } as const
/** Runs a query in its own process, so that the server keeps working and a query that takes too long can be stopped. */
function runQuery(asked: { query: string; tables: unknown[] }) {
  // A process that fails or is stopped resolves with a `message` instead of rejecting, so the
  // caller tells the cases apart by whether there are `rows`.
  return new Promise<{ rows?: unknown[]; message?: string }>((resolve) => {
    const program = join(import.meta.dirname, '../queryProcess.mjs')
    const { stdin } = execFile(process.execPath, [program], queryLimits, (error, answer) =>
      resolve(error ? { message: 'La requête a été arrêtée : elle est trop longue.' } : JSON.parse(answer)),
    )
    stdin!.on('error', () => {}) // the process was stopped before it had read everything
    // `end` also closes the stream, which marks the end of the JSON for the process that reads it.
    stdin!.end(JSON.stringify(asked))
  })
}

/** Technical pages for super-administrators. */
export default defineRoutes((server) => {
  const { api, store, people, posts, settings, files, missions, now } = server

  // The file is read anew for each request. If it is absent or isn't valid JSON, the version is
  // empty and the health page still answers.
  const readVersion = () => {
    try {
      return JSON.parse(readFileSync(new URL('../../dist/version.json', import.meta.url), 'utf8'))
    } catch {
      return {}
    }
  }

  /** Failed and refused requests since the server was started, except those of people who aren't signed in. */
  const errors: string[] = []
  api.addHook('onResponse', async ({ method, url, visitor, routeOptions }, { statusCode }) => {
    if (statusCode < 400 || [401, 418].includes(statusCode)) return
    // Public addresses may contain secrets, so only their pattern is logged.
    const path = routeOptions.config.open ? routeOptions.url : url.split('?')[0]
    // The newest entry comes first, so cutting the length to 500 on the next line drops the
    // oldest. Being only in memory, the list starts empty after a restart.
    errors.unshift(`${now()} ${statusCode} ${method} ${path} ${visitor?.username ?? ''}`)
    errors.length = Math.min(errors.length, 500)
  })
  api.get('/super-admin/logs', superAdmins, () => errors)
  api.get('/super-admin/logs/download', { config: { download: true, roles: ['ROLE_SUPER_ADMIN'] } }, (_, reply) =>
    sendFile(reply, 'logs.txt', errors.join('\n')),
  )
  // Shows the last 200 connections in reverse order. The id takes the place of the name if the
  // account is gone.
  api.get('/super-admin/user/actions/logs', superAdmins, () =>
    store
      .collection<{ id: number; personId: number; at: string }>('connections')
      .all()
      .slice(-200)
      .reverse()
      .map(({ personId, at }) => `${at} ${people.all.get(personId)?.full_name ?? personId} s’est connecté(e)`),
  )

  api.get('/super-admin/parameters', superAdmins, () => ({
    environment: process.env.NODE_ENV ?? 'demo',
    collections: store.names().length,
    people: people.all.size,
    switches: settings.flags().length,
  }))
  // The keys `php` and `db` are filled with values of this Node process, and both times come from
  // the same clock.
  api.get('/super-admin/server/health', superAdmins, () => ({
    env: 'demo',
    date: { php: now(), php_timezone: Intl.DateTimeFormat().resolvedOptions().timeZone, db: now() },
    loadavg: loadavg()
      .map((load) => load.toFixed(2))
      .join(' '),
    disk: readDisk(),
    php: { node: process.version, platform: process.platform, processors: String(availableParallelism()) },
    extensions: Object.keys(process.versions).sort(),
    backend: { version: { ...readVersion(), server_url: 'https://versions.exemple.fr' } },
  }))
  api.get('/super-admin/server/meilisearch/health', superAdmins, () => ({
    indexes: {
      posts: { numberOfDocuments: posts.all.size },
      people: { numberOfDocuments: people.all.size },
    },
  }))

  /**
   * These can't be queried: with the links in e-mails, for example, one could sign in as somebody else or answer for a
   * client.
   */
  const secretNames = /credentials|sessions|tokens|mails|sponsored_clients|sponsorship_leads/i
  const asking = takes({ query: Html, secret: Text }, superAdmins)
  api.post('/super-admin/request', asking, async ({ body }) => {
    if (body.secret !== queryKey) refuse(403, { message: 'La clé de sécurité n’est pas la bonne.' })
    // The pattern matches any part of a name in either letter case, so `push_tokens` would be left
    // out. Such tables don't reach the query process at all. A new collection with contents of
    // this kind needs a name that the pattern covers.
    const names = store.names().filter((name) => !secretNames.test(name))
    const tables = names.map((name) => [name, store.collection(name).all()])
    const { rows, message } = await runQuery({ query: decodeText(body.query ?? ''), tables })
    // An empty result is still an answer, since `??` lets an empty array through; only a missing
    // `rows` leads to the refusal.
    return rows ?? refuse(400, { message })
  })

  // An entry here is enough for a command to be listed and run. The functions take no arguments
  // and return the text to show.
  const commands: Record<string, () => string> = {
    'app:people:count': () =>
      `${people.all.size} comptes, dont ${people.all.filter((each) => each.enabled).length} actifs`,
    'app:posts:count': () => `${posts.all.size} actualités`,
    'app:store:list': () =>
      store
        .names()
        .map((name) => `${name}: ${store.collection(name).size}`)
        .join('\n'),
  }
  api.get('/super-admin/commands', superAdmins, () => Object.keys(commands))
  api.post('/super-admin/command', takes({ command: Text }, superAdmins), ({ body }) => {
    const command = body.command ?? ''
    // A plain lookup would also find inherited members such as `toString`; `hasOwn` accepts only
    // the commands listed above.
    if (!Object.hasOwn(commands, command)) refuse(400, { message: `La commande « ${command} » n’existe pas.` })
    return commands[command]()
  })

  // Unlike the other routes here, this one is open to ordinary administrators too.
  const importing = takes({ data: Fields({ file: File }) }, only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'))
  api.post('/dashboard/mission/import/tracking', importing, ({ body, user }) => {
    // An empty sheet gives an empty `head`, which fails the comparison below. Letter case is
    // ignored, but the order of the columns counts; further columns may follow.
    const [head = [], ...rows] = readSpreadsheet(files.readUpload(body.data?.file, user))
    if (trackingHead.some((name, index) => head[index]?.toLowerCase() !== name)) {
      const message = `Les premières colonnes doivent s’appeler «\u00a0${trackingHead.join('\u00a0», «\u00a0')}\u00a0».`
      refuse(400, { errors: [{ row: 1, message }] })
    }
    // These errors concern the imported rows and hide the request log of the same name within this
    // handler.
    const errors = followStores(missions, rows, user)
    if (errors.length) refuse(400, { errors })
  })
})
