/*
 * Starts the whole client once, against a fake phone bridge and prepared server answers, and then
 * plays the phone's events to it. The start is held at the biometric prompt until the first test
 * lets it go on. The tests share that one running application, so their order matters: each begins
 * on the route and with the recorded bridge calls that the ones before have left.
 */
import { bridge } from '@/core/device/fakeBridge'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { firstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { go, Route } from '@/core/router/router'
import { registerStates } from '@/core/router/states'
import { Top } from '@/core/shell/top'
import { Application } from '@/core/start/application'
import { Init } from '@/core/start/init'
import { start } from '@/core/start/start'
import { answerRequests } from '@/core/testing'
import { followOpenedAddresses } from './openedAddress'

// The stub runs a "once" handler immediately, whatever the event, so code that waits for the
// connection goes on without a server.
vi.mock('socket.io-client', () => ({
  io: () => ({ on: vi.fn(), onAny: vi.fn(), once: (_: string, run: () => void) => run() }),
}))

const screen = async () => ({ default: {} })
const settle = () => wait(50)
/**
 * Counts over the whole run, since the bridge's list of calls is not emptied between tests.
 */
const exits = () => bridge.calls.filter(([name]) => name === 'App.exitApp').length

/**
 * Stays undefined until the start asks for the biometric check; calling it then lets that check
 * succeed.
 */
let recognise: (() => void) | undefined
const requests = answerRequests({
  'POST /users/login/history': {},
  'GET /user/information': { id: 7, username: 'lea', lang: 'fr', roles: [] },
  'GET /languages/with/configs': { enabled_languages: [], configs: [] },
  'GET /custom_translations': {},
})

beforeAll(async () => {
  // The promise stays pending on purpose, which freezes the start at the point that the first test
  // examines.
  bridge.answers['BiometricAuthNative.internalAuthenticate'] = () =>
    new Promise<void>((resolve) => (recognise = resolve))
  registerStates([
    { name: 'login', url: '/login', component: screen },
    { name: 'auth', url: '', abstract: true, component: screen },
    { name: 'auth.posts', url: '/posts', abstract: true, component: screen },
    { name: 'auth.posts.feed', url: '', component: screen },
    { name: 'auth.notifications', url: '/notifications', component: screen },
  ])
  // Has to be set before start(), or the start would have no reason to ask for the owner.
  Config.enable_touch_or_face_id = true
  followOpenedAddresses()
  start()
  // Ends the setup with the prompt open and the start still waiting behind it.
  await vi.waitFor(() => expect(recognise).toBeDefined(), 4000)
})

// What the client loads behind its first screen needs the page, too.
afterAll(async () => {
  await firstScreen
  await import('@/core/start/afterwards')
  await settle()
})

// Back buttons left in the shared Top would change what the phone's own back button does in the
// next test.
beforeEach(() => Top.removeAllButtons())

test('nothing is loaded or shown before the owner of the phone is recognised', async () => {
  expect(requests.map(({ name }) => name)).not.toContain('GET /user/information')
  expect(Route.name).toBe('')
  // The router does not listen yet, so the address only replaces the one in the location bar and
  // is kept for the start to follow.
  bridge.emit('App.appUrlOpen', { url: `${Config.appSchema}://notifications` })
  expect(location.pathname).toBe('/notifications') // so a start that fails, and begins anew, still leads there
  recognise!()
  await vi.waitFor(() => expect(Route.name).toBe('auth.notifications'), 4000)
  expect(Init.isLocked()).toBe(false)
})

test('the client talks to the server of its build, and knows the phone', () => {
  const history = requests.find(({ name }) => name === 'POST /users/login/history')!
  expect(history.url.origin).toBe('http://localhost:8080')
  expect(QVDevice.getDevice()).toMatchObject({
    initialized: true,
    platform: 'ios',
    version: '2.1.0',
    intAppVersion: '210',
    build: '57',
    networkState: true,
  })
})

test('whoever listens hears that the application leaves and comes back', async () => {
  const heard: unknown[] = []
  const stop = Broadcast.addListener('device:app:onstatechange', (state) => heard.push(state))
  bridge.emit('App.appStateChange', { isActive: false })
  await settle()
  expect(heard).toEqual([{ isActive: false }])
  stop()
})

// Four presses walk down the order of precedence, with canGoBack true each time, so that flag
// alone does not decide.
test("the phone's back button closes, goes back, goes home, and only then leaves", async () => {
  const press = async () => {
    bridge.emit('App.backButton', { canGoBack: true })
    await settle()
  }
  // A dialog counts as open although a back button exists too; the route must not change, so the
  // dialog comes first.
  const isDialogOpen = vi.spyOn(Modal, 'hasModalOpened').mockReturnValue(true)
  Top.addBackButton({ targetState: 'login' })
  await press()
  expect(Route.name).toBe('auth.notifications')
  isDialogOpen.mockReturnValue(false)
  // Replaced by a stub, so the press is counted but leads nowhere, and the route stays on
  // notifications for the next step.
  const goBack = vi.spyOn(Top, 'backButtonClicked').mockReturnValue()
  await press()
  expect(goBack).toHaveBeenCalledOnce()
  Top.removeAllButtons()
  // With neither dialog nor back button the press leads to the feed, and the application is not
  // left yet.
  await press()
  expect([Route.name, exits()]).toEqual(['auth.posts.feed', 0])
  // The feed is now the current route, so the same press leaves.
  await press()
  expect(exits()).toBe(1)
})

test('an address opened from outside closes the inner browser only when it ends a sign-in', async () => {
  const closings = () => bridge.calls.filter(([name]) => name === 'Browser.close').length
  // Starts away from notifications, so that arriving there proves the address was followed.
  await go('auth.posts.feed')
  bridge.emit('App.appUrlOpen', { url: 'http://localhost:8080/notifications' })
  await settle()
  expect([Route.name, closings()]).toEqual(['auth.notifications', 0])
  // The scheme and the word "magic" together close the browser. No state is registered for /magic
  // here, so only the closing is checked.
  bridge.emit('App.appUrlOpen', { url: `${Config.appSchema}://magic?user_token=a` })
  await settle()
  expect(closings()).toBe(1)
  expect(Application.touchOrFaceIdOK).toBe(true)
})
