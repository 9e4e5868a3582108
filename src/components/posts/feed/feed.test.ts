/*
 * Checks feeds as the reader meets them: where the new posts end, what coming back asks for, where
 * the arrow leads, which news shows the button, and how weeks are put together. Most tests open a
 * feed with `openFeed` and a `load` of their own, then read `pages.hasNews` or count the calls.
 * Feeds, roles, user and tree live in modules that the tests share, so each test sets what it
 * depends on. Where time matters only `Date` is faked, so that promises and timeouts still run.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import type { Transition } from '@uirouter/core'
import { noteChanges } from '@/core/changes'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { registerStates } from '@/core/router/states'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { createPages } from '@/services/posts/pages'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { tellVisits } from '@/services/workspaces/visits'
import { states as postStates } from '@/components/posts/firstStates'
import { getBackOptions } from '@/components/posts/scope/back'
import { states as viewStates } from '@/components/views/states'
import { openFeed, type FeedContent } from './feed'
import { findLeftFeed, keepFeed, leaveFeed } from './feedHistory'
import { findNewsEnd, findUnreadEnd } from './news/newPosts'
import { useWeeks } from './weekly/weekly'
import { groupByWeek } from './weekly/weeks'

const posts = (...ids: number[]) => ids.map((id) => ({ id }))
/**
 * Resolves in a later task, after the promise callbacks that are already waiting. It needs a real
 * `setTimeout`, which is why the tests below fake nothing but `Date`.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

// Once is enough, as states stay registered. `auth` has to be there because the dotted names, such
// as `auth.posts.feed`, hang under it.
beforeAll(() => registerStates([{ name: 'auth', abstract: true }, ...postStates, ...viewStates]))

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  User.user = { id: 1, roles: [] } as unknown as UserRecord
})

// The result is the place of the last unread post in the list 40, 12, 9. With 12 and 40 unread
// that is 1; with 9 as well it is 2. As 77 isn't in the list, the end isn't known and the result
// is -1, the same as with nothing unread.
test.each([
  [[12, 40], 1],
  [[12, 40, 77], -1],
  [[12, 40, 9], 2],
  [[], -1],
])('with %j unread, the new posts end after %i', (unread, expected) => {
  // The first id goes into one list of the reader and the rest into the other, so a case with
  // several ids passes only if both lists count.
  const [first, ...rest] = unread
  const reader = { unread_posts: first ? [first] : [], own_unread_posts: rest }
  expect(findUnreadEnd(posts(40, 12, 9), reader)).toBe(expected)
})

// The first page holds 9 and 7, so its last post has index 1. An empty first page gives -1, while
// a list that begins at page 2 gives null: it doesn't contain the newest posts at all.
test('in the condensed view the new posts end with the first page, also when one of them has gone', () => {
  const pages = { batches: [posts(9, 7), posts(6, 5)] as Post[][], firstPage: 1 }
  expect(findNewsEnd(pages)).toBe(1)
  expect(findNewsEnd({ ...pages, batches: [[], posts(6) as Post[]] })).toBe(-1)
  expect(findNewsEnd({ ...pages, firstPage: 2 })).toBeNull()
})

test('whoever comes back to a feed, or loads it again after a press, asks for its lists once', async () => {
  const refresh = vi.fn(async () => {})
  const feed = { refresh } as unknown as FeedContent
  expect(keepFeed(feed)).toBe(false)
  // The first round is a reload and the second a return through the browser's history. Each may
  // add one call of `refresh`, so after round `count` there are `count + 1`; `keepFeed` must add
  // none.
  for (const [count, options] of [{ custom: { reloads: true } }, { source: 'url' }].entries()) {
    const transition = { options: () => options, originalTransition: () => transition } as unknown as Transition
    expect(await findLeftFeed(transition)).toBe(feed)
    expect(keepFeed(feed)).toBe(true)
    expect(refresh).toHaveBeenCalledTimes(count + 1)
  }
  // The feed stays in the map behind its history entry. Marking it as left keeps it out of
  // whatever goes through the feeds that show.
  leaveFeed(feed)
})

const place = { category: 1, workspace: 2, folder: 3 }
// Each row has the state on the screen, the one before it, and the options expected. Coming from a
// folder, the arrow of a workspace still goes up to the category instead of back down. All ids of
// `place` are handed on, also those the target has no use for.
test.each([
  ['auth.posts.feed', 'auth.posts.category', null],
  ['auth.essentials.feed', 'auth.posts.feed', null],
  ['auth.stacked.folder', '', { targetState: 'auth.stacked.workspace', targetParams: place }],
  ['auth.posts.workspace', 'auth.posts.folder', { targetState: 'auth.posts.category', targetParams: place }],
  ['auth.posts.workspace', 'login', { targetState: 'auth.posts.category', targetParams: place }],
  ['auth.tile.workspace', 'auth.tile.workspace', { targetState: 'auth.posts.category', targetParams: place }],
  ['auth.posts.category', 'auth.tile.workspace', { targetState: 'auth.posts.feed', targetParams: place }],
  ['auth.posts.category', 'auth.calendar.workspace', { fallbackState: 'auth.posts.feed' }],
  ['auth.posts.workspace', 'auth.posts.feed', { fallbackState: 'auth.posts.feed' }],
  ['auth.stacked.post', '', { targetState: 'auth.posts.workspace', targetParams: place }],
  ['auth.posts.post', 'auth.notifications', { fallbackState: 'auth.posts.feed' }],
  ['auth.posts.review', 'auth.posts.review', { fallbackState: 'auth.posts.feed' }],
  ['auth.posts.scheduled', '', { fallbackState: 'auth.posts.feed' }],
])('the arrow of %s, coming from "%s"', (state, previous, expected) => {
  expect(getBackOptions(state, place, previous)).toEqual(expected)
})

// Workspace 7 is the only one in category 3, so 8 is turned away there. A single post and the
// scheduled ones take nothing from others, and workspace 5 is muted by its role. Ids from the
// address are strings, those of the news numbers.
test.each([
  ['feed', {}, 7, true],
  ['category', { category: '3' }, 7, true],
  ['category', { category: '3' }, 8, false],
  ['category', { category: '4' }, 8, true], // no tree tells what lies in there
  ['workspace', { category: '3', workspace: '2' }, 7, false],
  ['workspace', { category: '3', workspace: '2' }, 2, true],
  ['post', { category: '3', workspace: '2', post: 1 }, 2, false],
  ['scheduled', {}, 7, false],
  ['feed', {}, 5, false],
])('the screen "%s" of %j is told of a post in workspace %i: %s', (name, params, workspace_id, expected) => {
  RoleStore.replace(['5_SILENT'])
  const workspace = { workspace_data: { workspace: { id: 7 } } }
  Tree.tree = { cat_3: { category: { id: 3 }, workspaces: [workspace] } } as never
  const feed = openFeed(`auth.posts.${name}`, params, { posts: async () => [] })
  feed.announce({ workspace_id })
  expect(feed.pages.hasNews).toBe(expected)
})

test.each([
  [{ status: 4 }, null, 9, false],
  [{ query: ['5,Oui'] }, null, 10, true],
  [{ status: 4 }, 4, 10, true],
])(
  'where filters choose, a new post, or one with a new status, shows the button if it is one of theirs: %j, %j',
  async (filters, status, newest, expected) => {
    const all = posts(9, 10) as Post[]
    let ids = [9]
    const load = vi.fn(async () => all.filter(({ id }) => ids.includes(id)))
    const feed = openFeed('auth.posts.workspace', { category: 3, workspace: 2, ...filters }, { posts: load })
    await feed.opening
    // A filtered feed looks for news only while it is shown; without this, `load` would not be
    // called a second time.
    feed.isShown = true
    ids = [newest]
    if (status) feed.announceStatus(status)
    else feed.announce({ workspace_id: 2 })
    // With filters the announcement alone proves nothing, so the button waits for the answer of
    // the second load.
    expect(feed.pages.hasNews).toBe(false)
    // `announce` loads this part on demand. Waiting for it, and then for one more task, lets the
    // look be arranged before the focus event that hastens it.
    await import('@/services/posts/listNews')
    await settle()
    dispatchEvent(new Event('focus')) // they do something: it needn't wait
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(2))
    await settle()
    expect(feed.pages.hasNews).toBe(expected)
  },
)

// Status 5 isn't the one filtered for, so no news is announced, yet a post may have left status 4:
// the count of list changes goes up by one. Without a filter it stays.
test('where posts are chosen by their status, one that gets another may have gone', () => {
  const tell = (filters: object) => {
    const before = Posts.listChanges
    openFeed(
      'auth.posts.workspace',
      { category: 3, workspace: 2, ...filters },
      { posts: async () => [] },
    ).announceStatus(5)
    return Posts.listChanges - before
  }
  expect([tell({ status: 4 }), tell({})]).toEqual([1, 0])
})

// The opening is the first load. After 1 s, a newest post from workspace 7 doesn't concern
// workspace 2, so nothing more is loaded; one from 2 is missing in the empty list, so it is. After
// 20 s, past the limit of 10, the list is loaded again wherever that post lies.
test.each([
  [1, 7, 1],
  [1, 2, 2],
  [20, 7, 2],
])('a live channel that opens after %i s, with the newest post in data feed %i', async (seconds, id, loads) => {
  answerRequests({ 'GET /posts/all': [{ post: { id: 9, likes: [], workspace: { id } } }] })
  noteChanges(['posts'])
  const load = vi.fn(async () => [])
  const feed = openFeed('auth.posts.workspace', { category: '3', workspace: '2' }, { posts: load })
  // Only after the feed is open, since it notes its time of opening when it is made; the clock
  // then jumps ahead without any waiting.
  vi.useFakeTimers({ now: Date.now() + 1000 * seconds, toFake: ['Date'] })
  await feed.hearMissed()
  vi.useRealTimers()
  expect(load).toHaveBeenCalledTimes(loads)
})

test('visits are told once for all, and never in the name of somebody who is assisted', async () => {
  const requests = answerRequests({ 'PUT /workspaces/1/user': {}, 'PUT /workspaces/2/user': () => refuse(500) })
  User.switch = 'lea'
  await tellVisits([1, 2])
  expect(requests).toHaveLength(0)
  User.switch = null
  // The refusal for workspace 2 must not reject this call, and its request is counted like the
  // other.
  await tellVisits([1, 2])
  expect(requests).toHaveLength(2)
})

const dated = (id: number, edited_at: string) => ({ id, edited_at }) as Post
test('weeks go back one by one, load what they need, and count as read once', async () => {
  vi.useFakeTimers({ now: new Date('2024-05-15T12:00'), toFake: ['Date'] })
  const requests = answerRequests({
    'POST /posts/consultation/history/confirmed/9': { confirmed: true },
    'POST /posts/consultation/history/confirmed/8': () => refuse(500),
    'POST /posts/consultation/history/confirmed/7': { confirmed: true },
  })
  // One post a page, so a week has to load on until it is complete. Post 8 is dated the first
  // moment of Monday in week 20, post 7 the last second of Sunday in week 18. The empty fourth
  // page ends the list.
  const pages = createPages(
    async (page) =>
      [
        [dated(9, '2024-05-14 10:00:00')],
        [dated(8, '2024-05-13 00:00:00')],
        [dated(7, '2024-05-05 23:59:59')],
        [] as Post[],
      ][page - 1],
    { size: 1 },
  )
  const opening = pages.loadFirst() // on a slow line the list is there first
  // Outside a component nothing ends what `useWeeks` sets up; the scope gathers it so that `stop`
  // can.
  const scope = effectScope()
  const feed = reactive({ pages, weekStart: null, isOldestWeek: false }) as FeedContent
  const { weeks, goToPreviousWeek } = scope.run(() => useWeeks(feed))!
  await opening
  await settle()
  const describe = () => weeks.value.map((week) => [week.number, week.posts.map(({ id }) => id)])
  expect([describe(), feed.isOldestWeek]).toEqual([[[20, [9, 8]]], false])
  expect(weeks.value[0].interval).toContain('WEEK_START_END_DATE')

  // Week 19 has no posts, so a single step leads from 20 to 18. Nothing older follows, and
  // `isOldestWeek` becomes true.
  await goToPreviousWeek()
  await settle()
  expect([describe(), feed.isOldestWeek]).toEqual([
    [
      [20, [9, 8]],
      [18, [7]],
    ],
    true,
  ])
  // The reading that could not be sent is sent again.
  const told = requests.map(({ name }) => name.at(-1))
  // Sorted, because only the number of sendings counts, not their order. Post 8 was refused and
  // appears twice; 7 and 9 were confirmed and appear once.
  expect(told.sort()).toEqual(['7', '8', '8', '9'])
  scope.stop()
  vi.useRealTimers()
})

// Only neighbours in the list form a group: the edit moves post 8 into week 20 but not from its
// place, so week 19 comes before and after it. The number alone can't tell these two apart, hence
// three different keys.
test('a post that is edited where it stands parts its week, and each part is told from the other', () => {
  const edited = dated(8, '2024-05-14 10:00:00')
  const weeks = groupByWeek([dated(9, '2024-05-08 10:00:00'), edited, dated(7, '2024-05-07 10:00:00')])
  expect(weeks.map(({ number }) => number)).toEqual([19, 20, 19])
  expect(new Set(weeks.map(({ key }) => key)).size).toBe(3)
})
