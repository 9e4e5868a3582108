/*
 * Implements the phone's services on top of the Capacitor plugins, and is meant to be loaded only
 * inside the phone application. Each method turns the client's own arguments into those of a
 * plugin and cuts the answer down to what callers use. Calls wrapped in `softly` settle without a
 * value even when the plugin fails; the others let the failure through. Events take their own
 * path: `listen` looks up the source by name and gives back a function that stops it.
 */
import { BiometricAuth, type AuthenticateOptions } from '@aparajita/capacitor-biometric-auth'
import { App } from '@capacitor/app'
import { AppLauncher } from '@capacitor/app-launcher'
import { Browser } from '@capacitor/browser'
import {
  CapacitorCookies,
  SystemBars,
  SystemBarsStyle,
  SystemBarType,
  type PluginListenerHandle,
} from '@capacitor/core'
import { Device } from '@capacitor/device'
import { FileTransfer } from '@capacitor/file-transfer'
import { FileViewer } from '@capacitor/file-viewer'
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'
import { Geolocation } from '@capacitor/geolocation'
import { Keyboard, type KeyboardResize } from '@capacitor/keyboard'
import { Network } from '@capacitor/network'
import { ScreenOrientation } from '@capacitor/screen-orientation'
import { Share } from '@capacitor/share'
import { StatusBar } from '@capacitor/status-bar'
import { Badge } from '@capawesome/capacitor-badge'
import { CapacitorCalendar } from '@ebarooni/capacitor-calendar'
import { getAccent } from '@/core/accent'
import { hasEnding } from '@/core/fileEnding'
import { t } from '@/core/translations/translate'
import type { PhoneEvents, PhoneServices } from './records'

/** For calls that one of the two systems lacks, and whose result nobody needs. */
const softly = (call: Promise<unknown>) =>
  call.then(
    () => {},
    () => {},
  )

/**
 * The options are spread last, so a caller can add to the prompt's defaults or replace them.
 */
const authenticate = (prompt: string, options: AuthenticateOptions = {}) =>
  BiometricAuth.authenticate({ reason: prompt, cancelTitle: t('TAG_DELETE_CONFIRM_CANCEL'), ...options })

const office = 'application/vnd.openxmlformats-officedocument'
/** Of the types that aren't called after it. */
const endings: Record<string, string> = {
  'application/msword': 'doc',
  'application/vnd.ms-excel': 'xls',
  'application/vnd.ms-powerpoint': 'ppt',
  [`${office}.wordprocessingml.document`]: 'docx',
  [`${office}.spreadsheetml.sheet`]: 'xlsx',
  [`${office}.presentationml.presentation`]: 'pptx',
  'text/plain': 'txt',
  'video/quicktime': 'mov',
}

/** The phone chooses the viewer by the ending of the name. */
function toFileName({ name = '', type = '' }: { name?: string; type?: string }) {
  // Slashes, backslashes and colons would break the path, so 'Q1/Q2: plan' becomes 'Q1-Q2- plan'.
  // An empty name becomes 'document'.
  const safe = name.replace(/[/\\:]/g, '-') || 'document'
  // The second half of the type serves as the ending unless the table knows better:
  // 'application/pdf' gives 'pdf', 'text/plain' gives 'txt'. An empty type has no second half, and
  // the name then stays without an ending.
  const ending = endings[type] ?? type.split('/')[1]
  return hasEnding(safe) || !ending ? safe : `${safe}.${ending}`
}

/**
 * Ties each event to its own data, so an event added to PhoneEvents without a source here doesn't
 * compile.
 */
type Sources = {
  [Name in keyof PhoneEvents]: (listener: (data: PhoneEvents[Name]) => void) => Promise<PluginListenerHandle>
}

const sources: Sources = {
  appStateChange: (listener) => App.addListener('appStateChange', listener),
  // Drops the data that the plugin sends along, as the listener takes none.
  backButton: (listener) => App.addListener('backButton', () => listener()),
  appUrlOpen: (listener) => App.addListener('appUrlOpen', listener),
  networkChange: (listener) =>
    Network.addListener('networkStatusChange', ({ connected }) => listener({ isConnected: connected })),
  keyboardWillShow: (listener) => Keyboard.addListener('keyboardWillShow', listener),
  keyboardWillHide: (listener) => Keyboard.addListener('keyboardWillHide', listener),
  // This one is a plain window event, not a plugin's. The returned object imitates a plugin's
  // handle, so that `listen` can remove it like the rest.
  async statusTap(listener) {
    const tell = () => listener()
    addEventListener('statusTap', tell)
    return { remove: async () => removeEventListener('statusTap', tell) }
  },
}

/** The phone application's services, each on the plugin that offers it. */
export const plugins: PhoneServices = {
  getApplication: () => App.getInfo(),
  getDevice: () => Device.getInfo(),
  async getDetails() {
    // The two questions are independent and asked together; if either fails, there are no details
    // at all.
    const [{ identifier }, { platform, manufacturer, osVersion }] = await Promise.all([
      Device.getId(),
      Device.getInfo(),
    ])
    return { uuid: identifier, platform, manufacturer, version: osVersion }
  },
  getNetworkState: async () => (await Network.getStatus()).connected,
  checkBiometry: (prompt) => authenticate(prompt),
  // Lets the phone's own passcode stand in for the fingerprint or face.
  checkPasscode: (prompt) => authenticate(prompt, { allowDeviceCredential: true }),
  // Any change makes Android write its cookies to the disk; iOS does so by itself.
  flushCookies: () => softly(CapacitorCookies.deleteCookie({ key: 'flush' })),
  // Only Android uses the address; elsewhere the cookies of all servers go.
  async clearCookies(serverUrl) {
    const { platform } = await Device.getInfo()
    await (platform === 'android'
      ? CapacitorCookies.clearCookies({ url: serverUrl })
      : CapacitorCookies.clearAllCookies())
  },
  closeKeyboard: () => softly(Keyboard.hide()),
  setAccessoryBarVisible: (isVisible) => softly(Keyboard.setAccessoryBarVisible({ isVisible })),
  setKeyboardResize: (mode) => softly(Keyboard.setResizeMode({ mode: mode as KeyboardResize })),
  async setStatusBar(color) {
    const accent = getAccent(color)
    // The style names the background, not the text: white text on the accent means a dark ground,
    // hence Dark.
    const style = accent['--on-accent'] === '#fff' ? SystemBarsStyle.Dark : SystemBarsStyle.Light // of the ground
    await softly(SystemBars.setStyle({ bar: SystemBarType.StatusBar, style }))
    await softly(StatusBar.setBackgroundColor({ color: accent['--accent'] })) // from Android 15 on, the page draws it alone
  },
  clearBadge: () => softly(Badge.clear()),
  lockOrientation: (orientation) => softly(ScreenOrientation.lock({ orientation })),
  unlockOrientation: () => softly(ScreenOrientation.unlock()),
  getOrientation: async () =>
    (await ScreenOrientation.orientation()).type.startsWith('landscape') ? 'landscape' : 'portrait',
  openBrowser: (options) => Browser.open(options),
  closeBrowser: () => softly(Browser.close()),
  async openApplication(name) {
    const { value: isThere } = await AppLauncher.canOpenUrl({ url: name })
    // An application that can't be opened gives false without an attempt to start it.
    return isThere && (await AppLauncher.openUrl({ url: name })).completed
  },
  async previewFile({ url, name, type }) {
    // The viewer opens local files only, so the document is first downloaded to the cache. The
    // path depends on name and type alone: two documents that share both also share the file.
    const { uri } = await Filesystem.getUri({ directory: Directory.Cache, path: toFileName({ name, type }) })
    await FileTransfer.downloadFile({ url, path: uri })
    await FileViewer.openDocumentFromLocalPath({ path: uri })
  },
  async saveFile({ name, text }) {
    // No type is given, so a name without an ending stays without one.
    const path = toFileName({ name })
    const file = { path, data: text, directory: Directory.Cache, encoding: Encoding.UTF8 }
    // A failed write rejects, since there would be nothing to share; what happens in the share
    // dialog afterwards does not.
    const { uri } = await Filesystem.writeFile(file)
    await softly(Share.share({ title: name, files: [uri] })) // also rejects for whoever changes their mind
  },
  // Unlike in saveFile, a share that fails or is cancelled rejects here, and only the plugin's
  // result is dropped.
  share: async (content) => void (await Share.share(content)),
  async addCalendarEvent({ title, location, notes, start, end }) {
    const { result } = await CapacitorCalendar.requestFullCalendarAccess()
    // Thrown so that the caller doesn't take a refused permission for an event that was added.
    if (result !== 'granted') throw new Error('No access to the calendar')
    // The plugin takes times as milliseconds since 1970, not as Date objects.
    const [startDate, endDate] = [start.getTime(), end.getTime()]
    await CapacitorCalendar.createEvent({ title, location, description: notes, startDate, endDate })
  },
  getPosition: async () => (await Geolocation.getCurrentPosition()).coords,
  exit: () => App.exitApp(),
  listen(event, listener) {
    const listening = sources[event](listener)
    // The plugin hands over its handle only later, so stopping waits for it; a listener stopped at
    // once is still removed.
    return () => void listening.then((handle) => handle.remove())
  },
}
