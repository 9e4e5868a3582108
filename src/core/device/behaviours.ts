/*
 * Gathers what the phone application sets up at boot, and passes on the keyboard, network and push
 * functions that are called again later. configureDevice runs the set-up; the phone's events then
 * reach the rest of the client as broadcasts or direct calls.
 */
import { Broadcast } from '@/core/dispatcher'
import { pressBackButton } from './backButton'
import { configureKeyboard } from './keyboard'
import { configureNetwork } from './network'
import { Phone } from './phone'
import { configureStatusBar } from './statusBar'
import { followTouches } from './touches'

export { configureKeyboard, unconfigureKeyboard } from './keyboard'
export { networkStateChange } from './network'
export { configureOneSignal } from './oneSignal'

/**
 * The functions that would stop these listeners are dropped, so a second call would make each
 * event arrive twice.
 */
function configureApp() {
  Phone.listen('appStateChange', (state) => {
    Broadcast.dispatch('device:app:onstatechange', state)
  })
  Phone.listen('backButton', pressBackButton)
  followTouches()
}

/** Everything that only the phone application does: installed once, at its first boot. */
export function configureDevice() {
  configureNetwork()
  configureApp()
  configureStatusBar()
  configureKeyboard()
  Phone.clearBadge()
}
