import { find } from 'linkifyjs'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { emoji } from './emoji'

const options = { defaultProtocol: 'https' }

/** The web addresses written in a text, complete with their scheme. */
export const findAddresses = (text: string) => find(text, 'url', options).map(({ href }) => href)

/** The platform's label for the first of its addresses that a text holds. */
function findLabel(text: string) {
  for (const entry of Config.links ?? [])
    for (const [fragment, label] of Object.entries(entry)) if (text.includes(fragment)) return label
}

function createLink(href: string, text: string) {
  const link = document.createElement('a')
  link.href = href
  link.className = findLabel(href) === undefined ? 'linkified' : 'linkified btn'
  link.textContent = findLabel(text) ?? text
  return link
}

/** Turns the addresses of a text into links and its emoji codes into emoji. */
export function dressText(node: Text) {
  const text = node.data
  const found = /\S[.@]\S|:\/\//.test(text) ? find(text, options) : []
  if (!found.length) {
    const dressed = emoji(text)
    if (dressed !== text) node.data = dressed
    return
  }
  let end = 0
  const parts = found.flatMap((address) => {
    const before = emoji(text.slice(end, address.start))
    end = address.end
    return [before, createLink(address.href, address.value)]
  })
  node.replaceWith(...parts, emoji(text.slice(end)))
}

/** Who is mentioned is one press away. */
export function linkMention(mention: Element) {
  const address = User.getProfileLink({ id: Number(mention.getAttribute('data-id')) })
  if (!address) return
  const link = document.createElement('a')
  for (const { name, value } of mention.attributes) link.setAttribute(name, value)
  link.setAttribute('href', address)
  link.append(...mention.childNodes)
  mention.replaceWith(link)
}

/** Other sites open beside the client; the platform's own addresses stay in it unless asked otherwise. */
export function chooseWindow(link: HTMLAnchorElement, isNewWindow: boolean) {
  const isOutside = /^https?:$/.test(link.protocol) && !Config.isInternalLink(new URL(link.href))
  if (isNewWindow || isOutside) link.setAttribute('target', '_blank')
  // The client's own routing leaves links with this mark to the browser.
  if (isNewWindow) link.dataset.target = '_blank'
}
