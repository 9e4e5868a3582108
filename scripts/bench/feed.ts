/*
 * Measures the feed of posts: its start, likes, scrolling and memory next to a bare page, and the
 * composer and the quick search on their own. `prepareFeed` has to run before `/bare` is measured,
 * because it leaves the drawing of that page and the stored entries in the bench's shared
 * settings. Client and bare page then go through the same functions, so that their figures can be
 * compared.
 */
import { emailOf, leavePostFrame, signIn } from '../../tests/fixtures'
import { copyClient } from './bare'
import {
  addPosts,
  amount,
  findPost,
  getLateShare,
  measureChange,
  measureListFrames,
  measureMemory,
  median,
  pause,
  turns,
  type Tell,
} from './measures'
import { loadPosts, openPage, type MeasuredPage } from './pages'
import { measureSearch } from './search'
import type { Bench, StartTimes } from './server'
import { openSlowLine } from './slowLine'
import { measureStart } from './start'
import { addLongForm, measureOpening, measureTyping, writingPath } from './writing'

/** The bare page shows the same cards, and the next visit finds what a first one has left in the browser. */
async function prepareFeed({ browser, server, settings }: Bench) {
  const drawing = await openPage(browser, server, '/posts')
  await leavePostFrame(drawing.page)
  settings.stored = await drawing.page.evaluate(() => ({ ...localStorage }))
  settings.drawBarePage = await copyClient(drawing)
  await drawing.page.context().close()
}

/** The two pages take turns, so that a busy moment of the machine slows both alike. */
async function measureStarts(bench: Bench, rounds: number, url?: string) {
  // The keys are the paths to open and also fix the order of the results: they keep their order of
  // insertion, so the client comes first when the medians are taken apart below.
  const all: Record<string, StartTimes[]> = { '/posts': [], '/bare': [] }
  for (let round = 0; round < turns(rounds); round++)
    for (const path in all) all[path].push(await measureStart(bench, path, url))
  // Each figure has a median of its own, so the three may come from different rounds.
  const [client, bare] = Object.values(all).map((starts) => ({
    paint: median(starts.map(({ paint }) => paint)),
    words: median(starts.map(({ words }) => words)),
    card: median(starts.map(({ card }) => card)),
  }))
  return { client, bare }
}

export async function benchStart(bench: Bench, tell: Tell) {
  await prepareFeed(bench)
  for (const latency of [0, 40]) {
    // The latency lives in the shared settings, so it must be set before the pages of this turn
    // are opened; it stays there until the next one replaces it.
    bench.settings.latency = latency
    const { client, bare } = await measureStarts(bench, 9)
    tell(`First post card, server ${latency} ms away`, client.card, bare.card, ' ms')
  }
}

/** On a phone's slow line. */
export async function benchSlowLine(bench: Bench, tell: Tell) {
  await prepareFeed(bench)
  // 1.6 Mbit/s divided by 8 bits is 200,000 bytes a second. The preparation above still uses the
  // server's own address, so only the measured starts are given the slow one.
  const line = await openSlowLine(Number(new URL(bench.server.url).port), 1_600_000 / 8)
  const { client, bare } = await measureStarts(bench, 3, line.url)
  line.close()
  tell('First post card, 1.6 Mbit/s', client.card, bare.card, ' ms')
  tell('  the words that the page draws', client.words, bare.words, ' ms')
  tell('  the frame that the page draws', client.paint, bare.paint, ' ms')
}

/** A colleague likes a post in the middle of the list and takes it back, again and again. */
async function benchLikes({ browser, server }: Bench, page: MeasuredPage) {
  const colleague = await browser.newContext({ baseURL: server.url })
  await signIn(colleague, server, 'manager')
  const post = await findPost(page)
  // `openPage` signs in as the employee, so this is the person whose connection matters here.
  const reader = server.people.byName(emailOf('employee'))!
  // The live channel opens after the first screen, and tells in a way that is noted once it has become a WebSocket.
  const areNoted = () =>
    server.live.isConnected(reader.id) &&
    [...server.live.io.sockets.sockets.values()].every(({ conn }) => conn.transport.name === 'websocket')
  // `every` is also true when there are no sockets at all, so it can't stand alone: the loop ends
  // only once the reader is connected as well.
  while (!areNoted()) await pause(50)
  // `add` leaves its answer here because `remove` needs the id. The two must therefore alternate,
  // beginning with `add`.
  let like = { id: 0 }
  const add = async () => {
    like = await (await colleague.request.post('/api/posts/likes', { data: { post_id: post } })).json()
  }
  const remove = () => colleague.request.delete(`/api/likes/${like.id}`)
  await add() // returns the like that is already there, if any
  // Whatever was there before, the manager's like is now gone, so the first measured `add` really
  // changes the card.
  await remove()
  // `measureChange` empties the noted events when it begins. If this deletion arrived later, its
  // change of the card would be taken for part of the first measured like.
  await page.page.waitForFunction((event) => window.marks.events[event], `delete_like_${post}`)
  await pause(500) // a busy page would show both at once: nothing would change
  const changes = []
  for (let round = 0; round < turns(7); round++) {
    changes.push(await measureChange(page, `add_like_${post}`, add))
    changes.push(await measureChange(page, `delete_like_${post}`, remove))
  }
  await colleague.close()
  // Likes and their removals are pooled: seven rounds give 14 changes, and `median` takes the one
  // at index 7, the upper of the two in the middle.
  return {
    time: median(changes.map(({ time }) => time)),
    work: median(changes.map(({ work }) => work)),
    cards: median(changes.map(({ cards }) => cards)), // others may still be drawn ahead meanwhile
  }
}

/**
 * `grow` may answer with another page than it was given, so what follows must use its result: the
 * client's list grows by scrolling in place, while the bare page is closed and opened again with a
 * larger count.
 */
async function measureList(
  bench: Bench,
  path: string,
  grow: (page: MeasuredPage, count: number) => Promise<MeasuredPage>,
) {
  let page = await openPage(bench.browser, bench.server, path)
  const few = await benchLikes(bench, page)
  // Also measures scrolling while further pages still load.
  const frames = path === '/posts' ? await measureListFrames(page, 0) : []
  page = await grow(page, amount(500))
  // `benchLikes` looks for its post anew, so this one comes from around the middle of the longer
  // list.
  const many = await benchLikes(bench, page)
  const memory = await measureMemory(page)
  // Outside a trial each place gives 400 frames. With those from the start the client has 1,600
  // and the bare page 1,200, which is why late frames are told as a share.
  for (const place of [0, 0.3, 0.6]) frames.push(...(await measureListFrames(page, place)))
  page = await grow(page, amount(1500))
  const later = await measureMemory(page)
  await page.page.context().close()
  return { few, many, memory, later, frames }
}

export async function benchList(bench: Bench, tell: Tell) {
  await prepareFeed(bench)
  // `loadPosts` scrolls until 1,500 cards are there, so the demo's own posts must supply the 300
  // that these leave open.
  addPosts(bench.server, 1200)
  const client = await measureList(bench, '/posts', async (page, count) => {
    await loadPosts(page, count)
    return page
  })
  const bare = await measureList(bench, '/bare', async ({ page }, count) => {
    await page.context().close()
    return openPage(bench.browser, bench.server, `/bare?count=${count}`)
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

export async function benchWriting({ browser, server }: Bench, tell: Tell) {
  const plain = await openPage(browser, server, writingPath)
  tell('The composer opens', await measureOpening(plain), undefined, ' ms')
  await plain.page.context().close()
  // Added only now, so that the opening above is measured without it; the next window is opened
  // with the form in place.
  addLongForm(server)
  const long = await openPage(browser, server, writingPath)
  tell('A key in a form of 60 fields', await measureTyping(long), undefined, ' ms')
  await long.page.context().close()
}

export async function benchSearch({ browser, server }: Bench, tell: Tell) {
  // The posts must be there before the page opens, so that the feed and the search both meet the
  // full number.
  addPosts(server, amount(10_000))
  const { key, answer } = await measureSearch(await openPage(browser, server, '/posts'))
  tell('A key in the quick search', key, undefined, ' ms')
  tell('  from the answer to the results', answer, undefined, ' ms')
}
