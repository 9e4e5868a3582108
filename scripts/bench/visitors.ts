/*
 * Measures how soon visitors can read a page's text, in the client and on a bare page with the
 * same frame and styles. Each benchmark picks a record from the server and describes its page: the
 * path, the selectors of its texts, and a script that fetches and fills them. `benchText` builds
 * the bare page from the client's own finished page, hands it to the bench, and times both in turn
 * over three connections. The latency is a setting of the shared bench, so it goes back to 0
 * before the slow line is measured.
 */
import type { Browser } from '@playwright/test'
import type { StoredClient } from '../../server/records/sponsorship'
import { median, pause, turns, type Tell } from './measures'
import type { Bench } from './server'
import { openSlowLine } from './slowLine'
import { measureStart } from './start'

/** A page for visitors: where its text stands, and how a bare page fills it in. */
interface TextPage {
  label: string
  path: string
  texts: string[]
  script: string
}

/** The least that a browser can do: the client's styles, one request, and the text as the client writes it. */
async function createBarePage(browser: Browser, url: string, { path, texts, script }: TextPage) {
  const page = await browser.newPage()
  await page.goto(url + path)
  // Only the last selector is waited for, so whatever appears last belongs at the end of `texts`.
  await page.waitForSelector(`#app ${texts.at(-1)}`)
  await pause(500)
  const { frame, styles } = await page.evaluate((emptied) => {
    // Sheets without an address are style elements in the page, whose rules are copied as text.
    // The linked sheet stays a link, so the bare page has to load it too.
    const own = [...document.styleSheets].filter(({ href }) => !href)
    const text = own.flatMap(({ cssRules }) => [...cssRules].map(({ cssText }) => cssText)).join('')
    const frame = document.querySelector('#app')!.cloneNode(true) as HTMLElement
    // The texts are emptied in a copy of the frame, so the bare page's script has to fetch them
    // itself. A selector that matches nothing throws here.
    for (const selector of emptied) frame.querySelector(selector)!.innerHTML = ''
    return {
      frame: frame.outerHTML,
      styles: `${document.querySelector('link[rel=stylesheet]')!.outerHTML}<style>${text}</style>`,
    }
  }, texts)
  await page.close()
  return `<!doctype html><html lang="fr"><head><meta charset="utf-8"><base href="/">${styles}</head>
    <body>${frame}<script type="module">${script}</script></body></html>`
}

/** A visitor opens a page to read: on the server's own machine, 40 ms away from it, and on a phone's slow line. */
async function benchText(bench: Bench, tell: Tell, page: TextPage) {
  const { browser, server, settings } = bench
  bench.setBarePage(await createBarePage(browser, server.url, page))
  const measure = async (label: string, url?: string) => {
    const times: [client: number[], bare: number[]] = [[], []]
    for (let round = 0; round < turns(7); round++)
      for (const [index, path] of [page.path, '/bare'].entries())
        times[index].push((await measureStart(bench, path, url, true)).card)
    tell(`${page.label}, ${label}`, median(times[0]), median(times[1]), ' ms')
  }
  for (const latency of [0, 40]) {
    settings.latency = latency
    await measure(`server ${latency} ms away`)
  }
  settings.latency = 0
  // 1.6 Mbit/s is 1,600,000 / 8 = 200,000 bytes a second.
  const line = await openSlowLine(Number(new URL(server.url).port), 1_600_000 / 8)
  await measure('1.6 Mbit/s', line.url)
  line.close()
}

export function benchArticle(bench: Bench, tell: Tell) {
  const { id } = bench.server.blog.articles.find(({ isPublic, type }) => isPublic && type === 'article')!
  const script = `
    const { contents: [{ title, content }] } = await (await fetch('/api/blog/public/articles/${id}/x')).json()
    document.querySelector('.story h1').textContent = title
    document.querySelector('.story .text').innerHTML = content`
  const texts = ['.story h1', '.story .text']
  return benchText(bench, tell, { label: 'Text of a public article', path: `/blog/${id}/x`, texts, script })
}

/** The page on which somebody recommended by a client answers. */
export function benchLanding(bench: Bench, tell: Tell) {
  const clients = bench.server.store.collection<StoredClient>('sponsored_clients')
  const { id } = clients.find(({ status }) => status === 2)!
  const script = `
    const client = await (await fetch('/api/sponsorship/public/client/${id}')).json()
    document.querySelector('.landing-head h1').textContent = client.sponsorship_client_program.template.header_landing`
  const texts = ['.landing-head h1']
  const path = `/public/landing?id=${id}`
  return benchText(bench, tell, { label: 'Text of an answer page', path, texts, script })
}
