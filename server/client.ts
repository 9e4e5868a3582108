import { readdirSync, readFileSync } from 'node:fs'
import { extname, join, relative, sep } from 'node:path'
import type { FastifyInstance } from 'fastify'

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

/** The built client, held in memory: hashed files for good, and the page itself for every address that is no file. */
export function builtClient(pages: FastifyInstance, distDir: string) {
  for (const entry of readdirSync(distDir, { recursive: true, withFileTypes: true })) {
    const path = join(entry.parentPath, entry.name)
    const address = `/${relative(distDir, path).replaceAll(sep, '/')}`
    if (!entry.isFile() || address === '/index.html') continue
    const body = readFileSync(path)
    const headers = {
      // What phones read in /.well-known has no ending.
      'content-type': types[extname(path)] ?? 'application/json; charset=utf-8',
      'cache-control': address.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    }
    pages.get(address, (_request, reply) => reply.headers(headers).send(body))
  }

  const page = readFileSync(join(distDir, 'index.html'))
  pages.setNotFoundHandler((request, reply) => {
    const path = request.url.split('?')[0]
    const wantsPage = !extname(path) || request.headers.accept?.includes('text/html')
    if (!['GET', 'HEAD'].includes(request.method) || isServerAddress(path) || !wantsPage) {
      return reply.code(404).send({ message: 'Not found' })
    }
    return reply
      .headers({
        'content-type': types['.html'],
        'cache-control': 'no-cache, no-store, must-revalidate',
        'content-security-policy': "frame-ancestors 'self'",
      })
      .send(page)
  })
}
