/*
 * Measures discussions: opening a long conversation, typing in it, receiving messages, whether
 * those of many writers arrive complete and in order, and opening a long list of conversations.
 * The data goes straight into the running server's records; once the client has drawn the
 * conversation, its markup is copied into a bare page, and one function times both from the press
 * to the last message. benchChat times the openings first and loads all messages afterwards, so
 * keys and arrivals are measured with the whole conversation loaded.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import type { Person } from '../../server/records/people'
import { amount, measureWork, median, pause, turns, type Tell } from './measures'
import { compareOpenings, measureOpening } from './openings'
import { openPage } from './pages'
import type { Bench } from './server'

const rounds = 15

/** A conversation of twenty people, who have said a lot. */
export function addConversation({ chat, people }: RunningServer, length: number) {
  const employee = people.byName('employee@demo.test')!
  const others = people.all.filter(({ id, enabled }) => enabled && id !== employee.id).slice(0, 20)
  const ids = others.map(({ id }) => id)
  const channel = chat.create(employee, ids, `Mesures ${length}`)
  // The speaker changes after three messages, so with twenty people the first speaks again at
  // index 60. Messages are a minute apart and index 1440 begins the second day; the day has a
  // single digit after its 0, which holds for up to 12,960 messages.
  const messages = Array.from({ length }, (_, index) =>
    chat.messages.insert({
      channelId: channel.id,
      userId: ids[Math.floor(index / 3) % ids.length],
      content: `Message ${index + 1} : la livraison arrive jeudi, ${'pensez aux bacs. '.repeat(index % 5)}`,
      created_at: `2026-01-0${1 + Math.floor(index / 1440)} ${new Date(index * 60_000).toISOString().slice(11, 19)}`,
    }),
  )
  // Everybody has read everything, so the conversation opens without unread messages. This needs a
  // length of at least 1.
  for (const member of channel.members) member.readId = messages.at(-1)!.id
  return { channel, others, last: messages.at(-1)! }
}

/** From the press to the frame that shows the last message. */
const measureConversation = (page: Page, button: string, lastId: number) =>
  page.evaluate(
    async ([button, last]) => {
      // The clock runs within the page, so the way between this process and the browser isn't
      // counted.
      const pressed = performance.now()
      document.querySelector<HTMLElement>(button)!.click()
      // A last message left from an earlier opening would end the wait at once, which is why
      // benchChat opens the short conversation or empties the place before each press.
      while (!document.querySelector(last)) await new Promise(requestAnimationFrame)
      // The callback of a frame runs before the frame is painted, and the timeout set in it comes
      // after, so layout and painting count too.
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - pressed
    },
    [button, `[data-message="${lastId}"]`],
  )

/** The least that a browser can do: the same requests, and the client's own markup of the last screen. */
const toBarePage = (page: Page, channelId: number) =>
  page.evaluate((id) => {
    // A copy, so that emptying the place leaves the client's own page as it is.
    const frame = document.querySelector('#app')!.cloneNode(true) as HTMLElement
    const place = frame.querySelector('.place')!
    const markup = place.innerHTML
    place.innerHTML = ''
    // Asks for /messages below the channel and for the channel itself, both at once. The answers
    // are read but not used, as the markup is already there: only their time counts.
    const load = `Promise.all(['messages', ''].map(async (part) =>
      (await fetch('/api/channels/${id}' + (part && '/') + part)).json()))`
    // The copied markup goes in as a string with "<" escaped, so that no tag within it can end the
    // script. Scrolling to the end comes last, as the height is known only with the messages in
    // place.
    const script = `document.querySelector('#open').onclick = async () => {
      const place = document.querySelector('.place')
      place.innerHTML = ''
      await ${load}
      place.innerHTML = ${JSON.stringify(markup).replaceAll('<', '\\u003c')}
      const stream = place.querySelector('[role=log]')
      stream.scrollTop = stream.scrollHeight
    }`
    const styles = [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML).join('')
    // The button can stay hidden because it is pressed by click() in the page, not by a mouse.
    return `<!doctype html><html lang="fr"><head><base href="/">${styles}</head>
      <body><button id="open" hidden></button>${frame.outerHTML}<script type="module">${script}</script></body></html>`
  }, channelId)

/** As many colleagues to talk to, each with their picture, as somebody in a large company has. */
function addConversations({ chat, people }: RunningServer, total: number) {
  const employee = people.byName('employee@demo.test')!
  const pictures = people.all.filter((person) => Boolean(person.image_profile_name))
  for (let index = 0; index < total; index++) {
    // People with a picture lend it in turn: with 10 of them, colleague 10 has the picture of
    // colleague 0.
    const { image_profile_name } = pictures[index % pictures.length]
    const name = { first_name: 'Camille', last_name: `Martin ${index}`, email: `martin${index}@orival.test` }
    const person = people.add({ ...name, roles: ['ROLE_INTERNAL'], image_profile_name })
    // Days run from 10 to 29 and then begin again, so the number keeps two digits.
    const created_at = `2026-01-${10 + (index % 20)} 10:00:00`
    const channelId = chat.create(employee, [person.id], '').id
    chat.messages.insert({ channelId, userId: person.id, content: 'La livraison arrive jeudi.', created_at })
  }
}

/**
 * compareOpenings and measureOpening both get this record, so the first opening and the later ones
 * go by the same marks.
 */
const list = {
  button: 'nav .trigger',
  label: 'Discussions',
  panel: '.channel-list',
  entry: '.row',
  waiting: '.placeholder',
}

/**
 * Returns to the top until the first message is drawn, then goes back to the end, where new
 * messages appear. The id has to belong to the open conversation, as nothing else ends the loop.
 */
async function loadAll(page: Page, firstId: number) {
  await page.evaluate(async (first) => {
    const stream = document.querySelector('[role=log]')!
    while (!document.querySelector(first)) {
      stream.scrollTop = 0
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
  }, `[data-message="${firstId}"]`)
  await page.evaluate(() => {
    const stream = document.querySelector('[role=log]')!
    stream.scrollTop = stream.scrollHeight
  })
  await pause(1000)
}

/** Everybody writes at once; returns how many messages a page misses or shows twice, or in another order. */
async function countFaults({ chat }: RunningServer, page: Page, channelId: number, writers: Person[]) {
  const channel = chat.channels.get(channelId)!
  const said: string[] = []
  for (let turn = 0; turn < turns(10); turn++) {
    for (const [index, writer] of writers.entries()) {
      const content = `Tour ${turn} voix ${index}.`
      // Kept in the order of writing, against which the page is compared.
      said.push(content)
      chat.write(channel, writer, { content })
    }
    await pause(5)
  }
  await pause(1500)
  const shown = await page.evaluate(async () => {
    const stream = document.querySelector('[role=log]')!
    const texts = new Map<string, string>()
    // Climbs the last 25,000 pixels in steps of 400 and gathers the rows at each stop. They are
    // kept by message id, so a row met at several stops counts once.
    for (let top = stream.scrollHeight; top > stream.scrollHeight - 25_000; top -= 400) {
      stream.scrollTop = top
      await new Promise((resolve) => setTimeout(resolve, 60))
      for (const row of document.querySelectorAll<HTMLElement>('[data-message]'))
        texts.set(row.dataset.message!, row.querySelector('.bubble')?.textContent ?? '')
    }
    // Ids are compared as numbers: as text, 10 would come before 9.
    return [...texts].sort(([one], [other]) => Number(one) - Number(other)).map(([, text]) => text)
  })
  const heard = shown.filter((text) => text.startsWith('Tour '))
  // Compares place by place, so a gap also counts against what follows it: said A, B, C and heard
  // A, C gives 2. Messages heard beyond the number said add one each.
  return said.filter((text, index) => heard[index] !== text).length + Math.max(0, heard.length - said.length)
}

/** How a conversation of 5,000 messages does. */
export async function benchChat({ browser, server, setBarePage }: Bench, tell: Tell) {
  const short = addConversation(server, 20)
  const count = amount(5000)
  const long = addConversation(server, count)
  const client = await openPage(browser, server, '/posts')
  await client.page.goto(`${server.url}/channels/${long.channel.id}`)
  await client.page.waitForSelector(`[data-message="${long.last.id}"]`)
  await pause(1500)
  setBarePage(await toBarePage(client.page, long.channel.id))
  const bare = await client.page.context().newPage()
  await bare.goto(`${server.url}/bare`)

  // Marks the row that bears the name, so that measureConversation can find it as [data-open].
  // Older marks go first, or the selector could find the row of the round before.
  const rowOf = ({ name }: { name: string }) =>
    client.page.evaluate((name) => {
      const rows = [...document.querySelectorAll<HTMLElement>('.sidebar .row')]
      rows.forEach((row) => row.removeAttribute('data-open'))
      rows.find((row) => row.textContent!.includes(name))!.dataset.open = ''
    }, name)
  const times: Record<'client' | 'bare', number[]> = { client: [], bare: [] }
  for (let round = 0; round < turns(rounds); round++) {
    // A page in the background gets no animation frames, and the measurement waits for them.
    await client.page.bringToFront()
    await rowOf(short.channel)
    // The time isn't kept: this only leaves the long conversation, so that the next press has to
    // draw it anew.
    await measureConversation(client.page, '[data-open]', short.last.id)
    await pause(300)
    await rowOf(long.channel)
    times.client.push(await measureConversation(client.page, '[data-open]', long.last.id))
    await bare.bringToFront()
    await bare.evaluate(() => (document.querySelector('.place')!.innerHTML = ''))
    times.bare.push(await measureConversation(bare, '#open', long.last.id))
  }
  tell('A conversation of 5,000 messages opens', median(times.client), median(times.bare), ' ms')
  await bare.close()

  await client.page.bringToFront()
  // The id of the first message, as addConversation inserts them in one go: with a last id of
  // 5,100 and 5,000 messages, it is 101.
  await loadAll(client.page, long.last.id - count + 1)
  await client.page.locator('textarea').focus()
  // Counts the time that the page itself computes, however busy the machine is.
  await client.protocol.send('Performance.disable')
  // The kind of time is chosen when measuring is switched on, hence the switching off before.
  await client.protocol.send('Performance.enable', { timeDomain: 'threadTicks' })
  const keys = []
  for (let round = 0; round < turns(rounds); round++)
    keys.push(await measureWork(client, () => client.page.keyboard.press('a')))
  // With 0 for the bare page, tell prints the figure but no ratio.
  tell('  work for a key', median(keys), 0, ' ms')
  const arrivals = []
  for (let round = 0; round < turns(rounds); round++)
    arrivals.push(
      await measureWork(client, async () => {
        // Each round takes another writer, so the rounds may not outnumber the people in others.
        server.chat.write(server.chat.channels.get(long.channel.id)!, long.others[round], { content: 'Bien reçu.' })
      }),
    )
  tell('  work for an arriving message', median(arrivals), 0, ' ms')
  tell(
    '  faults while 20 people write at once',
    await countFaults(server, client.page, long.channel.id, long.others),
    0,
  )
  await client.page.close()
}

/** The list of conversations, for the first time in a page and then again. */
export async function benchConversations({ browser, server, setBarePage }: Bench, tell: Tell) {
  addConversations(server, amount(2000))
  const { page } = await openPage(browser, server, '/posts')
  const { client, bare } = await compareOpenings(page, `${server.url}/posts`, list, setBarePage)
  tell('2,000 conversations open', client, bare, ' ms')
  const again = []
  for (let round = 0; round < turns(9); round++) {
    // Goes back within the same page instead of loading it anew, which would make each opening a
    // first one.
    await page.goBack()
    await page.waitForSelector('[data-post]')
    await pause(1000)
    again.push(await measureOpening(page, list))
    await pause(500)
  }
  // Set against the bare figure of the first opening, as the bare page isn't measured again.
  tell('  again', median(again), bare, ' ms')
  await page.close()
}
