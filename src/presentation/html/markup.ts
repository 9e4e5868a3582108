import { isBlockName } from './blocks'
import { untangle } from './untangle'

export { toMarkup } from './write'

/** What comes before the 5000th tag. Reading more at once would hold up the page. */
export function getFirstPages(html: string) {
  let end = -1
  for (let count = 0; count < 5000; count++) {
    end = html.indexOf('<', end + 1)
    if (end < 0) return html
  }
  return html.slice(0, end)
}

/** Parses HTML without loading its pictures or running its scripts. */
export function parse(html: string) {
  const template = document.createElement('template')
  template.innerHTML = untangle(html)
  return template
}

export const isText = (node: Node): node is Text => node.nodeType === Node.TEXT_NODE

/** Whether the element starts a new line or, like a table cell, a separate text. */
export const isBlock = (node: Node) => isBlockName(node.nodeName)

/** Every text below a node, in reading order; the list stays valid while the tree changes. */
export function getTexts(root: Node) {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}
