/*
 * Tests the rules for track rights, deadlines and hand-made slots, and where a person lands after
 * a slot has changed. The router's moves are replaced by mocks, so the tests read which move was
 * requested instead of following it. User, route and clock are shared state: the user is set anew
 * before each test, and real time returns after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { go, reloadState, Route } from '@/core/router/router'
import { answerRequests } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { describeMissing } from './customSlot'
import type { PublicationSlot, SlotStatus } from './records'
import { Slot } from './slots'
import { Track } from './tracks'

/**
 * Vitest lifts vi.mock above the imports, so the state that a factory uses has to be hoisted as
 * well.
 */
const place = vi.hoisted(() => ({ isLeft: false }))
vi.mock('@/core/router/currentPage', () => ({ watchPage: () => () => !place.isLeft }))
vi.mock('@/core/router/router', async (original) => ({
  ...(await original<object>()),
  go: vi.fn(),
  reloadState: vi.fn(),
}))

beforeEach(async () => {
  setUpPlatform()
  answerRequests({})
  await Translate.use('fr')
  await Translate.complete()
  // Not a phone, so goToSlot leaves the panes as they are.
  vi.spyOn(Viewport, 'is').mockReturnValue(false)
  User.user = { id: 5 } as UserRecord
})
afterEach(() => void vi.useRealTimers())

const slot = (changes: Partial<PublicationSlot> = {}): PublicationSlot => ({
  id: 9,
  track: { id: 2, name: 'Lettre', isAutoBooking: true },
  status: 'free',
  startsAt: '2027-01-02 09:00:00',
  endsAt: '2027-01-03 18:00:00',
  deadline: '2027-01-03 18:00:00',
  ...changes,
})

// User 5 is listed in `trackAdmins`, but that list counts only once `onlyAdminsHandleTrack` is
// set. Without a track, the flag of the account decides.
test('who runs and who moderates a track follows from the track, else from the account', () => {
  const track = { trackAdmins: [{ id: 5 }], trackWorkspaceAdmins: [{ id: 6 }] }
  expect([Track.isTrackAdmin(track), Track.isTrackAdmin({ ...track, onlyAdminsHandleTrack: true })]).toEqual([
    false,
    true,
  ])
  expect([Track.isTrackModerator(track), Track.isTrackAdmin(), Track.hideTokenInfos(null)]).toEqual([
    false,
    false,
    false,
  ])
  User.user!.isTrackAdmin = true
  expect(Track.isTrackAdmin()).toBe(true)
})

// The deadline is 3 January, 18:00. The first case lies 47 hours and 1 minute before it, within
// 48; the second 49 hours and 1 minute, outside. A setting of 0 also falls back to 48. Eight hours
// are too early for a setting of 3, and a slot waiting for review is never close, since its post
// is no longer being written.
test.each<[SlotStatus, string, number | undefined, boolean]>([
  ['waiting_for_post', '2027-01-01 18:59:00', 0, true], // without a setting of the track, 48 hours count
  ['waiting_for_post', '2027-01-01 16:59:00', undefined, false],
  ['post_is_draft', '2027-01-04 10:00:00', 1, true], // already past
  ['post_is_draft', '2027-01-03 10:00:00', 3, false],
  ['waiting_for_review', '2027-01-03 17:00:00', 48, false],
])('%s at %s with %s hours: close to its deadline %s', (status, now, slotDeadline, isClose) => {
  vi.useFakeTimers({ now: new Date(now.replace(' ', 'T')) })
  expect(Slot.isCloseToDeadline(slot({ status, track: { id: 2, name: '', slotDeadline } }))).toBe(isClose)
})

// 2 January 2027 is a Saturday in ISO week 53 of 2026, so the year differs from that of the date.
// `reset` is true because the route holds no such week.
test('a slot opens in the week and year of its start, across the turn of the year', async () => {
  await Slot.goToSlot(slot(), true)
  const params = { slot: 9, track: 2, week: 53, year: 2026, reset: true }
  expect(go).toHaveBeenCalledWith('auth.slots.slot', params, { reload: true, inherit: true })
})

test('a late answer leaves somebody at the slot that they have opened since', async () => {
  vi.mocked(go).mockClear()
  // Outside the slot pages, showChange would return without doing anything.
  Object.assign(Route, { name: 'auth.slots.slot', params: { slot: 9 } })
  // The person leaves while the request is under way, after change has begun to watch the page. So
  // the page is reloaded in place.
  const send = async () => void (place.isLeft = true)
  await Slot.change(slot(), 'deadline', send)
  expect([vi.mocked(go).mock.calls.length, vi.mocked(reloadState).mock.calls.length]).toEqual([0, 1])
  Object.assign(Route, { name: '', params: {} })
})

test('a slot made by hand lies within one ISO week, and has all or nothing of its holder', () => {
  // At 9:20 the first possible deadline is 10:00, the next full hour, even though the slot starts
  // at 9:00.
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 9, 20) })
  const track = { id: 2, name: '' }
  // Thursday to Sunday of one ISO week. 4 January is a Monday and so belongs to the next.
  const dates = { startsAt: '2026-12-31 09:00', endsAt: '2027-01-03 18:00', deadline: '2027-01-01 09:00' }
  const holder = { title: 'Vœux', description: 'Une photo', user: { id: 3 } }
  const check = (form: object, hasUser = false, exists = false) => describeMissing(form, { hasUser, exists })
  expect(check({ track })).toBe('TRACK_AND_DATES_NEEDED')
  expect(check({ track, ...dates })).toBeNull()
  expect(check({ track, ...dates, endsAt: '2027-01-04 09:00' })).toBe('SLOT_DATE_SAME_WEEK')
  expect(check({ track, ...dates, endsAt: dates.startsAt })).toBe('UI_END_AFTER_START')
  expect(check({ track, ...dates, deadline: '2027-01-03 19:00' })).toContain("jusqu'au 03/01/2027 18:00")
  expect(check({ track, ...dates, deadline: '2026-12-31 09:00' })).toContain('à partir du 31/12/2026 10:00')
  expect(check({ track, ...dates, ...holder, title: ' ' }, true)).toBe('ALL_FIELDS_NEEDED')
  // For an existing slot the missing track and dates are ignored; only title, description and user
  // count.
  expect([check({}, true, true), check(holder, true, true)]).toEqual(['ALL_FIELDS_NEEDED', null])
})

test('its dates are sent as whole hours, and the form keeps its own', async () => {
  const requests = answerRequests({ 'POST /slots/slot/custom': slot() })
  User.user!.roles = ['HAS_DISABLE_DATA_OBFUSCATION']
  const form = { startsAt: new Date('2027-01-02T14:37:12') }
  // 14:37:12 is cut down to 14:00:00. The rounded dates go into a new object, so the form still
  // says 14:37.
  await Slot.postCustomSlot(form)
  expect(requests[0].body).toContain('"2027-01-02 14:00:00"')
  expect(form.startsAt.getMinutes()).toBe(37)
})
