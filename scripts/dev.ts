/*
 * Serves the client during development by putting Vite behind the server that run hands over.
 * Requests that no route answers reach the not-found handler: it refuses those for the API or the
 * socket and offers the others to Vite's middlewares. What these pass on gets an HTML page that
 * Vite has transformed.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createServer as createVite } from 'vite'
import { watchRequests } from '../tests/interface/extra'
import { root, run } from './run'

await run({
  prepare: (pages) =>
    watchRequests(pages, { knowsWriteIds: true, tellsAll: true }, (extra, { method, url }) =>
      console.warn(`${method} ${url} has members that other servers may refuse: ${extra}`),
    ),
  async client(pages) {
    const vite = await createVite({
      root,
      appType: 'custom',
      // Reload messages use the server's own port, like the live events.
      server: { middlewareMode: true, hmr: { server: pages.server } },
    })
    // Vite watches the files, which would keep the process alive after the server has closed.
    pages.addHook('onClose', () => vite.close())

    pages.setNotFoundHandler((request, reply) => {
      const path = request.url.split('?')[0]
      // Callers of an unknown API path get a 404 in JSON rather than the page. This matches /api
      // and /api/users, but not /apiary.
      if (/^\/(api|socket)(\/|$)/.test(path)) return reply.code(404).send({ message: 'Not found' })
      // From here on Vite writes to the raw response, so the framework must not send a reply of
      // its own.
      reply.hijack()
      vite.middlewares(request.raw, reply.raw, async () => {
        const ownPage = join(root, path)
        // An HTML file that exists under the root is served itself. Any other path, such as
        // /posts/3, gets index.html.
        const page = path.endsWith('.html') && existsSync(ownPage) ? ownPage : join(root, 'index.html')
        try {
          const html = await vite.transformIndexHtml(request.url, readFileSync(page, 'utf8'))
          reply.raw
            .writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' })
            .end(html)
        } catch (failure) {
          vite.ssrFixStacktrace(failure as Error)
          reply.raw.writeHead(500).end(String((failure as Error).stack))
        }
      })
    })
  },
})
