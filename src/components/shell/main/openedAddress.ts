import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { Phone } from '@/core/device/phone'
import { Modal } from '@/core/modal/modal'
import { go } from '@/core/router/router'
import { Application } from '@/core/start/application'
import { matchAddress } from '@/core/page/links'
import { escapeHtml } from '@/core/translations/expressions'

const mailedLinkPath = '/api/redirect/magic/connection/mail'

/** The address as the client knows it; nothing when it belongs to somebody else. */
function toOwnAddress(address: string) {
  const scheme = `${Config.appSchema}://`
  const isOwn = address.startsWith(scheme)
  const target = isOwn ? `${Config.serverUrl}/${address.slice(scheme.length)}` : address
  if (!URL.canParse(target)) return null
  const url = new URL(target)
  const hosts = [Config.serverUrl, Config.frontUrl].flatMap((own) => (own ? new URL(own).host : []))
  return isOwn || hosts.includes(url.host) ? url : null
}

/** Whatever was open in the application would cover the page. */
async function uncoverPage() {
  Alert.dismiss()
  return Modal.dismissAll()
}

/** The phone's system opens one of the platform's addresses in the application. */
export async function openAddress(address: string) {
  const url = toOwnAddress(address)
  if (!url) return
  const { searchParams } = url
  if (url.pathname.replace(/\/{1,9}$/, '') === mailedLinkPath) {
    url.pathname = '/magic'
    searchParams.set('user_token', searchParams.get('token') ?? '')
  }
  const [error, description] = [searchParams.get('error'), searchParams.get('error_description')]
  if (error && description) {
    Alert.showToast({ title: error, text: escapeHtml(description), duration: 7000 })
    go(Config.loginStateName)
    return
  }
  const match = matchAddress(url)
  if (!match) return
  Application.isFromNotification = match
  // The start goes there as soon as it knows who is signed in. Without a line it begins anew, and is told no address again.
  if (!Application.isRouterListening) history.replaceState(history.state, '', url.pathname + url.search + url.hash)
  else if (await uncoverPage()) go(match.state, match.params)
}

/** Listens to the phone's system; a sign-in page still open in the inner browser goes away. */
export const followOpenedAddresses = () =>
  Phone.listen('appUrlOpen', ({ url }) => {
    if (!url) return
    if (/:\/\/(magic|redirect)/.test(url) && url.startsWith(`${Config.appSchema}:`)) Phone.closeBrowser()
    openAddress(url)
  })
