import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { apiPath, Http, quietly } from '@/core/http'
import type { UserRecord } from './records'
import { User } from './user'

/** Nobody waits for these. */
const mayRepeat = true

/** Of the page: for whom, and under which id, this device was registered last. */
let registered = ''

async function registerDevice(token: string | null, player: string | null) {
  const details = Config.isPhoneShell && token && player ? await Phone.getDetails() : null
  const device = { token, player, wonderpush: false, ...(details ?? { uuid: player, platform: 'web' }) }
  await Http.put('/user/devices', { device }, { mayRepeat })
}

const removeUserDevice = ({ id, playerId }: Pick<UserRecord, 'id' | 'playerId'>) =>
  Http.delete(apiPath`/users/${id}/devices/${playerId}`, { mayRepeat })

/** Tells the server which device receives the person's push notifications. */
export async function tellDevice() {
  const { playerId = null, pushToken = null } = QVDevice.getDevice()
  const user = User.getUserObject()
  const registration = `${User.generation} ${playerId}`
  // An administrator's phone never receives what is meant for the person they assist.
  if (User.isSwitched() || registration === registered) return
  try {
    if (playerId) await quietly(registerDevice(pushToken, playerId))
    else if (user?.playerId) await quietly(removeUserDevice(user))
    registered = registration
  } catch (failure) {
    console.error('The device could not be registered', failure)
  }
}

/** Whoever uses the phone next doesn't read this person's notifications on it. */
export async function forgetDevice() {
  const { playerId } = QVDevice.getDevice()
  if (playerId && User.user) await quietly(removeUserDevice({ id: User.user.id, playerId })).catch(() => {})
}
