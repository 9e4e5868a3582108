import { withoutKeys } from '@/core/addressKeys'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { toMarkup } from './markup'
import { sanitize } from './sanitize'
import { getRest } from './untangle'

/** A mention links to the person's profile. */
function linkMention(mention: Element) {
  const address = User.getProfileLink({ id: Number(mention.getAttribute('data-id')) })
  if (!address) return
  const link = mention.ownerDocument.createElement('a')
  for (const { name, value } of mention.attributes) link.setAttribute(name, value)
  link.setAttribute('href', address)
  while (mention.firstChild) link.append(mention.firstChild)
  mention.replaceWith(link)
}

/** Other sites open in a new window. The platform's own addresses stay in the client unless asked otherwise. */
function chooseWindow(link: HTMLAnchorElement, isNewWindow: boolean) {
  const isOutside = /^https?:$/.test(link.protocol) && !Config.isInternalLink(new URL(link.href))
  if (isNewWindow || isOutside) link.setAttribute('target', '_blank')
  // The client's own routing leaves links with this mark to the browser.
  if (isNewWindow) link.dataset.target = '_blank'
}

/** Files that were stored by their paths lie on the server, which can have another origin than the pages. */
export function leadToServer(holder: ParentNode) {
  if (new URL(Config.apiUrl, location.href).origin === location.origin) return
  for (const element of holder.querySelectorAll(':is([src], [href], [poster])'))
    for (const name of ['src', 'href', 'poster']) {
      const path = element.getAttribute(name)
      if (path?.startsWith('/api/')) element.setAttribute(name, new URL(path, Config.apiUrl).href)
    }
}

/** Turns a tree into the HTML for the page, with working links and mentions. */
export function finish(content: DocumentFragment, isNewWindow = false) {
  content.querySelectorAll('span.mention[data-id]').forEach(linkMention)
  leadToServer(content)
  content.querySelectorAll('a').forEach((link) => chooseWindow(link, isNewWindow))
  getRest()?.holdFilms(content)
  return sanitize(withoutKeys(toMarkup(content)))
}
