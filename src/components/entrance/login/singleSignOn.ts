import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { SignIn } from '@/core/user/signIn'

/** Known to this browser alone: an answer that doesn't carry it was not asked for here. */
function createState() {
  const numbers = crypto.getRandomValues(new Uint32Array(5))
  return [...numbers].map((number) => number.toString(36).padStart(7, '0')).join('')
}

function openWindow(address: string) {
  const page = window.open(address, '_blank')
  if (page) page.opener = null
  else location.assign(address) // without a press, browsers hold new windows back
}

/** The customer's identity provider; its answer comes back to the state "sso-redirect". */
export function openSSOLoginPage() {
  const state = createState()
  SignIn.setSSOState(state)
  const leavesApplication = Config.ssoNotInApp && QVDevice.getDevice().platform !== 'ios'
  const ownPage = leavesApplication && Config.sso_mobile_android_login_page
  const address = (ownPage || Config.sso_mobile_login_page)?.replace('$state', state)
  if (!address) return
  if (Config.isPhoneShell && !leavesApplication) QVDevice.getBrowser().open({ url: address })
  else openWindow(address)
}
