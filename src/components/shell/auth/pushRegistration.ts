import { onScopeDispose, watch } from 'vue'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { Route } from '@/core/router/router'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'

/** Of the page: for whom, and under which id, this device was registered last. */
let registered = ''

async function tellServer() {
  const { playerId = null, pushToken = null } = QVDevice.getDevice()
  const user = User.getUserObject()
  const registration = `${User.generation} ${playerId}`
  // An administrator's phone never receives what is meant for the person they assist.
  if (User.isSwitched() || registration === registered) return
  try {
    if (playerId) await quietly(Session.registerDevice(pushToken, playerId))
    else if (user?.playerId) await quietly(Session.removeUserDevice(user))
    registered = registration
  } catch (failure) {
    console.error('The device could not be registered', failure)
  }
}

async function startPush() {
  const { Push } = await import('@/core/push')
  Push.init()
}

/** Tells the server which device receives the person's push notifications. */
export function usePushRegistration() {
  onScopeDispose(Broadcast.addListener('device:onesignal:onsubscribe', tellServer))
  // With each screen, because somebody may just have allowed notifications.
  watch(
    () => Route.previous,
    () => {
      if (Config.oneSignal) startPush()
      QVDevice.configureOneSignal()
    },
    { immediate: true },
  )
}
