/** The client as the phone application, with a made-up phone behind it. */
import { chromium, type Page } from '@playwright/test'
import { installFakePhone } from '../src/core/device/fakePhone'
import demo from '../config/demo'
import { phone, signIn, test as base, watchAddresses, type Who } from './fixtures'

type System = 'ios' | 'android'

export const clockHeight = 47
export const keyboardHeight = 320

/** What every phone can do. */
const abilities = {
  'App.getInfo': { version: '1.0.0', build: '1' },
  'Badge.clear': null,
  'CapacitorCookies.deleteCookie': null,
  'Device.getId': { identifier: 'phone-1' },
  'Keyboard.hide': null,
  'Keyboard.setAccessoryBarVisible': null,
  'Keyboard.setResizeMode': null,
  'Network.getStatus': { connected: true },
  'ScreenOrientation.lock': null,
  'StatusBar.setBackgroundColor': null,
  'SystemBars.setStyle': null,
}

/** To iPhones, the application's pages aren't secure: they have none of this. */
export function leaveOutSecure() {
  const navigator = Navigator.prototype as Partial<Navigator>
  for (const name of ['clipboard', 'locks', 'mediaDevices', 'serviceWorker', 'storage'] as const) delete navigator[name]
  const crypto = Crypto.prototype as Partial<Crypto>
  for (const name of ['randomUUID', 'subtle'] as const) delete crypto[name]
  Object.assign(window, { isInsecure: true }) // by this name, no other journey gets the window
}

declare global {
  interface Window {
    fakePhone: ReturnType<typeof installFakePhone>
  }
}

interface Fixtures {
  /** Opens the client in a phone whose clock and home bar lie over the page. `answers` holds what else it can do. */
  openInPhone: (system: System, who: Who | null, path: string, answers?: Record<string, unknown>) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  async openInPhone({ server, clock, contextOptions, launchOptions }, use) {
    const browsers: Awaited<ReturnType<typeof chromium.launch>>[] = []
    await use(async (system, who, path, answers) => {
      // The application knows only the server of its build.
      const rules = `--host-resolver-rules=MAP ${new URL(demo.serverUrl).host} ${new URL(server.url).host}`
      const browser = await chromium.launch({ ...launchOptions, args: [...launchOptions.args!, rules] })
      browsers.push(browser)
      watchAddresses(browser)
      const options = { ...contextOptions, baseURL: demo.serverUrl, viewport: phone, hasTouch: true, isMobile: true }
      const context = await browser.newContext(options)
      await clock.add(context)
      if (who) await signIn(context, server, who)
      const page = await context.newPage()
      const all = { ...abilities, 'Device.getInfo': { platform: system, manufacturer: '', osVersion: '' }, ...answers }
      await page.addInitScript(`window.fakePhone = (${installFakePhone})('${system}', ${JSON.stringify(all)})`)
      if (system === 'ios') await page.addInitScript(leaveOutSecure)
      const devtools = await context.newCDPSession(page)
      await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: clockHeight, bottom: 34 } })
      await page.goto(path)
      return page
    })
    for (const browser of browsers) await browser.close()
  },
})

/**
 * Opens the keyboard as the systems do: Android makes the page smaller, iPhones lay it over the page, unless the client
 * has asked for something else by the time that it is open.
 */
export async function showKeyboard(page: Page, system: System) {
  const height = phone.height - keyboardHeight
  await page.evaluate((size) => window.fakePhone.emit('Keyboard.keyboardWillShow', size), { keyboardHeight })
  if (system === 'android') return page.setViewportSize({ ...phone, height })
  await page.waitForTimeout(450)
  const mode = await page.evaluate(() => {
    const [, options] = window.fakePhone.calls.findLast(([name]) => name === 'Keyboard.setResizeMode') ?? []
    return (options as { mode: string } | undefined)?.mode
  })
  if (mode === 'native') await page.setViewportSize({ ...phone, height })
  if (mode === 'body') await page.evaluate((size) => void (document.body.style.height = `${size}px`), height)
}
