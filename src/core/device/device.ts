import { reactive } from 'vue'
import { isPhoneShell } from '@/core/config/browser'
import { Phone } from './phone'
import type { DeviceRecord } from './records'

/** Only the phone application fetches what it does beside the page. */
const loadBehaviours = async () => (isPhoneShell() ? import('./behaviours') : null)

class DeviceService {
  /** Counts as an open modal while a video fills the screen. */
  isFullScreen = false
  private device: DeviceRecord = { initialized: false, playerId: null, pushToken: null }
  private setUp: Promise<void> | null = null

  /** Reads the device once; in a browser its platform is "web". */
  async init(): Promise<DeviceRecord> {
    this.setUp ??= this.readDevice()
    await this.setUp
    return this.device
  }

  getDevice() {
    return this.device
  }

  getBrowser() {
    return { open: Phone.openBrowser, close: Phone.closeBrowser }
  }

  closeKeyboard() {
    Phone.closeKeyboard()
  }

  setAccessoryBarVisible(isVisible: boolean) {
    if (this.device.platform === 'ios') Phone.setAccessoryBarVisible(isVisible)
  }

  /** Follows the on-screen keyboard, so that it covers nothing that is typed in. */
  async configureKeyboard() {
    ;(await loadBehaviours())?.configureKeyboard()
  }

  async unconfigureKeyboard() {
    ;(await loadBehaviours())?.unconfigureKeyboard()
  }

  /** Takes back what the keyboard has moved in a conversation. */
  async resetScrollableChannel() {
    ;(await loadBehaviours())?.resetScrollableChannel()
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
      Object.assign(this.device, application, { initialized: true, platform, intAppVersion })
    } catch {
      this.device.platform = 'web'
    }
    this.device.networkState = await Phone.getNetworkState().catch(() => navigator.onLine)
    ;(await loadBehaviours())?.configureDevice()
  }
}

export const QVDevice = reactive(new DeviceService()) as DeviceService
