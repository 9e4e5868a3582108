/*
 * Keeps the server's record of the device in step with its push subscription, for as long as the
 * Vue scope that called usePushRegistration lives.
 */
import { onScopeDispose } from 'vue'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { User } from '@/core/user/user'

async function tellServer() {
  const { playerId = null, pushToken = null } = QVDevice.getDevice()
  const user = User.getUserObject()
  try {
    // Without a player id, the device that the person still has on record is removed.
    if (playerId) await User.registerDevice(pushToken, playerId)
    else if (user?.playerId) await User.removeUserDevice(user)
  } catch (failure) {
    console.error('The device could not be registered', failure)
  }
}

/** Tells the server which device receives the person's push notifications. */
export function usePushRegistration() {
  onScopeDispose(Broadcast.addListener('device:onesignal:onsubscribe', tellServer))
}
