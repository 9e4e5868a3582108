/*
 * Runs the start of push notifications against a fake phone plugin and a fake browser script. The
 * plugin keeps its permission and its listeners in closures, so a request in one run changes what
 * the next one finds, and click reaches whatever is still registered. Modules are imported within
 * the tests, after the reset, since Push remembers in memory that it has started, while the stored
 * answer outlives that.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DeviceRecord } from './device/records'
import { wait } from './later'

const openRealization = vi.fn()
/**
 * Push.init returns no promise: its work goes on behind wait(0) and a dynamic import, so the tests
 * give it time.
 */
const settle = () => wait(20)

beforeEach(() => {
  vi.resetModules() // each test is a start of its own
  localStorage.clear()
})
afterEach(() => vi.unstubAllGlobals())

/** The plugin as the phone puts it into the page. It answers nothing before it has its application id. */
function installPlugin(isPermitted: boolean) {
  const clicks = new Set<(event: object) => void>()
  const plugin = {
    applicationId: '',
    initialize: vi.fn((id: string) => (plugin.applicationId = id)),
    Notifications: {
      getPermissionAsync: async () => Boolean(plugin.applicationId) && isPermitted,
      requestPermission: vi.fn(async (_fallbackToSettings: boolean) => (isPermitted = true)),
      addEventListener: (_: string, listener: () => void) => clicks.add(listener),
      removeEventListener: (_: string, listener: () => void) => clicks.delete(listener),
    },
    User: { pushSubscription: { getIdAsync: async () => (plugin.applicationId ? 'player-1' : null) } },
  }
  vi.stubGlobal('plugins', { OneSignal: plugin })
  const click = (additionalData?: object) =>
    clicks.forEach((listener) => listener({ notification: { additionalData } }))
  return { plugin, click }
}

/** Does what two screens of one run do. */
async function runTwice(uuid = 'phone-1') {
  const [{ Config }, { Push }, { configureOneSignal }, { QVDevice }, { Phone }, actions] = await Promise.all([
    import('./config/config'),
    import('./push'),
    import('./device/oneSignal'),
    import('./device/device'),
    import('./device/phone'),
    import('./navbar/actions'),
  ])
  vi.spyOn(Phone, 'getDetails').mockResolvedValue({ uuid, platform: 'ios', manufacturer: 'Apple', version: '17.4' })
  actions.registerActions({ openRealization })
  Object.assign(Config, { isPhoneShell: true, oneSignal: { app_id: 'application-1' } })
  const found: DeviceRecord['playerId'][] = []
  for (let count = 0; count < 2; count++) {
    Push.init()
    configureOneSignal()
    document.dispatchEvent(new Event('deviceready'))
    await settle()
    found.push(QVDevice.getDevice().playerId)
  }
  return found
}

test('a phone is asked once, and known from the next screen on', async () => {
  const { plugin } = installPlugin(false)
  expect(await runTwice()).toEqual([null, 'player-1'])
  expect(plugin.initialize).toHaveBeenCalledExactlyOnceWith('application-1')
  expect(plugin.Notifications.requestPermission).toHaveBeenCalledExactlyOnceWith(true)
  expect(localStorage.getItem('quorvel.onesignalPermission')).toBe('true')

  // Storage isn't cleared here: the answer true and phone-1 stay, as on a restored phone. Since
  // phone-1 differs from phone-2, startOnPhone asks again.
  vi.resetModules()
  const { plugin: restored } = installPlugin(false)
  await runTwice('phone-2')
  expect(restored.Notifications.requestPermission).toHaveBeenCalledOnce() // its owner's new phone
})

test('a phone that may be notified is known at once, and opens the mission that a notification is about', async () => {
  // No phone is stored beside the answer, so startOnPhone takes the current uuid for the one that
  // was asked, and doesn't ask.
  localStorage.setItem('quorvel.onesignalPermission', 'true')
  const { plugin, click } = installPlugin(true)
  expect(await runTwice()).toEqual(['player-1', 'player-1'])
  expect(plugin.Notifications.requestPermission).not.toHaveBeenCalled()
  click()
  click({ type: 'post', qvId: '5' })
  click({ type: 'mission', qvId: '12', levelId: '3' })
  // The ids arrive as text and leave as numbers. The click without data and the post open nothing,
  // and the level is left out for somebody who isn't a reviewer. A single call also shows that two
  // runs don't make one click act twice.
  expect(openRealization.mock.calls).toEqual([[12, undefined]])
  const { User } = await import('./user/user')
  vi.spyOn(User, 'isReviewer').mockReturnValue(true)
  click({ type: 'mission', qvId: '12', levelId: '3' })
  click({ type: 'mission', qvId: '12' })
  expect(openRealization.mock.calls.slice(1)).toEqual([
    [12, 3],
    [12, undefined],
  ])
})

test('in a browser the push service asks in the words of the client, once a page', async () => {
  const script = { isPushNotificationsSupported: () => true, init: vi.fn() }
  vi.stubGlobal('OneSignal', script)
  const { Push } = await import('./push')
  const { Config } = await import('./config/config')
  Object.assign(Config, { isPhoneShell: false, oneSignal: undefined })
  // Without oneSignal, init returns before it sets started, so the later call can still begin.
  Push.init()
  Config.oneSignal = { app_id: 'application-1' }
  const { Translate } = await import('./translations/translate')
  Translate.useStartTexts()
  Push.init()
  Push.init()
  await settle()
  // The fake never sets __initAlreadyCalled, so the single call is due to the promise kept in
  // started.
  expect(script.init).toHaveBeenCalledOnce()
  expect(script.init.mock.lastCall?.[0]).toMatchObject({
    appId: 'application-1',
    notificationClickHandlerMatch: 'origin',
  })
})
