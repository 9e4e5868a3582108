/*
 * Offers one set of device services, whether the client runs in a browser or in the phone
 * application. The choice falls once, when the module loads. In the phone, each call is forwarded
 * to the plugins, which are imported on demand; in a browser, the object below answers with what
 * the web platform has.
 */
import { isPhoneShell } from '@/core/config/browser'
import type { Orientation, PhoneServices } from './records'

/**
 * Used where the caller needs a result or must learn of the failure; `nothing` is for calls that
 * can be left out without harm.
 */
const unavailable = () => Promise.reject(new Error('Not in the phone application'))
const nothing = async () => {}

type LockableOrientation = ScreenOrientation & { lock?(to: Orientation): Promise<void> }

/** What a browser can do itself; everything else rejects or does nothing. */
const browser: PhoneServices = {
  getApplication: unavailable,
  getDevice: unavailable,
  getDetails: unavailable,
  getNetworkState: async () => navigator.onLine,
  checkBiometry: unavailable,
  checkPasscode: unavailable,
  flushCookies: nothing,
  clearCookies: nothing,
  closeKeyboard: nothing,
  setAccessoryBarVisible: nothing,
  setKeyboardResize: nothing,
  setStatusBar: nothing,
  clearBadge: nothing,
  closeBrowser: nothing,
  exit: nothing,
  async lockOrientation(orientation) {
    // Some browsers have no `lock`, and others refuse it, for example outside full screen; neither
    // reaches the caller.
    await (screen.orientation as LockableOrientation | undefined)?.lock?.(orientation).catch(() => {})
  },
  unlockOrientation: async () => screen.orientation?.unlock?.(),
  getOrientation: async () => (screen.orientation?.type.startsWith('landscape') ? 'landscape' : 'portrait'),
  async openBrowser({ url }) {
    window.open(url, '_blank', 'noopener')
  },
  openApplication: async () => false,
  previewFile: unavailable,
  saveFile: unavailable,
  share: async ({ title, text, url }) => (navigator.share ? navigator.share({ title, text, url }) : unavailable()),
  addCalendarEvent: unavailable,
  getPosition: () =>
    new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject)),
  // Returns a function all the same, so callers can stop listening without asking where they run.
  listen: () => () => {},
}

type Call = (...values: unknown[]) => Promise<never>

/** Fetches the plugins on the first call, so that no browser ever loads them. */
function createShellServices(): PhoneServices {
  const load = () => import('./plugins').then(({ plugins }) => plugins)
  // The names come from the browser's object, so a service that is absent there would not be
  // forwarded either.
  const forward = (name: string) => {
    const call: Call = async (...values) => ((await load()) as unknown as Record<string, Call>)[name](...values)
    return [name, call]
  }
  return {
    ...(Object.fromEntries(Object.keys(browser).map(forward)) as PhoneServices),
    // Replaces the forwarded version, which would return a promise, while callers expect the
    // function that stops listening at once.
    listen(event, listener) {
      const listening = load().then((services) => services.listen(event, listener))
      // Stopping before the plugins have loaded still works: it waits until the listener is
      // installed, then removes it.
      return () => void listening.then((stop) => stop())
    },
  }
}

/** The phone application's services, or in a browser what it offers instead. */
export const Phone: PhoneServices = isPhoneShell() ? createShellServices() : { ...browser }
