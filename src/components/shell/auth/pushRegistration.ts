import { onScopeDispose, watch } from 'vue'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { Route } from '@/core/router/router'

async function tellServer() {
  const { tellDevice } = await import('@/core/user/ownDevice')
  return tellDevice()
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
