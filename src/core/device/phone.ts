import type { Orientation, PhoneServices } from './records'

const unavailable = () => Promise.reject(new Error('Not in the phone application'))
const nothing = async () => {}

/** What a browser can do of it; the rest fails softly. */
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
  async lockOrientation(orientation: Orientation) {
    const screenOrientation = screen.orientation as ScreenOrientation & { lock?(to: Orientation): Promise<void> }
    await screenOrientation?.lock?.(orientation).catch(() => {})
  },
  getOrientation: async () => (screen.orientation?.type.startsWith('landscape') ? 'landscape' : 'portrait'),
  async openBrowser({ url }) {
    window.open(url, '_blank', 'noopener')
  },
  previewFile: unavailable,
  listen: () => () => {},
}

/** The phone application's services. In a browser each does what a browser can. */
export const Phone: PhoneServices = { ...browser }
