import { getParams } from '@uirouter/core'
import { Config } from '@/core/config/config'
import { go, match, Route } from '@/core/router/router'
import { isPhoneShell } from '@/core/config/browser'
import { isFileAddress } from '@/core/fileAddress'
import { person } from '@/core/user/person'

/** The state that an address leads to. */
export const matchAddress = ({ pathname, search, hash }: URL) =>
  match({ path: pathname.replace(/\/{1,9}$/, ''), search: getParams(search.slice(1)), hash: hash.slice(1) })

// These parts are loaded as pages of their own.
const separateParts = ['auth.dashboard.**', 'auth.admin.**']

/** The state in which an address of the platform opens without leaving the page. */
export function findState(address: string) {
  if (!URL.canParse(address, location.origin)) return null
  const url = new URL(address, location.origin)
  const found = Config.isInternalLink(url) ? matchAddress(url) : null
  return found && !separateParts.includes(found.state) ? found : null
}

// Any other scheme, such as "javascript:", leads nowhere.
const harmlessSchemes = [
  'http:',
  'https:',
  'ftp:',
  'mailto:',
  'tel:',
  'sms:',
  'local:',
  'data:',
  'blob:',
  location.protocol,
]

const findLink = (event: Event) =>
  event.composedPath().find((target): target is HTMLAnchorElement => target instanceof HTMLAnchorElement)

/** Attributes of a link to the platform that opens in a new window. */
export const newWindow = { target: '_blank', rel: 'noopener', 'data-target': '_blank' }

/** Whether the browser itself handles the click: a new tab, a link inside an editor. */
const isBrowsers = (event: MouseEvent, link: HTMLAnchorElement) =>
  event.defaultPrevented ||
  event.button !== 0 ||
  event.ctrlKey ||
  event.metaKey ||
  event.shiftKey ||
  event.altKey ||
  link.isContentEditable

/** Whether a link leads to a file that opens for whoever is signed in. Within a text, it may lead to anything else. */
const isClosedFile = (link: HTMLAnchorElement) =>
  link.dataset.isOpened === undefined &&
  Boolean(person.getUserObject()) &&
  Config.isServerAddress(link.href) &&
  (!link.closest('.stored-html') || isFileAddress(new URL(link.href)))

/** Whether a written text leads to another site, which may be one of the company's. */
const isOtherSite = (link: HTMLAnchorElement) =>
  Boolean(link.closest('.stored-html')) && /^https?:$/.test(link.protocol) && !matchAddress(new URL(link.href))

function refuseHarmfulLink(event: Event) {
  const link = findLink(event)
  if (link?.href && !harmlessSchemes.includes(link.protocol)) event.preventDefault()
}

/**
 * Clicks on links to the platform's own addresses become state changes, and files open as all others do: on its own, the
 * browser would show what the server says to somebody whose session has run out.
 */
export function routeInternalLinks() {
  document.addEventListener('click', refuseHarmfulLink, true)
  document.addEventListener('click', (event) => {
    const link = findLink(event)
    if (!link?.href || link.dataset.routerLink !== undefined || isBrowsers(event, link)) return
    if (isClosedFile(link)) {
      event.preventDefault()
      return void Config.openUrl(link.href, link.target || '_blank', true, link.getAttribute('download') ?? undefined)
    }
    if (link.hasAttribute('download')) return
    // The phone application has only one window.
    if (link.dataset.target === '_blank' && !isPhoneShell() && !person.switch) return
    // The start follows the address. Before there is a screen, the browser itself leads elsewhere.
    const found = Route.name ? findState(link.href) : null
    if (!found && isOtherSite(link)) link.target = '_blank'
    if (!found) return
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
