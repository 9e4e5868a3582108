/*
 * Drives the real router, its states and a mounted root view through clicks, history moves and
 * late answers, then checks what was drawn, what the address says and which screens were created
 * or removed. The router, the page and the browser's history are shared by all tests, so areas
 * loaded by one test stay loaded for the next. Before each test the feed is opened anew. `browse`
 * starts a fresh log, makes a move and returns what the screens wrote meanwhile; the tests settle
 * loads by hand through `arrive`, `release` and `refuse`.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, onUnmounted, render, type Component } from 'vue'
import { announceFirstScreen } from '@/core/firstScreen'
import { getEntryId, goBackTo } from './history'
import { isUnderWay } from './moves'
import { go, href, isWithin, match, reloadState, Route, router, setParams, tryMoveAgain } from './router'
import RouterLink from './RouterLink.vue'
import { RouterView } from './RouterView'
import { awaited, pending, registerStates } from './states'
import { setUnloadedScreen } from './views'

/**
 * Holds "+name" for a screen that was set up and "-name" for one that was unmounted, in that order
 * of events. A mere redraw with new props leaves no trace.
 */
let log: string[] = []
/**
 * Read at each attempt to load the stats area, so a test can let one attempt fail and a later one
 * succeed.
 */
let isCut = false
const page = document.createElement('div')

/**
 * A resolve reaches `content` only if `props` declares its name, as `found` for the list.
 */
function createScreen(name: string, content: (props: Record<string, unknown>) => unknown = () => name, props = {}) {
  const component = defineComponent({
    props,
    setup(given: Record<string, unknown>) {
      log.push(`+${name}`)
      onUnmounted(() => log.push(`-${name}`))
      // Reads the props at each redraw, so a kept component shows newly loaded data without a new
      // log entry.
      return () => h('div', [content(given) as string])
    },
  })
  return async () => ({ default: component as Component })
}

const frame = () => h(RouterView)
/**
 * Both are replaced whenever a post loads its comments, so they settle only the latest promise.
 */
let release = (_value: string) => {}
let refuse = (_failure: object) => {}

/**
 * Replaced at each load of the slow screen; calling it lets only the latest load finish.
 */
let arrive = () => {}
/**
 * Each timer turn lets the promise callbacks that are ready run first, and several turns cover
 * chains that pass through timers or history events. It doesn't wait for a load that a test holds
 * open.
 */
const settled = async () => {
  for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => setTimeout(resolve))
}

/**
 * The promise of the move isn't awaited: a move to the slow screen would not end before the test
 * calls `arrive`.
 */
async function browse(move: () => void) {
  log = []
  move()
  await settled()
  return log
}

beforeAll(async () => {
  announceFirstScreen()
  // The `ask` of the shell belongs to the states below it too, which is why a post's address can
  // end in "?ask=true".
  registerStates([
    { name: 'shell', url: '?ask', abstract: true, component: createScreen('shell', frame) },
    {
      name: 'shell.feed',
      url: '/feed?query',
      params: { query: { dynamic: true } },
      component: createScreen('feed'),
    },
    { name: 'shell.tag', url: '/tags/:name', component: createScreen('tag') },
    {
      name: 'shell.list',
      url: '/list?status',
      component: createScreen('list', ({ found }) => String(found), { found: String }),
      isList: true,
      resolve: { found: awaited(({ status }) => `${status}`) },
    },
    {
      name: 'shell.slow',
      url: '/slow?query',
      params: { query: { dynamic: true } },
      component: createScreen('slow'),
      resolve: { data: awaited(() => new Promise<void>((resolve) => (arrive = resolve))) },
    },
    {
      name: 'shell.post',
      url: '/posts/{id:int}',
      component: createScreen(
        'post',
        ({ post, comments }) => `${post} ${comments instanceof Promise ? 'loading' : comments}`,
        { post: String, comments: Promise },
      ),
      resolve: {
        post: awaited(async ({ id }) => `post ${id}`),
        comments: pending(() => new Promise((resolve, reject) => ([release, refuse] = [resolve, reject]))),
      },
    },
    {
      name: 'shell.admin.**',
      url: '/admin',
      // Until this has run, the placeholder stands for whatever lies below "/admin"; the states it
      // returns then take over the same addresses.
      lazyStates: async () => ({
        states: [
          { name: 'shell.admin', url: '/admin', abstract: true, component: createScreen('admin', frame) },
          { name: 'shell.admin.user', url: '/users/:id', component: createScreen('user') },
        ],
      }),
    },
    {
      name: 'shell.stats.**',
      url: '/stats',
      lazyStates: async () => {
        if (isCut) throw new TypeError('Failed to fetch')
        return {
          states: [
            { name: 'shell.stats', url: '/stats', abstract: true, component: createScreen('stats', frame) },
            { name: 'shell.stats.post', url: '/posts/:id?from', component: createScreen('figures') },
          ],
        }
      },
    },
  ])
  setUnloadedScreen({ render: () => 'missing' })
  createApp(RouterView).mount(page)
  // Ends the deferral that the router begins with. Without it, `history.back()` would change the
  // address but move no screen.
  router.urlService.listen()
})

beforeEach(async () => {
  // Parameters aren't inherited, so a query left by the previous test is gone as well.
  await go('shell.feed')
  await settled()
})

test('a list stays while somebody chooses what it shows, and any other move makes it anew', async () => {
  await browse(() => go('shell.list'))
  // The list is already open, so only this state is reloaded and its component is kept; `found` is
  // loaded again and turns from "undefined" into "new".
  expect(await browse(() => go('shell.list', { status: 'new' }, { reload: 'list' }))).toEqual([])
  expect(page.textContent).toBe('new')
  expect(await browse(() => go('shell.list', { status: 'old' }))).toEqual(expect.arrayContaining(['-list', '+list']))
  // `status` isn't dynamic, so going back enters the state again and is redirected to a full
  // reload.
  expect(await browse(() => history.back())).toEqual(expect.arrayContaining(['-list', '+list']))
  expect(page.textContent).toBe('new')
  await browse(() => go('shell.tag', { name: 'garden' }))
  // From another screen there is no list to keep, so `reload: 'list'` acts like a full reload and
  // the shell is new, too.
  expect(await browse(() => go('shell.list', {}, { reload: 'list' }))).toEqual(
    expect.arrayContaining(['+shell', '+list']),
  )
})

test('going somewhere makes every component anew, once, after the old ones are gone', async () => {
  expect(await browse(() => go('shell.tag', { name: 'été / 100%' }))).toEqual(['-feed', '-shell', '+shell', '+tag'])
  // The slash in the name is written as %2F, so the name remains one segment of the path.
  expect(location.pathname).toBe('/tags/%C3%A9t%C3%A9%20%2F%20100%25')
  expect(await browse(() => go('shell.tag', { name: 'été / 100%' }))).toEqual(['-tag', '-shell', '+shell', '+tag'])
  expect(Route).toMatchObject({ name: 'shell.tag', params: { name: 'été / 100%' }, previous: { name: 'shell.tag' } })
})

test('a dynamic parameter changes the address and nothing else, also on the way back', async () => {
  expect(await browse(() => setParams({ query: 'café' }))).toEqual([])
  expect(location.search).toBe('?query=caf%C3%A9')
  // `setParams` led from one entry to the other, so the redirect that otherwise recreates the
  // screen doesn't apply.
  expect(await browse(() => history.back())).toEqual([])
  expect(Route.params.query).toBeUndefined()
})

test('the last press counts, whatever comes first', async () => {
  let enter = () => {}
  // Holds moves to the tag before they start, whereas the slow screen waits for its data after the
  // start. The two can therefore finish in either order.
  const stopWaiting = router.transitionService.onBefore(
    { to: 'shell.tag' },
    () => new Promise<void>((resolve) => (enter = resolve)),
  )
  // One screen's data is on its way while the next one's guard waits, and the other way round.
  for (const isDataFirst of [true, false]) {
    await browse(() => go('shell.slow'))
    await browse(() => go('shell.tag', { name: 'rh' }))
    for (const next of isDataFirst ? [arrive, enter] : [enter, arrive]) await browse(next)
    expect([page.textContent, location.pathname]).toEqual(['tag', '/tags/rh'])

    await browse(() => go('shell.tag', { name: 'it' }))
    await browse(() => go('shell.slow'))
    for (const next of isDataFirst ? [arrive, enter] : [enter, arrive]) await browse(next)
    expect([page.textContent, location.pathname]).toEqual(['slow', '/slow'])
  }
  // The hook would otherwise hold every later move to the tag.
  stopWaiting()
})

test('whoever presses the same several times while it is on its way gets there, or stays if they think better of it', async () => {
  // `reload: false` drops the default of making the target anew, so asking for the open state can
  // count as staying.
  const press = (state: string) => browse(() => go(state, {}, { reload: false }))
  await press('shell.feed')
  for (let count = 0; count < 3; count++) await press('shell.slow')
  await browse(arrive)
  expect([page.textContent, location.pathname]).toEqual(['slow', '/slow'])

  await press('shell.feed')
  // The last press names the open feed, so the data arriving afterwards must neither open the slow
  // screen nor leave a move under way.
  for (const state of ['shell.slow', 'shell.slow', 'shell.feed']) await press(state)
  await browse(arrive)
  expect([page.textContent, location.pathname, isUnderWay()]).toEqual(['feed', '/feed', false])

  for (const state of ['shell.slow', 'shell.feed', 'shell.slow']) await press(state)
  await browse(arrive)
  expect([page.textContent, location.pathname, isUnderWay()]).toEqual(['slow', '/slow', false])
})

test('no page comes between the two halves of a press', async () => {
  dispatchEvent(new Event('pointerdown'))
  // The press would end by itself after 1000 ms, far longer than `browse` waits, so only the click
  // below can let the page in.
  expect(await browse(() => go('shell.tag', { name: 'été' }))).toEqual([])
  expect(await browse(() => dispatchEvent(new Event('click')))).toContain('+tag')
})

test('a change on the page that one leaves does not hold one back', async () => {
  for (const change of [() => setParams({ query: 'café' }), reloadState]) {
    await browse(() => go('shell.slow'))
    await browse(change)
    await browse(arrive)
    // The slow screen has a dynamic `query` of its own, so the whole address is compared: "café"
    // was meant for the feed and must not turn up here.
    expect([page.textContent, location.href]).toEqual(['slow', `${location.origin}/slow`])
    await browse(() => go('shell.feed'))
  }
})

test('a page that has changed is loaded anew, though somebody opens another tab of it meanwhile', async () => {
  await browse(() => go('shell.slow'))
  await browse(arrive)
  await browse(reloadState)
  // Writing the address ends the reload under way, and `setParams` then starts another. The
  // `arrive` called below thus belongs to that second load.
  expect(await browse(() => setParams({ query: 'thé' }))).toEqual([])
  expect(location.search).toBe('?query=th%C3%A9')
  expect(await browse(arrive)).toEqual(['-slow', '-shell', '+shell', '+slow'])
  expect(location.search).toBe('?query=th%C3%A9')
})

test('whoever goes back and at once forward again stays', async () => {
  await browse(() => go('shell.slow'))
  await browse(arrive)
  await browse(() => go('shell.tag', { name: 'rh' }))
  // The browser's address changes at once while the tag is still drawn, because the slow screen
  // loads its data again.
  await browse(() => history.back())
  await browse(() => history.forward())
  await browse(arrive)
  expect([page.textContent, location.pathname]).toEqual(['tag', '/tags/rh'])
})

test('back and forward make the screen anew, like every link', async () => {
  await browse(() => go('shell.tag', { name: 'rh' }))
  expect(await browse(() => history.back())).toEqual(['-tag', '-shell', '+shell', '+feed'])
  expect(await browse(() => history.forward())).toEqual(['-feed', '-shell', '+shell', '+tag'])
  expect(location.pathname).toBe('/tags/rh')

  // Also where a link has changed what the screen itself could change.
  await browse(() => go('shell.feed', { query: 'thé' }))
  await browse(() => go('shell.feed', { query: 'café' }))
  await browse(() => setParams({ query: 'eau' }))
  // The entries are "thé", "café" and "eau". The step from "eau" to "café" was made by `setParams`
  // and keeps the screen; the one from "café" to "thé" was made by a link and recreates it, though
  // only a dynamic parameter differs.
  expect(await browse(() => history.back())).toEqual([])
  expect(await browse(() => history.back())).toEqual(['-feed', '-shell', '+shell', '+feed'])
  expect(location.search).toBe('?query=th%C3%A9')
})

test('an entry of the history is the same one again for whoever comes back to it', async () => {
  const feed = getEntryId()
  await browse(() => setParams({ query: 'thé' }, { replace: true }))
  // Replacing the address keeps the entry and so its id, while a move to another screen gets a new
  // one.
  expect(getEntryId()).toBe(feed)
  await browse(() => go('shell.tag', { name: 'rh' }))
  expect(getEntryId()).not.toBe(feed)
  expect(goBackTo('/tags/rh')).toBe(false)
  // The entry is accepted for "/feed" although its address has gained a query since, and that
  // query is there again afterwards.
  await browse(() => expect(goBackTo('/feed')).toBe(true))
  expect([getEntryId(), location.search]).toEqual([feed, '?query=th%C3%A9'])
})

test('a screen gets awaited resolves as values and opens before the pending ones are there', async () => {
  await browse(() => go('shell.post', { id: 7 }))
  expect(page.textContent).toBe('post 7 loading')
  release('late')
  await settled()
  // The log still starts at the move, so the late answer has created nothing.
  expect(log).toEqual(['-feed', '-shell', '+shell', '+post'])

  // A failure that nobody listens to any more would end the test.
  await browse(() => go('shell.post', { id: 8 }))
  await browse(() => go('shell.feed'))
  refuse({ status: 0 })
  await settled()
})

test('a part loaded on demand goes on to the same address', async () => {
  // Holds only while the admin area isn't loaded, so no earlier test may go there.
  expect(match({ path: '/admin/users/7' })?.state).toBe('shell.admin.**')
  history.pushState(null, '', '/admin/users/7')
  // `pushState` fires no event, so the router has to be told to read the address.
  await browse(() => router.urlService.sync())
  expect(page.textContent).toBe('user')
  expect(location.pathname).toBe('/admin/users/7')
  expect(match({ path: '/admin/users/7' })).toMatchObject({ state: 'shell.admin.user', params: { id: '7' } })
})

test('an area that is not there yet is found by name and by address, and tried again', async () => {
  // The area's own states are still unknown, so the match names the placeholder and carries the
  // address along.
  const found = match({ path: '/stats/posts/7', search: { from: 'feed' } })!
  isCut = true
  await browse(() => go(found.state, found.params))
  expect(page.textContent).toBe('missing')
  await browse(() => go('shell.stats.post', { id: 8 }))
  expect(page.textContent).toBe('missing')
  isCut = false

  const link = document.createElement('div')
  render(h(RouterLink, { to: 'shell.stats.post', params: { id: 9 } }), link)
  // No move is made here: the link's address is empty at first and fills in once the area is
  // registered.
  await vi.waitFor(() => expect(link.querySelector('a')!.getAttribute('href')).toBe('/stats/posts/9'), 3000)

  await browse(tryMoveAgain)
  // The last move is repeated, the one to post 8, not the first one to post 7.
  expect([page.textContent, location.pathname]).toEqual(['figures', '/stats/posts/8'])
  // The placeholder is gone by now, so `go` matches the carried address again and finds post 7
  // with its `from`.
  await browse(() => go(found.state, found.params))
  expect([page.textContent, location.pathname + location.search]).toEqual(['figures', '/stats/posts/7?from=feed'])
})

test('screens that were left are let go', async () => {
  const { _activeViewConfigs, _registeredUIViews } = router.viewService._pluginapi
  const count = () => [_activeViewConfigs().length, _registeredUIViews().length]
  // Counted on the feed and compared on the feed, so a surplus can only come from the five posts
  // in between.
  const before = count()
  for (let id = 0; id < 5; id++) await browse(() => go('shell.post', { id }))
  await browse(() => go('shell.feed'))
  expect(count()).toEqual(before)
})

test('addresses are read as the router writes them', () => {
  // Search values are passed still encoded: "a%3D%25" is read as "a=%", while a lone "%" can't be
  // decoded and gives null.
  expect(match({ path: '/feed/', search: { query: 'a%3D%25' } })).toMatchObject({ params: { query: 'a=%' } })
  expect(match({ path: '/feed', search: { query: '%' } })).toBeNull()
  expect(match({ path: '/nowhere' })).toBeNull()
  expect(href('shell.post', { id: 3, ask: true })).toBe('/posts/3?ask=true')
})

test.each([
  ['shell.feed', true],
  ['shell.**', true],
  ['shell.*', true],
  ['shell', false],
  ['shell.feed.**', true],
  ['shell.fee', false],
  ['**', true],
])('the feed is within "%s": %s', (glob, expected) => {
  // Globs compare whole segments, and "**" also stands for none: "shell.feed.**" matches the feed
  // itself, "shell.fee" doesn't.
  expect(isWithin(glob)).toBe(expected)
})
