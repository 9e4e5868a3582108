import { reactive } from 'vue'
import { Phone } from './phone'
import type { DeviceRecord } from './records'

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
  }
}

export const QVDevice = reactive(new DeviceService()) as DeviceService
