/*
 * Plays live campaigns from both sides, over HTTP and sockets together. `createEvent` stores a
 * fresh campaign and puts its id into `campaignId`, which the other helpers read, so each test
 * calls it first and the tests can't overlap. A guest joins over HTTP with the code and then
 * announces himself over the socket; the events that follow keep his `question` up to date, and
 * his answers are built from it. Presenters ask through `tell` and read the results over HTTP.
 */
import { type Socket, io } from 'socket.io-client'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { countRegulars } from './demo/people'
import { type Visitor, startServer } from './testing'

type Asked = { index: number; timer: number; title: string }
interface Guest {
  visitor: Visitor
  socket: Socket
  /** The question on their screen, and all events that they received. */
  question: Asked | null
  events: string[]
}

let started: Awaited<ReturnType<typeof startServer>>
const sockets: Socket[] = []
beforeAll(async () => {
  started = await startServer()
})
afterAll(async () => {
  for (const socket of sockets) socket.close()
  await started.server.close()
})

function connect({ cookie }: Visitor) {
  const socket = io(started.server.url, { path: '/socket', forceNew: true, extraHeaders: { cookie } })
  sockets.push(socket)
  return socket
}
/**
 * Resolves when the server acknowledges the event. It does so even if it has ignored the event or
 * its handler failed, so a test has to check the effect separately.
 */
const tell = (socket: Socket, event: string, more: object = {}) =>
  socket.timeout(5000).emitWithAck(event, { campaign: { id: campaignId }, ...more })

let campaignId: number
const code = 271828

/**
 * Copies the first event on the server, with `duration` seconds for each question. The id is left
 * out so that the insertion gives a new one, and no test meets the answers of another.
 */
async function createEvent(duration: number) {
  const { campaigns } = started.server
  const [{ id: _id, ...event }] = campaigns.all.filter(({ is_event }) => Boolean(is_event))
  const questions = event.questions!.map((question) => ({ ...question, duration }))
  campaignId = campaigns.all.insert({ ...event, questions }).id
}

const getColleagues = () =>
  started.server.people.all
    .filter(({ id, enabled, roles }) => enabled && id <= countRegulars() && roles.includes('ROLE_INTERNAL'))
    .map(({ username }) => username)
    .filter((username) => !/^(employee|manager|admin)@/.test(username))

async function admit(email: string): Promise<Guest> {
  const visitor = await started.visitor(email)
  expect((await visitor.post(`/campaign/live/join/${campaignId}`, { participationCode: code })).status).toBe(200)
  const guest: Guest = { visitor, socket: connect(visitor), question: null, events: [] }
  guest.socket.onAny((event: string, question: Asked) => {
    guest.events.push(event)
    // `live_campaign_question` and its `_tick` match, `live_campaign_question_answer` does not. A
    // timer of 0 clears the screen, so a closing tick works like an abort or the end.
    if (/question(_tick)?$/.test(event)) guest.question = question.timer ? question : null
    if (/abort|end$/.test(event)) guest.question = null
  })
  // This also runs after a reconnection: a guest whose line was cut joins again by himself and
  // learns how the question stands.
  guest.socket.on('connect', () => void tell(guest.socket, 'live_campaign_join'))
  await expect.poll(() => guest.events.length).toBeGreaterThan(0)
  return guest
}

/**
 * Stores the answer over HTTP, then announces it over the socket. The announcement goes out even
 * if the answer was refused; the returned status tells which it was.
 */
async function answer({ visitor, socket, question }: Guest, given: unknown) {
  const body = { question: { ...question, answer: given } }
  const { status } = await visitor.post(`/campaign/live/answer/${campaignId}`, body)
  await tell(socket, 'live_campaign_question_answer')
  return status
}

it('gives twenty people the same questions, seconds and results, also when lines are cut', async () => {
  await createEvent(3)
  const manager = await started.visitor('manager@demo.test')
  const presenter = connect(manager)
  let answers = 0
  const seconds: number[] = []
  presenter.on('live_campaign_question_answer', () => answers++)
  presenter.on('live_campaign_question_tick', ({ timer }) => seconds.push(timer))
  await tell(presenter, 'live_campaign_join', { isBroadcaster: true })

  const guests = await Promise.all(getColleagues().slice(0, 20).map(admit))
  expect(guests).toHaveLength(20)

  await tell(presenter, 'live_campaign_question', { question: { index: 0 } })
  await expect.poll(() => guests.every(({ question }) => question?.index === 0)).toBe(true)
  const [away, late, ...others] = guests
  away.socket.disconnect()
  late.socket.disconnect()
  const statuses = await Promise.all(others.map((guest) => answer(guest, 1)))
  expect(new Set(statuses)).toEqual(new Set([200]))

  // One participant reconnects while the question is open, answers, and announces the answer twice.
  late.question = null
  // The remembered question was cleared above, so index 0 must come from the server after the new
  // join.
  late.socket.connect()
  await expect.poll(() => late.question?.index).toBe(0)
  expect([await answer(late, 0), await answer(late, 2)]).toEqual([200, 200])
  // 18 others answered once, and the two announcements of `late` count as one: 18 + 1 = 19.
  expect(answers).toBe(19)

  // The other one reconnects after the end: the question on their screen is closed.
  await expect.poll(() => seconds.at(-1), { timeout: 10_000 }).toBe(0)
  expect(seconds).toEqual([...seconds].sort((one, other) => other - one))
  // Only the guest who was cut off at the time missed the closing tick and still shows the
  // question.
  expect(guests.filter(({ question }) => question)).toEqual([away])
  away.socket.connect()
  await expect.poll(() => away.question).toBeNull()
  // The screen is empty by now, so a question with a second left is made up. The server goes by
  // its own state and refuses the answer with 409.
  const stale = { index: 0, timer: 1, title: '' }
  expect(await answer({ ...away, question: stale }, 1)).toBe(409)

  // 18 guests chose answer 1. `late` chose 0 first and then 2, and the later choice replaced the
  // earlier, which gives [0, 18, 1].
  const { body } = await manager.get(`/campaign/live/result/${campaignId}/0`)
  expect([body.total_answers, body.answers.map((one: { total_checked: number }) => one.total_checked)]).toEqual([
    19,
    [0, 18, 1],
  ])

  await manager.put(`/campaign/${campaignId}/status`, { id: campaignId, status: 3 })
  await tell(presenter, 'live_campaign_end')
  await expect.poll(() => guests.every(({ events }) => events.includes('live_campaign_end'))).toBe(true)
}, 30_000)

it('lets in who knows the code, and lets only managers ask', async () => {
  await createEvent(30)
  const stranger = await started.visitor('employee@demo.test')
  const socket = connect(stranger)
  const events: string[] = []
  socket.onAny((event: string) => events.push(event))
  const wrong = { participationCode: 1 }
  expect((await stranger.post(`/campaign/live/join/${campaignId}`, wrong)).status).toBe(403)
  await tell(socket, 'live_campaign_join')

  const guest = await admit(getColleagues()[0])
  // The claim to be the broadcaster is acknowledged but has no effect for somebody who is not a
  // manager: he hears nothing, and the guest gets no question.
  await tell(socket, 'live_campaign_join', { isBroadcaster: true })
  await tell(socket, 'live_campaign_question', { question: { index: 0 } })
  expect([events, guest.question]).toEqual([[], null])
  expect((await stranger.get(`/campaign/live/result/${campaignId}/0`)).status).toBe(403)
  expect((await stranger.get('/campaign/live/joined')).status).toBe(204)
  const { questions } = started.server.campaigns.all.get(campaignId)!
  const form = { id: campaignId, questions }
  expect((await stranger.post('/dashboard/surveys/campaigns/submits', form)).status).toBe(403)
})

it('tells a second presenter what was asked, and keeps the answers when both send a question', async () => {
  await createEvent(30)
  started.server.campaigns.all.update(campaignId, { anonymous: true })
  const manager = await started.visitor('manager@demo.test')
  const present = async () => {
    const screen = connect(manager)
    const seen = new Map<number, boolean>()
    // The listener comes before the join, because the ticks that a new presenter gets on joining
    // fill the map: true for an open question, false for a closed one.
    screen.on('live_campaign_question_tick', ({ index, timer }: Asked) => seen.set(index, timer > 0))
    await tell(screen, 'live_campaign_join', { isBroadcaster: true })
    return { screen, seen }
  }
  const one = await present()
  const guest = await admit(getColleagues()[0])
  await tell(one.screen, 'live_campaign_question', { question: { index: 0 } })
  await tell(one.screen, 'live_campaign_question', { question: { index: 1 } })
  await expect.poll(() => guest.question?.index).toBe(1)
  expect(await answer(guest, 'Soudée')).toBe(200)

  const other = await present()
  expect([...other.seen]).toEqual([
    [0, false],
    [1, true],
  ])
  // Question 1 is still open, so sending it again must not throw away the answer that it has.
  await tell(other.screen, 'live_campaign_question', { question: { index: 1 } })
  const readResults = async () => {
    const { total_answers, answers } = (await manager.get(`/campaign/live/result/${campaignId}/1`)).body
    return [total_answers, answers.words]
  }
  expect(await readResults()).toEqual([1, {}]) // each new word would tell whose it is
  await tell(other.screen, 'live_campaign_question_abort')
  await expect.poll(() => one.seen.get(1)).toBe(false)
  expect(await readResults()).toEqual([1, {}]) // a single answer stays its writer's own
  const guests = [guest, ...(await Promise.all(getColleagues().slice(1, 5).map(admit)))]
  await tell(one.screen, 'live_campaign_question', { question: { index: 1 } })
  await expect.poll(() => guests.every(({ question }) => question?.index === 1)).toBe(true)
  // The first guest answers once more, which replaces his earlier answer: five people give 5, not
  // 6. The results count the words in lower case.
  for (const each of guests) expect(await answer(each, 'Soudée')).toBe(200)
  await tell(one.screen, 'live_campaign_question_abort')
  expect(await readResults()).toEqual([5, { soudée: 5 }])
  const countWaiting = async () => (await manager.get(`/dashboard/surveys/${campaignId}/stats`)).body[0].waiting
  expect(await countWaiting()).toBe(5)

  // However the survey is ended, the audience hears of it.
  await manager.put(`/campaign/${campaignId}/status`, { id: campaignId, status: 3 })
  await expect.poll(() => guest.events).toContain('live_campaign_end')
  expect(await countWaiting()).toBe(0)
})
