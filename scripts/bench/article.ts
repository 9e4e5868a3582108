/*
 * Times how soon the text of a public article appears, in the client and in a bare page that makes
 * one request and writes the same markup. The bare page is copied once from a page that the client
 * has drawn and handed to the bench before the first round, since each round opens /bare too. The
 * same rounds then run for two delays of the server and over a slow line.
 */
import type { Browser } from '@playwright/test'
import { median } from './measures'
import type { Bench } from './server'
import { openSlowLine } from './slowLine'
import { measureStart } from './start'

type Tell = (label: string, client: number, bare?: number, unit?: string) => void

/** The least that a browser can do: the client's styles, one request, and the text as the client writes it. */
async function createBareArticle(browser: Browser, url: string, id: number) {
  const page = await browser.newPage()
  await page.goto(`${url}/blog/${id}/x`)
  await page.waitForSelector('#app .story .text')
  await page.waitForTimeout(500)
  const { frame, styles } = await page.evaluate(() => {
    // Sheets without an address are written out from cssRules, which also holds rules that scripts
    // inserted and the markup doesn't show.
    const own = [...document.styleSheets].filter(({ href }) => !href)
    const text = own.flatMap(({ cssRules }) => [...cssRules].map(({ cssText }) => cssText)).join('')
    const frame = document.querySelector('#app')!.cloneNode(true) as HTMLElement
    // Emptied so that the bare page shows title and text only after its own request.
    frame.querySelector('.story h1')!.textContent = ''
    frame.querySelector('.story .text')!.innerHTML = ''
    return {
      frame: frame.outerHTML,
      styles: `${document.querySelector('link[rel=stylesheet]')!.outerHTML}<style>${text}</style>`,
    }
  })
  await page.close()
  // Runs as a module, which allows await at the top level and starts once the body is parsed.
  const script = `
    const { contents: [{ title, content }] } = await (await fetch('/api/blog/public/articles/${id}/x')).json()
    document.querySelector('.story h1').textContent = title
    document.querySelector('.story .text').innerHTML = content`
  return `<!doctype html><html lang="fr"><head><meta charset="utf-8"><base href="/">${styles}</head>
    <body>${frame}<script type="module">${script}</script></body></html>`
}

/** A visitor opens a public article: on the server's own machine, 40 ms away from it, and on a phone's slow line. */
export async function benchArticle(browser: Browser, started: Bench, tell: Tell) {
  const { server, bench } = started
  const { id } = server.blog.articles.find(({ isPublic, type }) => isPublic && type === 'article')!
  const html = await createBareArticle(browser, server.url, id)
  bench.drawBarePage = () => html
  // Client and bare page take turns within a round, so a slow spell of the machine falls on both.
  const measure = async (label: string, url?: string) => {
    const times: [client: number[], bare: number[]] = [[], []]
    for (let round = 0; round < 7; round++)
      for (const [index, path] of [`/blog/${id}/x`, '/bare'].entries())
        times[index].push((await measureStart(started, path, url, true)).card)
    tell(`Text of a public article, ${label}`, median(times[0]), median(times[1]), ' ms')
  }
  for (const latency of [0, 40]) {
    bench.latency = latency
    await measure(`server ${latency} ms away`)
  }
  // Otherwise the 40 ms of the last turn would add to the slow line.
  bench.latency = 0
  // 1,600,000 bits a second are 200,000 bytes a second.
  const line = await openSlowLine(Number(new URL(server.url).port), 1_600_000 / 8)
  await measure('1.6 Mbit/s', line.url)
  line.close()
}
