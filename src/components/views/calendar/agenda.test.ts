/*
 * Checks the agenda with a false clock and prepared answers: which day it chooses, how it follows
 * midnight, and which calendars it asks for again. The months that were loaded and the notes of
 * what has changed live outside an agenda, so a new one finds what an earlier one has fetched. The
 * order of the visits in the third test therefore matters, as each builds on those before it.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast } from '@/core/dispatcher'
import { wait } from '@/core/later'
import { toMoment } from '@/core/moments'
import { answerRequests } from '@/core/testing'
import { Dispatcher } from '@/services/notifications/topics'
import { createAgenda } from './agenda'

const withoutWeekends = [1, 2, 3, 4, 5]

// Hidden weekdays are passed over forwards first, then backwards, but never out of the month. From
// Saturday 31 January the days ahead are all in February, so Friday the 30th is chosen.
test.each([
  ['2026-01-15', [], 1, '2026-02-01'],
  ['2026-01-15', withoutWeekends, 1, '2026-02-02'], // a Sunday begins the month
  ['2026-02-15', withoutWeekends, 0, '2026-02-16'], // today is a Sunday
  ['2026-01-31', withoutWeekends, 0, '2026-01-30'], // nothing but a Saturday is left
])('on %s, with the weekdays %j, going on by %i months chooses %s', (today, days, step, chosen) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) })
  answerRequests({ 'GET /workspaces/7/posts/calendar': [] })
  const agenda = createAgenda(true)
  agenda.show([{ id: 7, name: 'Travaux', icon_color: '#111', calendar_displayed_days: days }])
  agenda.goToMonth(step)
  expect(agenda.date).toBe(chosen)
  vi.useRealTimers()
})

test('whoever looks at today sees the new day after midnight; another day stays', () => {
  vi.useFakeTimers({ now: new Date('2026-03-31T23:50:00') })
  const [today, other] = [createAgenda(true), createAgenda(true)]
  other.select('2026-03-10')
  today.select('2026-03-10')
  // Choosing the current date stores no day, so this agenda goes on with the clock, although it
  // has looked at another day in between.
  today.select('2026-03-31')
  vi.setSystemTime(new Date('2026-04-01T00:10:00'))
  expect([today.date, today.isToday, today.month]).toEqual(['2026-04-01', true, '2026-04'])
  expect([other.date, other.isToday]).toEqual(['2026-03-10', false])
  vi.useRealTimers()
})

test('calendars are asked one after the other, once, and then only those in which something has happened', async () => {
  setUpPlatform()
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00') })
  const post = (id: number, workspace: number) => ({
    post: {
      id,
      content: 'Visite',
      edited_at: '2026-03-12 10:00:00',
      updated_at: '2026-03-10 12:00:00',
      likes: [],
      workspace: { id: workspace },
    },
  })
  // `running` counts the requests that are open now, `most` the highest number at one time.
  let [running, most] = [0, 0]
  const answer = async (id: number) => {
    most = Math.max(most, ++running)
    // Gives other requests a chance to start before this one ends; without the pause an overlap
    // could never be counted.
    await Promise.resolve()
    running--
    return [post(id, id)]
  }
  const ids = [1, 2, 3, 4, 5]
  const requests = answerRequests({
    ...Object.fromEntries(ids.map((id) => [`GET /workspaces/${id}/posts/calendar`, () => answer(id)])),
    'GET /posts/all': [post(4, 4), { post: { ...post(9, 9).post, updated_at: '2026-03-01 12:00:00' } }],
  })
  const feeds = ids.map((id) => ({ id, name: `${id}`, icon_color: '#111' }))
  /** Which workspaces are asked for by a visit. */
  const visit = async () => {
    requests.length = 0
    // The clock has to move between a change and the next request: a month is current only if it
    // was asked for later than the last change, not in the same millisecond.
    vi.advanceTimersByTime(1000)
    const agenda = createAgenda(true)
    await agenda.show(feeds, { isAwaited: false })
    expect(agenda.events.map((event) => event.id)).toEqual(ids)
    // A request that names no workspace, such as the one for the newest posts, counts as 0.
    return requests.map(({ name }) => Number(/workspaces.(\d+)/.exec(name)?.[1] ?? 0))
  }
  // `most` is read after the visit has ended, as the entries of an array are evaluated in order.
  // It stays at 1 because `isAwaited: false` allows one request at a time.
  expect([await visit(), most]).toEqual([ids, 1])
  expect(await visit()).toEqual([])
  Dispatcher.dispatch('new_post', { workspace_id: '2' })
  vi.advanceTimersByTime(10)
  expect(await visit()).toEqual([2])
  Broadcast.dispatch('socket:reconnected', Date.now()) // the newest posts tell what was missed
  vi.advanceTimersByTime(10)
  // Post 4 was updated within the ten minutes of tolerance before the connection came back, so its
  // calendar is asked again. Post 9 is from 1 March: as not all of the newest posts are new, the
  // other calendars keep what they have.
  expect(await visit()).toEqual([0, 4])
  vi.useRealTimers()
})

test('a calendar that answers late shows beside those that were quicker', async () => {
  vi.useFakeTimers()
  const post = (id: number) => ({
    post: { id, edited_at: toMoment().format('YYYY-MM-DD HH:mm:ss'), workspace: { id } },
  })
  // The answer after 600 ms is past the 500 ms from which `loadMonth` shows what it has, and a new
  // map begins. The one at 700 ms must land in that new map, to show at the end.
  const answer = (id: number, after: number) => () => wait(after).then(() => [post(id)])
  answerRequests({
    'GET /workspaces/21/posts/calendar': answer(21, 600),
    'GET /workspaces/22/posts/calendar': answer(22, 700),
  })
  const agenda = createAgenda(true)
  agenda.show([21, 22].map((id) => ({ id, name: `${id}`, icon_color: '#111' })))
  await vi.advanceTimersByTimeAsync(800)
  expect(agenda.events.map(({ id }) => id)).toEqual([21, 22])
  vi.useRealTimers()
})
