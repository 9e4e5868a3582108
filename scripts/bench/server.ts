import type { Browser } from '@playwright/test'
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createServer } from '../../server/app'
import { builtClient } from '../../server/client'
import { demoPassword, emailOf } from '../../tests/fixtures'

const watch = `<script>${readFileSync(join(import.meta.dirname, 'watch.js'), 'utf8')}</script>`
const watched = (html: string) => html.replace('<head>', () => `<head>${watch}`)

/** Signs in and goes on, with what an earlier visit has stored in the browser. */
const writeSignInPage = (stored: Record<string, string>) => `<!doctype html><script type="module">
const headers = { 'content-type': 'application/json' }
const body = '${JSON.stringify({ _username: emailOf('employee'), _password: demoPassword })}'
await fetch('/api/login_check', { method: 'POST', headers, body })
Object.assign(localStorage, ${JSON.stringify(stored).replaceAll('<', '\\u003c')})
setTimeout(() => (location.href = new URLSearchParams(location.search).get('to')), 500)
</script>`

/** Milliseconds until the page shows anything, until it shows the words of a post, and until the client shows it. */
export interface StartTimes {
  paint: number
  words: number
  card: number
}

/** What each part measures with: a browser, and a local server with the built client and a bare page beside it. */
export async function openBench(browser: Browser, distDir: string) {
  const folder = mkdtempSync(join(tmpdir(), 'quorvel-bench-'))
  cpSync(distDir, folder, { recursive: true })
  writeFileSync(join(folder, 'index.html'), watched(readFileSync(join(distDir, 'index.html'), 'utf8')))

  const settings = {
    /** Milliseconds that every request takes longer. */
    latency: 0,
    /** What an earlier visit has stored in the browser. */
    stored: {} as Record<string, string>,
    drawBarePage: (_count: number) => '',
    onFirstCard: (_times: StartTimes) => {},
  }
  const server = await createServer({
    async client(pages) {
      pages.addHook('onRequest', async ({ url }) => {
        if (settings.latency && !url.startsWith('/bench/'))
          await new Promise((resolve) => setTimeout(resolve, settings.latency))
      })
      const html = 'text/html; charset=utf-8'
      pages.get<{ Querystring: { count?: string } }>('/bare', ({ query }, reply) =>
        reply.type(html).send(watched(settings.drawBarePage(Number(query.count) || 0))),
      )
      pages.get('/bench/sign-in', (_request, reply) => reply.type(html).send(writeSignInPage(settings.stored)))
      pages.post('/bench/first-card', ({ url }) => {
        const [paint, words, card] = url.split('?')[1].split('&').map(Number)
        settings.onFirstCard({ paint, words, card })
      })
      builtClient(pages, folder)
    },
  })
  async function close() {
    await server.close()
    rmSync(folder, { recursive: true })
  }
  const setBarePage = (html: string) => void (settings.drawBarePage = () => html)
  return { browser, server, settings, setBarePage, close }
}

export type Bench = Awaited<ReturnType<typeof openBench>>
