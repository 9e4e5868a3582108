import { Config } from '../config/config'
import { go, match } from '../router/router'

/** A path and query as the router wants them: decoded, repeated names as lists. */
export function toUrlParts(url: URL) {
  const search: Record<string, string | string[]> = {}
  for (const name of new Set(url.searchParams.keys())) {
    const values = url.searchParams.getAll(name)
    search[name] = values.length > 1 ? values : values[0]
  }
  return { path: decodeURI(url.pathname.replace(/\/+$/, '')), search, hash: url.hash.slice(1) }
}

export const matchAddress = (url: URL) => match(toUrlParts(url))

// Parts with a page life of their own: the browser loads them anew.
const separateParts = ['auth.dashboard.**', 'auth.admin.**']

function findLink(event: Event) {
  const [target] = event.composedPath()
  return target instanceof Element ? target.closest('a') : null
}

/** Clicks on links to the platform's own addresses become state changes. */
export function routeInternalLinks() {
  document.addEventListener('click', (event) => {
    const link = findLink(event)
    const isBrowsers = event.defaultPrevented || event.button !== 0 || event.ctrlKey || event.metaKey || event.shiftKey
    if (!link?.href || link.dataset.routerLink !== undefined || isBrowsers || !URL.canParse(link.href)) return
    const url = new URL(link.href)
    if (!Config.isInternalLink(url) || link.dataset.target === '_blank' || link.hasAttribute('download')) return
    const found = matchAddress(url)
    if (!found || separateParts.includes(found.state)) return
    event.preventDefault()
    event.stopPropagation()
    go(
      found.state,
      { ...found.params, askChangePassword: null },
      {
        reload: (link.dataset.reload ?? 'true') === 'true',
        inherit: link.dataset.inherit === 'true',
      },
    )
  })
}
