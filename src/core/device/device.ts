import { reactive } from 'vue'
import { isPhoneShell } from '@/core/config/browser'
import { Phone } from './phone'
import type { DeviceRecord } from './records'
import { state } from './state'

/** Only the phone application loads this code. */
const loadBehaviours = async () => (isPhoneShell() ? import('./behaviours') : null)

class DeviceService {
  private setUp: Promise<void> | null = null

  get isFullScreen() {
    return state.isFullScreen
  }
  set isFullScreen(isFullScreen: boolean) {
    state.isFullScreen = isFullScreen
  }

  /** Reads the device once; in a browser its platform is "web". */
  async init(): Promise<DeviceRecord> {
    this.setUp ??= this.readDevice()
    await this.setUp
    return state.device
  }

  getDevice() {
    return state.device
  }

  getBrowser() {
    return { open: Phone.openBrowser, close: Phone.closeBrowser }
  }

  closeKeyboard() {
    Phone.closeKeyboard()
  }

  setAccessoryBarVisible(isVisible: boolean) {
    if (state.device.platform === 'ios') Phone.setAccessoryBarVisible(isVisible)
  }

  /** Follows the on-screen keyboard, so that it covers nothing that is typed in. */
  async configureKeyboard() {
    ;(await loadBehaviours())?.configureKeyboard()
  }

  async unconfigureKeyboard() {
    ;(await loadBehaviours())?.unconfigureKeyboard()
  }

  /** Tells that the network has gone or come back, once that has lasted a while. */
  async networkStateChange(expectedConnected: boolean) {
    await (await loadBehaviours())?.networkStateChange(expectedConnected)
  }

  /** Broadcasts "device:onesignal:onsubscribe" when this phone receives push notifications. */
  async configureOneSignal() {
    await (await loadBehaviours())?.configureOneSignal()
  }

  private async readDevice() {
    try {
      const application = await Phone.getApplication()
      const { platform } = await Phone.getDevice()
      const intAppVersion = application.version.replaceAll('.', '')
      Object.assign(state.device, application, { initialized: true, platform, intAppVersion })
    } catch {
      state.device.platform = 'web'
    }
    state.device.networkState = await Phone.getNetworkState().catch(() => navigator.onLine)
    ;(await loadBehaviours())?.configureDevice()
  }
}

export const QVDevice = reactive(new DeviceService()) as DeviceService
