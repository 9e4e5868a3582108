import { shallowRef } from 'vue'
import { Config } from '@/core/config/config'
import { emoji } from './emoji'
import type { findLinks as FindLinks } from './findLinks'

/**
 * The library that finds addresses is large. It is loaded with the first text that may contain one; that text is then
 * drawn again.
 */
const finder = shallowRef<typeof FindLinks>()
let loading: Promise<void> | undefined

async function loadFinder() {
  const { findLinks: find } = await import('./findLinks')
  finder.value = find
}

/** Part of the key for cached results of `dressText`: they change once the finder is loaded. */
export const hasLinkFinder = () => finder.value !== undefined

function findLinks(text: string) {
  if (!/\S[.@]\S|:\/\//.test(text)) return []
  if (!finder.value) loading ??= loadFinder().catch(() => (loading = undefined))
  return finder.value?.(text) ?? []
}

/** The platform can give addresses a label: returns it for the first one in the text. */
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

/** Replaces addresses in a text with links, and emoji codes with emoji. */
export function dressText(node: Text) {
  const text = node.data
  const found = findLinks(text)
  if (!found.length) {
    const dressed = emoji(text)
    if (dressed !== text) node.data = dressed
    return
  }
  let end = 0
  const parts = document.createDocumentFragment()
  for (const address of found) {
    parts.append(emoji(text.slice(end, address.start)), createLink(address.href, address.value))
    end = address.end
  }
  parts.append(emoji(text.slice(end)))
  node.replaceWith(parts)
}
