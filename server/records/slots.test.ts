/*
 * Follows publication slots from booking to publication, refusal, takeover or expiry, mostly
 * through HTTP requests by an employee, a colleague and a manager. All tests share one server,
 * whose clock reads the variable "time", so a status can change merely because the test moves the
 * clock. Slots booked in one test stay booked, which is why the tests look for a free one each
 * time. Moves of the clock last too, unless a test puts it back, so the order of the tests
 * matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PublicationSlot, SlotStatus } from '../../src/services/slots/records'
import { demoWorkspaces } from '../demo/workspaces'
import { mondayOf, mondayOfWeek, weekOf } from '../dates'
import { startServer, type Visitor } from '../testing'

// At Christmas: the week after next already belongs to another year.
let time = new Date('2026-12-25T10:00:00').getTime()
/**
 * Moves the clock forward for good, also by parts of a day, and returns the new time.
 */
const later = (days: number) => (time += days * 86_400_000)

let started: Awaited<ReturnType<typeof startServer>>
let employee: Visitor
let colleague: Visitor
let manager: Visitor
beforeAll(async () => {
  started = await startServer({ clock: () => time })
  employee = await started.visitor('employee@demo.test')
  colleague = await started.visitor('chloe.barbier@orival.test')
  manager = await started.visitor('manager@demo.test')
})
afterAll(() => started.server.close())

/**
 * Bookings on the first track are accepted at once, while those on the second wait for a decision.
 */
const [screens, letter] = [1, 2]
const list = async (query: string, visitor = employee): Promise<PublicationSlot[]> =>
  (await visitor.get(`/slots?${query}`)).body.slots
/** From next week on. */
const findFree = async (track: number) =>
  (await list(`track=${track}&status=free`)).find(({ startsAt }) => startsAt > '2026-12-28')!
const read = async (id: number, visitor = employee): Promise<PublicationSlot> =>
  (await visitor.get(`/slots/slot/${id}`)).body
/**
 * Reads the slot anew each time, because its status also depends on the clock.
 */
const statusOf = async (id: number) => (await read(id)).status
const book = (id: number, visitor = employee) =>
  visitor.post(`/slots/slot/${id}/booking`, { title: 'Les jonquilles', description: null })
/**
 * The changes come last, so they can replace any field, even the slot or the workspace.
 */
const write = (slot: object, changes = {}, visitor = employee) =>
  visitor.post('/posts', { workspace: { id: demoWorkspaces.screens }, content: '<p>Jaune !</p>', slot, ...changes })

test.each([
  ['2026-12-25', 2026, 52, '2026-12-21'],
  ['2027-01-03', 2026, 53, '2026-12-28'],
  ['2027-01-04', 2027, 1, '2027-01-04'],
  ['2025-12-29', 2026, 1, '2025-12-29'],
])('%s lies in its ISO week', (date, year, week, monday) => {
  // The third function goes the opposite way: the year and week found for the date must lead back
  // to the same Monday. 3 January 2027 is a Sunday and still belongs to week 53 of 2026.
  expect([weekOf(date), mondayOf(date), mondayOfWeek(year, week)]).toEqual([{ year, week }, monday, monday])
})

test('a week shows its own slots, across the turn of the year', async () => {
  for (const [year, week, monday] of [
    [2026, 53, '2026-12-28'],
    [2027, 1, '2027-01-04'],
  ]) {
    const slots = await list(`track=${letter}&week=${week}&year=${year}`)
    expect(slots).toHaveLength(5)
    // The set shrinks to a single Monday only if no slot of a neighbouring week has slipped in.
    expect(new Set(slots.map(({ startsAt }) => mondayOf(startsAt)))).toEqual(new Set([monday]))
  }
  expect((await (await started.visitor('external@demo.test')).get('/tracks')).status).toBe(403)
})

test('a slot is booked, written, reviewed and published', async () => {
  const { id, startsAt } = await findFree(screens)
  expect((await book(id)).status).toBe(200)
  expect((await book(id, colleague)).status).toBe(409)
  const slot = await read(id)
  expect(slot).toMatchObject({ status: 'waiting_for_post', title: 'Les jonquilles', user: { last_name: 'Roussel' } })
  // Only the holder gets the token, since it is enough to take the slot over.
  expect((await read(id, colleague)).token).toBeUndefined()

  expect((await write(slot, {}, colleague)).status).toBe(403)
  const postdated_at = startsAt
  const { post } = (await write(slot, { postdated_at, is_draft: true })).body
  expect(await statusOf(id)).toBe('post_is_draft')
  // It isn't finished: not even who decides about the track reads it.
  for (const other of [colleague, manager]) expect((await read(id, other)).post).toBeNull()
  // The draft already occupies the slot, so a second post is refused, even from the holder.
  expect((await write(slot, { postdated_at })).status).toBe(409)

  // Read in the same form in which the composer sends it.
  const draft = (await read(id)).post!
  expect(draft.slot!.id).toBe(id)
  // This time lies before the slot begins. A post for a slot can't be scheduled outside it.
  expect((await employee.put(`/posts/${post.id}`, { ...draft, postdated_at: '2026-12-26 10:00:00' })).status).toBe(400)
  // Saved without the draft flag of the first request, the post now goes to the manager.
  await employee.put(`/posts/${post.id}`, { ...draft, postdated_at })
  expect(await statusOf(id)).toBe('waiting_for_review')

  const review = async (forSlot: boolean) =>
    (await manager.get(`/users/posts/review?forSlot=${forSlot}`)).body.find((item: typeof draft) => {
      return (item as unknown as { post: typeof draft }).post.id === post.id
    })
  expect((await review(true)).post.slot).toMatchObject({ id, status: 'waiting_for_review' })
  // Posts for slots have a review list of their own and must not show up in the general one.
  expect(await review(false)).toBeUndefined()
  await manager.post(`/users/${post.id}/posts/reviews/edits`)
  expect(await review(true)).toBeUndefined()
  // Asking for edits took the post off the list. Saving it again brings it back, which the
  // publishing step below relies on.
  await employee.put(`/posts/${post.id}`, (await read(id)).post)
  const { notificationsData } = (await manager.get('/user/information')).body
  expect(notificationsData[0]).toMatchObject({ type: 'slot_post_to_review', slotId: id, trackId: screens })

  await manager.put(`/posts/${post.id}/publish`, (await review(true)).post)
  expect(await statusOf(id)).toBe('ready_to_post')
  const [told] = (await employee.get('/user/information')).body.notificationsData
  expect(told.title).toMatch(/a validé votre proposition : elle paraîtra le \d\d\/\d\d\/\d{4} à \d\d:\d\d$/)
  const before = time
  // One minute after the start, the slot counts as posted without any further request.
  time = new Date(startsAt).getTime() + 60_000
  expect(await statusOf(id)).toBe('posted')
  expect((await employee.put(`/slots/slot/${id}/free`, {})).status).toBe(403)
  // The next tests need slots that are still ahead, so the clock returns to Christmas.
  time = before
})

test('a booking waits for the administrators of its track, who may refuse it', async () => {
  const { id } = await findFree(letter)
  const decide = (status: SlotStatus, content?: string, visitor = manager) =>
    visitor.put(`/slots/slot/${id}/status`, { status, content })
  await book(id)
  expect(await read(id)).toMatchObject({ status: 'waiting_for_validation' })
  // No token is given out before the booking is accepted, not even to the person who booked.
  expect((await read(id)).token).toBeUndefined()
  // She manages the workspace, but this track can only be managed by its own administrators.
  const admin = await started.visitor('admin@demo.test')
  expect((await decide('waiting_for_post', undefined, admin)).status).toBe(403)
  const waiting = (await manager.get('/slots/for-admin')).body.slots
  expect(waiting.some((slot: PublicationSlot) => slot.id === id)).toBe(true)

  await decide('free', 'Déjà pris')
  // A refusal empties the slot for others but leaves its reason to the person who was refused. The
  // colleague below sees no comment.
  expect(await read(id)).toMatchObject({
    status: 'free',
    user: null,
    title: null,
    comments: [{ content: 'Déjà pris' }],
  })
  expect((await read(id, colleague)).comments).toEqual([])
  // Who decides too late learns what a colleague has decided.
  expect((await decide('waiting_for_post')).body.error).toBe('REFUSED_DECLINED')
  await book(id)
  await decide('waiting_for_post')
  expect(await statusOf(id)).toBe('waiting_for_post')
  // An accepted booking can't be refused afterwards. The error names the decision that stands.
  expect((await decide('free')).body.error).toBe('REFUSED_ACCEPTED')
})

test('whoever is given the token takes the slot over, and the author keeps the text', async () => {
  const { id } = await findFree(screens)
  await book(id)
  // This copy keeps the token, so the test can still send it once the server no longer shows it.
  const slot = await read(id)
  const take = (token: string, visitor = colleague) => visitor.put('/slots/slot/token', { token })
  const external = await started.visitor('external@demo.test')
  expect((await take('NOBODY')).body).toBe('No slot')
  expect((await take(slot.token!, employee)).body).toBe('Already your slot')
  expect((await take(slot.token!, external)).body).toBe('User is not track contrib')
  // Hiding tokens also blocks those that somebody already knows, not just their display.
  started.server.slots.tracks.update(screens, { hideTokens: true })
  expect([(await read(id)).token, (await take(slot.token!)).body]).toEqual([undefined, 'Slot can not be taken'])
  started.server.slots.tracks.update(screens, { hideTokens: false })

  const { post } = (await write(slot, { is_draft: true })).body
  // The slot waits for a post again because the draft doesn't move to the new holder along with
  // it.
  expect((await take(slot.token!)).body).toMatchObject({ id, status: 'waiting_for_post', title: 'Les jonquilles' })
  expect((await take(slot.token!, employee)).status).toBe(403)

  const next = await findFree(screens)
  await book(next.id)
  // The draft left over from the lost slot is attached to the author's next booking on this track,
  // so its status skips waiting_for_post.
  expect(await read(next.id)).toMatchObject({ status: 'post_is_draft', post: { id: post.id } })
})

test('a slot is made by hand, given to somebody, moved and lost at its deadline', async () => {
  const form = {
    track: { id: screens },
    startsAt: '2027-01-01 09:00:00',
    endsAt: '2027-01-03 18:00:00',
    deadline: '2027-01-02 12:00:00',
  }
  const save = (changes: object, visitor = manager) => visitor.post('/slots/slot/custom', { ...form, ...changes })
  expect((await save({}, employee)).status).toBe(403)
  // 4 January is a Monday, so this end falls into the week after the start.
  expect((await save({ endsAt: '2027-01-04 09:00:00' })).body.message).toBe('SLOT_DATE_SAME_WEEK')
  // The deadline would be an hour after the end of the slot, at 18:00.
  expect((await save({ deadline: '2027-01-03 19:00:00' })).status).toBe(400)
  const made: PublicationSlot = (await save({})).body
  expect(made).toMatchObject({ status: 'free', startsAt: form.startsAt })

  const userId = (await colleague.get('/user/information')).body.id
  // Without a person the slot could be saved as it was, but giving it to somebody requires a title
  // and a description.
  expect((await save({ id: made.id, user: { id: userId } })).body.message).toBe('ALL_FIELDS_NEEDED')
  const given = { id: made.id, user: { id: userId }, title: 'Vœux', description: 'Une photo de groupe', startsAt: '' }
  // An empty start doesn't erase anything: the stored one remains.
  expect((await save(given)).body).toMatchObject({ status: 'waiting_for_post', startsAt: form.startsAt })

  const target = await findFree(screens)
  const moved = (await manager.post(`/slots/slot/${made.id}/clone/${target.id}`)).body
  expect(moved).toMatchObject({ id: target.id, title: 'Vœux', user: { id: userId } })
  // Despite its name, the clone request moves the booking: the target takes over title and person,
  // and the source becomes free.
  expect(await statusOf(made.id)).toBe('free')

  await book(made.id)
  // From 25 December at 10:00 this leads to 31 December at 22:00, 38 hours before the deadline.
  later(6.5)
  const { slots, mails } = started.server
  slots.remind()
  // The second run must not send the same reminder again.
  slots.remind()
  expect(mails.all.filter(({ text }) => text.includes('avant le 02/01/2027 à 12:00'))).toHaveLength(1)
  // Now it is 3 January at 10:00, past the deadline of 2 January at 12:00, and nothing has been
  // written.
  later(2.5)
  expect(await statusOf(made.id)).toBe('expired')
  expect((await write(await read(made.id))).status).toBe(409)
  // An expired slot still names its person when read directly, but no longer appears in the list
  // of that person's slots.
  expect((await list(`user=${(await read(made.id)).user!.id}`)).some(({ id }) => id === made.id)).toBe(false)
})

test('a weekly slot that changes its hours keeps its bookings, and the weeks that were emptied', async () => {
  const { slots, now } = started.server
  const admin = await started.visitor('admin@demo.test')
  // The id is split off because it belongs in the address of the request, while the hours are sent
  // back as its body.
  const [{ id, ...hours }] = (await admin.get(`/slot-config/${letter}`)).body
  const getTimes = () =>
    slots.all
      .filter((slot) => slot.scheduleId === id && slot.startsAt > mondayOf(now(), 1))
      .map((slot) => slot.startsAt)
  const [booked, emptied] = slots.all.filter((slot) => slot.scheduleId === id && slot.startsAt > mondayOf(now(), 1))
  slots.hold(booked, 1, {})
  slots.remove(emptied)
  // Taken after the removal, so the emptied week is missing here and would show up as an extra
  // entry if the change filled it again.
  const before = getTimes()
  expect((await admin.put(`/slot-config/${letter}/${id}`, { ...hours, startHour: 11, startMinute: 30 })).status).toBe(
    200,
  )
  // The booked slot comes first and keeps its old time. The others keep their day, the first 10
  // characters, and move to 11:30.
  expect(getTimes()).toEqual([before[0], ...before.slice(1).map((time) => `${time.slice(0, 10)} 11:30:00`)])
})
