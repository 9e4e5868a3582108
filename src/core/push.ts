import { Config } from './config/config'
import { getPushScript } from './config/pushScript'
import { Phone } from './device/phone'
import { wait } from './later'
import { LastingStore } from './storage'
import { t, Translate } from './translations/translate'

interface WebScript {
  __initAlreadyCalled?: boolean
  isPushNotificationsSupported(): boolean
  init(options: object): void
}

const page = window as { OneSignal?: WebScript }
const answerKey = 'onesignalPermission'
/** Which phone has been asked. */
const phoneKey = 'onesignalPhone'

/**
 * Asks for the permission once for each installation, whatever the answer. Whoever gets a new phone finds there what the
 * old one has stored, but not its permission.
 */
async function startOnPhone() {
  const { startPlugin } = await import('./device/oneSignal')
  const plugin = await startPlugin()
  if (!plugin) return
  const { uuid } = await Phone.getDetails()
  const asked = LastingStore.get(phoneKey) ?? uuid // earlier releases have kept the answer alone
  if (LastingStore.get(answerKey) === null || asked !== uuid) {
    const isAccepted = await plugin.Notifications.requestPermission(true)
    console.info(`User accepted notifications: ${isAccepted}`)
    LastingStore.set(answerKey, isAccepted)
  }
  LastingStore.set(phoneKey, uuid)
}

/** Settles also when the script is blocked: the page goes on without notifications. */
const loadScript = () =>
  new Promise((settle) => {
    const script = document.createElement('script')
    Object.assign(script, { src: getPushScript(Config), async: true, onload: settle, onerror: settle })
    document.head.append(script)
  })

async function startInBrowser() {
  if (!page.OneSignal) await loadScript()
  const script = page.OneSignal
  if (!script?.isPushNotificationsSupported() || script.__initAlreadyCalled) return
  await Translate.ready
  script.init({
    appId: String(Config.oneSignal!.app_id),
    persistNotification: false,
    notificationClickHandlerMatch: 'origin',
    promptOptions: {
      slidedown: {
        actionMessage: t('ONESIGNAL_ACTION_MESSAGE'),
        acceptButtonText: t('HARD_YES'),
        cancelButtonText: t('EASY_NO'),
      },
    },
  })
}

/** Push notifications, for builds that have an application at the push service. */
class PushService {
  private started: Promise<void> | null = null

  init() {
    if (Config.oneSignal) this.initOneSignal()
  }

  /** Runs once a page load, however often the signed-in shell starts. */
  initOneSignal() {
    this.started ??= wait(0)
      .then(() => (Config.isPhoneShell ? startOnPhone() : startInBrowser()))
      .catch((error) => console.error('initOneSignal error', error))
  }
}

export const Push = new PushService()
