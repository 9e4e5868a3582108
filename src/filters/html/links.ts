import { find } from 'linkifyjs'
import { Config } from '@/core/config/config'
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
