/*
 * Keeps networkState in the shared device record up to date, and tells the user when the network
 * has gone or come back. The first happens with each event from the phone, the second only when
 * networkStateChange is called.
 */
import { Alert } from '@/core/alert/alert'
import { later, wait } from '@/core/later'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Phone } from './phone'
import { state } from './state'

export function configureNetwork() {
  const { device } = state
  Phone.listen('networkChange', ({ isConnected }) => later(() => (device.networkState = isConnected)))
}

/** Tells that the network has gone or come back, once that has lasted a while. */
export async function networkStateChange(expectedConnected: boolean) {
  await wait(7500)
  const isConnected = await Phone.getNetworkState()
  state.device.networkState = isConnected
  // The network is read after the wait, not before, so a change that has been reversed meanwhile
  // shows nothing.
  if (isConnected !== expectedConnected) return
  if (!isConnected)
    return Alert.showConfirm({ title: t('NETWORK_DISCONNECTED'), text: t('NETWORK_DISCONNECTED_TEXT') }).catch(() => {})
  const button = { label: t('NETWORK_CONNECTED_ACTION'), classes: ['bold'] }
  // Confirming reloads the current state; dismissing the dialog rejects, which is no error here.
  await Alert.showConfirm({ title: t('NETWORK_CONNECTED'), text: t('NETWORK_CONNECTED_TEXT'), button }).then(
    () => reloadState(),
    () => {},
  )
}
