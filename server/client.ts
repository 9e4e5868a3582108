import { readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import files from '@fastify/static'
import type { FastifyInstance } from 'fastify'

const isServerAddress = (url: string) => /^\/(api|socket|test)(\/|\?|$)/.test(url)

/** The built client: hashed files for good, and the page itself for every address that is no file. */
export async function builtClient(pages: FastifyInstance, distDir: string) {
  const page = readFileSync(join(distDir, 'index.html'))
  await pages.register(files, {
    root: distDir,
    wildcard: false,
    index: false,
    cacheControl: false,
    serveDotFiles: true, // phones read /.well-known
    setHeaders(response, path) {
      const lasting = path.startsWith(join(distDir, 'assets'))
      response.setHeader('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
    },
  })
  pages.setNotFoundHandler((request, reply) => {
    const path = request.url.split('?')[0]
    const wantsPage = !extname(path) || request.headers.accept?.includes('text/html')
    if (!['GET', 'HEAD'].includes(request.method) || isServerAddress(path) || !wantsPage) {
      return reply.code(404).send({ message: 'Not found' })
    }
    return reply
      .headers({
        'content-type': 'text/html; charset=utf-8',
        'cache-control': 'no-cache, no-store, must-revalidate',
        'content-security-policy': "frame-ancestors 'self'",
      })
      .send(page)
  })
}
