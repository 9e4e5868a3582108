import type { NotificationClickEvent } from 'onesignal-cordova-plugin'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { runAction } from '@/core/navbar/actions'
import { User } from '@/core/user/user'
import { state } from './state'

/** What the server attaches to a notification. */
interface PushClickData {
  type?: string
  qvId?: string | number
  levelId?: string | number
}

async function initialize() {
  // This event also reaches listeners that are added after it.
  await new Promise((resolve) => document.addEventListener('deviceready', resolve, { once: true }))
  const plugin = window.plugins?.OneSignal
  plugin?.initialize(String(Config.oneSignal!.app_id))
  return plugin
}

let plugin: ReturnType<typeof initialize> | null = null

/** The plugin works only once it has the build's application id, which is set once a run. */
export const startPlugin = () => (plugin ??= initialize())

function openMission({ notification }: NotificationClickEvent) {
  const { type, qvId, levelId } = (notification.additionalData ?? {}) as PushClickData
  if (type !== 'mission') return
  // Reviewers see the work of the store that it names, if it does.
  runAction('openRealization', parseInt(String(qvId)), (User.isReviewer() && parseInt(String(levelId))) || undefined)
}

/** Finds out under which id this phone receives notifications, if its owner allows them. */
export async function configureOneSignal() {
  const { device } = state
  Object.assign(device, { playerId: null, pushToken: null })
  const started = Config.oneSignal && (await startPlugin())
  if (!started || !(await started.Notifications.getPermissionAsync())) return
  const id = await started.User.pushSubscription.getIdAsync()
  if (!id) return
  Object.assign(device, { playerId: id, pushToken: id })
  Broadcast.dispatch('device:onesignal:onsubscribe')
  // This runs with each screen, so the listener may be there already.
  started.Notifications.removeEventListener('click', openMission)
  started.Notifications.addEventListener('click', openMission)
}
