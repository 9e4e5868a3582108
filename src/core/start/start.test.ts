/*
 * Runs start-up, guards and failure handling together against a table of server answers, with a
 * real router and a fake socket. Most tests set the answers first, then either `open` an address
 * as a page load would or sign in and call `Init.boot` directly, and finally look at the route,
 * roles, alerts and open sockets. Router, stores and the mounted view are shared by all tests, so
 * `beforeEach` signs out and empties what the former test left. Answers can be replaced in the
 * middle of a test to let the server change its mind.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, h } from 'vue'
import { Alert } from '@/core/alert/alert'
import { clearCaches } from '@/core/cache'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { Http } from '@/core/http'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { RoleStore } from '@/core/roles'
import { go, Route, router } from '@/core/router/router'
import { RouterView } from '@/core/router/RouterView'
import { awaited, registerStates } from '@/core/router/states'
import { setUnloadedScreen } from '@/core/router/views'
import { Top } from '@/core/shell/top'
import { WindowTitle } from '@/core/shell/windowTitle'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { handleFailures } from '@/core/page/failures'
import { installGuards } from '@/core/router/guards'
import { Init } from './init'
import { restoreUser } from './restore'

/**
 * Hoisted because `vi.mock` is moved above the imports: its factory would otherwise reach for a
 * variable that doesn't exist yet.
 */
const connections = vi.hoisted(() => [] as { query: Record<string, unknown>; isOpen: boolean }[])
vi.mock('socket.io-client', () => ({
  io: (_: string, { query }: { query: Record<string, unknown> }) => {
    const connection = { query, isOpen: true }
    connections.push(connection)
    return {
      on: () => {},
      onAny: () => {},
      off: () => {},
      removeAllListeners: () => {},
      connect: () => {},
      // Reports the connection as open at once, without a network.
      once: (event: string, run: () => void) => event === 'connect' && run(),
      disconnect: () => (connection.isOpen = false),
    }
  },
}))

const lea = { id: 7, username: 'lea', lang: 'fr', roles: ['ROLE_INTERNAL'], workspaces_rules: [] as object[] }
const platform = { enabled_languages: [{ code: 'fr' }, { code: 'en' }], configs: [{ name: 'HAS_BLOG', value: 1 }] }
/**
 * `HAS_STATS` has the value 0, which must not count as a role. `HAS_QV` stands only in `GET
 * /configs`, so a test can tell by it that the settings for signed-out people were loaded.
 */
const server = {
  'POST /users/login/history': {},
  'POST /user/logout': {},
  'PUT /users/7': {},
  'GET /user/information': lea,
  'GET /languages/with/configs': platform,
  'GET /configs': [
    { name: 'HAS_QV', value: true },
    { name: 'HAS_STATS', value: 0 },
  ],
  'GET /text_configs': [],
  'GET /employee/configs': [],
  'GET /sso_configs': { mobile_sso_client_id: 'sso' },
}
/**
 * The later entries override those of `server`: both the login history and the person are refused.
 */
const signedOut = { ...server, 'POST /users/login/history': refuse(418), 'GET /user/information': refuse(401) }

const openSockets = () => connections.filter(({ isOpen }) => isOpen).map(({ query }) => query.userId)
/**
 * Gives work that nobody awaits, such as delayed messages and redirects, 20 ms to finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20))

/**
 * `replaceState` changes the address without telling the router. It is `restoreUser` that makes
 * the router read it, as on a fresh page.
 */
async function open(address: string) {
  await go('blank') // as after a page load
  history.replaceState(null, '', address)
  await restoreUser()
  await settle()
  return Route.name
}

/**
 * Each screen renders only a nested view, so abstract parents let their children through and a
 * loaded screen has no text.
 */
const screen = async () => ({ default: defineComponent({ setup: () => () => h(RouterView) }) })
const page = document.createElement('div')
let failures: unknown[] = []
/**
 * Each load uses up one entry of `failures`; once the list is empty, the screen arrives.
 */
const unreliable = async () => {
  if (failures.length) throw failures.pop()
  return screen()
}

// The states differ in what they prove: `auth.blog` has a public twin and `auth.posts` hasn't,
// while `auth.admin` and its child `people` have different rules and different ways out, so the
// final route tells which rule has refused.
beforeAll(() => {
  setUpPlatform()
  registerStates([
    { name: 'blank', component: screen },
    { name: 'login', url: '/login?user_token&askChangePassword', component: screen },
    { name: 'public', url: '/public', abstract: true, component: screen },
    { name: 'public.blog', url: '/blog/:id', component: screen },
    { name: 'auth', url: '?askChangePassword', abstract: true, component: screen },
    { name: 'auth.posts', url: '/posts', abstract: true, component: screen },
    { name: 'auth.posts.feed', url: '', component: screen },
    { name: 'auth.essentials', url: '/essentials', abstract: true, component: screen },
    { name: 'auth.essentials.feed', url: '', component: screen },
    { name: 'auth.blog', url: '/blog/:id', component: screen },
    {
      name: 'auth.stats',
      url: '/stats',
      component: screen,
      only: { roles: ['HAS_STATS'], otherwise: 'auth.essentials.feed' },
    },
    {
      name: 'auth.admin',
      url: '/admin',
      abstract: true,
      component: screen,
      only: { roles: ['ROLE_ADMIN'], otherwise: 'auth.essentials.feed' },
    },
    {
      name: 'auth.admin.people',
      url: '/people',
      component: screen,
      only: { roles: ['ROLE_INTERNAL'], otherwise: 'auth.stats' },
    },
    {
      name: 'auth.help',
      url: '/help',
      component: screen,
      resolve: { articles: awaited(() => Http.get('/helpdesk/articles')) },
    },
    { name: 'auth.unreliable', url: '/unreliable', component: unreliable },
  ])
  installGuards()
  handleFailures()
  Translate.useStartTexts()
  // Gives the title of the load failure a known wording that the alerts can be compared with.
  Translate.texts = { BOOTSTRAP_FAILED_TITLE: 'Erreur de chargement' }
  setUnloadedScreen({ render: () => 'missing' })
  createApp(RouterView).mount(page)
})

// Setting the length to 0 keeps the same array, which the socket mock goes on filling; a new one
// would stay empty.
beforeEach(async () => {
  await Session.softLogout()
  Connection.isCut = false
  setUpPlatform()
  clearCaches()
  Alert.alerts = []
  connections.length = 0
  failures = []
})

// Signed in, an unknown address and one with a lone `%`, which can't be decoded, both end at home.
// Signed out, `/blog/3` matches `auth.blog` and is turned into its public twin, whereas `/posts`
// has none and leads to the sign-in page.
test.each([
  ['/posts', true, 'auth.posts.feed'],
  ['/login', true, 'auth.posts.feed'],
  ['/nowhere', true, 'auth.posts.feed'],
  ['/posts?page=%', true, 'auth.posts.feed'],
  ['/posts', false, 'login'],
  ['/blog/3', false, 'public.blog'],
  ['/public/blog/3', false, 'public.blog'],
])('the address %s opened signed in (%s) leads to %s', async (address, isSignedIn, state) => {
  answerRequests(isSignedIn ? server : signedOut)
  expect(await open(address)).toBe(state)
  // Polls, because a boot doesn't wait for the socket it starts.
  await vi.waitFor(() => expect(openSockets()).toEqual(isSignedIn ? [7] : []))
})

test('a refused session is renewed once; a lost connection is told and never ends signed out', async () => {
  // The first question about the session is refused and the one after the renewal accepted.
  const answers = [refuse(401), {}]
  const requests = answerRequests({
    ...server,
    'POST /users/login/history': () => answers.shift(),
    'POST /token/refresh': {},
  })
  expect(await open('/posts')).toBe('auth.posts.feed')
  expect(requests.slice(0, 3).map(({ name }) => name.split(' ')[1])).toEqual([
    '/users/login/history',
    '/token/refresh',
    '/users/login/history',
  ])

  // First nothing at all is answered, then the session is refused but its renewal gets no answer.
  // Neither proves that the person is signed out, so they stay signed in. The second round still
  // expects a single alert, although the first one was never closed.
  for (const rest of [{}, { 'POST /users/login/history': refuse(401) }]) {
    answerRequests(rest)
    // Not awaited, since the alert checked below is still waiting for the person.
    void restoreUser()
    await settle()
    expect(Alert.alerts).toMatchObject([{ type: 'confirm', title: 'Erreur de chargement' }])
    expect(User.isLoggedIn()).toBe(true)
  }
})

// In the last two rows the login history is accepted, and it is the 401 for `/user/information`
// during the boot that ends the session. In the first two the history itself is refused.
test.each([
  [refuse(401), {}],
  [refuse(401), refuse(500)],
  [{}, {}],
  [{}, refuse(500)],
])('a session that has ended leads to the sign-in page, whatever else the server says', async (history, renewal) => {
  answerRequests({ ...signedOut, 'POST /users/login/history': history, 'POST /token/refresh': renewal })
  expect(await open('/posts')).toBe('login')
  expect(Alert.alerts).toEqual([])
})

test('a boot hands on roles, rights, switches and settings, and corrects a language that is no longer offered', async () => {
  // Each true flag becomes one role, here `4_READ` and `4_WRITE`; the false ones yield nothing.
  const rules = [{ workspace_id: 4, is_readable: true, is_writable: true, is_half_readable: false, is_admin: false }]
  const requests = answerRequests({
    ...server,
    'PUT /users/7': refuse(500),
    'GET /user/information': { ...lea, lang: 'it', workspaces_rules: rules },
    'GET /languages/with/configs': {
      ...platform,
      configs: [
        { name: 'HAS_BLOG', value: 1 },
        { name: 'HAS_STATS', value: 0 },
        { name: 'ENABLE_LESS_XHR_MODE', value: 1 },
      ],
      configsText: [
        { name: 'POST_LIMIT_IN_FEED', value: '12' },
        { name: 'FORBIDDEN_WORDS_FOR_EXTERNALS', value: '2024' },
        { name: 'BLOG_TITLE', value: '"Le mag"' },
        { name: 'WINDOW_TITLE', value: 'null' },
      ],
      live_running: true,
    },
  })
  User.setIsLoggedIn(true)
  await Init.boot()
  expect(
    ['ROLE_INTERNAL', '4_READ', '4_WRITE', 'HAS_BLOG', '4_ADMIN', 'HAS_STATS'].map((name) => RoleStore.has(name)),
  ).toEqual([true, true, true, true, false, false])
  // `'12'` is parsed to a number. The list of words stays the text `'2024'`, because its name
  // marks it as wording. The quoted title loses its JSON quotes, and a wording that parses to
  // `null` becomes `null`.
  expect(Config).toMatchObject({
    post_limit_in_feed: 12,
    forbidden_words_for_externals: '2024',
    blog_title: 'Le mag',
    window_title: null,
  })
  // The server answers the update with 500, yet the language stays corrected: it is set before the
  // request goes out, and the failure is swallowed.
  expect(User.user?.lang).toBe('fr')
  await expect.poll(() => requests.filter(({ name }) => name === 'PUT /users/7')).toHaveLength(1)

  expect(Init.lessXhrMode).toBe(false) // the switch takes effect at the next boot
  await Init.boot()
  expect(Init.lessXhrMode).toBe(true)
  // Still one request: the second boot finds `fr`, which is on offer, and has nothing to correct.
  expect(requests.filter(({ name }) => name === 'PUT /users/7')).toHaveLength(1)
})

test('a line that is cut in the middle of the day takes nothing from whoever is at work', async () => {
  const alerts = Alert.alerts.length
  answerRequests(server)
  User.setIsLoggedIn(true)
  await Init.boot()
  // Without this the boot could take the person from the cache and never meet the 502.
  User.resetCache()
  answerRequests({ ...server, 'GET /user/information': refuse(502) })
  // A 502 doesn't say that the session has ended, and this person was already prepared for, so the
  // boot keeps what is loaded and reports ready.
  expect(await Init.boot()).toBe(true)
  expect([RoleStore.has('ROLE_INTERNAL'), Alert.alerts.length]).toEqual([true, alerts])

  // A 401 whose renewal is refused too does end the session, even for somebody who was at work.
  answerRequests({ ...server, 'GET /user/information': refuse(401), 'POST /token/refresh': refuse(401) })
  await Init.boot()
  expect(User.isLoggedIn()).toBe(false)
})

test('a boot that somebody signs out of leaves nothing of them behind', async () => {
  // Replaced by the resolver of the pending request, so the test decides when the person's record
  // arrives.
  let release = (_user: unknown) => {}
  answerRequests({ ...server, 'GET /user/information': () => new Promise((resolve) => (release = resolve)) })
  User.setIsLoggedIn(true)
  const boots = [Init.boot(), Init.boot()]
  await settle()
  // Signing out while the record is under way makes both boots outdated. They have to drop the
  // late answer and load again as signed out, which is why `HAS_QV` is expected below.
  await Session.softLogout()
  release(lea)
  await Promise.all(boots)
  expect([User.user, RoleStore.has('ROLE_INTERNAL'), RoleStore.has('HAS_QV')]).toEqual([null, false, true])
  expect(openSockets()).toEqual([])
})

test('assistance changes the person in effect, their roles and their channel, and ends without a trace', async () => {
  const tom = { id: 8, username: 'tom', lang: 'fr', roles: ['ROLE_SUPER_RS'] }
  let isSlow = false
  answerRequests({
    ...server,
    'GET /user/information': async ({ headers }: { headers: Record<string, string> }) => {
      if (isSlow) await settle()
      return headers['X-Switch-User'] === 'tom' ? tom : lea
    },
  })
  User.setIsLoggedIn(true)
  await Init.boot()
  User.switchUser(tom)
  await Init.boot()
  await settle()
  // `User.user` remains the administrator, 7, while `getUserObject` gives the assisted person, 8.
  // Roles and socket follow the latter.
  expect([User.user?.id, User.getUserObject()?.id, RoleStore.has('ROLE_SUPER_RS')]).toEqual([7, 8, true])
  expect([User.QVViewAll, openSockets()]).toEqual([true, [8]])

  // Keeps a request for the assisted person in flight while the assistance ends.
  isSlow = true
  User.resetCache()
  const late = User.getUser()
  User.exitSwitchUser()
  await expect(late).rejects.toMatchObject({ message: 'closed' }) // nothing of the former person goes on
  await Init.boot()
  await settle()
  expect([User.getUserObject()?.id, RoleStore.has('ROLE_SUPER_RS'), openSockets()]).toEqual([7, false, [7]])
  expect(User.QVViewAll).toBe(false)
})

test('a session lost on the way leads to the sign-in page, with one message', async () => {
  answerRequests(server)
  // Opening an address also makes the router listen; before that, `handleFailures` ignores every
  // failure.
  await open('/posts')
  answerRequests({ ...signedOut, 'GET /posts': refuse(401), 'POST /token/refresh': refuse(401) })
  const { Http } = await import('@/core/http')
  // Two requests lose the session at the same time, and still only one message may appear.
  await Promise.allSettled([Http.get('/posts'), Http.get('/posts')])
  await settle()
  expect([Route.name, Alert.alerts.length]).toEqual(['login', 1])
})

test('over a dialog, what waits for the line is told until that is back, and not afterwards', async () => {
  Modal.register(toModalRecord('recommend'))
  // The toast appears only over an open dialog; otherwise the notice on the page is enough.
  Modal.open('recommend')
  Broadcast.dispatch('connection:awaited', { text: 'UI_SENT_WHEN_BACK' })
  await settle()
  expect(Alert.alerts).toMatchObject([{ type: 'toast' }])
  Broadcast.dispatch('connection:back')
  await settle()
  expect(Alert.alerts).toEqual([])
  // `beforeEach` closes no dialogs, so this one would stay open for the tests that follow.
  Modal.close('recommend')
})

test('a screen whose code does not come says so at its own address; an unknown one leads home', async () => {
  answerRequests(server)
  await open('/blog/3')
  // Several failures are lined up so that repeated attempts within the first move fail as well.
  // The second move then finds the list used up and gets its screen, whose text is empty.
  failures = Array.from({ length: 4 }, () => new TypeError('Failed to fetch dynamically imported module'))
  await go('auth.unreliable')
  await settle()
  expect([Route.name, location.pathname, page.textContent]).toEqual(['auth.unreliable', '/unreliable', 'missing'])
  await go('auth.unreliable')
  await settle()
  expect(page.textContent).toBe('')
  await go('auth.nothing')
  expect(Route.name).toBe('auth.posts.feed')
})

test('whoever is led home because a screen lacks its content hears why', async () => {
  answerRequests({ ...server, 'GET /helpdesk/articles': refuse(502) })
  await open('/blog/3')
  const told = vi.spyOn(Alert, 'showToast')
  // The move itself rejects, because `articles` can't be resolved. The way home is a second move,
  // started by the error hook, hence the polling below.
  await go('auth.help').catch(() => {})
  await vi.waitFor(() => expect(Route.name).toBe('auth.posts.feed'))
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce())
})

test('a state for some roles sends everybody else on; a new screen finds a clean top bar and title', async () => {
  answerRequests(server)
  await open('/posts')
  Top.addActionButton({ text: 'Publier' })
  WindowTitle.setSubtitle('Fil')
  // `HAS_STATS` isn't among the switches of `platform`, so the rule sends Lea on to the
  // essentials.
  await go('auth.stats')
  expect([Route.name, Top.actionButtons.length, document.title]).toEqual(['auth.essentials.feed', 0, Config.title])
})

test('every rule on the way to a state has to hold', async () => {
  answerRequests(server)
  await open('/posts')
  // Lea has `ROLE_INTERNAL`, which satisfies the rule of `people` but not that of `auth.admin`
  // above it. Ending at the essentials instead of `auth.stats` shows that the parent's rule was
  // the one to refuse.
  await go('auth.admin.people')
  expect(Route.name).toBe('auth.essentials.feed')
  answerRequests({ ...server, 'GET /user/information': { ...lea, roles: ['ROLE_ADMIN', 'ROLE_INTERNAL'] } })
  // Lets the boot before the next move fetch the new roles; the role check runs after that boot
  // and sees them.
  clearCaches()
  await go('auth.admin.people')
  expect(Route.name).toBe('auth.admin.people')
})

test('the own view of the feed takes the place of the feed at the start and of unknown addresses', async () => {
  // Replaces the whole list of switches, so this role is the only one from the platform.
  const configs = [{ name: 'HAS_ESSENTIAL_VIEW_DEFAULT', value: 1 }]
  answerRequests({ ...server, 'GET /languages/with/configs': { ...platform, configs } })
  expect(await open('/posts')).toBe('auth.essentials.feed')
  history.pushState(null, '', '/nowhere')
  // `pushState` doesn't notify the router, so it is told to read the address by hand.
  router.urlService.sync()
  await settle()
  expect(Route.name).toBe('auth.essentials.feed')
})
