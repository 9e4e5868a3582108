// Compares the news feed with a bare page of the same cards; docs/performance.md explains the figures.
import { cpus } from 'node:os'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'
import { leavePostFrame, signIn } from '../../tests/fixtures'
import { findChromium, findTestBrowser } from '../chromium.mjs'
import { copyClient } from './bare'
import { benchChat, benchConversations } from './chat'
import { benchCampaignManagement } from './campaignManagement'
import { benchDataFeeds } from './dataFeeds'
import { benchLoad } from './load'
import { addPosts, findPost, getLateShare, measureChange, measureListFrames, measureMemory, median } from './measures'
import { loadPosts, openPage, type MeasuredPage } from './pages'
import { benchPeople } from './people'
import { benchRanking } from './ranking'
import { measureSearch } from './search'
import { startServer, type StartTimes } from './server'
import { openSlowLine } from './slowLine'
import { benchSettings } from './settings'
import { benchSpringboard } from './springboard'
import { measureStart } from './start'
import { benchComments, benchViews } from './views'
import { benchArticle, benchLanding } from './visitors'
import { benchWidgets } from './widgets'
import { addLongForm, measureOpening, measureTyping, writingPath } from './writing'

process.env.TZ = 'Europe/Paris'
/** The name of a part measures that alone: "start", "slow", "list", "writing", "search", "views", "ranking", "article" … */
const part = process.argv[2]

const started = await startServer(resolve(process.env.QUORVEL_DIST ?? 'dist'))
const { server, bench } = started
const browser = await chromium.launch({ executablePath: findChromium() ?? findTestBrowser(), args: ['--no-first-run'] })
const open = (path: string) => openPage(browser, server, path)

const format = (value: number) => value.toFixed(value < 10 ? 1 : 0)
/** Without a figure of the bare page, only the client's is printed. */
function tell(label: string, client: number, bare?: number, unit = '') {
  const others = bare === undefined ? [] : [format(bare) + unit, bare ? `${(client / bare).toFixed(1)} ×` : '']
  const cells = [format(client) + unit, ...others]
  console.log(label.padEnd(48) + cells.map((cell) => cell.padStart(11)).join(''))
}

/** The two pages take turns, so that a busy moment of the machine slows both alike. */
async function measureStarts(rounds: number, url?: string) {
  const times: Record<string, StartTimes[]> = { '/posts': [], '/bare': [] }
  for (let round = 0; round < rounds; round++)
    for (const path in times) times[path].push(await measureStart(started, path, url))
  const [client, bare] = Object.values(times).map((all) => ({
    paint: median(all.map(({ paint }) => paint)),
    words: median(all.map(({ words }) => words)),
    card: median(all.map(({ card }) => card)),
  }))
  return { client, bare }
}

async function benchStart(latency: number) {
  bench.latency = latency
  const { client, bare } = await measureStarts(9)
  bench.latency = 0
  tell(`First post card, server ${latency} ms away`, client.card, bare.card, ' ms')
}

/** On a phone's slow line. */
async function benchSlowLine() {
  const line = await openSlowLine(Number(new URL(server.url).port), 1_600_000 / 8)
  const { client, bare } = await measureStarts(3, line.url)
  line.close()
  tell('First post card, 1.6 Mbit/s', client.card, bare.card, ' ms')
  tell('  the words that the page draws', client.words, bare.words, ' ms')
  tell('  the frame that the page draws', client.paint, bare.paint, ' ms')
}

/** A colleague likes a post in the middle of the list and takes it back, again and again. */
async function benchLikes(page: MeasuredPage) {
  const colleague = await browser.newContext({ baseURL: server.url })
  await signIn(colleague, server, 'manager')
  const post = await findPost(page)
  let like = { id: 0 }
  const add = async () => {
    like = await (await colleague.request.post('/api/posts/likes', { data: { post_id: post } })).json()
  }
  const remove = () => colleague.request.delete(`/api/likes/${like.id}`)
  await add() // returns the like that is already there, if any
  await remove()
  await page.page.waitForTimeout(500)
  const changes = []
  for (let round = 0; round < 7; round++) {
    changes.push(await measureChange(page, `add_like_${post}`, add))
    changes.push(await measureChange(page, `delete_like_${post}`, remove))
  }
  await colleague.close()
  return {
    time: median(changes.map(({ time }) => time)),
    work: median(changes.map(({ work }) => work)),
    cards: Math.max(...changes.map(({ cards }) => cards)),
  }
}

async function measureList(path: string, grow: (page: MeasuredPage, count: number) => Promise<MeasuredPage>) {
  let page = await open(path)
  const few = await benchLikes(page)
  // Also measures scrolling while further pages still load.
  const frames = path === '/posts' ? await measureListFrames(page, 0) : []
  page = await grow(page, 500)
  const many = await benchLikes(page)
  const memory = await measureMemory(page)
  for (const place of [0, 0.3, 0.6]) frames.push(...(await measureListFrames(page, place)))
  page = await grow(page, 1500)
  const later = await measureMemory(page)
  await page.page.close()
  return { few, many, memory, later, frames }
}

async function benchList() {
  addPosts(server, 1200)
  const client = await measureList('/posts', async (page, count) => {
    await loadPosts(page, count)
    return page
  })
  const bare = await measureList('/bare', async ({ page }, count) => {
    await page.close()
    return open(`/bare?count=${count}`)
  })
  tell('A like reaches its card among 500', client.many.time, bare.many.time, ' ms')
  tell('  work for it', client.many.work, bare.many.work, ' ms')
  tell('  work for it among 10', client.few.work, bare.few.work, ' ms')
  tell('  cards that change', client.many.cards, bare.many.cards)
  tell('Frames later than 16.7 ms while scrolling', getLateShare(client.frames), getLateShare(bare.frames), ' %')
  tell('  later than 50 ms', getLateShare(client.frames, 50), getLateShare(bare.frames, 50), ' %')
  tell('  the longest', Math.max(...client.frames), Math.max(...bare.frames), ' ms')
  tell('Script memory with 500 cards', client.memory.heap, bare.memory.heap, ' MB')
  tell('  with 1,500 cards', client.later.heap, bare.later.heap, ' MB')
  tell('Thousands of nodes with 500 cards', client.memory.nodes, bare.memory.nodes)
  tell('  with 1,500 cards', client.later.nodes, bare.later.nodes)
}

async function benchWriting() {
  const plain = await open(writingPath)
  tell('The composer opens', await measureOpening(plain), undefined, ' ms')
  await plain.page.close()
  addLongForm(server)
  const long = await open(writingPath)
  tell('A key in a form of 60 fields', await measureTyping(long), undefined, ' ms')
  await long.page.close()
}

async function benchSearch() {
  addPosts(server, 10_000)
  const { key, answer } = await measureSearch(await open('/posts'))
  tell('A key in the quick search', key, undefined, ' ms')
  tell('  from the answer to the results', answer, undefined, ' ms')
}

const drawing = await open('/posts')
await leavePostFrame(drawing.page)
bench.stored = await drawing.page.evaluate(() => ({ ...localStorage }))
bench.drawBarePage = await copyClient(drawing)
await drawing.page.close()

console.log(`${cpus()[0].model.trim()}, ${cpus().length} cores, Chromium ${browser.version()}\n`)
console.log(' '.repeat(48) + ['client', 'bare', 'ratio'].map((title) => title.padStart(11)).join(''))
if (!part || part === 'start') for (const latency of [0, 40]) await benchStart(latency)
if (!part || part === 'start' || part === 'slow') await benchSlowLine()
if (!part || part === 'list') await benchList()
if (!part || part === 'writing') await benchWriting()
if (!part || part === 'search') await benchSearch()
if (!part || part === 'views') await benchViews(browser, server, tell)
if (!part || part === 'comments') await benchComments(browser, server, tell)
if (!part || part === 'ranking') await benchRanking(browser, started.server, tell)
if (!part || part === 'article') await benchArticle(browser, started, tell)
if (!part || part === 'landing') await benchLanding(browser, started, tell)
if (!part || part === 'chat') await benchChat(server, open, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'conversations')
  await benchConversations(server, open, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'springboard')
  await benchSpringboard(browser, server, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'dataFeeds')
  await benchDataFeeds(browser, server, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'campaignManagement')
  await benchCampaignManagement(browser, server, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'widgets') await benchWidgets(browser, server, tell)
if (!part || part === 'settings')
  await benchSettings(browser, server, (html) => (bench.drawBarePage = () => html), tell)

if (!part || part === 'people') await benchPeople(browser, server, (html) => (bench.drawBarePage = () => html), tell)
if (!part || part === 'load') await benchLoad(browser, server, tell)

await browser.close()
await started.close()
