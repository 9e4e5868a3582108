import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { extname, join, relative, sep } from 'node:path'
import type { FastifyInstance, FastifyReply } from 'fastify'

const isServerAddress = (url: string) => /^\/(api|socket|test)(\/|\?|$)/.test(url)

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webmanifest': 'application/manifest+json',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
}

interface PageFile {
  headers: Record<string, string>
  read: () => Buffer
}
const clients = new Map<string, Map<string, PageFile>>()

/** The files of the release that the page belongs to. Those of earlier ones are there for windows that are still open. */
function findCurrent(distDir: string) {
  const record = join(distDir, '.vite/releases.json')
  if (!existsSync(record)) return () => true
  const current = new Set((JSON.parse(readFileSync(record, 'utf8')) as { files: string[] }).files)
  return (address: string) => !address.startsWith('/assets/') || current.has(address.slice(1))
}

/** The files of a built client by their address. They are read only once, even when tests start many servers. */
function readClient(distDir: string) {
  const known = clients.get(distDir)
  if (known) return known
  const isCurrent = findCurrent(distDir)
  const files = new Map<string, PageFile>()
  for (const entry of readdirSync(distDir, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue
    const path = join(entry.parentPath, entry.name)
    const address = `/${relative(distDir, path).replaceAll(sep, '/')}`
    const headers = {
      // The files that phones read in /.well-known have no extension.
      'content-type': types[extname(path)] ?? 'application/json; charset=utf-8',
      'cache-control': address.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    }
    const body = isCurrent(address) && readFileSync(path) // also once another build has replaced it
    files.set(address, { headers, read: () => body || readFileSync(path) })
  }
  clients.set(distDir, files)
  return files
}

/**
 * Serves the built client. Browsers may keep files with a hash in their name for good. Any address that is no file
 * shows the page.
 */
export function builtClient(pages: FastifyInstance, distDir: string) {
  const files = readClient(distDir)
  const page = files.get('/index.html')!.read()
  pages.setNotFoundHandler((request, reply) => {
    const path = request.url.split('?')[0]
    if (!['GET', 'HEAD'].includes(request.method) || isServerAddress(path)) return notFound(reply)
    const file = path === '/index.html' ? undefined : files.get(path)
    if (file) return reply.headers(file.headers).send(file.read())
    if (extname(path) && !request.headers.accept?.includes('text/html')) return notFound(reply)
    return reply
      .headers({
        'content-type': types['.html'],
        'cache-control': 'no-cache, no-store, must-revalidate',
        'content-security-policy': "frame-ancestors 'self'",
      })
      .send(page)
  })
}

const notFound = (reply: FastifyReply) => reply.code(404).send({ message: 'Not found' })
