export type Orientation = 'portrait' | 'landscape'

interface ApplicationInformation {
  version: string
  build: string
}

interface DeviceInformation {
  platform: 'ios' | 'android' | 'web'
}

export interface PhoneEvents {
  appStateChange: { isActive: boolean }
  backButton: void
  appUrlOpen: { url?: string }
  networkChange: { isConnected: boolean }
  keyboardWillShow: { keyboardHeight?: number }
  keyboardWillHide: void
  statusTap: void
}

interface CalendarEvent {
  title: string
  location?: string
  notes?: string
  start: Date
  end: Date
}

interface SharedContent {
  title?: string
  text?: string
  url?: string
  /** Title of the dialog in which Android lets people choose an application. */
  dialogTitle?: string
}

/** What the client asks of the phone application that it runs in. */
export interface PhoneServices {
  getApplication(): Promise<ApplicationInformation>
  getDevice(): Promise<DeviceInformation>
  /** The phone as the server registers it for push notifications. */
  getDetails(): Promise<{ uuid: string; platform: string; manufacturer: string; version: string }>
  getNetworkState(): Promise<boolean>
  checkBiometry(prompt: string): Promise<void>
  checkPasscode(prompt: string): Promise<void>
  flushCookies(): Promise<void>
  clearCookies(serverUrl: string): Promise<void>
  closeKeyboard(): Promise<void>
  setAccessoryBarVisible(isVisible: boolean): Promise<void>
  setKeyboardResize(mode: 'body' | 'native' | 'none'): Promise<void>
  setStatusBar(color: string): Promise<void>
  clearBadge(): Promise<void>
  lockOrientation(orientation: Orientation): Promise<void>
  unlockOrientation(): Promise<void>
  getOrientation(): Promise<Orientation>
  openBrowser(options: { url: string }): Promise<void>
  closeBrowser(): Promise<void>
  /** Opens another application of the phone. Returns whether it is there. */
  openApplication(name: string): Promise<boolean>
  /** Fetches a file and shows it in the phone's own viewer. */
  previewFile(file: { url: string; name?: string; type?: string }): Promise<void>
  /** Hands over a text that the client has written, as a file: people choose where it goes. */
  saveFile(file: { name: string; text: string }): Promise<void>
  /** Rejects when nothing was shared. */
  share(content: SharedContent): Promise<void>
  addCalendarEvent(event: CalendarEvent): Promise<void>
  getPosition(): Promise<{ latitude: number; longitude: number }>
  exit(): Promise<void>
  /** Returns its own undo. */
  listen<Name extends keyof PhoneEvents>(event: Name, listener: (data: PhoneEvents[Name]) => void): () => void
}

/** The device as everybody sees it: one shared object, which some screens change. */
export interface DeviceRecord {
  initialized?: boolean
  platform?: 'ios' | 'android' | 'web'
  version?: string
  build?: string
  intAppVersion?: string
  playerId?: string | null
  pushToken?: string | null
  networkState?: boolean
  isKeyboardOpen?: boolean
  [key: string]: unknown
}
