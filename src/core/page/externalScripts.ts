import build from '@build-config'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'

type Command = unknown[]

const page = window as unknown as {
  googleMapInit?: () => void
  twttr?: { _e: (() => void)[]; ready: (callback: () => void) => void }
  _paq?: Command[] | { push(command: Command): void }
}

function addScript(id: string, src: string) {
  if (document.getElementById(id)) return
  const script = document.createElement('script')
  Object.assign(script, { id, src, async: true })
  document.head.append(script)
}

/** Removes tokens from the address: whoever has one could sign in, so none may reach the analytics server. */
export function getTrackedAddress(address = location.href) {
  const url = new URL(address)
  for (const name of [...url.searchParams.keys()]) if (/token|code|state/i.test(name)) url.searchParams.delete(name)
  url.hash = ''
  url.pathname = url.pathname.replace(/^\/reset\/.+/, '/reset')
  return url.href
}

/** Outside services, each only when the build names it. The client works without them. */
export function loadExternalScripts() {
  if (build.maps_key && !Config.isExternalDependencyRestricted('googlemaps')) {
    page.googleMapInit = () => {}
    const query = new URLSearchParams({ key: build.maps_key, callback: 'googleMapInit' })
    addScript('googlemaps-api', `https://maps.googleapis.com/maps/api/js?${query}`)
  }
  if (!Config.isExternalDependencyRestricted('twitter')) {
    const callbacks: (() => void)[] = []
    page.twttr ??= { _e: callbacks, ready: (callback) => callbacks.push(callback) }
    addScript('twitter-wjs', 'https://platform.twitter.com/widgets.js')
  }
  startAnalytics()
}

function startAnalytics() {
  const { matomo_site_id, matomo_url } = build
  page._paq ??= []
  if (!Array.isArray(page._paq) || page._paq.length || !matomo_site_id || !matomo_url) return
  page._paq.push(['setTrackerUrl', `${matomo_url}/matomo.php`], ['setSiteId', matomo_site_id])
  identifyVisitor()
  page._paq.push(['setCustomUrl', getTrackedAddress()], ['trackPageView'])
  addScript('matomo', `${matomo_url}/matomo.js`)
}

/** Counts a page view, once the analytics script is loaded. */
export function trackPage() {
  const queue = page._paq
  if (!queue || Array.isArray(queue)) return
  identifyVisitor()
  queue.push(['setCustomUrl', getTrackedAddress()])
  queue.push(['setDocumentTitle', document.title])
  queue.push(['trackPageView'])
}

/** What a visitor does isn't counted for whoever was signed in before. */
function identifyVisitor() {
  const id = User.isLoggedIn() && User.getUserObject()?.id
  page._paq?.push(id ? ['setUserId', String(id)] : ['resetUserId'])
}
