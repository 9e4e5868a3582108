import { toMarkup } from '@/presentation/html/markup'
import { read } from '@/presentation/html/read'
import type { Slice } from '@/components/ui/controls/richText/reading/split'

const known = new WeakMap<Slice, Map<string | null, Element>>()

/** The links of a block by their address. */
function getLinks(block: Slice) {
  if (!known.has(block)) {
    const links = [...read(block.source).content.querySelectorAll('a')]
    known.set(block, new Map(links.map((link) => [link.getAttribute('href'), link])))
  }
  return known.get(block)!
}

/** Links that are written anew keep what the editor has no format for, such as the class that makes a button of one. */
export function keepLinks(anew: string, block?: Slice) {
  if (!block || !anew.includes('<a ')) return anew
  const { content } = read(anew)
  for (const link of content.querySelectorAll('a')) {
    const like = getLinks(block).get(link.getAttribute('href'))
    for (const name of like?.classList ?? []) if (!name.startsWith('ql-')) link.classList.add(name)
    for (const { name, value } of like?.attributes ?? [])
      if (!/^(?:class|id|name|style)$/.test(name) && !link.hasAttribute(name)) link.setAttribute(name, value)
  }
  return toMarkup(content)
}
